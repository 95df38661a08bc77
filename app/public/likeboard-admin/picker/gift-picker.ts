/*
 * Opens the gift dialog for whichever part of the page asks, and hands the pick to the target that
 * part named. The target is kept in a field while the dialog is open, which also serves as the
 * sign that it is open. Before the dialog appears, the catalogue, the automatic rules and the
 * wheel's rules are read side by side, and the jar game's settings come from the list store. A
 * pick then goes to a callback, replaces an existing cell, or fills a numbered place in a list.
 */
import type { GiftPickTarget, PickedGift } from '../../../types/layers-preview.ts';
import type { GiftRow, ListedRule } from '../../../types/rows.ts';
import type { WheelRule, WheelState } from '../../../types/wheel.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { readRows } from '../../shared/lib/read-rows.ts';
import { timeLimit } from '../../shared/lib/time-limit.ts';
import type { ListParts } from '../lists/list-parts.ts';
import { askForGift } from './picker-dialog.ts';

const READ_LIMIT_MS = 8000;

/** Lets the user choose one gift, and brings it where it was asked for. */
export class GiftPicker {
  private readonly parts: ListParts;
  /**
   * Holds the promise and not its rows, so a later opening reuses the finished read. Undefined
   * means that the next opening must read again.
   */
  private khoQua: Promise<GiftRow[] | undefined> | undefined;
  /**
   * The last wheel rules that were read; they stand in when a later read fails.
   */
  private wheel: WheelRule[] = [];
  private khoCho: GiftPickTarget | undefined;

  constructor(socket: Channel, parts: ListParts) {
    this.parts = parts;
    socket.on('gifts-updated', () => {
      // An open dialog keeps the rows it was given; the new catalogue is read at the next opening.
      this.khoQua = undefined;
    });
  }

  /** A second call before the dialog has closed only changes where the pick goes. */
  async moKhoQua(target: GiftPickTarget): Promise<void> {
    const isOpen = this.khoCho !== undefined;
    this.khoCho = target;
    if (isOpen) return;
    try {
      const gift = await this.ask();
      // The target is read only after the dialog has closed, so a second call made meanwhile has
      // its effect. Delivery is not awaited: the argument is already passed on when `finally`
      // clears the field, and the next pick need not wait for the edit.
      if (gift) void this.deliver(gift, this.khoCho);
    } finally {
      this.khoCho = undefined;
    }
  }

  private async ask(): Promise<PickedGift | null> {
    this.khoQua ??= readRows<GiftRow>('/api/gifts');
    // The three reads run together, and each has its own fallback: an empty catalogue, no rules,
    // or the wheel rules from before. The dialog therefore opens even if one of them brings
    // nothing.
    const [catalogue, rules = [], wheel] = await Promise.all([
      this.khoQua,
      readRows<ListedRule>('/api/triggers'),
      callApi<WheelState>('/api/vong-quay', { signal: timeLimit(READ_LIMIT_MS) }),
    ]);
    // A failed read must not stay cached, or later openings would keep showing an empty catalogue.
    if (!catalogue) this.khoQua = undefined;
    if (wheel.ok) this.wheel = wheel.data.config.kichHoat;
    const game = this.parts.store.config?.hu.troChoi;
    return askForGift({ catalogue: catalogue ?? [], rules, wheel: this.wheel, game });
  }

  private async deliver(gift: PickedGift, target: GiftPickTarget): Promise<unknown> {
    const { edits, sections } = this.parts;
    // The order decides the kind of target: `chonQua` is a callback, `thay` names a cell to
    // replace, and what remains is a list `ds` with a position `cho`.
    if ('chonQua' in target) return target.chonQua(gift);
    if ('thay' in target) return edits.suaO(target.thay, gift);
    const { ds, cho } = target;
    // The position is checked against the list as it is at the time of the edit: with three cells,
    // 2 is filled and 3 yields undefined. The spread comes after the empty `nhan`, so a label
    // suggested by the pick wins over it.
    const config = await edits.suaDs(ds, ({ o }) =>
      cho in o
        ? { o: o.map((cell, index) => (index === cho ? { nhan: '', ...gift, vang: false } : cell)) }
        : undefined,
    );
    // The new cell was written without an id, so it is looked up by position in the returned
    // config to learn the id to select.
    const placed = config?.danhSach.find(list => list.id === ds)?.o[cho];
    return placed && sections.chonO(placed.id);
  }
}
