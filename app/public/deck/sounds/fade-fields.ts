import { clampWhole, FADE_MAX_MS } from '../../../common/numbers.ts';
import type { SoundSlot } from '../../../types/rows.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { el } from '../../shared/lib/dom.ts';
import { field } from '../settings/controls.ts';
import type { SoundPatch } from './model.ts';

const DELAY_MS = 400;

/** The soft edges of the part that plays. */
export const fadeFields = (tile: SoundSlot, save: (patch: SoundPatch) => void): HTMLElement =>
  el(
    'div',
    { className: 'fades' },
    field(
      'Fade vào (ms)',
      fadeInput(tile.fade_in_ms, fade_in_ms => save({ fade_in_ms })),
    ),
    field(
      'Fade ra (ms)',
      fadeInput(tile.fade_out_ms, fade_out_ms => save({ fade_out_ms })),
    ),
  );

function fadeInput(fadeMs: number, change: (fadeMs: number) => void): HTMLInputElement {
  const input = el('input', {
    type: 'number',
    className: 'input input-sm',
    min: '0',
    max: String(FADE_MAX_MS),
    step: '10',
    value: String(fadeMs),
  });
  input.oninput = afterPause(DELAY_MS, () => {
    const fade = clampWhole(input.valueAsNumber, 0, FADE_MAX_MS, 0);
    input.value = String(fade);
    change(fade);
  });
  return input;
}
