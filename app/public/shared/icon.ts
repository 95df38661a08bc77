// Icons of the shared sprite, and the filled part of volume sliders.
import { vzlIcon } from './lib/icon-markup.ts';
import { filledPercent } from './lib/slider-fill.ts';

const paint: typeof globalThis.vzlVol = el => {
  el?.style.setProperty('--vol-pct', `${filledPercent(el)}%`);
};

function paintAll(): void {
  for (const slider of document.querySelectorAll<HTMLInputElement>('.vol-range')) paint(slider);
}

globalThis.vzlIcon = vzlIcon;
globalThis.vzlVol = paint;

document.addEventListener(
  'input',
  ({ target }) => {
    if (target instanceof HTMLInputElement && target.classList.contains('vol-range')) paint(target);
  },
  true,
);
if (document.readyState === 'loading')
  document.addEventListener('DOMContentLoaded', paintAll, { once: true });
else paintAll();
