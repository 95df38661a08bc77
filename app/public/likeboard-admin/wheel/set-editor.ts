// The card "Cài đặt nội dung": the 18 sets, and the title and slots of the open one.
import { filledSlots, GIOI_HAN, LONGEST_SET_TEXT, setNumbered } from '../../../common/wheel/sets.ts';
import type { WheelConfig, WheelPatch, WheelSlotSet } from '../../../types/wheel.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { setField } from '../../shared/lib/touched.ts';
import { markChosen } from '../frame/controls.ts';
import { askForSlots } from './bulk-edit.ts';
import type { WheelStore } from './store.ts';

const TYPING_PAUSE_MS = 400;

export class SetEditor {
  private readonly store: WheelStore;
  private readonly title = byId<HTMLInputElement>('vq-tieu-de');
  private readonly slots = Array.from({ length: GIOI_HAN.TOI_DA_O }, () =>
    el('input', { className: 'input input-sm', maxLength: LONGEST_SET_TEXT }),
  );
  private readonly buttons = Array.from({ length: GIOI_HAN.SO_CAU_HINH }, (_, index) =>
    el(
      'button',
      { type: 'button', className: 'seg-btn', onclick: () => this.open(index + 1) },
      `${index + 1}`,
    ),
  );
  /** The set that the fields show; 0 before the first state. */
  private shown = 0;
  /** Texts that are not sent yet, with the set that they were typed into. */
  private typed: (WheelSlotSet & { bo: number }) | undefined;
  /**
   * Runs `flush`, which sends whatever `typed` holds by then. If the texts have already gone out
   * with a click on another set, `typed` is empty and the late call does nothing.
   */
  private readonly sendLater = afterPause(TYPING_PAUSE_MS, () => this.flush());

  constructor(store: WheelStore) {
    this.store = store;
    byId('vq-bo').append(...this.buttons);
    byId('vq-o').append(
      ...this.slots.map((field, index) => el('label', {}, el('b', {}, `${index + 1}`), field)),
    );
    for (const field of [this.title, ...this.slots]) field.oninput = () => this.noteTyping();
    byId('vq-hang-loat').onclick = () => this.editInBulk();
  }

  /**
   * Takes over a state from the store. Texts still waiting for a set other than the one now open
   * are sent at the end. The fields have been refilled by then, but `typed` holds its own copies
   * and set number, so nothing is mixed up.
   */
  draw(config: WheelConfig): void {
    const number = config.cauHinhDang;
    for (const [index, button] of this.buttons.entries()) {
      markChosen(button, index + 1 === number);
      button.classList.toggle('co', filledSlots(setNumbered(config, index + 1)).length > 0);
    }
    // Compared before `shown` is overwritten. For the same set the values go through `setField`;
    // for a different one they replace the fields outright.
    const isSameSet = number === this.shown;
    this.shown = number;
    // Unsent typing for this very set wins over the incoming state, so the fields stay as they
    // are. The buttons above are already up to date.
    if (this.typed?.bo === number) return;
    const { tieuDe, o } = setNumbered(config, number);
    const show = (field: HTMLInputElement, value: string) =>
      isSameSet ? setField(field, value) : Object.assign(field, { value });
    show(this.title, tieuDe);
    for (const [index, field] of this.slots.entries()) show(field, o[index] ?? '');
    // Another window has opened another set.
    this.flush();
  }

  flush(): void {
    if (this.typed) this.send({});
  }

  private send(patch: WheelPatch): void {
    // `typed` is emptied before the store is called, so a `flush` reached from within that call
    // cannot send the same texts twice.
    const { typed } = this;
    this.typed = undefined;
    this.store.luu({ ...typed, ...patch });
  }

  /**
   * Unsent texts travel in the same patch as the new number: typing in set 2 and clicking 5 sends
   * `bo: 2` with its texts and `cauHinhDang: 5`.
   */
  private open(cauHinhDang: number): void {
    this.send({ cauHinhDang });
  }

  private fields() {
    return { bo: this.shown, tieuDe: this.title.value, o: this.slots.map(field => field.value) };
  }

  private noteTyping(): void {
    // Before the first state there is no set number to file the texts under.
    if (!this.shown) return;
    this.typed = this.fields();
    this.sendLater();
  }

  private async editInBulk(): Promise<void> {
    if (!this.shown) return;
    this.flush();
    // Read before the wait, so the answer goes to the set that was open when the question was
    // asked, even if `draw` has shown another since.
    const set = this.fields();
    const o = await askForSlots(set.o);
    if (o) this.send({ ...set, o });
  }
}
