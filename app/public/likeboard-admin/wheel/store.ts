import type { WheelConfig, WheelPatch } from '../../../types/wheel.ts';
import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

const ANSWER_LIMIT_MS = 10_000;

export const postToWheel = <Data>(path: string, body: object, fallback: string) =>
  callApi<Data>(`/api/vong-quay/${path}`, {
    body,
    fallback,
    keepalive: true,
    signal: AbortSignal.timeout(ANSWER_LIMIT_MS),
  });

function withPatch(config: WheelConfig, { bo, tieuDe = '', o = [], ...fields }: WheelPatch): WheelConfig {
  const cauHinh = config.cauHinh.map((set, index) => (index + 1 === bo ? { tieuDe, o } : set));
  return { ...config, cauHinh, ...fields };
}

/** The wheel's configuration with the changes that are under way, so that a quick second one keeps the first. */
export class WheelStore {
  /** Settles when every change so far is answered. They go out one by one, and so arrive in their order. */
  saved: Promise<void> = Promise.resolve();
  private stored: WheelConfig | undefined;
  private readonly unanswered: WheelPatch[] = [];
  /** What was broadcast since the latest request went out. */
  private heard: Set<string> | undefined;
  private readonly onChange: () => void;

  constructor(onChange: () => void) {
    this.onChange = onChange;
  }

  get config(): WheelConfig | undefined {
    return this.stored && this.unanswered.reduce(withPatch, this.stored);
  }

  take(config: WheelConfig): void {
    this.stored = config;
    this.heard?.add(JSON.stringify(config));
    this.onChange();
  }

  luu(patch: WheelPatch): void {
    this.unanswered.push(patch);
    this.saved = this.saved.then(() => this.send(patch));
    this.onChange();
  }

  private async send(patch: WheelPatch): Promise<void> {
    const failure = 'Không lưu được cài đặt vòng quay';
    this.heard = new Set();
    const { ok, data } = await postToWheel<WheelConfig>('config', patch, failure);
    if (!ok) thongBao(failure, 'loi');
    // The answer may overtake its broadcast, or come after a newer one.
    else if (!this.heard.has(JSON.stringify(data))) this.stored = data;
    this.heard = undefined;
    this.unanswered.shift();
    this.onChange();
  }
}
