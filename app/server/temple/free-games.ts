// The games that cost nothing and earn nothing: fortune sticks for comments, lanterns for prayers, follows, shares.

import { PLAIN_TITLE } from '../../common/donations/merit.ts';
import { boDau } from '../../common/fold-text.ts';
import { withoutAt } from '../../common/tiktok-id.ts';
import type { LiveComment, LiveEvent } from '../../types/live.ts';
import type { LanternSource, TempleEffectBody } from '../../types/temple.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { rutQue } from './chua-xam.ts';
import { locTu } from './loc-tu.ts';
import type { Temple } from './temple-parts.ts';
import { chu, lineOf, tiktokIdCua, webPicture } from './text.ts';

const MINUTE_MS = 60_000;
const STICK_WAIT_MS = 10 * MINUTE_MS;
const LANTERN_WAIT_MS: Record<LanternSource, number> = {
  'cau-an': 5 * MINUTE_MS,
  follow: 60 * MINUTE_MS,
  share: 10 * MINUTE_MS,
};
/**
 * The gap between any two sticks on the overlay, whereas `STICK_WAIT_MS` holds for one viewer.
 * With 8 waiting, the last appears 56 seconds after the one now showing.
 */
const STICK_GAP_MS = 7000;
const WAITING_STICKS = 8;
const REMEMBERED_PLAYS = 3000;

/**
 * Expects text already folded by `laXinXam`. "xin 1 cai xam" and "xinxam" match anywhere between
 * word breaks, but a bare "xam" only when it is the whole comment.
 */
const STICK_REQUEST =
  /(^| )(xin|xim|rut|gieo|boc)( | (1|mot|cai|la|tam)( cai)? )?(xam|que|sam)( |$)|^xam( xam)?$/;
/**
 * Group 1 is the wish. The lookahead demands that the word ends there, so "cầu anh" is no prayer.
 */
const PRAYER = /^\s*c[ầa]u\s*(?:an|nguyện|nguyen)(?![\p{L}\p{N}])[\s:,.\-–]*(.*)$/isu;

export const laXinXam = (text: string): boolean =>
  STICK_REQUEST.test(
    boDau(text)
      .replace(/[^a-z0-9]+/g, ' ')
      .trim(),
  );

export const isGameRequest = (text: string): boolean => laXinXam(text) || PRAYER.test(text);

interface Player {
  ten: string;
  avatar: string | null;
}

/**
 * The stick's own `loai` travels as `hangQue`, since an effect uses `loai` for its kind.
 */
export function drawStick(player: Player, random: () => number): TempleEffectBody<'xin-xam'> {
  const { so, loai: hangQue, cau } = rutQue(random);
  return { loai: 'xin-xam', so, hangQue, cau, ...player };
}

/**
 * Takes the steadiest identity at hand. The prefixes keep a name from colliding with an equal id;
 * viewers known by name alone share a turn if their names are equal.
 */
function nguoiChoi({ userId, uniqueId, ten }: Partial<LiveComment>): string {
  if (userId) return `u:${userId}`;
  return uniqueId ? `i:${uniqueId.toLowerCase()}` : `t:${chu(ten, 40)}`;
}

export class FreeGames {
  /** When each viewer last played each game. */
  private readonly choi = new BoundedMap<string, number>(REMEMBERED_PLAYS);
  private readonly waiting: Player[] = [];
  /**
   * True as long as a call of `xaXam` is pending, which keeps a second chain of timers from
   * starting.
   */
  private isStickShowing = false;
  private readonly temple: Temple;
  private readonly random: () => number;

  constructor(temple: Temple, random: () => number) {
    this.temple = temple;
    this.random = random;
  }

  /** A comment that both asks for a stick and prays counts as a request only. */
  choiBinhLuan(comment: LiveComment, text: string): boolean {
    if (!this.temple.isSignedIn() || !this.temple.dangChay()) return false;
    const ten = withoutAt(chu(comment.ten, 30)) || tiktokIdCua(comment.uniqueId) || PLAIN_TITLE;
    const player = { ten, avatar: webPicture(comment.avatar) };
    if (laXinXam(text)) return this.requestStick(player, nguoiChoi(comment));
    const wish = PRAYER.exec(text)?.[1];
    // A bare "cầu an" gives an empty wish and still lights a lantern, hence the test against
    // undefined.
    return wish !== undefined && this.thaDen(player, nguoiChoi(comment), 'cau-an', wish);
  }

  nhanSuKien({ type, user, meta }: LiveEvent): boolean {
    const { temple } = this;
    if ((type !== 'follow' && type !== 'share') || meta.thu) return false;
    // Asked before `thaDen`, so that a follow or share with no overlay open does not use up the
    // viewer's turn.
    if (!temple.overlays.isOpen() || !temple.isSignedIn() || !temple.dangChay()) return false;
    const player = { ten: chu(user, 30) || PLAIN_TITLE, avatar: null };
    return this.thaDen(player, nguoiChoi({ ten: user }), type as LanternSource);
  }

  /** A full queue does not use up the viewer's turn. */
  private requestStick(player: Player, playerKey: string): boolean {
    if (!this.temple.local.xinXam || this.waiting.length >= WAITING_STICKS) return false;
    if (!this.luotChoi(`xam|${playerKey}`, STICK_WAIT_MS)) return false;
    this.waiting.push(player);
    if (!this.isStickShowing) this.xaXam();
    return true;
  }

  private xaXam(): void {
    const player = this.waiting.shift();
    this.isStickShowing = player !== undefined;
    if (!player) return;
    // Set even when nobody else waits, so a request that comes 2 seconds later still keeps the
    // gap. The call that finds the queue empty lowers the flag and ends the chain.
    this.temple.clock.after(STICK_GAP_MS, () => this.xaXam());
    this.temple.overlays.phat(drawStick(player, this.random));
  }

  private thaDen(player: Player, playerKey: string, nguon: LanternSource, wish = ''): boolean {
    const { local, overlays } = this.temple;
    // The switch comes first because `luotChoi` records the play. With the source in the key, a
    // follow does not block the same viewer's prayer.
    if (!local.denHoa || !this.luotChoi(`den|${nguon}|${playerKey}`, LANTERN_WAIT_MS[nguon])) return false;
    overlays.phat({ loai: 'den', ...player, nguon, loi: locTu(lineOf(wish, 40)) || null });
    return true;
  }

  /**
   * Checks and records in one step. A refused try does not lengthen the wait: after a stick at
   * minute 0, a try at minute 9 fails and one at minute 10 succeeds.
   */
  private luotChoi(khoa: string, cachMs: number): boolean {
    const now = this.temple.clock.steady();
    const last = this.choi.get(khoa);
    if (last !== undefined && now - last < cachMs) return false;
    this.choi.renew(khoa, now);
    return true;
  }
}
