import type { FromLive } from '../../types/live.ts';
import type { MusicState, PlaySoundMessage, SoundOnPage } from '../../types/playback.ts';
import type { SoundSlot } from '../../types/rows.ts';
import type { PageSocket } from '../core/event-channel.ts';
import { soundSlots } from '../store/index.ts';
import { Players } from './players.ts';
import { isAbout, phongTieng, safetyTimeoutMs, timeoutForLengthMs } from './rooms.ts';
import type { EngineTools } from './tools.ts';

/** What the engine needs of a sound tile; a sound rule is played in the same shape. */
export type PlayableSound = Pick<
  SoundSlot,
  | 'id'
  | 'channel_id'
  | 'sound_filename'
  | 'volume'
  | 'start_ms'
  | 'end_ms'
  | 'fade_in_ms'
  | 'fade_out_ms'
  | 'lap'
  | 'loai'
>;

export type SoundResult = { playing: true; playId: number } | { error: string };

/** Repetitions that follow when the sound on air has ended. */
export interface WaitingTurns extends FromLive {
  sound: PlayableSound;
  left: number;
  /** Fired by hand: Pause does not drop them. */
  force: boolean;
}

interface SoundEntry {
  playId: number;
  /** The deck channel whose pages play it; null is the speaker page. It stays when the tile is moved. */
  channelId: number | null;
  paused: boolean;
  loai: SoundSlot['loai'];
  fadeInMs: number;
  fadeOutMs: number;
  turns: WaitingTurns | null;
  players: Players;
  /** What its pages were sent. */
  message?: PlaySoundMessage;
  cancelTimeout: () => void;
}

/** What a page tells of a sound's end; without a page its time has run out. */
export interface SoundEnd {
  page?: string;
  /** The page could not play it, or not to its end. */
  isFailure?: boolean;
}

/** Music that is pressed while its scene is off air begins with the scene, however late. */
const MUSIC_TIMEOUT_MS = 24 * 60 * 60_000;

/** The sound of a rule, or of a tile that was deleted meanwhile. */
const NO_TILE = { loai: 'sfx', fade_in_ms: 100, fade_out_ms: 100 } as const;

/** The sounds that live now, sounding or paused. There is no queue: sounds overlap freely. */
export class SoundEntries {
  private readonly tools: EngineTools;
  /** By tile id; the sound of a rule stands under the negative rule id. */
  private readonly sounds = new Map<number, SoundEntry>();
  /** By play serial: the repetitions that follow a sound if a speaker page still plays it. */
  private turnsInDoubt = new Map<number, WaitingTurns | null>();
  private soundSeq = 0;

  constructor(tools: EngineTools) {
    this.tools = tools;
  }

  /** Plays a sound; the one that still sounds under its key fades out beneath it. */
  playSound(sound: PlayableSound, turns: WaitingTurns | null = null): SoundResult {
    if (!sound.sound_filename) return { error: 'Ô này chưa có file âm thanh.' };
    this.stopSound(sound.id, { imLang: true, fadeMs: sound.fade_out_ms });
    this.soundSeq += 1;
    const entry = this.add(sound, { playId: this.soundSeq, channelId: sound.channel_id || null, turns });
    this.sendPlay(sound, entry);
    this.restartTimeout(sound.id, entry);
    this.broadcastSounds();
    return { playing: true, playId: entry.playId };
  }

  /** A press of a tile: live music stops, everything else plays from its start. */
  bamSound(sound: PlayableSound): SoundResult | { playing: false } {
    if (sound.loai !== 'music' || !this.stopSound(sound.id, { fadeMs: sound.fade_out_ms })) {
      return this.playSound(sound);
    }
    return { playing: false };
  }

  stopSound(key: number, { imLang = false, fadeMs = 0 } = {}): boolean {
    const entry = this.forget(key);
    if (!entry) return false;
    this.tellStop(entry, fadeMs);
    if (!imLang) this.broadcastSounds();
    return true;
  }

  /** Silences every room, also where no sound is known: after a restart a page may still play one. */
  stopAll(channelIds: Iterable<number>): void {
    const rooms = new Set<number | null>([null, ...channelIds]);
    for (const [key, entry] of this.sounds) {
      rooms.add(entry.channelId);
      this.forget(key);
    }
    for (const channelId of rooms) this.tools.io.to(phongTieng(channelId)).emit('stop-all-sounds');
    this.broadcastSounds();
  }

  /** Stops the sounds of one rule, or of all rules; false when none was live. */
  stopRuleSounds(ruleId?: number): boolean {
    const keys = [...this.sounds.keys()].filter(key => key < 0 && (ruleId === undefined || key === -ruleId));
    for (const key of keys) this.stopSound(key, { imLang: true, fadeMs: 150 });
    if (keys.length > 0) this.broadcastSounds();
    return keys.length > 0;
  }

  /** The one music button: pauses all music that sounds, or else resumes all that is paused. */
  batTatNhac(): { tamDung: true } | { tamDung: false; chayTiep: number } {
    const music = [...this.sounds].filter(([, entry]) => entry.loai === 'music');
    const sounding = music.filter(([, entry]) => !entry.paused);
    if (sounding.length > 0) {
      for (const [, entry] of sounding) this.pause(entry);
      this.broadcastSounds();
      return { tamDung: true };
    }
    for (const [key, entry] of music) this.resume(key, entry);
    if (music.length > 0) this.broadcastSounds();
    return { tamDung: false, chayTiep: music.length };
  }

  trangThaiNhac(): MusicState {
    const music = [...this.sounds.values()].filter(entry => entry.loai === 'music');
    if (music.length === 0) return null;
    return music.every(entry => entry.paused) ? 'dung' : 'keu';
  }

  keys({ paused }: { paused: boolean }): number[] {
    return [...this.sounds].filter(([, entry]) => entry.paused === paused).map(([key]) => key);
  }

  isLiveOn(channelId: number): boolean {
    return this.sounds.values().some(entry => entry.channelId === channelId);
  }

  /** Puts more turns behind a rule sound that is still on air; null when it is not. */
  addTurns(turns: WaitingTurns, most: number): number | null {
    const entry = this.sounds.get(turns.sound.id);
    if (!entry) return null;
    const left = Math.min(most, (entry.turns?.left ?? 0) + turns.left);
    entry.turns = { ...turns, left };
    return left;
  }

  dropTurns(isDropped: (turns: WaitingTurns) => boolean): void {
    for (const entry of this.sounds.values()) if (entry.turns && isDropped(entry.turns)) entry.turns = null;
  }

  setSoundDuration(key: number, seconds: number, playId?: number, page?: string): void {
    const entry = this.sounds.get(key);
    if (!entry || !Number.isFinite(seconds) || !isAbout(playId, entry.playId)) return;
    if (page !== undefined && !entry.players.heeds(page)) return;
    // A paused sound has no end to wait for; the player reports the rest when it resumes.
    if (!entry.paused) this.restartTimeout(key, entry, timeoutForLengthMs(seconds));
  }

  /** False when a page that counts for more plays it all the same. */
  onSoundEnded(key: number, playId?: number, { page, isFailure = false }: SoundEnd = {}): boolean {
    const entry = this.sounds.get(key);
    if (!entry || !isAbout(playId, entry.playId)) return true;
    const isHeeded = page === undefined || entry.players.heeds(page);
    if (page !== undefined && isFailure) entry.players.drop(page);
    if (page === undefined || entry.players.finish(page)) this.end(key, entry);
    return isHeeded;
  }

  /**
   * A page of an overlay has come, or come back, and still plays `playing`. What is over stops, and what is on air
   * starts again for it, unless one as good has it.
   */
  pageCame(channelId: number, page: PageSocket, playing: readonly SoundOnPage[]): void {
    if (!this.isLiveOn(channelId)) page.emit('stop-all-sounds');
    for (const { slotId, playId } of playing) {
      const entry = this.sounds.get(slotId);
      if (entry?.playId === playId) entry.players.add(page.id);
      else page.emit('stop-sound', { playId, fadeMs: 0 });
    }
    for (const entry of this.sounds.values()) {
      if (entry.channelId === channelId && entry.message && entry.players.lacks(page.id)) {
        entry.players.add(page.id);
        page.emit('play-sound', { ...entry.message, waitsOn: entry.loai === 'music' ? [page.id] : [] });
        if (entry.paused) page.emit('pause-sound', { playId: entry.playId, fadeMs: 0 });
      }
    }
  }

  /** A page has left: what only it could play is over. */
  pageLeft(channelId: number | null): void {
    this.forgetAll(entry => entry.channelId === channelId && entry.players.areGone);
  }

  /** A speaker page has come, perhaps in place of another: only what one of them says that it plays is on air. */
  doubtSpeaker(): void {
    const ofSpeaker = [...this.sounds].filter(([, { channelId }]) => channelId === null);
    this.turnsInDoubt = new Map(ofSpeaker.map(([, { playId, turns }]) => [playId, turns]));
    this.forgetAll(entry => entry.channelId === null);
  }

  /** The speaker page plays these, whoever started them: they light their tiles and can be stopped. */
  takeBack(page: string, sounds: readonly SoundOnPage[]): void {
    for (const { slotId, playId, paused, secondsLeft } of sounds) {
      const known = this.sounds.get(slotId);
      if (known?.playId === playId) {
        known.players.add(page);
        continue;
      }
      const turns = this.turnsInDoubt.get(playId) ?? null;
      const sound = soundSlots.get(slotId) ?? { ...NO_TILE, id: slotId };
      const entry = this.add(sound, { playId, channelId: null, paused, turns }, [page]);
      this.soundSeq = Math.max(this.soundSeq, playId);
      if (!paused)
        this.restartTimeout(
          slotId,
          entry,
          secondsLeft === null ? undefined : timeoutForLengthMs(secondsLeft),
        );
    }
    if (sounds.length > 0) this.broadcastSounds();
  }

  broadcastSounds(): void {
    this.tools.io.emit('sounds-playing', {
      ids: this.keys({ paused: false }),
      paused: this.keys({ paused: true }),
      nhac: this.trangThaiNhac(),
    });
  }

  private add(
    { id, loai, fade_in_ms, fade_out_ms }: Pick<PlayableSound, 'id' | 'loai' | 'fade_in_ms' | 'fade_out_ms'>,
    play: Pick<SoundEntry, 'playId' | 'channelId'> & Partial<SoundEntry>,
    pages?: string[],
  ): SoundEntry {
    const players = new Players(this.tools.io, play.channelId, pages);
    const rest = { paused: false, turns: null, players, cancelTimeout: () => {} };
    const entry = { loai, fadeInMs: fade_in_ms, fadeOutMs: fade_out_ms, ...rest, ...play };
    this.sounds.set(id, entry);
    return entry;
  }

  private end(key: number, entry: SoundEntry): void {
    this.forget(key);
    // another page may still wait for its scene with it
    if (!entry.players.areGone) this.tellStop(entry, entry.fadeOutMs);
    if (!this.playNextTurn(entry.turns)) this.broadcastSounds();
  }

  private playNextTurn(turns: WaitingTurns | null): boolean {
    if (!turns || turns.left < 1 || (this.tools.controls.paused && !turns.force)) return false;
    return 'playing' in this.playSound(turns.sound, { ...turns, left: turns.left - 1 });
  }

  private tellStop(entry: SoundEntry, fadeMs: number): void {
    this.room(entry).emit('stop-sound', { playId: entry.playId, fadeMs });
  }

  private room({ channelId }: SoundEntry) {
    return this.tools.io.to(phongTieng(channelId));
  }

  private sendPlay(sound: PlayableSound, entry: SoundEntry): void {
    entry.message = {
      playId: entry.playId,
      slotId: sound.id,
      soundUrl: `/uploads/${sound.sound_filename}`,
      volume: sound.volume,
      masterVolume: this.tools.controls.masterVolume,
      startMs: sound.start_ms,
      endMs: sound.end_ms,
      fadeInMs: sound.fade_in_ms,
      fadeOutMs: sound.fade_out_ms,
      waitsOn: sound.loai === 'music' ? entry.players.highest() : [],
      lap: sound.loai === 'music' && Boolean(sound.lap),
    };
    this.room(entry).emit('play-sound', entry.message);
  }

  private pause(entry: SoundEntry): void {
    entry.paused = true;
    entry.cancelTimeout();
    this.room(entry).emit('pause-sound', { playId: entry.playId, fadeMs: entry.fadeOutMs });
  }

  private resume(key: number, entry: SoundEntry): void {
    entry.paused = false;
    this.room(entry).emit('resume-sound', { playId: entry.playId, fadeMs: entry.fadeInMs });
    this.restartTimeout(key, entry);
  }

  private restartTimeout(
    key: number,
    entry: SoundEntry,
    delayMs = safetyTimeoutMs(!entry.players.areGone, entry.loai === 'music' ? MUSIC_TIMEOUT_MS : undefined),
  ): void {
    entry.cancelTimeout();
    entry.cancelTimeout = this.tools.clock.after(delayMs, () => this.onSoundEnded(key, entry.playId));
  }

  private forgetAll(isOver: (entry: SoundEntry) => boolean): void {
    const keys = [...this.sounds].filter(([, entry]) => isOver(entry)).map(([key]) => key);
    for (const key of keys) this.forget(key);
    if (keys.length > 0) this.broadcastSounds();
  }

  private forget(key: number): SoundEntry | undefined {
    const entry = this.sounds.get(key);
    entry?.cancelTimeout();
    this.sounds.delete(key);
    return entry;
  }
}
