// One rule of the wheel. Its elements stay and are updated in place, so that no state costs a click or a keystroke.
import type { WheelRule, WheelSlotSet } from '../../../types/wheel.ts';
import { countField } from '../../shared/lib/counts.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { showPicture } from '../../shared/lib/picture.ts';
import { setField } from '../../shared/lib/touched.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

/**
 * Only what can be edited in the row. A rule's kind and gift are fixed when it is added.
 */
export type RuleChange = Partial<Pick<WheelRule, 'bat' | 'cauHinh' | 'moiMon' | 'tu' | 'den'>>;

/**
 * The row changes no rule itself: it reports through these two, and shows the outcome when `draw`
 * is called again.
 */
export interface RuleActions {
  change(fields: RuleChange): void;
  remove(): void;
}

/**
 * Shared by both bounds. The label is given to assistive technology only, since the fields stand
 * in a short "from – to" line.
 */
function priceField(label: string, placeholder: string): HTMLInputElement {
  const attrs = { 'aria-label': label };
  const field = el('input', { className: 'input input-sm', inputMode: 'numeric', placeholder, attrs });
  // Only a field that is let go shows what the engine has made of its number.
  field.onkeydown = event => void (event.key === 'Enter' && field.blur());
  return field;
}

export class RuleRow {
  readonly element = el('div', { className: 'row vq-luat' });
  private readonly picture = el('span', { className: 'lp-anh' });
  private readonly name = el('b');
  private readonly price = el('small');
  /**
   * Each is the writing half of a price field; the reading half is the callback passed to
   * countField in the constructor.
   */
  private readonly drawFrom: (coins: number | null) => void;
  private readonly drawTo: (coins: number | null) => void;
  private readonly bounds = el('span', { className: 'lp-nhom' });
  private readonly set = el('select', { className: 'input input-sm' });
  private readonly eachUnit = el('input', { type: 'checkbox' });
  private readonly power = el('button', { type: 'button', className: 'btn btn-sm vq-bat' });

  constructor({ change, remove }: RuleActions) {
    const [from, to] = [priceField('Từ', ''), priceField('Đến', 'không giới hạn')];
    // An empty lower bound is sent as 0, whereas an empty upper bound below stays null and means
    // no limit.
    this.drawFrom = countField(from, coins => change({ tu: coins ?? 0 }));
    this.drawTo = countField(to, den => change({ den }));
    // A select's value is text, while rules store the set's number.
    this.set.onchange = () => change({ cauHinh: Number(this.set.value) });
    this.eachUnit.onchange = () => change({ moiMon: this.eachUnit.checked });
    // The class `tat` marks a rule that is off, so its presence means that the press should switch
    // it on. `draw` keeps the class in step with the rule.
    this.power.onclick = () => change({ bat: this.element.classList.contains('tat') });
    const bin = { className: 'btn btn-sm btn-icon', title: 'Xoá luật', attrs: { 'aria-label': 'Xoá luật' } };
    this.bounds.append(from, '–', to, 'xu');
    this.element.append(
      this.picture,
      el(
        'div',
        { className: 'row-main' },
        el('div', {}, this.name, this.price, this.bounds),
        el(
          'div',
          {},
          el('label', { className: 'lp-nhom' }, 'Quay', this.set),
          el('label', { className: 'check hint' }, this.eachUnit, 'Mỗi món một lượt (tối đa 10)'),
        ),
      ),
      this.power,
      el('button', { type: 'button', ...bin, onclick: remove }, iconNode('delete', 'vzl-icon--sm')),
    );
  }

  /**
   * May be called repeatedly with new versions of the same rule. It rewrites texts and values but
   * replaces no control, so the listeners from the constructor stay valid.
   */
  draw(rule: WheelRule, sets: readonly WheelSlotSet[]): void {
    const isForGift = rule.loai === 'qua';
    this.element.classList.toggle('tat', !rule.bat);
    showPicture(this.picture, rule.anh, { fallback: isForGift ? '🎁' : '💎' });
    // A gift rule shows the gift's name, or its id if the name is empty. A price rule shows a
    // caption that the two bounds complete.
    setText(this.name, isForGift ? `Quà: ${rule.ten || (rule.giftId ?? '')}` : 'Giá trị quà: ');
    setText(this.price, rule.kimCuong === null ? '' : `(${formatNumber(rule.kimCuong)} xu)`);
    // The bounds exist in each row and are merely hidden for a gift rule, so one layout serves
    // both kinds.
    this.bounds.hidden = isForGift;
    // A gift rule has a null lower bound; the 1 then only fills a hidden field.
    this.drawFrom(rule.tu ?? 1);
    this.drawTo(rule.den);
    // Must come before the select is set: a value without a matching option would leave the select
    // blank.
    this.drawSets(sets);
    setField(this.set, rule.cauHinh);
    this.eachUnit.checked = rule.moiMon;
    setText(this.power, rule.bat ? 'Bật' : 'Tắt');
    this.power.title = rule.bat ? 'Đang bật — bấm để tắt' : 'Đang tắt — bấm để bật';
  }

  /**
   * Existing options are relabelled and missing ones appended, so the list is not rebuilt on each
   * state.
   */
  private drawSets(sets: readonly WheelSlotSet[]): void {
    for (const [index, { tieuDe }] of sets.entries()) {
      // Sets are numbered from 1, so index 0 has the value "1", which is what `cauHinh` is
      // compared with.
      const option = this.set.options[index] ?? this.set.appendChild(el('option', { value: `${index + 1}` }));
      // An empty title adds nothing, not even the dash: the second set reads "Cấu hình 2", or "Cấu
      // hình 2 — Tết" with the title Tết.
      setText(option, `Cấu hình ${index + 1}${tieuDe && ` — ${tieuDe}`}`);
    }
  }
}
