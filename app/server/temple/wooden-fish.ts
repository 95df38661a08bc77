// What likes do in the temple: strokes of the wooden fish, the card of the longest streak, and the tap board.
import { soTrongKhoang } from '../../common/clean.ts';
import { PLAIN_TITLE } from '../../common/donations/merit.ts';
import { asFields, asList } from '../../common/fields.ts';
import { type Coalesced, coalesce } from '../../common/timers.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { TapBoardRow, TempleTapBoard } from '../../types/temple.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import type { Temple } from './temple-parts.ts';
import { chu, floorWithin, labelOf, webPicture } from './text.ts';

const TIM_NHIP_MS = 300;
const TIM_MOI_NHIP = 3;
const TIM_HANG_TOI_DA = 40;
const CHUOI_NGAT_MS = 4000;
const COMBO_TU = 5;
const COMBO_NHIP_MS = 250;
export const TAP_BOARD_ROWS = 20;

interface Liker {
  ten: string;
  avatar: string | null;
}

/** From the like leaderboard's state, or from its rows alone. */
export function tapBoardOf(likeBoard: unknown): TempleTapBoard {
  // A bare list of rows has no `top`, so the default takes the argument itself as the rows; the
  // totals are then absent and are cleaned from undefined.
  const { top = likeBoard, totalLikes, goal, progress } = asFields(likeBoard);
  const rows = asList(top).slice(0, TAP_BOARD_ROWS).map(asFields);
  // A row's rank is its position, 1 for the first: nothing is sorted here, so the rows must come
  // best first.
  return {
    top: rows.map(({ id, name, avatar, likes }, index) => ({
      id: labelOf(id ?? name ?? index, 60),
      ten: chu(name, 30) || PLAIN_TITLE,
      avatar: webPicture(avatar),
      tim: floorWithin(likes, 0),
      hang: index + 1,
    })),
    tong: floorWithin(totalLikes, 0),
    mucTieu: floorWithin(goal, 0),
    tienDo: soTrongKhoang(progress, 0, 1, 0),
  };
}

export class WoodenFish {
  /** Likes that wait for their stroke. */
  private readonly tim = new BoundedMap<string, Liker & { so: number }>(TIM_HANG_TOI_DA);
  private readonly chuoi = new BoundedMap<string, Liker & { chuoi: number; luc: number }>(TIM_HANG_TOI_DA);
  private readonly strokes: Coalesced;
  private isComboPlanned = false;
  private comboSentAt = 0;
  private readonly temple: Temple;
  private readonly bangTim: () => TempleTapBoard;

  constructor(temple: Temple, bangTim: () => TempleTapBoard) {
    this.temple = temple;
    this.bangTim = bangTim;
    this.strokes = coalesce(temple.clock, TIM_NHIP_MS, 'chua-tim', () => this.xaTim());
  }

  /**
   * Feeds one like event into two tallies: `tim`, which the strokes empty, and `chuoi`, the
   * running streaks. Nothing is counted while no overlay is open, the fish is hidden or the temple
   * is not running.
   */
  nhanTim({ user, meta }: LiveEvent): void {
    const { temple } = this;
    if (!temple.overlays.isOpen() || temple.local.khung.moGo.an || !temple.dangChay()) return;
    const likes = floorWithin(meta.likeCount, 1, 999);
    const liker = { ten: chu(user, 30) || PLAIN_TITLE, avatar: webPicture(meta.avatar) };
    // The prefix keeps an id from meeting an equal name, and `xaCombo` reads it to know how to
    // find the liker on the board.
    const khoa = meta.userId ? `u:${meta.userId}` : `t:${liker.ten}`;
    // Likes that come before the stroke join it: 5 and then 3 give one stroke with `so` 8, under
    // the first event's name and picture.
    const waiting = this.tim.get(khoa) ?? { ...liker, so: 0 };
    this.tim.set(khoa, { ...waiting, so: waiting.so + likes });
    this.strokes.request();
    this.demChuoi(khoa, liker, likes);
  }

  private xaTim(): void {
    const { overlays, local } = this.temple;
    for (const [khoa, stroke] of [...this.tim].slice(0, TIM_MOI_NHIP)) {
      this.tim.delete(khoa);
      overlays.goMo(stroke, local.khung.moGo.tieng);
    }
    // The rest waits for another beat: 7 waiting likers are sent as 3, 3 and 1.
    if (this.tim.size > 0) this.strokes.request();
  }

  /**
   * A pause of exactly `CHUOI_NGAT_MS` still keeps the streak; one millisecond more ends it.
   */
  private dropEndedStreaks(now: number): void {
    for (const [khoa, { luc }] of this.chuoi) if (now - luc > CHUOI_NGAT_MS) this.chuoi.delete(khoa);
  }

  private demChuoi(khoa: string, { ten, avatar }: Liker, likes: number): void {
    const { clock } = this.temple;
    const luc = clock.steady();
    // Must come before the lookup, or a liker who returns after a long pause would go on with the
    // old count.
    this.dropEndedStreaks(luc);
    const before = this.chuoi.get(khoa);
    const chuoi = (before?.chuoi ?? 0) + likes;
    this.chuoi.renew(khoa, { ten, avatar: avatar ?? before?.avatar ?? null, chuoi, luc });
    if (chuoi < COMBO_TU || this.isComboPlanned) return;
    this.isComboPlanned = true;
    // Keeps cards `COMBO_NHIP_MS` apart: with the last one at 1000, a like at 1100 plans the next
    // in 150 ms, and a like at 2000 plans it at once.
    clock.after(soTrongKhoang(this.comboSentAt + COMBO_NHIP_MS - luc, 0, COMBO_NHIP_MS, 0), () =>
      this.xaCombo(),
    );
  }

  /**
   * Shows the longest streak of all likers at this moment, which need not be the one whose like
   * planned the card.
   */
  private xaCombo(): void {
    // Cleared before the early return, or one card without a streak would block all later ones.
    this.isComboPlanned = false;
    this.comboSentAt = this.temple.clock.steady();
    this.dropEndedStreaks(this.comboSentAt);
    const [longest] = [...this.chuoi].sort(([, a], [, b]) => b.chuoi - a.chuoi);
    if (!longest || longest[1].chuoi < COMBO_TU) return;
    const [khoa, { ten, avatar, chuoi }] = longest;
    // Two viewers may bear one name.
    const isTheirs = (row: TapBoardRow) =>
      row.ten === ten && (khoa.startsWith('t:') || khoa === `u:${row.id}`);
    // A liker who is not on the board gets a total of 0.
    const tong = this.bangTim().top.find(isTheirs)?.tim ?? 0;
    const card = { khoa, ten, avatar, chuoi, tong, ngatMs: CHUOI_NGAT_MS };
    this.temple.overlays.phat({ loai: 'combo-mo', live: true, ...card });
  }
}
