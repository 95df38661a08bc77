import { vzlVol } from '../slider-fill.ts';
import { field } from './page.ts';

export interface SliderActions {
  onMove?(percent: number): void;
  onRelease(percent: number): unknown;
}

/** A slider in per cent with its read-out; gives the way to show a value. */
export function percentSlider(id: string, { onMove, onRelease }: SliderActions): (percent: number) => void {
  const slider = field(id);
  const show = (percent: number) => {
    slider.value = String(percent);
    slider.nextElementSibling!.textContent = `${Math.round(percent)}%`;
    vzlVol(slider);
  };
  slider.oninput = () => {
    show(slider.valueAsNumber);
    onMove?.(slider.valueAsNumber);
  };
  slider.onchange = () => onRelease(slider.valueAsNumber);
  show(slider.valueAsNumber);
  return show;
}
