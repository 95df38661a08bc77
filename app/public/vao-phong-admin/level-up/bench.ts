/*
 * Runs the test of a fan club level-up from the typed fields. The old level is the one number
 * everything starts from: the new level is one above it, and the label, the preview's sample and
 * the request all read it through `levels`. Changing the level calls `onLevel`, so the owner can
 * redraw its preview; `fire` sends the test and shows the outcome.
 */
import { clamp, readNumber } from '../../../common/numbers.ts';
import { SAMPLE_AVATAR } from '../../../common/room-entry/artwork.ts';
import { tierOfNewLevel } from '../../../common/room-entry/tiers.ts';
import type { LevelUpTestReply } from '../../../types/room-entry.ts';
import type { LevelUpSample } from '../../../types/room-entry-preview.ts';
import { readCount } from '../../shared/lib/counts.ts';
import { byId } from '../../shared/lib/dom.ts';
import { NO_CONNECTION } from '../panel/parts.ts';
import type { EntryStore } from '../panel/store.ts';

const USUAL_LEVEL = 19;
const JOIN_PLAYS = '💖 Đang diễn màn Gia nhập Tim Đội (Lv.0 ➔ Lv.1) — 2 avatar kết hợp thành Trái Tim Đội.';

const field = (name: string) => byId<HTMLInputElement>(`tc-thu-${name}`);

function levels(): { capCu: number; capMoi: number } {
  const typed = readNumber(field('cu').value);
  // Fractions are cut off and the range is held: 7.8 gives 7 to 8, and 120 gives 99 to 100. Text
  // that is no number falls back to the usual level.
  const capCu = Number.isFinite(typed) ? clamp(Math.floor(typed), 0, 99) : USUAL_LEVEL;
  return { capCu, capMoi: capCu + 1 };
}

/** Plays a made-up level-up, and says what the preview's still banner shows. */
export class LevelUpBench {
  /**
   * Does nothing until the owner puts its own function here; the call made from the constructor
   * comes too early for that.
   */
  onLevel = (): void => {};
  private readonly store: EntryStore;

  constructor(store: EntryStore) {
    this.store = store;
    field('cu').oninput = () => this.showLevel();
    byId('tc-thu-phat').onclick = () => this.fire();
    this.showLevel();
  }

  setLevel(level: number): void {
    field('cu').value = String(level);
    // Setting a field's value from code fires no `input` event, so the label and the preview are
    // refreshed by hand.
    this.showLevel();
  }

  sample(): LevelUpSample {
    const { st } = this.store;
    const options = st?.config.thangCap;
    return {
      ten: field('ten').value || 'Tên người xem',
      tenDoi: field('doi').value || options?.tenDoi || 'Tim Đội',
      ...levels(),
      chuPhong: options?.hienChuPhong === false ? null : st?.chuPhong?.avatar || SAMPLE_AVATAR,
    };
  }

  async fire(): Promise<void> {
    // Read once, before waiting for the reply, so the marked tile and the request speak of the
    // same level.
    const rise = levels();
    // The tiles carry a class such as `bac-2` for their tier; the toggle marks the one that the
    // new level belongs to and clears the rest.
    for (const tile of byId('tc-luoi-bac').children)
      tile.classList.toggle('dang-chon', tile.matches(`.bac-${tierOfNewLevel(rise.capMoi)}`));
    const names = { ten: field('ten').value, tenDoi: field('doi').value, tenChuPhong: field('chu').value };
    const body = { ...names, ...rise, diem: readCount(field('diem').value) ?? 0 };
    const { data } = await this.store.rehearse<LevelUpTestReply>('len-cap/gia-lap', body, NO_CONNECTION);
    const status = byId('tc-thu-bao');
    status.textContent = this.verdict(data);
    // A turn that plays while its rule is off is also coloured as an error, since a real live
    // would not show it.
    status.classList.toggle('loi', !data.luot || data.tat === true);
  }

  private verdict({ luat, luot, tat, loi }: LevelUpTestReply): string {
    // Without a turn nothing plays, so the reply's own reason comes first, or the connection text
    // if it gave none.
    if (!luot) return loi ?? NO_CONNECTION;
    // Tells whether the whole feature is off or just this tier; it is used only when the reply
    // says the test played something switched off.
    const what = this.store.st?.config.thangCap.bat === false ? 'tính năng' : 'bậc này';
    if (tat) return `Đang diễn thử “${luat}” — ${what} đang TẮT nên live thật không hiện.`;
    return luot.giaNhap ? JOIN_PLAYS : `Đang diễn “${luat}”${luot.video ? ' + video' : ''}.`;
  }

  private showLevel(): void {
    const { capCu, capMoi } = levels();
    // From level 0 the viewer is joining, which is worded differently from a rise.
    byId('tc-thu-len').textContent = capCu === 0 ? '➔ Gia nhập · Cấp 1' : `➔ Cấp ${capMoi}`;
    this.onLevel();
  }
}
