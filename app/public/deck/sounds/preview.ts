import { el } from '../../shared/lib/dom.ts';
import { PlayingSound } from '../../shared/lib/media/playing-sound.ts';
import type { SoundSegment } from '../../shared/lib/media/sound-segment.ts';

/** A shorter piece would be over before it is heard. */
const SHORTEST_MS = 200;
const TAIL_MS = 60;

/** Plays a segment on this machine's speakers, by a button that starts and stops it. */
export class Preview {
  readonly button = el('button', { type: 'button', className: 'btn btn-sm' });
  private readonly url: string;
  private sound: PlayingSound | null = null;

  constructor(url: string) {
    this.url = url;
    this.show(null);
  }

  toggle(segment: SoundSegment, volume: number): void {
    if (this.sound) this.stop();
    else this.play(segment, volume);
  }

  stop(): void {
    this.sound?.stop(0);
    this.show(null);
  }

  /** An end that is not after the start is not known: the sound then runs to the end of its file. */
  private play({ start, end }: SoundSegment, volume: number): void {
    const endMs = end > start ? start + Math.max(SHORTEST_MS, end - start) + TAIL_MS : null;
    const part = { startMs: start, endMs, fadeInMs: 0, fadeOutMs: 0, lap: false };
    const host = { masterLevel: () => 1, onLength: () => {}, onFinish: () => this.stop() };
    this.show(new PlayingSound({ soundUrl: this.url, volume, ...part }, host));
  }

  private show(sound: PlayingSound | null): void {
    this.sound = sound;
    this.button.textContent = sound ? '⏹ Dừng' : '▶ Nghe thử';
  }
}
