import { type Clock, systemClock } from '../../common/clock.ts';
import type { Fields } from '../../common/fields.ts';
import { isLeftOver } from '../../common/left-over.ts';
import { clampVolume } from '../../common/numbers.ts';
import type { LiveEvent, LiveOver } from '../../types/live.ts';
import type {
  ActivePlay,
  ChannelView,
  ControlsState,
  MusicState,
  QueueItem,
  SoundOnPage,
} from '../../types/playback.ts';
import type { EnabledRule } from '../../types/rows.ts';
import type { EventChannel, PageSocket } from '../core/event-channel.ts';
import { chuanTen, tenCuaQua } from '../gifts/gift-lookup.ts';
import type { LiveSession } from '../live/live-session.ts';
import { chuyenCanh } from '../obs/index.ts';
import { docCongTac, remember, settings } from '../store/index.ts';
import { EventIntake } from './event-intake.ts';
import { type LengthReport, PlayQueues } from './play-queues.ts';
import { type ChuyenCanh, RuleActions, type RuleSoundResult } from './rule-actions.ts';
import { type PlayableSound, type SoundEnd, SoundEntries, type SoundResult } from './sound-entries.ts';

export interface EngineOptions {
  live: LiveSession;
  chuyenCanh?: ChuyenCanh;
  clock?: Clock;
  /** Draws among tied rules: a number from 0 up to, not including, 1. */
  random?: () => number;
}

/**
 * The one scheduler of every clip and sound: live events set off rules, each overlay channel plays its
 * queue, and the streamer's switches hold. All of it runs on the event loop, one operation after another.
 */
export class TriggerEngine {
  static readonly chuanTen = chuanTen;
  static readonly tenCuaQua = tenCuaQua;

  readonly io: EventChannel;
  private readonly controls: ControlsState = {
    effectsEnabled: docCongTac('effects_enabled'),
    lanLuot: docCongTac('hieu_ung_lan_luot'),
    paused: false,
    masterVolume: clampVolume(settings.get('master_volume')),
  };
  private readonly queues: PlayQueues;
  private readonly sounds: SoundEntries;
  private readonly actions: RuleActions;
  private readonly intake: EventIntake;

  constructor(io: EventChannel, options: EngineOptions) {
    const { live, clock = systemClock } = options;
    const tools = { io, clock, live, controls: this.controls };
    this.io = io;
    this.queues = new PlayQueues(tools);
    this.sounds = new SoundEntries(tools);
    this.actions = new RuleActions(tools, this.queues, this.sounds, options.chuyenCanh ?? chuyenCanh);
    this.intake = new EventIntake(tools, this.actions, options.random ?? Math.random);
  }

  // Live events

  /** Numbers an event and gives a gift its picture and price, before anybody else sees it. */
  tagEvent(evt: LiveEvent): LiveEvent {
    return this.intake.tagEvent(evt);
  }

  /** One step of a running gift streak. */
  buocCombo(evt: LiveEvent): void {
    this.intake.buocCombo(evt);
  }

  /** A finished event, the final message of a streak included; a test fire comes with force. */
  handleEvent(evt: LiveEvent, { force = false } = {}): void {
    this.intake.handleEvent(evt, force);
  }

  phatAmThanhLuat(rule: EnabledRule, force = false, options: { lan?: number } = {}): RuleSoundResult {
    return this.actions.phatAmThanhLuat(rule, force, options);
  }

  // Switches

  getControls(): ControlsState {
    return { ...this.controls };
  }

  /** All automatic effects. Switching off also ends those that play or wait. */
  setEffectsEnabled(on: boolean): boolean {
    this.controls.effectsEnabled = on;
    remember('effects_enabled', on ? '1' : '0');
    if (!on) {
      this.intake.forgetStreaks();
      this.queues.clearEffectChannels();
      this.sounds.stopRuleSounds();
    }
    this.io.emit('effects-state', { enabled: on });
    return on;
  }

  /** The effect channels play their automatic clips one at a time across all of them. */
  setLanLuot(on: boolean): boolean {
    this.controls.lanLuot = on;
    remember('hieu_ung_lan_luot', on ? '1' : '0');
    this.io.emit('lan-luot-state', { lanLuot: on });
    this.queues.startWaiting();
    return on;
  }

  /** Automatic clips wait while paused; what is played by hand goes on. */
  setPaused(paused: boolean): boolean {
    this.controls.paused = paused;
    if (paused) this.queues.pause();
    else this.queues.run();
    this.io.emit('pause-state', { paused });
    return paused;
  }

  setMasterVolume(value: unknown): number {
    const volume = clampVolume(value);
    this.controls.masterVolume = volume;
    remember('master_volume', String(volume));
    this.io.emit('master-volume', { volume });
    return volume;
  }

  /** Takes away whatever a rule has on air, in a queue or sounding. */
  boLuat(ruleId: number): boolean {
    const removed = this.queues.remove(item => item.ruleId === ruleId);
    const silenced = this.sounds.stopRuleSounds(ruleId);
    return removed || silenced;
  }

  // Clips

  /** Takes a clip of the library away wherever it waits or plays. */
  removeClip(filename: string): void {
    this.queues.remove(item => item.videoUrl === `/uploads/${filename}`);
  }

  /** An overlay was deleted: the effects that it still owed play where its rules play now. */
  channelGone(channelId: number): void {
    for (const item of this.queues.takeAll(channelId)) if (item.ruleId) this.enqueueDefault(item);
  }

  /** Queues a clip on the channel that it names, else on the first effect channel. */
  enqueueDefault(item: QueueItem): void {
    this.actions.enqueueDefault(item);
    this.queues.giftTimes.report();
  }

  playNow(channelId: number, item: QueueItem): void {
    this.queues.playNow(channelId, item);
  }

  stop(channelId: number): void {
    this.queues.stop(channelId);
  }

  /** Skips the clip on air; false when there is none. */
  boQuaClip(channelId: number): boolean {
    return this.queues.skip(channelId);
  }

  /** Drops and cuts every clip of one event. */
  stopEvent(eventId: number): boolean {
    return this.queues.remove(item => item.eventId === eventId);
  }

  clearAll(): void {
    this.queues.clearAll();
  }

  /** A sound still plays to its end, but does not repeat. */
  dropLeftOvers(over: LiveOver): void {
    this.queues.remove(item => isLeftOver(item, over));
    this.sounds.dropTurns(turns => isLeftOver(turns, over));
  }

  trangThaiKenh(channelId: number): ChannelView {
    const { paused, effectsEnabled } = this.controls;
    return { channelId, ...this.queues.view(channelId), paused, effectsEnabled };
  }

  /** Whether a clip or a sound is on air there. */
  kenhDangBan(channelId: number): boolean {
    return this.queues.isPlaying(channelId) || this.sounds.isLiveOn(channelId);
  }

  /** Events with a clip on air or waiting. */
  getBusyEventIds(): Set<number> {
    const eventIds = new Set<number>();
    for (const { eventId } of this.queues.allItems()) if (eventId) eventIds.add(eventId);
    return eventIds;
  }

  /** Events with a clip on air. */
  getActiveEventIds(): number[] {
    return this.getActivePlays().map(({ eventId }) => eventId);
  }

  /** The same with the serials, by which a page knows a clip that it hears of twice. */
  getActivePlays(): ActivePlay[] {
    const clips = this.queues.clipsOnAir();
    return clips.flatMap(({ playId, item: { eventId } }) => (eventId ? { playId, eventId } : []));
  }

  /** Deck tiles with a clip on air. */
  getActiveSlotIds(): number[] {
    return this.queues.clipsOnAir().flatMap(({ item }) => item.slotId ?? []);
  }

  /** The channel on which a deck tile's clip is on air. */
  channelOfSlot(slotId: number): number | undefined {
    return this.queues.channelOfSlot(slotId);
  }

  // Sounds

  bamSound(slot: PlayableSound): SoundResult | { playing: false } {
    return this.sounds.bamSound(slot);
  }

  stopSound(slotId: number, options: { imLang?: boolean; fadeMs?: number } = {}): boolean {
    return this.sounds.stopSound(slotId, options);
  }

  stopAllSounds(): void {
    this.sounds.stopAll(this.queues.moiKenh());
  }

  batTatNhac(): { tamDung: true } | { tamDung: false; chayTiep: number } {
    return this.sounds.batTatNhac();
  }

  trangThaiNhac(): MusicState {
    return this.sounds.trangThaiNhac();
  }

  getPlayingSoundIds(): number[] {
    return this.sounds.keys({ paused: false });
  }

  getPausedSoundIds(): number[] {
    return this.sounds.keys({ paused: true });
  }

  // What the pages report

  setPlaybackDuration(channelId: number, seconds: number, playId?: number, more?: LengthReport): void {
    this.queues.setPlaybackDuration(channelId, seconds, playId, more);
  }

  onPlaybackEnded(channelId: number, playId?: number, page?: string): void {
    this.queues.onPlaybackEnded(channelId, playId, page);
  }

  /** False when a page that counts for more plays the clip all the same. */
  onPlaybackFailed(channelId: number, playId: number, page: string, playsOn: boolean): boolean {
    return this.queues.onPlaybackFailed(channelId, playId, page, playsOn);
  }

  setSoundDuration(slotId: number, seconds: number, playId?: number, page?: string): void {
    this.sounds.setSoundDuration(slotId, seconds, playId, page);
  }

  /** False when a page that counts for more plays the sound all the same. */
  onSoundEnded(slotId: number, playId?: number, end?: SoundEnd): boolean {
    return this.sounds.onSoundEnded(slotId, playId, end);
  }

  // Pages that come and go

  /** How long the effects of each gift still run, for one new page. */
  baoThoiGianQua(socket: PageSocket): void {
    this.queues.giftTimes.reportTo(socket);
  }

  /** A page that comes back may still show or sound what the engine no longer knows; `shown` is its clip. */
  dongBoOverlay(
    socket: PageSocket,
    channelId: number,
    shown: Fields = {},
    playing: readonly SoundOnPage[] = [],
  ): void {
    this.queues.pageCame(channelId, socket, shown);
    this.sounds.pageCame(channelId, socket, playing);
  }

  /** A page of the channel has gone. */
  onOverlayGone(channelId: number): void {
    this.sounds.pageLeft(channelId);
    this.queues.pageLeft(channelId);
  }

  /** A page of the channel is shown now, or hidden. */
  onSceneChanged(channelId: number): void {
    this.queues.sceneChanged(channelId);
  }

  /**
   * What the speaker page still plays after a gap or a restart is known again; the rest is over, unless another speaker
   * page plays it, which is asked and answers.
   */
  loaMayVaoLai(socket: PageSocket, playing: readonly SoundOnPage[] = [], isAnswer = false): void {
    if (!isAnswer) this.sounds.doubtSpeaker();
    this.sounds.takeBack(socket.id, playing);
    socket.emit('master-volume', { volume: this.controls.masterVolume });
  }

  speakerGone(): void {
    this.sounds.pageLeft(null);
  }
}
