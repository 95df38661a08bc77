// The card "Kích hoạt bằng quà". Every change sends the whole list.
import { taoMa } from '../../../common/clean.ts';
import { GIOI_HAN } from '../../../common/wheel/sets.ts';
import type { GiftRow } from '../../../types/rows.ts';
import type { WheelConfig, WheelRule } from '../../../types/wheel.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { arrange } from '../../shared/lib/keyed-list.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { readRows } from '../../shared/lib/read-rows.ts';
import { askByPrice, cheapestFirst, emptyNote } from '../picker/gift-dialog.ts';
import { pickOfRow } from '../picker/suggestions.ts';
import { RuleRow } from './rule-row.ts';
import type { WheelStore } from './store.ts';

/**
 * A price rule carries the gift fields too, but empty, so that both kinds of rule have the same
 * shape.
 */
const NO_GIFT = { giftId: null, ten: '', anh: null, kimCuong: null } as const;

export class RuleList {
  private readonly store: WheelStore;
  /**
   * Keyed by the rule's id, and in the order of the rules after each draw.
   */
  private rows = new Map<string, RuleRow>();
  private readonly none = emptyNote('Chưa có luật nào — vòng quay chỉ quay khi bấm Bắt đầu / Nhanh.');
  private readonly addForGift = byId<HTMLButtonElement>('vq-them-qua');
  private readonly addForValue = byId<HTMLButtonElement>('vq-them-gia');
  /**
   * Undefined means not read yet, read without success, or outdated; the next press of the button
   * then reads it.
   */
  private catalogue: GiftRow[] | undefined;

  constructor(socket: Channel, store: WheelStore) {
    this.store = store;
    this.addForGift.onclick = () => this.addGiftRule();
    // A new price rule starts at 100 coins with no upper bound, and is edited in its row
    // afterwards.
    this.addForValue.onclick = () =>
      this.add({ ...this.newRule(), ...NO_GIFT, loai: 'gia', tu: 100, den: null });
    socket.on('gifts-updated', () => {
      this.catalogue = undefined;
    });
  }

  draw({ kichHoat, cauHinh }: WheelConfig): void {
    // Rows are reused by id, so the one being edited keeps its elements. With rows a and b and
    // rules b and c, b is kept, c is created and a drops out. The old map stays readable during
    // the mapping because the field is assigned last.
    this.rows = new Map(kichHoat.map(({ id }) => [id, this.rows.get(id) ?? this.newRow(id)]));
    for (const rule of kichHoat) this.rows.get(rule.id)?.draw(rule, cauHinh);
    const rows = [...this.rows.values()].map(row => row.element);
    // The note is an element like the rows, so it leaves the list by itself once there is a rule.
    arrange(byId('vq-luat'), rows.length > 0 ? rows : [this.none]);
    // Disabling the fieldset blocks the buttons inside it together when the limit is reached.
    byId<HTMLFieldSetElement>('vq-them').disabled = rows.length >= GIOI_HAN.TOI_DA_KICH_HOAT;
  }

  /**
   * The change is applied to the rules that the store passes in, not to a list remembered here, so
   * an earlier edit is not undone. `change` must return a new array.
   */
  private edit(change: (rules: WheelRule[]) => WheelRule[]): void {
    this.store.luu(({ kichHoat }) => ({ kichHoat: change(kichHoat) }));
  }

  /**
   * The callbacks hold only the id, as the row outlives many versions of its rule. If that rule
   * has been removed meanwhile, an edit or a removal matches nothing.
   */
  private newRow(id: string): RuleRow {
    return new RuleRow({
      change: fields =>
        this.edit(rules =>
          rules.map(rule => (rule.id === id ? ({ ...rule, ...fields } as WheelRule) : rule)),
        ),
      remove: async () => {
        // The rules are filtered after the question is answered, so changes made while it was open
        // are kept.
        if (await hoiDialog('Xoá luật kích hoạt này?', 'Xoá', true))
          this.edit(rules => rules.filter(rule => rule.id !== id));
      },
    });
  }

  /** With an id of its own, so that its row can be used before the answer. */
  private newRule() {
    // New rules are on and use the set now selected, or set 1 while no config has arrived.
    return { id: taoMa('k'), bat: true, cauHinh: this.store.config?.cauHinhDang ?? 1, moiMon: false };
  }

  private add(rule: WheelRule): void {
    this.edit(rules => [...rules, rule]);
  }

  private async addGiftRule(): Promise<void> {
    // A failed read leaves the field undefined, so the next press tries again. The dialog opens
    // all the same and then shows its note about an empty catalogue.
    this.catalogue ??= await whileBusy(this.addForGift, () => readRows<GiftRow>('/api/gifts'));
    const title = 'Chọn quà kích hoạt vòng quay';
    const gift = await askByPrice(cheapestFirst(this.catalogue ?? []), { id: 'vq-kho', title });
    // The spread order is harmless to the rule's own id, because pickOfRow names the gift's id
    // `giftId`. The price bounds are null, as a gift rule does not use them.
    if (gift) this.add({ ...this.newRule(), ...pickOfRow(gift), loai: 'qua', tu: null, den: null });
  }
}
