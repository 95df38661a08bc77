import { Announced } from '../announced.ts';
import { callApiOrThrow } from '../api.ts';
import { ChangedFields } from '../changed-fields.ts';

/**
 * Where blocks stand, edited on this page and kept by the server: a save carries what was changed here, and the reply
 * brings back the whole. An answer that left the server before the newest edit never replaces it.
 */
export class StoredPlacement<Value extends object> {
  /** null until the first answer. */
  value: Value | null = null;
  onChange: (() => void) | undefined;
  private readonly route: string;
  private readonly field: string;
  private readonly changed = new ChangedFields<Value>();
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
      if (stored && this.value === stored) this.changed.agree(stored);
    };
  }

  async save(): Promise<void> {
    if (!this.value) return;
    const take = this.expectAnswer();
    const changes = this.changed.in(this.value);
    const request = { body: { [this.field]: changes }, fallback: 'Chưa lưu được vị trí.' };
    take(
      await this.changed.send(changes, () => callApiOrThrow<Record<string, unknown>>(this.route, request)),
    );
  }
}
