// Plays one clip at a time on the page's video element and tells how it went. Whatever belongs to a clip
// listens only while that clip is the current one, so a late event never touches the next.
import { clamp } from '../../../common/numbers.ts';
import type { PlayMessage } from '../../../types/playback.ts';
import { Pace } from '../../shared/lib/media/pace.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';

/** As long as the opacity transition of the video element. */
const FADE_MS = 180;
const CHO_NAP_MS = 8000;

export type ClipFailure =
  | { ly: 'khong-nap'; readyState: number; networkState: number }
  | { ly: 'khong-phat'; ten: string | null }
  | { ly: 'khong-hinh' }
  | { ly: 'loi-video'; ma: number; chu: string };

export interface ClipReports {
  /** Once the length is known, and again when the clip has fallen behind. */
  onLength(clip: PlayMessage, seconds: number, secondsLeft: number): void;
  onFailure(clip: PlayMessage, failure: ClipFailure): void;
  onEnd(clip: PlayMessage): void;
}

export class ClipPlayer {
  private readonly video: HTMLVideoElement;
  private readonly reports: ClipReports;
  private masterVolume = 100;
  private current: PlayMessage | null = null;
  /** The engine has gone on without waiting for the current clip's end. */
  private isOver = false;
  /** Ends everything that waits for an event of the current clip. */
  private clipEvents = new AbortController();
  private pace = new Pace();
  private fadeTimer = 0;
  private loadTimer = 0;

  constructor(video: HTMLVideoElement, reports: ClipReports) {
    this.video = video;
    this.reports = reports;
  }

  get shown(): PlayMessage | null {
    return this.current;
  }

  play(clip: PlayMessage): void {
    this.forget();
    const isShown = this.video.classList.contains('visible');
    this.hide();
    if (isShown) this.fadeTimer = window.setTimeout(() => this.load(clip), FADE_MS);
    else this.load(clip);
  }

  /** The source goes only after the fade, so that a clip never vanishes at a stroke. */
  stop(): void {
    this.forget();
    this.hide();
    this.fadeTimer = window.setTimeout(() => releaseMedia(this.video), FADE_MS);
  }

  /**
   * The clip's turn is over. A slow machine may still play it to its end, but a browser pauses what nobody sees, and
   * that must not go on when its scene is back on air.
   */
  endTurn(playId: number | null): void {
    if (!this.current || this.current.playId !== playId) return;
    this.isOver = true;
    if (this.video.paused) this.stop();
  }

  /** Goes on with a clip that the browser has paused. If it refuses, the server's own timer frees the channel. */
  resume(): void {
    const { paused, ended } = this.video;
    if (this.isOver) this.stop();
    else if (this.video.hasAttribute('src') && paused && !ended) this.video.play().catch(() => {});
  }

  setMasterVolume(volume: number): void {
    this.masterVolume = volume;
    this.applyVolume();
  }

  private applyVolume(): void {
    const own = this.current?.volume ?? 100;
    this.video.volume = clamp((own / 100) * (this.masterVolume / 100), 0, 1);
  }

  private hide(): void {
    this.video.classList.remove('visible');
  }

  private forget(): void {
    clearTimeout(this.fadeTimer);
    clearTimeout(this.loadTimer);
    this.clipEvents.abort();
    this.current = null;
    this.isOver = false;
  }

  private load(clip: PlayMessage): void {
    this.current = clip;
    this.pace = new Pace();
    this.clipEvents = new AbortController();
    this.video.src = clip.videoUrl;
    this.listen(clip, this.clipEvents.signal);
    this.applyVolume();
    this.watchLoading(clip);
    this.video.play().catch((error: unknown) => this.onRefusal(clip, error));
  }

  private listen(clip: PlayMessage, signal: AbortSignal): void {
    const video = this.video;
    const on = (event: keyof HTMLMediaElementEventMap, handler: () => void) =>
      video.addEventListener(event, handler, { signal });
    on('loadedmetadata', () => {
      clearTimeout(this.loadTimer);
      this.tellLength(clip);
      // It plays on: what can be heard of an effect is still heard.
      if (video.videoWidth === 0) this.reports.onFailure(clip, { ly: 'khong-hinh' });
    });
    on('timeupdate', () => this.pace.isBehind(this.secondsLeft) && this.tellLength(clip));
    on('loadeddata', () => video.classList.add('visible'));
    // When the app goes away, the rest of the clip never comes, and nobody else takes its last picture off.
    on('waiting', () => this.watchLoading(clip));
    on('playing', () => clearTimeout(this.loadTimer));
    on('ended', () => this.end(clip));
    on('error', () => {
      if (!video.error) return;
      const { code, message } = video.error;
      this.fail(clip, { ly: 'loi-video', ma: code, chu: message.slice(0, 160) });
    });
  }

  private get secondsLeft(): number {
    return this.video.duration - this.video.currentTime;
  }

  private tellLength(clip: PlayMessage): void {
    const { duration } = this.video;
    if (!Number.isFinite(duration)) return;
    this.pace.expect(this.secondsLeft);
    this.reports.onLength(clip, duration, this.secondsLeft);
  }

  private watchLoading(clip: PlayMessage): void {
    clearTimeout(this.loadTimer);
    this.loadTimer = window.setTimeout(() => {
      const { readyState, networkState } = this.video;
      this.fail(clip, { ly: 'khong-nap', readyState, networkState });
    }, CHO_NAP_MS);
  }

  /** Only reported: the clip may still start, and otherwise the server frees the channel. */
  private onRefusal(clip: PlayMessage, error: unknown): void {
    const ten = error instanceof DOMException ? error.name : null;
    if (this.current === clip && ten !== 'AbortError')
      this.reports.onFailure(clip, { ly: 'khong-phat', ten });
  }

  private fail(clip: PlayMessage, failure: ClipFailure): void {
    this.reports.onFailure(clip, failure);
    this.end(clip);
  }

  private end(clip: PlayMessage): void {
    this.stop();
    this.reports.onEnd(clip);
  }
}
