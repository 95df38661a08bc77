import { setText } from './dom.ts';
import { formatNumber } from './vietnamese.ts';

export interface CountUpOptions {
  durationMs: number;
  /** Is given whole numbers; "12.450" when left out. */
  format?: (value: number) => string;
}

/** A number on the page that runs to each new value and slows down towards it. Nothing runs at rest. */
export class CountUp {
  /** The value last given, wherever the running number stands; null before the first. */
  value: number | null = null;
  private readonly element: Element;
  private readonly options: CountUpOptions;
  private frame = 0;

  constructor(element: Element, options: CountUpOptions) {
    this.element = element;
    this.options = options;
  }

  /** Shows a value at once. */
  set(value: number): void {
    this.stop();
    this.value = value;
    this.write(value);
  }

  /** Counts from the value last given; the very first value is shown at once. */
  to(value: number, from = this.value): void {
    if (value === this.value && from === value) return;
    this.set(value);
    if (from === null || from === value) return;
    const start = performance.now();
    const step = () => {
      const part = Math.min(1, (performance.now() - start) / this.options.durationMs);
      this.write(from + (value - from) * (1 - (1 - part) ** 3));
      if (part < 1) this.frame = requestAnimationFrame(step);
    };
    step();
  }

  /** For an element that leaves the page. */
  stop(): void {
    cancelAnimationFrame(this.frame);
  }

  private write(value: number): void {
    const text = (this.options.format ?? formatNumber)(Math.round(value));
    setText(this.element, text);
  }
}
