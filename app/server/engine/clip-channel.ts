import type { Fields } from '../../common/fields.ts';
import type { PlayMessage, QueueItem } from '../../types/playback.ts';
import type { PageSocket } from '../core/event-channel.ts';
import { overlayChannels } from '../store/index.ts';
import { Players } from './players.ts';
import { phongTieng, safetyTimeoutMs, sourcesInRoom, timeoutForLengthMs, trangTrongPhong } from './rooms.ts';
import type { EngineTools } from './tools.ts';

interface ClipOnAir {
  item: QueueItem;
  /** Every report of a page quotes it, so that a late one cannot end the clip that came after. */
  playId: number;
  startedAt: number;
  /** Once a page has reported it. */
  lengthMs?: number;
  /** When it must be over, as far as its length is known. */
  dueAt?: number;
  players: Players;
  cancelTimeout: () => void;
}

/** A slow page takes so much longer: to load a clip anew, or to end one, unless the next takes its place. */
const GRACE_MS = 10_000;

export const clipName = (item: QueueItem): string => item.videoName || item.videoUrl.split('/').at(-1)!;

/** One overlay channel: the clips that wait, the clip on air, and what the pages are told of both. */
export class ClipChannel {
  readonly id: number;
  waiting: QueueItem[] = [];
  onAir: ClipOnAir | null = null;
  private readonly tools: EngineTools;
  private readonly onOver: (playId: number) => void;
  private hasHiddenBar = false;
  private cancelWipe = () => {};

  /** `onOver` hears of a clip whose end no page reports. */
  constructor(id: number, tools: EngineTools, onOver: (playId: number) => void) {
    this.id = id;
    this.tools = tools;
    this.onOver = onOver;
  }

  private get room() {
    return this.tools.io.to(phongTieng(this.id));
  }

  /** Takes a waiting clip on air; the caller has made sure that none is. */
  start(index: number, playId: number): void {
    const [item] = this.waiting.splice(index, 1);
    if (!item) return;
    const { io, clock } = this.tools;
    this.cancelWipe();
    const players = new Players(io, this.id);
    this.onAir = { item, playId, startedAt: clock.steady(), players, cancelTimeout: () => {} };
    this.room.emit('play', this.playMessage(this.onAir));
    this.room.emit('queue-size', this.waiting.length);
    this.announceStarted(item, playId);
    this.hideOldComboBar();
    this.restartTimeout();
  }

  /** Frees the channel after the given time, or after the time that the clip still has, unless it ends before. */
  private restartTimeout(wantedMs?: number): void {
    if (!this.onAir) return;
    const { playId, players, cancelTimeout } = this.onAir;
    const delayMs = wantedMs ?? safetyTimeoutMs(!players.areGone, this.leftMs());
    cancelTimeout();
    this.onAir.cancelTimeout = this.tools.clock.after(delayMs, () => this.giveUp(playId));
  }

  private leftMs(): number | undefined {
    return this.onAir?.dueAt && this.onAir.dueAt - this.tools.clock.steady();
  }

  /** A slow machine may still play the clip to its end; a picture that stands still must not stay. */
  private giveUp(playId: number): void {
    this.onOver(playId);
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

  /** A page is through with the clip; true when it is over for all. */
  isOverAfter(page: string): boolean {
    if (!this.onAir) return true;
    const { players, startedAt } = this.onAir;
    const hasFailed = players.hasFailed(page);
    if (!players.finish(page)) return false;
    if (!hasFailed || sourcesInRoom(this.tools.io, this.id).length > 0) return true;
    // Only a preview has failed, and a source may still come: as in an empty room, the clip has its time.
    this.restartTimeout(safetyTimeoutMs(false) - (this.tools.clock.steady() - startedAt));
    return false;
  }

  /** A page reports the length, and again how much is left of it whenever the clip has fallen behind. */
  setLength(seconds: number, secondsLeft: number): void {
    if (!this.onAir) return;
    const now = this.tools.clock.steady();
    this.onAir.lengthMs = seconds * 1000;
    this.onAir.startedAt = now - (seconds - secondsLeft) * 1000;
    this.onAir.dueAt = now + timeoutForLengthMs(secondsLeft);
    this.restartTimeout(timeoutForLengthMs(secondsLeft));
  }

  /** A copy knows the length while those that count for more may never load the clip. */
  boundBy(seconds: number): void {
    if (!this.onAir || this.onAir.dueAt) return;
    this.onAir.dueAt = this.tools.clock.steady() + seconds * 1000 + GRACE_MS;
    this.restartTimeout();
  }

  /**
   * A page has entered the room: after a reload in OBS, with a scene that is shown again, or only after its line
   * was gone, and then it still shows `shown`. The clip on air starts again for it, unless one as good has it.
   */
  pageCame(page: PageSocket, shown: Fields): void {
    const { onAir } = this;
    if (!onAir) page.emit('stop');
    else if (shown['playId'] === onAir.playId && shown['videoUrl'] === onAir.item.videoUrl) {
      onAir.players.add(page.id);
      this.restartTimeout();
    } else if (onAir.players.lacks(page.id)) this.startAgain([page.id]);
    else if (shown['playId']) page.emit('stop'); // its clip is over
  }

  /**
   * A page has left. Whoever lost its line is back long before the server misses the old connection, so that the
   * clip may have been sent to none of those who are there.
   */
  pageLeft(): void {
    this.share();
    if (this.onAir?.players.areGone) this.restartTimeout(); // a page that only reloads is back before that ends
  }

  /** Pages have left, or scenes have changed: the clip starts again where it is missing now. */
  share(): void {
    const { onAir } = this;
    if (!onAir) return;
    const pages = trangTrongPhong(this.tools.io, this.id).filter(page => onAir.players.lacks(page));
    if (pages.length > 0) this.startAgain(pages);
  }

  resume(): void {
    this.room.emit('resume');
    this.restartTimeout();
  }

  private startAgain(pages: string[]): void {
    const onAir = this.onAir!;
    const now = this.tools.clock.steady();
    if (now - onAir.startedAt >= (onAir.lengthMs ?? Number.POSITIVE_INFINITY)) {
      this.onOver(onAir.playId); // it had run out before the page came back
      return;
    }
    onAir.startedAt = now;
    if (onAir.lengthMs) onAir.dueAt = now + onAir.lengthMs + GRACE_MS;
    onAir.players.add(...pages);
    this.tools.io.to(pages).emit('play', this.playMessage(onAir));
    this.restartTimeout();
  }

  private playMessage({ item, playId }: ClipOnAir): PlayMessage {
    return { ...item, playId, masterVolume: this.tools.controls.masterVolume };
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
