// Controls of the settings panels of tiles. They show a choice at once and then tell it.
import { COLORS, LABEL_MAX } from '../../../common/tiles.ts';
import type { TileColor } from '../../../types/rows.ts';
import { el, markActive } from '../../shared/lib/dom.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';
import { Deck } from '../page/shared-deck.ts';

/** How long a change may be followed by the next before it is saved. */
export const LABEL_DELAY_MS = 350;
export const VOLUME_DELAY_MS = 250;

/** One control under its name; a click on the name leads to it. */
export const field = (name: string, ...content: HTMLElement[]): HTMLElement =>
  el('label', { className: 'field' }, el('span', {}, name), ...content);

/** A choice of several controls under one name. */
export const fieldGroup = (name: string, ...content: HTMLElement[]): HTMLElement =>
  el('div', { className: 'field' }, el('span', {}, name), ...content);

/** The text of a tile's button; what shows without one is the placeholder. */
export function labelInput(
  label: string | null,
  placeholder: string,
  change: (label: string) => void,
): HTMLInputElement {
  const input = el('input', {
    className: 'input input-sm',
    maxLength: LABEL_MAX,
    value: label ?? '',
    placeholder,
    oninput: () => change(input.value),
  });
  return input;
}

/** Marks one of several buttons as chosen. */
function markChosen(buttons: Iterable<Element>, chosen: Element): void {
  for (const button of buttons) markActive(button, button === chosen);
}

function oneOf<Value extends string>(
  buttons: Map<Value, HTMLButtonElement>,
  chosen: Value,
  choose: (value: Value) => void,
): HTMLButtonElement[] {
  const all = [...buttons.values()];
  markChosen(all, buttons.get(chosen)!);
  for (const [value, button] of buttons)
    button.onclick = () => {
      markChosen(all, button);
      choose(value);
    };
  return all;
}

export function choiceButtons<Value extends string>(
  choices: readonly (readonly [Value, string])[],
  chosen: Value,
  choose: (value: Value) => void,
): HTMLElement {
  const button = (text: string) => el('button', { type: 'button', className: 'seg-btn' }, text);
  const buttons = new Map(choices.map(([value, text]) => [value, button(text)]));
  return el('div', { className: 'seg', attrs: { role: 'group' } }, ...oneOf(buttons, chosen, choose));
}

export function colorSwatches(chosen: TileColor, choose: (color: TileColor) => void): HTMLElement {
  const swatch = (name: TileColor) =>
    el('button', {
      type: 'button',
      className: 'swatch',
      title: name,
      css: { background: Deck.TILE_COLORS[name] },
      attrs: { 'aria-label': name },
    });
  const buttons = new Map(COLORS.map(name => [name, swatch(name)]));
  return el('div', { className: 'swatches', attrs: { role: 'group' } }, ...oneOf(buttons, chosen, choose));
}

interface Slider {
  line: HTMLElement;
  range: HTMLInputElement;
}

/** A slider from 0 to 100 and the line of text that names its value. */
export function slider(
  value: number,
  textOf: (value: number) => string,
  move: (value: number) => void,
): Slider {
  const line = el('span', { className: 'label' }, textOf(value));
  const range = el('input', {
    type: 'range',
    className: 'vol-range',
    min: '0',
    max: '100',
    step: '1',
    valueAsNumber: value,
    attrs: { 'aria-label': textOf(value) },
    oninput: () => {
      line.textContent = textOf(range.valueAsNumber);
      range.setAttribute('aria-label', line.textContent);
      move(range.valueAsNumber);
    },
  });
  vzlVol(range);
  return { line, range };
}

export const volumeSlider = (volume: number, move: (volume: number) => void): Slider =>
  slider(volume, value => `Âm lượng: ${value}%`, move);
