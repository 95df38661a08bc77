import type { Clock } from '../../../common/clock.ts';
import { wait, within } from '../../../common/waiting.ts';
import type { TempleEffect } from '../../../types/temple.ts';
import { isGrand } from '../page/figures.ts';

type Ritual = TempleEffect<'nghi-le'>;

export interface VoiceOutput<Recording> {
  sounds(ritual: Ritual): boolean;
  loadVoice(url: string): Promise<Recording>;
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

/** The thank-you voices: each is fetched when asked for, and spoken when those before it have ended. */
export class Voices<Recording extends { duration: number }> {
  dangDoc = false;
  private readonly clock: Clock;
  private readonly output: VoiceOutput<Recording>;
  private readonly isPaused: () => boolean;
  private readonly hangDoc: { download: Promise<Recording | null>; leadInMs: number }[] = [];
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
    // The cloud may have no voice to give; the ritual is then silent.
    const download = this.output.loadVoice(voiceUrl(ritual)).catch(() => null);
    if (this.hangDoc.length >= MOST_WAITING) this.hangDoc.shift();
    this.hangDoc.push({ download, leadInMs: isGrand(ritual) ? GRAND_LEAD_IN_MS : SMALL_LEAD_IN_MS });
    if (!this.dangDoc) void this.docTiep();
  }

  private async docTiep(): Promise<void> {
    this.dangDoc = true;
    for (let entry = this.hangDoc.shift(); entry; entry = this.hangDoc.shift()) {
      const recording = await entry.download;
      if (recording)
        await this.speak(recording, entry.leadInMs).catch(error => console.warn('[voice]', error));
    }
    this.dangDoc = false;
  }

  private async speak(recording: Recording, leadInMs: number): Promise<void> {
    await wait(leadInMs, this.clock);
    while (this.isPaused()) await wait(PAUSE_CHECK_MS, this.clock);
    await within(recording.duration * 1000 + OVERRUN_MS, this.output.playVoice(recording), this.clock);
  }
}
