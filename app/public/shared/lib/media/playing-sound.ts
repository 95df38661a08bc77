// One sound on air: a trimmed piece of a file with soft edges, once or in a loop.
import { clamp } from '../../../../common/numbers.ts';
import type { PlaySoundMessage } from '../../../../types/playback.ts';
import { Pace } from './pace.ts';
import { releaseMedia } from './release-media.ts';
import { steadyTicks } from './steady-ticks.ts';

/** An end this close is taken as reached. */
const END_TOLERANCE_S = 0.02;
/** A sound that waits longer for its file, in a page that nobody sees, is given up. */
const UNSEEN_START_MS = 8000;
/** One that has waited for this long comes too late once the page is seen. */
const LATE_START_MS = 1000;

const limit = (factor: number): number => clamp(factor, 0, 1);
const toSeconds = (ms: unknown): number => Math.max(0, Number(ms) || 0) / 1000;

/** What plays, as far as the player must know it. */
export interface SoundCue extends Omit<PlaySoundMessage, 'playId' | 'slotId' | 'masterVolume' | 'waitsOn'> {
  /** It is not given up in a page that nobody sees yet. */
  waits?: boolean;
}

export interface SoundHost {
  /** 0 to 1. */
  masterLevel(): number;
  /** Seconds until the sound ends by itself, or one round of a loop; again when it has fallen behind. */
  onLength(seconds: number): void;
  /** The sound is over. As a failure it never came to play, or broke off. */
  onFinish(isFailure: boolean): void;
}

export class PlayingSound {
  readonly fadeOutMs: number;
  private readonly audio: HTMLAudioElement;
  private readonly host: SoundHost;
  private readonly own: number;
  private readonly isLoop: boolean;
  private readonly fadeIn: number;
  private readonly fadeOut: number;
  private start: number;
  /** Infinity until it is known, and for good when the file does not tell its length. */
  private end = Number.POSITIVE_INFINITY;
  paused = false;
  /** The soft edges of the piece, and the ramps of stop, pause and resume. */
  private edge: number;
  private hand = 1;
  private stopEdges = () => {};
  private stopHand = () => {};
  private endTimer = 0;
  private readonly pace = new Pace();
  private readonly handlers = new AbortController();

  constructor(message: SoundCue, host: SoundHost) {
    this.host = host;
    this.own = limit(message.volume / 100);
    this.isLoop = message.lap;
    this.start = toSeconds(message.startMs);
    this.fadeIn = toSeconds(message.fadeInMs);
    this.fadeOut = toSeconds(message.fadeOutMs);
    this.fadeOutMs = Math.round(this.fadeOut * 1000);
    this.edge = this.fadeIn > 0 ? 0 : 1;
    this.audio = new Audio();
    this.listen(toSeconds(message.endMs));
    this.audio.preload = 'auto';
    this.audio.src = message.soundUrl;
    this.applyVolume();
    this.play();
    if (document.hidden && !message.waits) this.watchStart();
  }

  get secondsLeft(): number | null {
    const left = this.end - this.audio.currentTime;
    return Number.isFinite(left) ? left : null;
  }

  /** What the browser holds against the file; null also when it only refused to start. */
  get error(): MediaError | null {
    return this.audio.error;
  }

  applyVolume(): void {
    this.audio.volume = limit(this.own * this.host.masterLevel() * this.edge * this.hand);
  }

  pause(fadeMs: number): void {
    if (this.paused) return;
    this.paused = true;
    clearTimeout(this.endTimer);
    this.rampHand(0, fadeMs, () => {
      this.audio.pause();
      this.stopEdges();
    });
  }

  resume(fadeMs: number): void {
    if (!this.paused) return;
    this.paused = false;
    this.startEdges();
    this.rampHand(1, fadeMs);
    if (this.audio.ended) {
      this.onEnd(); // it ran out while it faded
      return;
    }
    this.play();
    this.watchEnd(this.end - this.audio.currentTime);
  }

  /** Silences the sound for good; nothing is reported any more. */
  stop(fadeMs: number): void {
    clearTimeout(this.endTimer);
    this.handlers.abort();
    const { paused, readyState } = this.audio;
    if (fadeMs > 0 && !paused && readyState > 0) this.rampHand(0, fadeMs, () => this.release());
    else this.release();
  }

  private listen(wantedEnd: number): void {
    const { signal } = this.handlers;
    const on = (event: keyof HTMLMediaElementEventMap, handler: () => void) =>
      this.audio.addEventListener(event, handler, { signal });
    on('loadedmetadata', () => this.onMetadata(wantedEnd));
    on('timeupdate', () => this.onProgress());
    on('ended', () => this.onEnd());
    on('error', () => this.host.onFinish(true));
  }

  private onProgress(): void {
    const left = this.end - this.audio.currentTime;
    if (left <= 0) this.onEnd();
    else if (this.pace.isBehind(left)) this.watchEnd(left);
  }

  private play(): void {
    this.audio.play().catch((error: unknown) => {
      // Our own pause or stop also breaks off a start that is under way; only a refusal ends the sound.
      const isRefusal = !(error instanceof DOMException && error.name === 'AbortError');
      if (isRefusal && !this.handlers.signal.aborted) this.host.onFinish(true);
    });
  }

  /** A browser may load nothing in a hidden page: all that it was to play would start at once as somebody looks. */
  private watchStart(): void {
    const { signal } = this.handlers;
    const askedAt = performance.now();
    const giveUp = () => {
      if (this.audio.readyState === 0 && !signal.aborted) this.host.onFinish(true);
    };
    const look = () => performance.now() - askedAt > LATE_START_MS && giveUp();
    document.addEventListener('visibilitychange', look, { signal });
    setTimeout(giveUp, UNSEEN_START_MS);
  }

  private onMetadata(wantedEnd: number): void {
    const length = Number.isFinite(this.audio.duration) ? this.audio.duration : Number.POSITIVE_INFINITY;
    this.end = Math.min(wantedEnd || Number.POSITIVE_INFINITY, length);
    // The file may have been replaced by a shorter one.
    if (this.start >= length) this.start = 0;
    if (this.start > 0) this.audio.currentTime = this.start;
    if (!this.paused) this.startEdges();
    this.watchEnd(this.end - this.start);
  }

  private startEdges(): void {
    this.stopEdges();
    if (this.fadeIn > 0 || this.fadeOut > 0) this.stopEdges = steadyTicks(() => this.fadeEdges());
  }

  private fadeEdges(): void {
    const position = this.audio.currentTime;
    const rise = this.fadeIn > 0 ? (position - this.start) / this.fadeIn : 1;
    const fall = this.fadeOut > 0 ? (this.end - position) / this.fadeOut : 1;
    this.edge = limit(Math.min(rise, fall));
    this.applyVolume();
  }

  /** Timers are slow in a throttled page and position events are rare, so the end has both as guards. */
  private watchEnd(secondsLeft: number): void {
    if (!Number.isFinite(secondsLeft)) return;
    this.pace.expect(secondsLeft);
    this.host.onLength(Math.max(0.1, secondsLeft));
    if (!this.paused) this.armEnd(secondsLeft * 1000 + 30);
  }

  private armEnd(ms: number): void {
    clearTimeout(this.endTimer);
    this.endTimer = window.setTimeout(() => this.onEnd(), ms);
  }

  private onEnd(): void {
    if (this.paused) return;
    const left = this.end - this.audio.currentTime;
    // The file was still loading or stalled while the timer ran.
    if (Number.isFinite(left) && left > END_TOLERANCE_S && !this.audio.ended) this.armEnd(left * 1000 + 8);
    else if (this.isLoop) this.startOver();
    else this.host.onFinish(false);
  }

  private startOver(): void {
    this.audio.currentTime = this.start;
    if (this.audio.paused) this.play();
    this.watchEnd(this.end - this.start);
  }

  private rampHand(target: number, ms: number, then?: () => void): void {
    this.stopHand();
    const [from, since] = [this.hand, performance.now()];
    const step = (): void => {
      const done = ms > 0 ? Math.min(1, (performance.now() - since) / ms) : 1;
      this.hand = from + (target - from) * done;
      this.applyVolume();
      if (done < 1) return;
      this.stopHand();
      then?.();
    };
    if (ms > 0) this.stopHand = steadyTicks(step);
    else step();
  }

  private release(): void {
    this.stopEdges();
    this.stopHand();
    releaseMedia(this.audio);
  }
}
