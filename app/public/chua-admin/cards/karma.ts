// Which gifts knock the construction back.
import type { GiftRow } from '../../../types/rows.ts';
import type { KarmaForm, KarmaGift, TempleKarmaSettings } from '../../../types/temple.ts';
import { countField, readCount } from '../../shared/lib/counts.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { chon } from '../../shared/lib/gifts/gift-picker.ts';
import { icon } from '../../shared/lib/gifts/gift-tile.ts';
import { insistentRead } from '../../shared/lib/insistent-read.ts';
import { readRows } from '../../shared/lib/read-rows.ts';
import { choiceRow, field, notice, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { whenChanged } from '../../shared/lib/when-changed.ts';
import type { TempleState } from '../frame/temple-state.ts';

const EXPLANATIONS: Record<KarmaForm, string> = {
  qua: 'Tặng đúng một món đã chọn (theo mã quà) là quà phá.',
  muc: 'Tặng quà có giá MỘT món nằm trong mức là quà phá — quà nào cũng được.',
  'ca-hai': 'Tặng một món đã chọn HOẶC quà có giá một món nằm trong mức là quà phá.',
};

/**
 * An empty or unreadable field comes out as null, never undefined, so it can be sent as an
 * explicit value.
 */
const priceIn = (id: string): number | null => readCount(field(id).value) ?? null;

/**
 * Edits the nghiep part of the temple's state. Changes go out as partial saves, and drawing starts
 * from the state that comes back or from the arrival of the gift catalogue, whichever is later.
 * The catalogue supplies the chips' icons and the picker's choices; the chosen gifts themselves
 * live in the state.
 */
export class KarmaCard {
  private catalogue: GiftRow[] = [];
  private readonly temple: TempleState;
  private readonly drawFrom: (coins: number | null) => void;
  private readonly drawTo: (coins: number | null) => void;
  private readonly readCatalogue = insistentRead(
    () => readRows<GiftRow>('/api/gifts'),
    gifts => this.takeCatalogue(gifts),
  );
  /**
   * Choosing a form calls saveForm; the returned function marks the form that the state holds.
   */
  private readonly markForm = choiceRow('nghiep-hinh-thuc', form => this.saveForm(form as KarmaForm));
  /**
   * The catalogue's size is not used in drawing. It is part of the argument so that the same gifts
   * count as changed once the catalogue arrives, when their icons can be found: a size going from
   * 0 to 120 is enough.
   */
  private readonly drawChips = whenChanged(({ gifts }: { gifts: KarmaGift[]; catalogueSize: number }) => {
    const chips = gifts.map(gift => this.chipOf(gift, gifts));
    const none = el('span', { className: 'hint' }, 'Chưa chọn quà nào');
    byId('nghiep-qua-ds').replaceChildren(...(chips.length > 0 ? chips : [none]));
  });

  constructor(temple: TempleState) {
    this.temple = temple;
    field('nghiep-bat').onchange = () => temple.save({ nghiep: { bat: field('nghiep-bat').checked } });
    // Both bounds go out together, whichever field changed. An empty lower one means 0 and an
    // empty upper one null: 10 and nothing give { tu: 10, den: null }.
    const saveBounds = () =>
      temple.save({ nghiep: { khoang: { tu: priceIn('nghiep-tu') ?? 0, den: priceIn('nghiep-den') } } });
    const refuse = (text: string) => notice(text, true);
    this.drawFrom = countField(field('nghiep-tu'), saveBounds, refuse);
    this.drawTo = countField(field('nghiep-den'), saveBounds, refuse);
    onPress('nghiep-chon', () => this.pickGifts());
    temple.onState(({ nghiep }) => this.draw(nghiep));
    void this.readCatalogue();
  }

  private takeCatalogue(gifts: GiftRow[]): void {
    // Gifts without a name are dropped, from the picker as well.
    this.catalogue = gifts.filter(({ name }) => name);
    // The catalogue may come before the first state; the state handler then does the drawing.
    if (this.temple.state) this.draw(this.temple.state.nghiep);
  }

  private draw({ bat, hinhThuc, qua, khoang }: TempleKarmaSettings): void {
    field('nghiep-bat').checked = bat;
    // Disabling the fieldset disables every control inside it. The main switch is set separately
    // above.
    byId<HTMLFieldSetElement>('nghiep-khoi').disabled = !bat;
    this.markForm(hinhThuc);
    // Each row is hidden just for the opposite form, so 'ca-hai' shows both.
    byId('nghiep-dong-qua').hidden = hinhThuc === 'muc';
    byId('nghiep-dong-muc').hidden = hinhThuc === 'qua';
    setTextOf('nghiep-giai-thich', EXPLANATIONS[hinhThuc]);
    this.drawFrom(khoang.tu);
    this.drawTo(khoang.den);
    this.drawChips({ gifts: qua, catalogueSize: this.catalogue.length });
  }

  private chipOf(gift: KarmaGift, chosen: KarmaGift[]): HTMLElement {
    // Compared by identity, which works because the gift comes from this very list.
    const others = chosen.filter(other => other !== gift);
    // Sends the new list along with the one it was made from: removing A from [A, B] sends qua [B]
    // and truoc.qua [A, B].
    const onclick = () => this.temple.save({ nghiep: { qua: others, truoc: { qua: chosen } } });
    const chip = el('span', { className: 'gift-chip' });
    chip.innerHTML = icon(this.catalogue, gift);
    const image = chip.querySelector('img');
    // A picture that fails to load gives way to the gift's name, inserted as plain text.
    image?.addEventListener('error', () => image.replaceWith(gift.ten));
    chip.append(el('button', { type: 'button', title: `Bỏ ${gift.ten}`, onclick }, '×'));
    return chip;
  }

  private saveForm(hinhThuc: KarmaForm): void {
    // The notice takes its wording from the choice itself, so the two cannot drift apart.
    const label = byId('nghiep-hinh-thuc').querySelector(`[value="${hinhThuc}"]`)?.textContent;
    void this.temple.save({ nghiep: { hinhThuc } }, `Tạo Nghiệp: ${label}.`);
  }

  private async pickGifts(): Promise<void> {
    // Pressed before the catalogue is there, the button reads it once itself. If that fails too,
    // the picker opens with an empty list.
    if (this.catalogue.length === 0) this.takeCatalogue((await readRows<GiftRow>('/api/gifts')) ?? []);
    // Taken before the picker opens and sent back as truoc, so it stays the list the choice began
    // with even if the state changes meanwhile.
    const daChon = this.temple.state?.nghiep.qua ?? [];
    const qua = await chon({ kho: this.catalogue, daChon, tieuDe: 'Quà Tạo Nghiệp' });
    // No list means nothing is saved. An empty list is truthy and goes on, which is how all gifts
    // are cleared.
    if (!qua) return;
    const names = qua.map(({ ten }) => ten).join(', ');
    await this.temple.save(
      { nghiep: { qua, truoc: { qua: daChon } } },
      names ? `Quà Tạo Nghiệp: ${names}.` : 'Đã bỏ hết quà Tạo Nghiệp.',
    );
  }
}
