import type { Fields } from '../../common/fields.ts';
import type { ChannelView, QueueItem } from '../../types/playback.ts';
import type { PageSocket } from '../core/event-channel.ts';
import { overlayChannels } from '../store/index.ts';
import { ClipChannel, clipName } from './clip-channel.ts';
import { GiftTimes } from './gift-times.ts';
import { isAbout } from './rooms.ts';
import type { EngineTools } from './tools.ts';

/** Pause, take-turns and the effects switch act only on these; a deleted channel counts as one. */
const isEffectChannel = (channelId: number): boolean => overlayChannels.get(channelId)?.kind !== 'deck';

/** What a page tells of a clip beside its length. */
export interface LengthReport {
  page?: string;
  /** Less than the length when it reports anew in mid-clip. */
  secondsLeft?: number;
}

/** The clips of all overlay channels: each channel plays one at a time, in the order of queuing. */
export class PlayQueues {
  readonly giftTimes: GiftTimes;
  private readonly tools: EngineTools;
  /** Every channel that was used since the start, in order of first use. */
  private readonly channels = new Map<number, ClipChannel>();
  private playSeq = 0;
  private xepSeq = 0;

  constructor(tools: EngineTools) {
    this.tools = tools;
    this.giftTimes = new GiftTimes(tools, this.channels);
  }

  enqueue(channelId: number, item: QueueItem): void {
    this.xepSeq += 1;
    const channel = this.channel(channelId);
    channel.waiting.push({ ...item, xepLuc: this.xepSeq });
    this.processQueue(channel);
  }

  /** Cuts what plays on the channel; the clips that waited stay behind the new one. */
  playNow(channelId: number, item: QueueItem): void {
    const channel = this.channel(channelId);
    channel.waiting.unshift(item);
    if (!item.manual && this.tools.controls.paused && isEffectChannel(channelId)) return;
    if (channel.onAir) channel.cut();
    this.goOn(channel);
  }

  stop(channelId: number): void {
    const channel = this.channel(channelId);
    if (channel.cut()) this.goOn(channel);
  }

  /** Skips the clip on air; false when there is none. */
  skip(channelId: number): boolean {
    if (!this.channels.get(channelId)?.onAir) return false;
    this.stop(channelId);
    return true;
  }

  /** Without a `page` its time has run out. */
  onPlaybackEnded(channelId: number, playId?: number, page?: string): void {
    const channel = this.channels.get(channelId); // a stranger may report about any number of channels
    if (!channel || !isAbout(playId, channel.onAir?.playId)) return;
    if (page !== undefined && !channel.isOverAfter(page)) return;
    channel.finish();
    this.goOn(channel);
  }

  /** A page cannot play the clip, or shows nothing of it; false when one that counts for more plays it all the same. */
  onPlaybackFailed(channelId: number, playId: number, page: string, playsOn: boolean): boolean {
    const onAir = this.channels.get(channelId)?.onAir;
    const isHeeded = onAir?.players.heeds(page) ?? true;
    if (onAir?.playId === playId && !playsOn) onAir.players.drop(page);
    return isHeeded;
  }

  setPlaybackDuration(
    channelId: number,
    seconds: number,
    playId?: number,
    { page, secondsLeft = seconds }: LengthReport = {},
  ): void {
    const channel = this.channels.get(channelId);
    const { onAir } = channel ?? {};
    if (!channel || !onAir || !Number.isFinite(seconds) || !isAbout(playId, onAir.playId)) return;
    if (page !== undefined && !onAir.players.heeds(page)) return void channel.boundBy(seconds);
    this.giftTimes.setLength(onAir.item, seconds * 1000);
    channel.setLength(seconds, secondsLeft);
    this.giftTimes.report();
  }

  pageCame(channelId: number, page: PageSocket, shown: Fields): void {
    const channel = this.channels.get(channelId);
    if (channel) channel.pageCame(page, shown);
    else page.emit('stop');
    this.giftTimes.report();
  }

  pageLeft(channelId: number): void {
    this.channels.get(channelId)?.pageLeft();
    this.giftTimes.report();
  }

  sceneChanged(channelId: number): void {
    this.channels.get(channelId)?.share();
    this.giftTimes.report();
  }

  /** Drops and cuts clips on every channel; false when there was none of that kind. */
  remove(isRemoved: (item: QueueItem) => boolean): boolean {
    const channels = this.usedChannels();
    // All queues first: the end of one clip may start the next on any channel.
    const dropped = channels.filter(channel => channel.drop(isRemoved));
    const cut = channels.filter(({ onAir }) => onAir && isRemoved(onAir.item));
    for (const channel of cut) this.stop(channel.id);
    const isHit = dropped.length + cut.length > 0;
    if (isHit) this.giftTimes.report();
    return isHit;
  }

  /** Clears the channel and gives what it still owed, the clip on air first. */
  takeAll(channelId: number): QueueItem[] {
    const channel = this.channels.get(channelId);
    if (!channel) return [];
    const items = [...(channel.onAir ? [channel.onAir.item] : []), ...channel.waiting];
    this.clear(channel);
    return items;
  }

  clearAll(): void {
    for (const channelId of this.moiKenh()) this.clear(this.channel(channelId));
  }

  clearEffectChannels(): void {
    for (const channel of this.effectChannels()) this.clear(channel);
  }

  /** Takes every effect clip off the air; what waits stays queued. */
  pause(): void {
    for (const channel of this.effectChannels()) channel.cut();
    this.giftTimes.report();
  }

  run(): void {
    for (const channel of this.effectChannels()) if (channel.onAir) channel.resume();
    this.startWaiting();
  }

  /** Starts whatever may play now, after a switch has let go of it. */
  startWaiting(): void {
    for (const channel of this.usedChannels()) this.processQueue(channel);
    this.giftTimes.report();
  }

  /** Every channel with a page that may show or sound something, also right after a restart. */
  moiKenh(): number[] {
    return [...new Set([...this.channels.keys(), ...overlayChannels.list().map(channel => channel.id)])];
  }

  isPlaying(channelId: number): boolean {
    return Boolean(this.channels.get(channelId)?.onAir);
  }

  view(channelId: number): Pick<ChannelView, 'dangChay' | 'cho'> {
    const channel = this.channels.get(channelId);
    return {
      dangChay: channel?.onAir ? clipName(channel.onAir.item) : null,
      cho: channel?.waiting.length ?? 0,
    };
  }

  channelOfSlot(slotId: number): number | undefined {
    return this.usedChannels().find(({ onAir }) => onAir?.item.slotId === slotId)?.id;
  }

  clipsOnAir(): { item: QueueItem; playId: number }[] {
    return this.usedChannels().flatMap(channel => channel.onAir ?? []);
  }

  /** A long show may have tens of thousands waiting, so nobody gets a copy of the list. */
  *allItems(): Generator<QueueItem> {
    for (const { onAir, waiting } of this.channels.values()) {
      if (onAir) yield onAir.item;
      yield* waiting;
    }
  }

  private channel(channelId: number): ClipChannel {
    const known = this.channels.get(channelId);
    if (known) return known;
    const channel = new ClipChannel(channelId, this.tools, playId => this.onPlaybackEnded(channelId, playId));
    this.channels.set(channelId, channel);
    return channel;
  }

  private usedChannels(): ClipChannel[] {
    return [...this.channels.values()];
  }

  private effectChannels(): ClipChannel[] {
    return this.moiKenh()
      .filter(isEffectChannel)
      .map(channelId => this.channel(channelId));
  }

  /** Starts the next clip that nothing holds. Clips played by hand pass those that a switch holds. */
  private processQueue(channel: ClipChannel): void {
    const { paused, lanLuot } = this.tools.controls;
    const isHeld = (paused || lanLuot) && isEffectChannel(channel.id);
    if (isHeld && !paused) this.startNextTurn();
    this.start(channel, isHeld ? channel.waiting.findIndex(item => item.manual) : 0);
  }

  /** Take-turns: one automatic clip at a time over all effect channels, in the order of queuing. */
  private startNextTurn(): void {
    const effects = this.usedChannels().filter(channel => isEffectChannel(channel.id));
    if (effects.some(({ onAir }) => onAir && !onAir.item.manual)) return;
    const queuedAt = (channel: ClipChannel): number => channel.waiting[0]?.xepLuc ?? 0;
    const [next] = effects
      .filter(({ onAir, waiting: [head] }) => !onAir && head && !head.manual)
      .sort((a, b) => queuedAt(a) - queuedAt(b));
    if (next) this.start(next, 0);
  }

  private start(channel: ClipChannel, index: number): void {
    if (channel.onAir || !channel.waiting[index]) return;
    this.playSeq += 1;
    channel.start(index, this.playSeq);
  }

  /** After the end of a clip. */
  private goOn(channel: ClipChannel): void {
    this.processQueue(channel);
    this.giftTimes.report();
  }

  private clear(channel: ClipChannel): void {
    channel.cut();
    channel.drop(() => true);
    this.giftTimes.report();
  }
}
