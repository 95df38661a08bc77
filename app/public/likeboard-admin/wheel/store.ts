import type { WheelConfig, WheelPatch } from '../../../types/wheel.ts';
import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { saveOnNewest } from '../../shared/lib/save-on-newest.ts';

const ANSWER_LIMIT_MS = 10_000;

export const postToWheel = <Data>(path: string, body: object, fallback: string) =>
  callApi<Data>(`/api/vong-quay/${path}`, {
    body,
    fallback,
    signal: AbortSignal.timeout(ANSWER_LIMIT_MS),
  });

/** A change of the rules is a function of those that are there when it goes out. */
type Change = WheelPatch | ((config: WheelConfig) => WheelPatch);

function withChange(config: WheelConfig, change: Change): WheelConfig {
  const { bo, tieuDe = '', o = [], ...fields } = typeof change === 'function' ? change(config) : change;
  const cauHinh = config.cauHinh.map((set, index) => (index + 1 === bo ? { tieuDe, o } : set));
  return { ...config, cauHinh, ...fields };
}

/** The wheel's configuration with the changes that are under way, so that a quick second one keeps the first. */
export class WheelStore {
  /** Settles when every change so far is answered. They go out one by one, and so arrive in their order. */
  saved: Promise<void> = Promise.resolve();
  private stored: WheelConfig | undefined;
  private readonly unanswered: Change[] = [];
  /** What was broadcast since the latest request went out. */
  private heard: Set<string> | undefined;
  private readonly onChange: () => void;

  constructor(onChange: () => void) {
    this.onChange = onChange;
  }

  get config(): WheelConfig | undefined {
    return this.stored && this.unanswered.reduce(withChange, this.stored);
  }

  take(config: WheelConfig): void {
    this.stored = config;
    this.heard?.add(JSON.stringify(config));
    this.onChange();
  }

  luu(change: Change): void {
    this.unanswered.push(change);
    this.saved = this.saved.then(() => this.send(change));
    this.onChange();
  }

  private async send(change: Change): Promise<void> {
    this.heard = new Set();
    const reply = await saveOnNewest('/api/vong-quay', this.stored ?? null, change);
    if (!reply?.ok) thongBao('Không lưu được cài đặt vòng quay', 'loi');
    // The answer may overtake its broadcast, or come after a newer one.
    else if (!this.heard.has(JSON.stringify(reply.data))) this.stored = reply.data;
    this.heard = undefined;
    this.unanswered.shift();
    this.onChange();
  }
}
