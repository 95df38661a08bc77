import { Announced } from '../announced.ts';
import { callApiOrThrow } from '../api.ts';

/**
 * Where blocks stand, edited on this page and kept by the server: the whole object goes out with every save,
 * and the reply brings it back cleaned. An answer that left the server before the newest edit never replaces it.
 */
export class StoredPlacement<Value extends object> {
  /** null until the first answer. */
  value: Value | null = null;
  onChange: (() => void) | undefined;
  private readonly route: string;
  private readonly field: string;
  private readonly news = new Announced<Value>(value => {
    this.value = value;
    this.onChange?.();
  });

  /** `field` is its name in requests and replies. */
  constructor(route: string, field: string) {
    this.route = route;
    this.field = field;
  }

  edit(value: Value): void {
    this.news.hear(value);
  }

  /** Call it before asking the server; hand the answer to what it gives. */
  expectAnswer(): (reply: Record<string, unknown>) => void {
    const take = this.news.ask();
    return reply => {
      const stored = reply[this.field] as Value | undefined;
      if (stored) take(stored);
    };
  }

  async save(): Promise<void> {
    const take = this.expectAnswer();
    const body = { [this.field]: this.value };
    take(await callApiOrThrow(this.route, { body, fallback: 'Chưa lưu được vị trí.' }));
  }
}
