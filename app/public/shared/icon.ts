// Icons of the shared sprite, and the filled part of volume sliders.
import { vzlIcon } from './lib/icon-markup.ts';
import { vzlVol } from './lib/slider-fill.ts';

function paintAll(): void {
  for (const slider of document.querySelectorAll<HTMLInputElement>('.vol-range')) vzlVol(slider);
}

globalThis.vzlIcon = vzlIcon;
globalThis.vzlVol = vzlVol;

document.addEventListener(
  'input',
  ({ target }) => {
    if (target instanceof HTMLInputElement && target.classList.contains('vol-range')) vzlVol(target);
  },
  true,
);
if (document.readyState === 'loading')
  document.addEventListener('DOMContentLoaded', paintAll, { once: true });
else paintAll();
