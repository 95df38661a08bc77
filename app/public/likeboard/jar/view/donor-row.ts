/*
 * Shows the three leading donors and passes the same list to the ticker. veTop stores the donors
 * and fills the slots, and turn repeats that with the stored list when the row is switched on or
 * off. Placement runs apart from this: a change in the row's size makes apTop ask for a plan and
 * write it as inline style.
 */
import { atLast } from '../../../../common/again.ts';
import type { JarDonor } from '../../../../types/jar.ts';
import { byId } from '../../../shared/lib/dom.ts';
import type { RowPlan } from '../shape/top-layout.ts';
import { coinsOf, datAnh } from './faces.ts';
import { attach } from './rank-row.ts';
import { Ticker } from './ticker.ts';

const TOP_MAU: JarDonor[] = [
  { hang: 1, ten: 'Top 1', avatar: null, giaTri: 1200, soQua: 12 },
  { hang: 2, ten: 'Top 2', avatar: null, giaTri: 650, soQua: 30 },
  { hang: 3, ten: 'Top 3', avatar: null, giaTri: 199, soQua: 5 },
];

function fillSlot(slot: HTMLElement, donor: JarDonor | undefined): void {
  slot.hidden = !donor;
  if (!donor) return;
  const name = slot.querySelector('.hu-top-ten')!;
  // Redraws with the same name do not animate, nor does the first name put into an empty slot.
  if (name.textContent !== donor.ten) {
    const timing = { duration: 650, easing: 'cubic-bezier(0.2, 1.4, 0.4, 1)' };
    if (name.textContent) slot.animate({ transform: ['scale(0.3)', 'none'], opacity: [0, 1] }, timing);
    name.textContent = donor.ten;
  }
  slot.querySelector('.hu-top-xu')!.replaceChildren(...(donor.giaTri > 0 ? coinsOf(donor.giaTri) : []));
  datAnh(slot, donor.avatar, donor.ten);
}

/** The three best donors in the jar, and the ticker under it. */
export class DonorRow {
  private readonly row = byId('hu-top');
  private readonly ticker = new Ticker();
  private readonly editing: boolean;
  private readonly planFor: (rowHeight: number) => RowPlan | null;
  /**
   * Kept while the row is off too, so that turning it on can draw the latest list.
   */
  private donors: readonly JarDonor[] = [];
  private isOn = false;

  /** Without a plan the row stays where the style sheet has it. */
  constructor(editing: boolean, planFor: (rowHeight: number) => RowPlan | null) {
    this.editing = editing;
    this.planFor = planFor;
    // without their pictures the ranks keep the plain round frames
    void atLast(() => attach({ root: this.row }).ready);
    new ResizeObserver(() => this.apTop()).observe(this.row);
  }

  turn(isOn: boolean): void {
    if (isOn === this.isOn) return;
    this.isOn = isOn;
    this.veTop(this.donors);
  }

  veTop(donors: readonly JarDonor[]): void {
    this.donors = donors;
    const isSample = donors.length === 0 && this.editing;
    // Being off outranks everything; samples appear just in the editor, while there are no donors.
    const shown = !this.isOn ? [] : isSample ? TOP_MAU : donors;
    this.ticker.veChay(shown, isSample);
    this.row.hidden = shown.length === 0;
    this.row.classList.toggle('mau', isSample);
    // Slots are matched by their rank rather than by list order, and a rank without a donor hides
    // its slot.
    for (const slot of this.row.querySelectorAll<HTMLElement>('.hu-top-o'))
      fillSlot(
        slot,
        shown.find(({ hang }) => String(hang) === slot.dataset['hang']),
      );
  }

  apTop(): void {
    const { row } = this;
    // A hidden row measures 0, so 176 stands in for its height.
    const plan = this.planFor(row.offsetHeight || 176);
    row.dataset['layout'] = plan?.profile ?? '';
    row.style.cssText = plan ? `top: ${plan.top}px; left: ${plan.left}%; --hu-top-scale: ${plan.scale}` : '';
  }
}
