// Every effect on demand, with made-up viewers. No points, coins or queues are touched.
import { CONG_TRINH, DANH_HIEU, DU_AN, LAST_STAGE, TOP_LEVEL } from '../../common/temple/tables.ts';
import type { TempleEffectBody, TempleWebState } from '../../types/temple.ts';
import { drawStick } from './free-games.ts';
import { goiNghiep } from './karma.ts';
import { ritualFor } from './rituals.ts';
import type { Temple } from './temple-parts.ts';

const TESTER = 'Người xem thử';
const NAMES = ['Minh Anh', 'Bảo Ngọc', 'Tuấn Kiệt', 'Thu Hà'];
/**
 * Used twice: it picks the stored promise from `loiHua` and the construction stage shown with it,
 * so both must have this index.
 */
const PROMISE_STAGE = 2;

const GIFTS = [
  { qua: 'Rose', so: 1, xu: 1 },
  { qua: 'Hoa tulip', so: 5, xu: 10 },
  { qua: 'Nhẫn kim cương', so: 1, xu: 300 },
  { qua: 'Vũ trụ', so: 1, xu: 34_999 },
];

const LANTERNS = [
  { nguon: 'follow', loi: null },
  { nguon: 'share', loi: null },
  { nguon: 'cau-an', loi: 'Cả nhà mạnh khoẻ, thi đỗ nha' },
  { nguon: 'cau-an', loi: 'Idol live vui, người xem đông' },
] as const;

/**
 * Wraps around the names, so any length of series works: index 5 gives the second name again.
 */
const viewer = (index: number) => ({ ten: NAMES[index % NAMES.length]!, avatar: null });

function stageDone(chiSo: number, loiHua: string | null): TempleEffectBody {
  return { loai: 'cong-trinh', chiSo, ...CONG_TRINH[chiSo]!, nguoi: TESTER, loiHua };
}

/** On a small construction there would be nothing to knock down. */
function karmaStrikes(sessionCoins: number): TempleEffectBody[] {
  // Below 600 coins the strikes start from 4600: 599 is replaced, 600 is kept. Only this local
  // number changes, so the session's own total stays as it was.
  let coins = sessionCoins >= 600 ? sessionCoins : 4600;
  return [5, 50, 500, 3000].map((xu, index) => {
    const strike = goiNghiep({ xu, ...viewer(index) }, coins);
    // Each strike starts from what the one before it left, so the four play as one continuous
    // fall.
    coins = strike.conLai;
    return strike;
  });
}

function levelUp(state: TempleWebState | null, turn: number): TempleEffectBody {
  // With a known state the next level is shown, and the top level shows itself again. Without one
  // the turn decides: turn 1 gives level 1, and the turn after TOP_LEVEL starts over at 1.
  const chiSo = state ? Math.min(TOP_LEVEL, state.duAn.chiSo + 1) : ((turn - 1) % TOP_LEVEL) + 1;
  // The season's own table goes before the built-in one, so the test shows the names the cloud has
  // set.
  const level = (state?.cauHinh.duAn ?? DU_AN)[chiSo]!;
  return { loai: 'nang-cap', tenChua: state?.tenChua ?? 'Chùa của bạn', chiSo, ...level };
}

function promotion(state: TempleWebState | null, hang: number): TempleEffectBody {
  // Ranks count from 1 and the list from 0. The made-up points fall with the rank: rank 1 gets
  // 7000, rank 3 gets 5000.
  const danhHieu = (state?.cauHinh.danhHieu ?? DANH_HIEU)[hang - 1]!;
  return { loai: 'danh-hieu', ten: TESTER, hang, danhHieu, nguoi: 'tiktok', kc: 1000 * (8 - hang) };
}

export class TestEffects {
  /**
   * Level-ups and promotions share this counter, so switching between the two kinds goes on
   * counting and does not start at 1.
   */
  private turn = 0;
  private stage = 0;
  private readonly temple: Temple;
  private readonly random: () => number;

  constructor(temple: Temple, random: () => number) {
    this.temple = temple;
    this.random = random;
  }

  /** Gives the effect when it is one of the season: a level-up, or for any unknown kind a promotion. */
  play(kind: string, state: TempleWebState | null, chiXemTruoc: boolean): TempleEffectBody | undefined {
    const { overlays, local } = this.temple;
    // The mark is put on here, so the overlays and the `onShown` callback behind `phat` both
    // receive the effect as a test.
    const send = (effect: TempleEffectBody) => overlays.phat({ ...effect, thu: true }, { chiXemTruoc });
    if (kind === 'go-mo') {
      // One stroke of 15 stands among single ones, so a bundled stroke is tried as well. The last
      // of the six goes out after 1300 ms.
      const strokes = [1, 1, 1, 1, 15, 1].map((so, index) => ({ ...viewer(index), so, thu: true as const }));
      this.inTurn(strokes, 260, stroke => overlays.goMo(stroke, local.khung.moGo.tieng));
      return undefined;
    }
    const series = this.seriesOf(kind);
    if (series) {
      this.inTurn(series.effects, series.gapMs ?? 0, send);
      return undefined;
    }
    // Steps before use, so the values run from 1 to the number of titles and then return to 1.
    this.turn = (this.turn % DANH_HIEU.length) + 1;
    const effect = (kind === 'nang-cap' ? levelUp : promotion)(state, this.turn);
    send(effect);
    // `send` marked a copy of its own, so the returned effect needs the mark again.
    return { ...effect, thu: true };
  }

  private seriesOf(kind: string): { effects: TempleEffectBody[]; gapMs?: number } | null {
    const { buoi, loiHua, docTu } = this.temple.local;
    // An empty promise falls back to the sample too, which is why this is `||` and not `??`.
    const promise = loiHua[PROMISE_STAGE] || 'Hát một bài theo yêu cầu';
    switch (kind) {
      case 'tao-nghiep':
        return { effects: karmaStrikes(buoi.xu), gapMs: 2600 };
      case 'cong-trinh':
        // Walks through the stages one per call, from 1 to LAST_STAGE and round again; stage 0 is
        // never shown.
        this.stage = (this.stage % LAST_STAGE) + 1;
        return { effects: [stageDone(this.stage, null)] };
      case 'loi-hua':
        return { effects: [stageDone(PROMISE_STAGE, promise)] };
      case 'xong-hua':
        return { effects: [{ loai: kind, loi: promise, nguoi: TESTER }] };
      case 'combo-mo':
        return { effects: [{ loai: kind, ...viewer(0), chuoi: 150, boi: 3, tong: 1234 }] };
      case 'xin-xam':
        return { effects: [drawStick({ ten: TESTER, avatar: null }, this.random)] };
      case 'den':
        return { effects: LANTERNS.map((wish, at) => ({ loai: kind, ...viewer(at), ...wish })), gapMs: 1200 };
      case 'nghi-le': {
        // The streamer's real threshold is used, so a sample gift gets `doc` just when a real one
        // of that price would.
        const effects = GIFTS.map((gift, at) => ritualFor({ ...gift, ...viewer(at), anh: null }, docTu));
        return { effects, gapMs: 1800 };
      }
      default:
        return null;
    }
  }

  /**
   * The first item goes out before this returns, the others on timers counted from the start: four
   * gifts 1800 ms apart go at 0, 1800, 3600 and 5400. A later call does not cancel an earlier
   * series, so two can overlap.
   */
  private inTurn<Item>(items: Item[], gapMs: number, send: (item: Item) => void): void {
    for (const [index, item] of items.entries()) {
      if (index === 0) send(item);
      else this.temple.clock.after(index * gapMs, () => send(item));
    }
  }
}
