import type { Clock } from '../../../common/clock.ts';
import { wait, within } from '../../../common/waiting.ts';
import type { TempleEffect } from '../../../types/temple.ts';
import { isGrand } from '../page/figures.ts';

type Ritual = TempleEffect<'nghi-le'>;

export interface VoiceOutput<Recording> {
  sounds(ritual: Ritual): boolean;
  loadVoice(url: string, wish: AbortController): Promise<Recording>;
  /** Settles when the voice has ended. */
  playVoice(recording: Recording): Promise<void>;
}

const MOST_WAITING = 5;
const GRAND_LEAD_IN_MS = 1200;
const SMALL_LEAD_IN_MS = 300;
const PAUSE_CHECK_MS = 400;
const OVERRUN_MS = 2000;

function voiceUrl({ ten, xu, qua, so, thu }: Ritual): string {
  const query = {
    ten: ten || '',
    xu: `${xu || 0}`,
    qua: qua || '',
    so: `${so || 1}`,
    ...(thu && { thu: '1' }),
  };
  return `/chua-overlay/tieng-qua?${new URLSearchParams(query)}`;
}

interface Thanks<Recording> {
  ritual: Ritual;
  url: string;
  leadInMs: number;
  wish: AbortController;
  download?: Promise<Recording | null>;
}

/**
 * The thank-you voices, spoken one after another. Only the next two are fetched: the browser has six connections
 * to the app for all sources in OBS, and the clips need them too.
 */
export class Voices<Recording extends { duration: number }> {
  /** A voice that still loads does not count. */
  dangDoc = false;
  private readonly clock: Clock;
  private readonly output: VoiceOutput<Recording>;
  private readonly isPaused: () => boolean;
  private hangDoc: Thanks<Recording>[] = [];
  /** Its voice still loads, waits for its moment, or speaks. */
  private thanking: Thanks<Recording> | undefined;
  /** A card that was cut plays again, but its giver is thanked once. */
  private readonly asked = new WeakSet<Ritual>();

  constructor(clock: Clock, output: VoiceOutput<Recording>, isPaused: () => boolean) {
    this.clock = clock;
    this.output = output;
    this.isPaused = isPaused;
  }

  docQua(ritual: Ritual): void {
    if (!ritual.doc || !this.output.sounds(ritual) || this.asked.has(ritual)) return;
    this.asked.add(ritual);
    if (this.hangDoc.length >= MOST_WAITING) this.hangDoc.shift()!.wish.abort();
    const leadInMs = isGrand(ritual) ? GRAND_LEAD_IN_MS : SMALL_LEAD_IN_MS;
    this.hangDoc.push({ ritual, url: voiceUrl(ritual), leadInMs, wish: new AbortController() });
    if (this.thanking) this.loadNext();
    else void this.docTiep();
  }

  /** A voice that speaks already is not cut. */
  drop(isDropped: (ritual: Ritual) => boolean): void {
    for (const thanks of [this.thanking, ...this.hangDoc])
      if (thanks && isDropped(thanks.ritual)) thanks.wish.abort();
    this.hangDoc = this.hangDoc.filter(({ wish }) => !wish.signal.aborted);
  }

  private async docTiep(): Promise<void> {
    for (let next = this.loadNext(); next; next = this.loadNext()) {
      this.thanking = next;
      this.hangDoc.shift();
      this.loadNext();
      const recording = await next.download;
      this.dangDoc = Boolean(recording);
      if (recording) await this.speak(recording, next).catch(error => console.warn('[voice]', error));
      this.dangDoc = false;
    }
    this.thanking = undefined;
  }

  private loadNext(): Thanks<Recording> | undefined {
    const next = this.hangDoc[0];
    // The cloud may have no voice to give; the ritual is then silent.
    if (next) next.download ??= this.output.loadVoice(next.url, next.wish).catch(() => null);
    return next;
  }

  private async speak(recording: Recording, { leadInMs, wish }: Thanks<Recording>): Promise<void> {
    await wait(leadInMs, this.clock);
    while (this.isPaused()) await wait(PAUSE_CHECK_MS, this.clock);
    if (wish.signal.aborted) return;
    await within(recording.duration * 1000 + OVERRUN_MS, this.output.playVoice(recording), this.clock);
  }
}
