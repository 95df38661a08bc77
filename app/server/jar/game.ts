// The game on the jar: which gift starts a turn, and for which side.
import { chuoi, lamSachAnh, soNguyen } from '../../common/clean.ts';
import type { Clock } from '../../common/clock.ts';
import type { Fields } from '../../common/fields.ts';
import { KNOWN_GIFTS, TRO_CHOI_MAC_DINH } from '../../common/jar/game-gifts.ts';
import type {
  JarBead,
  JarDrop,
  JarGameConfig,
  JarGameGift,
  JarGameSide,
  JarGameTurn,
} from '../../types/jar.ts';
import type { LiveEvent } from '../../types/live.ts';
import { CallWindows } from './call-windows.ts';
import { giftNameOf } from './drop.ts';
import type { GiftJar } from './gift-jar.ts';
import { chayTroChoi, type TurnRequest } from './turn.ts';

/**
 * Decides whether a finished gift starts a turn and hands that turn to `chayTroChoi`, which works
 * on the shared jar. In mode `thu-cong` the gift lists of the two sides decide; otherwise
 * `CallWindows` does, fed with the steps of running streaks as well as the finished gifts. The
 * config is read anew for each event, so a changed setting counts at once. A test turn skips the
 * decision and builds its request from a tier, but runs on the same jar.
 */
const TEST_COINS = [1, 30, 199, 699];
const TEST_PLAYERS = { trom: 'Siêu Đạo Chích', cuu: 'Thiên Sứ Hộ Mệnh' };

const { gg, heartMe, hatAndMustache, corgi, swan } = KNOWN_GIFTS;
const LOOT: JarBead[] = [
  { a: gg.anh, k: 1 },
  { a: heartMe.anh, k: 5 },
  { a: hatAndMustache.anh, k: 99 },
  { a: corgi.anh, k: 299 },
  { a: swan.anh, k: 699 },
];
/** What a test steal finds in an empty jar. */
const TEST_LOOT = [...LOOT, ...LOOT].slice(0, 8);

export interface JarGameOptions {
  jar: GiftJar;
  config: () => JarGameConfig;
  khop: (gift: JarGameGift, event: LiveEvent) => boolean;
  clock: Clock;
  ngauNhien: () => number;
}

interface Decision {
  phe: JarGameSide;
  /** The entry of the side's list, when a list decided. */
  qua?: JarGameGift;
}

export class JarGame {
  private readonly options: JarGameOptions;
  private readonly windows = new CallWindows();

  constructor(options: JarGameOptions) {
    this.options = options;
  }

  nhanComboBuoc(step: LiveEvent): void {
    const { bat, cheDo } = this.options.config();
    if (step.type !== 'gift' || !bat || cheDo === 'thu-cong') return;
    // Steps and finished gifts are both timed with `steady()` and must stay so; `now()` serves
    // only the id of a turn.
    this.windows.takeStep(step, this.kichCuaQua(step), this.options.clock.steady());
  }

  /** Runs the turn that a finished gift starts; null when it starts none and falls into the jar. */
  play(event: LiveEvent, { nguoi, avatar, anh, soLuong, kimCuong }: JarDrop): JarGameTurn | null {
    const decision = this.xetTroChoi(event);
    if (!decision) return null;
    const { phe, qua } = decision;
    // A drop without a price takes that of the matching list entry, and in the end at least 1: 0
    // with an entry of 30 gives 30. When the windows decided there is no entry, so 0 gives 1.
    return this.run({
      phe,
      nguoi,
      avatar,
      tenQua: giftNameOf(event) || qua?.ten || 'quà',
      anhQua: anh ?? qua?.anh ?? null,
      soLuong,
      donGia: Math.max(1, kimCuong || (qua?.kimCuong ?? 0)),
    });
  }

  /** Runs whether or not the game is on. */
  thuTroChoi(request: Fields): JarGameTurn {
    const { jar, config } = this.options;
    const phe = request['phe'] === 'cuu' ? 'cuu' : 'trom';
    const tier = soNguyen(request['cap'], 1, 4, 1);
    // A list shorter than the tier gives its last entry, an empty one the default gift: tier 4 on
    // a list of two takes the second, yet is priced at 699.
    const sample = config()[phe].slice(0, tier).at(-1) ?? TRO_CHOI_MAC_DINH[phe][0];
    // A steal from an empty jar ends as `hu-trong` before success is drawn, so beads go in first;
    // those not taken stay there.
    if (phe === 'trom' && jar.inside.beads.length === 0) jar.inside.add(TEST_LOOT);
    return this.run({
      phe,
      nguoi: chuoi(request['nguoi'], 60) || TEST_PLAYERS[phe],
      avatar: lamSachAnh(request['avatar']) ?? sample.anh,
      tenQua: sample.ten,
      anhQua: sample.anh,
      soLuong: 1,
      donGia: TEST_COINS[tier - 1]!,
    });
  }

  private run(request: TurnRequest): JarGameTurn {
    const { jar, ngauNhien, clock } = this.options;
    return chayTroChoi(jar, request, ngauNhien, clock.now());
  }

  private xetTroChoi(event: LiveEvent): Decision | null {
    const { bat, cheDo } = this.options.config();
    if (!bat) return null;
    if (cheDo === 'thu-cong') return this.timPheTroChoi(event);
    const phe = this.windows.takeGift(event, this.kichCuaQua(event), this.options.clock.steady());
    return phe && { phe };
  }

  /** A gift on both lists steals. */
  private timPheTroChoi(event: LiveEvent): Decision | null {
    const { config, khop } = this.options;
    for (const phe of ['trom', 'cuu'] as const) {
      const qua = config()[phe].find(gift => khop(gift, event));
      if (qua) return { phe, qua };
    }
    return null;
  }

  private kichCuaQua(event: LiveEvent): JarGameSide | null {
    const { config, khop } = this.options;
    // The steal gift is tested first, so it wins when both match. Null also goes on to the
    // windows, which thus see gifts that call no side.
    if (khop(config().kichTrom, event)) return 'trom';
    return khop(config().kichCuu, event) ? 'cuu' : null;
  }
}
