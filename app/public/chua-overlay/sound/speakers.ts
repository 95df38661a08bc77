// Every sound of the page passes here. A sound that fails is left out; the picture goes on.
import { within } from '../../../common/waiting.ts';
import type { TempleEffect } from '../../../types/temple.ts';
import { gainInto, isKnock, loadCue, loadRecording } from '../../shared/lib/media/temple-cues.ts';
import type { PageState } from '../page/state.ts';
import { boom } from './boom.ts';
import { cuesOf } from './cues.ts';
import type { VoiceOutput } from './voices.ts';

const RESUME_LIMIT_MS = 600;
const LEAD_SECONDS = 0.05;
const LEVELS = { knock: 0.75, bell: 0.85, fish: 0.4 };

type Sounding = { amThanh: boolean };

/**
 * Effects and knocks go through `whenRunning`, which checks that sound is wanted and the audio
 * clock runs, and turns a failure into a warning. Their callers do not wait. Voices are awaited
 * instead, so their failures reach the caller. All of them share one audio context.
 */
export class Speakers implements VoiceOutput<AudioBuffer> {
  private readonly state: PageState;
  private readonly tatTieng: boolean;
  private ctx: AudioContext | undefined;
  private amMoLuc = Number.NEGATIVE_INFINITY;

  constructor(state: PageState, tatTieng: boolean) {
    this.state = state;
    this.tatTieng = tatTieng;
  }

  sounds({ amThanh }: Sounding): boolean {
    return amThanh && !this.tatTieng;
  }

  /** The sound of a big effect. */
  phatAm(effect: TempleEffect): void {
    this.whenRunning(effect, async context => {
      const volume = this.state.am('hieuUng');
      if (effect.loai === 'tao-nghiep') return boom(gainInto(context.destination, volume), effect.bac);
      const cues = cuesOf(effect);
      // All recordings are loaded before the start time is read, so a slow download delays the
      // whole sound but leaves the gaps between its cues alone. At audio time 12, a cue at 0.3
      // starts at 12.35.
      const recordings = await Promise.all(cues.map(([name]) => loadCue(name, context)));
      const start = context.currentTime + LEAD_SECONDS;
      for (const [index, [name, at]] of cues.entries()) {
        const recording = recordings[index];
        // A cue whose recording is missing is skipped and the others keep their times.
        if (recording) this.start(recording, volume * LEVELS[isKnock(name) ? 'knock' : 'bell'], start + at);
      }
    });
  }

  /** The wooden fish, unless it was heard less than this long ago. */
  phatMo(cause: Sounding, gapMs: number): void {
    const now = this.state.clock.steady();
    if (!this.sounds(cause) || now - this.amMoLuc <= gapMs) return;
    // Set before the recording is loaded, so knocks that arrive during the loading are held back
    // too.
    this.amMoLuc = now;
    this.knock(cause);
  }

  knock(cause: Sounding): void {
    this.whenRunning(cause, async context => {
      const recording = await loadCue('mo-nhe', context);
      if (recording) this.start(recording, LEVELS.fish * this.state.am('mo'));
    });
  }

  async loadVoice(url: string, wish: AbortController): Promise<AudioBuffer> {
    return loadRecording(this.context, url, wish, 'no-store');
  }

  async playVoice(recording: AudioBuffer): Promise<void> {
    // Returns at once when sound is not permitted, so the caller does not wait for an end that
    // would never come.
    if (!(await this.isRunning())) return;
    const source = this.start(recording, this.state.am('giong'));
    await new Promise(resolve => source.addEventListener('ended', resolve));
  }

  private get context(): AudioContext {
    // Made at first use and then kept.
    this.ctx ??= new AudioContext();
    return this.ctx;
  }

  /** Without permission to sound the audio clock stands still, and what is scheduled would pile up. */
  private async isRunning(): Promise<boolean> {
    const { context } = this;
    // The wait for permission is limited to 600 ms; the state afterwards decides, whether or not
    // the resume has settled.
    if (context.state !== 'running') await within(RESUME_LIMIT_MS, context.resume());
    return context.state === 'running';
  }

  private whenRunning(cause: Sounding, play: (context: AudioContext) => Promise<void>): void {
    if (!this.sounds(cause)) return;
    this.isRunning()
      .then(isRunning => (isRunning ? play(this.context) : undefined))
      .catch(error => console.warn('[sound]', error));
  }

  private start(buffer: AudioBuffer, level: number, at = 0): AudioBufferSourceNode {
    const source = new AudioBufferSourceNode(this.context, { buffer });
    source.connect(gainInto(this.context.destination, level));
    // A start time of 0 lies in the past of the audio clock, which means at once.
    source.start(at);
    return source;
  }
}
