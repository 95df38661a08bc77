// The controls of one card's editor. Each is bound to a field, built once and brought up to date in place.
import { CARD_SIZE, TEXT_LENGTHS } from '../../../common/honour/cards.ts';
import type { HonourCard } from '../../../types/honour.ts';
import { boundField, markChosen } from '../../likeboard-admin/frame/controls.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';
import { whenUntouched } from '../../shared/lib/touched.ts';
import type { CardPatch } from './store.ts';

const TYPING_PAUSE_MS = 500;
const SIZE_STEP = 5;

type Choices<Field extends keyof CardPatch> = [value: NonNullable<CardPatch[Field]>, words: string][];

/**
 * Each builder method returns a finished element and adds a function to draws that carries the
 * card's value into it. A control without such a function would not follow later states.
 */
export class CardFields {
  private readonly save: (patch: CardPatch) => Promise<void>;
  private readonly draws: ((card: HonourCard) => void)[] = [];

  constructor(save: (patch: CardPatch) => Promise<void>) {
    this.save = save;
  }

  draw(card: HonourCard): void {
    for (const draw of this.draws) draw(card);
  }

  /**
   * Returns the element it was given, so it can wrap a row or a control right where that is
   * placed. Hiding does not stop the controls inside from being updated.
   */
  only(isShown: (card: HonourCard) => boolean, element: HTMLElement): HTMLElement {
    this.draws.push(card => element.toggleAttribute('hidden', !isShown(card)));
    return element;
  }

  /**
   * One name serves as the card's field, the key of the patch and the key of the length limit, so
   * a new text field needs an entry in TEXT_LENGTHS.
   */
  text(name: Exclude<keyof typeof TEXT_LENGTHS, 'id'>, ariaLabel: string, placeholder = ''): HTMLElement {
    const maxLength = TEXT_LENGTHS[name];
    const field = el('input', {
      className: 'input input-sm',
      name,
      ariaLabel,
      placeholder,
      maxLength,
      autocomplete: 'off',
    });
    const show = boundField(field, text => this.save({ [name]: text }), TYPING_PAUSE_MS);
    this.draws.push(card => show(card[name], card.id));
    return field;
  }

  list<Field extends 'nguon' | 'hang' | 'duoi'>(
    name: Field,
    ariaLabel: string,
    choices: Choices<Field>,
  ): HTMLElement {
    const options = choices.map(([value, words]) => el('option', { value: String(value) }, words));
    const field = el('select', { className: 'input input-sm', name, ariaLabel }, ...options);
    // Taken from choices and not from the option, whose value is a string: choosing "Top 2" saves
    // the number 2, not "2".
    field.onchange = () => this.save({ [name]: choices[field.selectedIndex]?.[0] });
    // States keep coming while the panel is in use, so the redraw goes through whenUntouched
    // instead of pulling back a choice the user is making.
    this.draws.push(card =>
      whenUntouched(field, () => {
        field.value = String(card[name]);
      }),
    );
    return field;
  }

  /** The first choice is also what a card without the field has. */
  buttons<Field extends 'cheDo' | 'boCuc' | 'kieuKhung'>(name: Field, choices: Choices<Field>): HTMLElement {
    const buttons = choices.map(([value, words], index) => {
      const button = el('button', { type: 'button', className: 'seg-btn' }, words);
      button.onclick = () => this.save({ [name]: value });
      // A card without kieuKhung marks the button at index 0; once the field is set, only the
      // button with an equal value is marked.
      this.draws.push(card => markChosen(button, card[name] ? card[name] === value : index === 0));
      return button;
    });
    return el('div', { className: 'seg' }, ...buttons);
  }

  size(): HTMLElement {
    const limits = { min: String(CARD_SIZE.min), max: String(CARD_SIZE.max), step: String(SIZE_STEP) };
    const slider = el('input', {
      type: 'range',
      className: 'vol-range',
      name: 'co',
      ariaLabel: 'Cỡ',
      ...limits,
    });
    const figure = el('output');
    // Setting value from a script fires no input event, so the figure and the slider's fill have
    // to be brought along here.
    const show = (size: number) => {
      slider.value = String(size);
      setText(figure, `${size}%`);
      vzlVol(slider);
    };
    let stored: number = CARD_SIZE.usual;
    // Dragging only moves the display; the change event saves once the user has settled on a size.
    slider.oninput = () => show(slider.valueAsNumber);
    slider.onchange = () => {
      // Noted before the request, so a redraw that runs meanwhile shows the chosen size and not
      // the previous one.
      stored = slider.valueAsNumber;
      void this.save({ co: stored });
    };
    this.draws.push(card => {
      // Recorded even while the slider is in use. The callback reads stored when it runs, so it
      // shows the newest size.
      stored = card.co;
      whenUntouched(slider, () => show(stored));
    });
    return el('div', { className: 'vd-co' }, slider, figure);
  }
}
