/*
 * Builds the two number boxes for a sound's fade in and fade out. Typing goes through PanelSaves,
 * which works out the patch after a pause of 400 ms, or earlier when the panel sends what is
 * waiting.
 */
import { clampWhole, FADE_MAX_MS } from '../../../common/numbers.ts';
import type { SoundSlot } from '../../../types/rows.ts';
import { withoutMarks } from '../../shared/lib/counts.ts';
import { el } from '../../shared/lib/dom.ts';
import { field } from '../settings/controls.ts';
import type { PanelSaves } from './panel-saves.ts';

const DELAY_MS = 400;

/** The soft edges of the part that plays. */
export const fadeFields = (tile: SoundSlot, saves: PanelSaves): HTMLElement =>
  el(
    'div',
    { className: 'fades' },
    field('Fade vào (ms)', fadeInput(tile, 'fade_in_ms', saves)),
    field('Fade ra (ms)', fadeInput(tile, 'fade_out_ms', saves)),
  );

function fadeInput(tile: SoundSlot, name: 'fade_in_ms' | 'fade_out_ms', saves: PanelSaves): HTMLInputElement {
  const input = el('input', {
    type: 'number',
    className: 'input input-sm',
    min: '0',
    max: String(FADE_MAX_MS),
    step: '10',
    value: String(tile[name]),
  });
  input.oninput = saves.afterPause(DELAY_MS, () => {
    // Cleaned only after the pause, so a half-typed number is not rewritten under the cursor.
    const fade = clampWhole(withoutMarks(input.value), 0, FADE_MAX_MS, 0);
    input.value = String(fade);
    return { [name]: fade };
  });
  return input;
}
