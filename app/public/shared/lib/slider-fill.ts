import { clamp } from '../../../common/numbers.ts';

/** How far a slider is filled, 0 to 100. A missing, senseless or zero maximum counts as 100. */
export function filledPercent({ value, min, max }: Record<'value' | 'min' | 'max', string>): number {
  const from = Number(min) || 0;
  const to = Number(max) || 100;
  if (to <= from) return 0;
  return clamp(((Number(value) - from) / (to - from)) * 100, 0, 100);
}

/** Repaints a volume slider; call it after setting its value by script, which raises no input event. */
export function vzlVol(slider?: HTMLInputElement | null): void {
  slider?.style.setProperty('--vol-pct', `${filledPercent(slider)}%`);
}
