// How large the tiles of a grid are, as the user of this window likes them.
import { clamp } from '../../../common/numbers.ts';
import { el } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';

const START = 76;
const SMALLEST = 44;
const LARGEST = 150;
const STEP = 8;

/** What a grid's style is given for tiles of this size. */
export function tileMeasures(wanted: number): { size: number; font: number; gap: number } {
  const size = clamp(Math.round(wanted), SMALLEST, LARGEST);
  return { size, font: clamp(Math.round(size / 5.5), 9, 18), gap: size < 60 ? 4 : 6 };
}

/** Adds the size control of a grid to its heading. */
export function dungBoChinhCo(grid: HTMLElement, heading: HTMLElement, label: string, key: string): void {
  // The slider knows only every second size.
  let current = START;
  const apply = (wanted: number) => {
    const { size, font, gap } = tileMeasures(wanted);
    current = size;
    grid.style.setProperty('--tile', `${size}px`);
    grid.style.setProperty('--tile-font', `${font}px`);
    grid.style.setProperty('--tile-gap', `${gap}px`);
    slider.valueAsNumber = size;
    vzlVol(slider);
    remember(key, String(size));
  };
  const button = (icon: string, title: string, step: number) =>
    el(
      'button',
      {
        type: 'button',
        className: 'btn btn-ghost btn-sm btn-icon',
        title,
        attrs: { 'aria-label': title },
        onclick: () => apply(current + step),
      },
      iconNode(icon, 'vzl-icon--xs'),
    );
  const slider = el('input', {
    type: 'range',
    className: 'vol-range',
    min: String(SMALLEST),
    max: String(LARGEST),
    step: '2',
    title: label,
    attrs: { 'aria-label': label },
    oninput: () => apply(slider.valueAsNumber),
  });
  heading.append(
    el(
      'div',
      { className: 'pad-co', attrs: { role: 'group', 'aria-label': label, 'data-every-click': '' } },
      button('minus', 'Ô nhỏ lại', -STEP),
      slider,
      button('plus', 'Ô to lên', STEP),
    ),
  );
  apply(Number(recall(key)) || START);
}
