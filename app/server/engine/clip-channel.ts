import type { QueueItem } from '../../types/playback.ts';
import { overlayChannels } from '../store/index.ts';
import { phongTieng, safetyTimeoutMs, trangTrongPhong } from './rooms.ts';
import type { EngineTools } from './tools.ts';

interface ClipOnAir {
  item: QueueItem;
  /** Every report of a page quotes it, so that a late one cannot end the clip that came after. */
  playId: number;
  startedAt: number;
  /** The connections that it was sent to. */
  pages: string[];
  cancelTimeout: () => void;
}

/** A clip whose end nobody reported may run on for so long, unless the next one takes its place. */
const GRACE_MS = 10_000;

export const clipName = (item: QueueItem): string => item.videoName || item.videoUrl.split('/').at(-1)!;

/** One overlay channel: the clips that wait, the clip on air, and what the pages are told of both. */
export class ClipChannel {
  readonly id: number;
  waiting: QueueItem[] = [];
  onAir: ClipOnAir | null = null;
  private readonly tools: EngineTools;
  private readonly onTimeout: (playId: number) => void;
  private hasHiddenBar = false;
  private cancelWipe = () => {};

  constructor(id: number, tools: EngineTools, onTimeout: (playId: number) => void) {
    this.id = id;
    this.tools = tools;
    this.onTimeout = onTimeout;
  }

  private get room() {
    return this.tools.io.to(phongTieng(this.id));
  }

  /** Takes a waiting clip on air; the caller has made sure that none is. */
  start(index: number, playId: number): void {
    const [item] = this.waiting.splice(index, 1);
    if (!item) return;
    const { io, clock, controls } = this.tools;
    this.cancelWipe();
    const pages = trangTrongPhong(io, this.id);
    this.onAir = { item, playId, startedAt: clock.steady(), pages, cancelTimeout: () => {} };
    this.room.emit('play', { ...item, playId, masterVolume: controls.masterVolume });
    this.room.emit('queue-size', this.waiting.length);
    this.announceStarted(item, playId);
    this.hideOldComboBar();
    this.restartTimeout();
  }

  /** Frees the channel after the given time, or after the usual one, unless the clip ends before. */
  restartTimeout(delayMs = safetyTimeoutMs(this.tools.io, this.id)): void {
    if (!this.onAir) return;
    const { playId, cancelTimeout } = this.onAir;
    cancelTimeout();
    this.onAir.cancelTimeout = this.tools.clock.after(delayMs, () => this.giveUp(playId));
  }

  /** A slow machine may still play the clip to its end; a picture that stands still must not stay. */
  private giveUp(playId: number): void {
    this.onTimeout(playId);
    if (!this.onAir) this.cancelWipe = this.tools.clock.after(GRACE_MS, () => this.room.emit('stop'));
  }

  /** The clip is over: forgets and announces it, and starts nothing. */
  finish(): void {
    const ended = this.onAir;
    ended?.cancelTimeout();
    this.onAir = null;
    this.announceStopped(ended?.item, ended?.playId);
  }

  /**
   * Clears the picture, also when the channel looks idle: a page may show a clip that the server forgot.
   * False when no clip was on air.
   */
  cut(): boolean {
    this.room.emit('stop');
    if (!this.onAir) return false;
    this.finish();
    return true;
  }

  /** Drops waiting clips; false when there was none of that kind. */
  drop(isDropped: (item: QueueItem) => boolean): boolean {
    const dropped = this.waiting.filter(isDropped);
    this.waiting = this.waiting.filter(item => !isDropped(item));
    for (const item of dropped) this.announceStopped(item);
    return dropped.length > 0;
  }

  /** Whether a page that can show the clip on air, and will report its end, is still there. */
  isShown(): boolean {
    const present = trangTrongPhong(this.tools.io, this.id);
    return this.onAir?.pages.some(page => present.includes(page)) ?? false;
  }

  resume(): void {
    this.room.emit('resume');
    this.restartTimeout();
  }

  /** A page that outlived the last run of the server may still show one. */
  private hideOldComboBar(): void {
    if (this.hasHiddenBar) return;
    this.hasHiddenBar = true;
    this.room.emit('combo-dem', { conMs: 0 });
  }

  private announceStarted(item: QueueItem, playId: number): void {
    this.tools.io.emit('playback-activity', {
      at: this.tools.clock.now(),
      channelId: this.id,
      playId,
      slotId: item.slotId ?? null,
      eventId: item.eventId ?? null,
      channelName: overlayChannels.get(this.id)?.name ?? `#${this.id}`,
      videoName: clipName(item),
      source: item.eventType,
      user: item.user,
    });
  }

  private announceStopped(item?: QueueItem, playId?: number): void {
    this.tools.io.emit('playback-stopped', {
      channelId: this.id,
      playId: playId ?? null,
      slotId: item?.slotId ?? null,
      eventId: item?.eventId ?? null,
    });
  }
}
