/*
 * Puts one volume into the rule editor's slider, number and icon together, and offers the icon
 * markup separately for other callers.
 */
import { clampWhole } from '../../../common/numbers.ts';
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';

export const volumeIcon = (volume: number): string => vzlIcon(volume > 0 ? 'volume' : 'mute', 'vzl-icon--xs');

/** Shows the volume of the rule in the editor: slider, number and icon. */
export function setRuleVolume(value: unknown): void {
  // Clamped once up front, so the three displays below cannot disagree.
  const volume = clampWhole(value, 0, 100, 0);
  const slider = byId<HTMLInputElement>('rule-volume');
  slider.value = String(volume);
  // Runs after the value is set, since it is handed just the element.
  vzlVol(slider);
  byId('rule-volume-so').textContent = String(volume);
  byId('rule-volume-icon').innerHTML = volumeIcon(volume);
}
