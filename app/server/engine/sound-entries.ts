import type { FromLive } from '../../types/live.ts';
import type { MusicState, SoundOnPage } from '../../types/playback.ts';
import type { SoundSlot } from '../../types/rows.ts';
import { soundSlots } from '../store/index.ts';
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
  cancelTimeout: () => void;
}

/** The sound of a rule, or of a tile that was deleted meanwhile. */
const NO_TILE = { loai: 'sfx', fade_in_ms: 100, fade_out_ms: 100 } as const;

/** The sounds that live now, sounding or paused. There is no queue: sounds overlap freely. */
export class SoundEntries {
  private readonly tools: EngineTools;
  /** By tile id; the sound of a rule stands under the negative rule id. */
  private readonly sounds = new Map<number, SoundEntry>();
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
    this.room(entry).emit('stop-sound', { playId: entry.playId, fadeMs });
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

  setSoundDuration(key: number, seconds: number, playId?: number): void {
    const entry = this.sounds.get(key);
    if (!entry || !Number.isFinite(seconds) || !isAbout(playId, entry.playId)) return;
    // A paused sound has no end to wait for; the player reports the rest when it resumes.
    if (!entry.paused) this.restartTimeout(key, entry, timeoutForLengthMs(seconds));
  }

  onSoundEnded(key: number, playId?: number): void {
    const entry = this.sounds.get(key);
    if (!entry || !isAbout(playId, entry.playId)) return;
    this.forget(key);
    if (!this.playNextTurn(entry.turns)) this.broadcastSounds();
  }

  /** The pages that played these sounds are gone; null is the speaker page. */
  clearSoundsOfChannel(channelId: number | null): void {
    const keys = [...this.sounds].filter(([, entry]) => entry.channelId === channelId).map(([key]) => key);
    for (const key of keys) this.forget(key);
    if (keys.length > 0) this.broadcastSounds();
  }

  /** The speaker page plays these, whoever started them: they light their tiles and can be stopped. */
  takeBack(sounds: readonly SoundOnPage[]): void {
    for (const { slotId, playId, paused, secondsLeft } of sounds) {
      const sound = soundSlots.get(slotId) ?? { ...NO_TILE, id: slotId };
      const entry = this.add(sound, { playId, channelId: null, paused });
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
  ): SoundEntry {
    const rest = { paused: false, turns: null, cancelTimeout: () => {} };
    const entry = { loai, fadeInMs: fade_in_ms, fadeOutMs: fade_out_ms, ...rest, ...play };
    this.sounds.set(id, entry);
    return entry;
  }

  private playNextTurn(turns: WaitingTurns | null): boolean {
    if (!turns || turns.left < 1 || (this.tools.controls.paused && !turns.force)) return false;
    return 'playing' in this.playSound(turns.sound, { ...turns, left: turns.left - 1 });
  }

  private room({ channelId }: SoundEntry) {
    return this.tools.io.to(phongTieng(channelId));
  }

  private sendPlay(sound: PlayableSound, entry: SoundEntry): void {
    this.room(entry).emit('play-sound', {
      playId: entry.playId,
      slotId: sound.id,
      soundUrl: `/uploads/${sound.sound_filename}`,
      volume: sound.volume,
      masterVolume: this.tools.controls.masterVolume,
      startMs: sound.start_ms,
      endMs: sound.end_ms,
      fadeInMs: sound.fade_in_ms,
      fadeOutMs: sound.fade_out_ms,
      lap: sound.loai === 'music' && Boolean(sound.lap),
    });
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
    delayMs = safetyTimeoutMs(this.tools.io, entry.channelId),
  ): void {
    entry.cancelTimeout();
    entry.cancelTimeout = this.tools.clock.after(delayMs, () => this.onSoundEnded(key, entry.playId));
  }

  private forget(key: number): SoundEntry | undefined {
    const entry = this.sounds.get(key);
    entry?.cancelTimeout();
    this.sounds.delete(key);
    return entry;
  }
}
