// Reads a donation out, once: the temple's cues, then the cloud's recording or else the browser's own voice.
import { mucCua } from '../../../common/donations/merit.ts';
import type { DonationItem } from '../../../types/donations.ts';
import type { Look } from '../play/look.ts';
import { frameMs, type Playback, soTienCua } from '../play/playback.ts';
import { loiTrinhDuyet } from './fallback-text.ts';
import { VoiceHold } from './hold.ts';
import type { Speakers } from './speakers.ts';
import {
  AM_CHUA,
  GIONG_CHUA,
  LEAD_SECONDS,
  lucVaoGiong,
  PLAIN_VOICE,
  type VoiceEntries,
  voiceEntries,
} from './temple-timing.ts';

/** A page that joins later than this share of the frame stays silent. */
const LATEST_START = 0.2;
const LOADING_MS = 8000;
/** Where the browser has no voice, nothing but the recording can read the message. */
const LOADING_ALONE_MS = 20_000;
const BREATH_MS = 300;
const BROWSER_BREATH_MS = 800;
const CHARACTERS_PER_SECOND = 13;
const REMEMBERED_ITEMS = 50;

/** One item's turn at the speakers. */
interface Turn {
  item: DonationItem;
  /** The merit tier; null outside the temple theme. */
  tier: number | null;
  entries?: VoiceEntries;
  /** The played time at which the browser's voice reads the item, unless a recording has come by then. */
  sayAtMs: number;
}

const textOf = ({ item, tier }: Turn) => loiTrinhDuyet(item, tier !== null);
const secondsToRead = (text: string) => text.length / CHARACTERS_PER_SECOND;

export class Voice {
  readonly hold = new VoiceHold();
  private spoken: string[] = [];
  private turn: Turn | null = null;
  private readonly speakers: Speakers;
  private readonly playback: Playback;
  private readonly look: Look;

  constructor(speakers: Speakers, playback: Playback, look: Look) {
    this.speakers = speakers;
    this.playback = playback;
    this.look = look;
  }

  async speak(): Promise<void> {
    const { item } = this.playback;
    const { laChua, merit } = this.look;
    if (!item || item.paused || this.spoken.includes(item.id) || !(item.tts || laChua)) return;
    if (this.playback.progress(item) > LATEST_START) return;
    this.spoken = [item.id, ...this.spoken.slice(0, REMEMBERED_ITEMS)];
    const tier = laChua ? mucCua(merit, soTienCua(item)) : null;
    const turn: Turn = { item, tier, sayAtMs: Infinity };
    const hasOnlyRecording = item.tts && !this.speakers.canSay();
    if (item.tts && !hasOnlyRecording) turn.sayAtMs = this.playedMs(turn) + LOADING_MS;
    this.turn = turn;
    this.holdFor(turn, hasOnlyRecording ? LOADING_ALONE_MS : LOADING_MS);
    try {
      await this.play(turn);
    } catch (error) {
      if (this.turn !== turn) return; // silenced, or overtaken by the browser's voice
      console.warn('[voice]', error);
      this.fallBack(turn);
    }
  }

  /** Silences the page, also what is still being loaded. */
  dungDoc(): void {
    this.turn = null;
    this.speakers.stop();
  }

  tamDungDoc(paused: boolean): void {
    this.speakers.setPaused(paused);
  }

  /** Call it on every frame: what waits for a moment of played time outlasts any pause. */
  sayIfDue(): void {
    if (!this.turn || this.playback.item?.paused || this.playedMs(this.turn) < this.turn.sayAtMs) return;
    // A new turn, so that a recording that comes after all finds its own over.
    const turn = { ...this.turn, sayAtMs: Infinity };
    this.turn = turn;
    const text = textOf(turn);
    this.holdFor(turn, secondsToRead(text) * 1000 + BROWSER_BREATH_MS);
    this.speakers.say(text, turn.item.voice, isRead => (isRead ? this.holdFor(turn, 0) : this.release(turn)));
  }

  private async play(turn: Turn): Promise<void> {
    const { speakers } = this;
    speakers.open();
    const loading = turn.item.tts ? speakers.loadVoice(turn.item.id) : null;
    loading?.catch(() => {}); // its failure counts only after the cues
    if (turn.tier !== null) await this.phatAmChua(turn, turn.tier);
    if (!loading) return this.holdFor(turn, ((turn.entries?.normal ?? 0) - speakers.now()) * 1000);
    const recording = await loading;
    if (this.turn !== turn) return;
    turn.sayAtMs = Infinity;
    const treatment = turn.tier === null ? PLAIN_VOICE : GIONG_CHUA[turn.tier]!;
    const seconds = recording.duration / treatment.rate;
    const delay = this.makeRoom(turn, seconds);
    const tailMs = treatment.echoSeconds * 1000 + BREATH_MS;
    this.holdFor(turn, (delay + seconds) * 1000 + tailMs);
    speakers.playVoice(recording, speakers.now() + delay, treatment, () => {
      if (this.playedMs(turn) + tailMs < this.hold.doiGiong.untilMs) this.holdFor(turn, tailMs);
    });
  }

  private async phatAmChua(turn: Turn, tier: number): Promise<void> {
    const cues = AM_CHUA[tier]!;
    const recordings = await Promise.all(cues.map(([name]) => this.speakers.loadCue(name)));
    if (this.turn !== turn) return;
    // Taken only now, or a slow load would bunch the knocks up.
    const start = this.speakers.now() + LEAD_SECONDS;
    for (const [index, [name, at]] of cues.entries())
      this.speakers.playCue(name, recordings[index]!, start + at);
    const lengths = recordings.map(recording => recording?.duration);
    turn.entries = voiceEntries(cues, lengths, start);
  }

  /** The seconds until a voice of this length comes in; bells that it cuts in over are turned down. */
  private makeRoom(turn: Turn, voiceSeconds: number): number {
    if (!turn.entries) return LEAD_SECONDS;
    const now = this.speakers.now();
    const frameEnd = now + (frameMs(turn.item) - this.playedMs(turn)) / 1000;
    const start = lucVaoGiong(turn.entries, voiceSeconds, frameEnd, now);
    if (start < turn.entries.normal - LEAD_SECONDS) this.speakers.duckBells(start);
    return start - now;
  }

  private fallBack(turn: Turn): void {
    if (!turn.item.tts) return void this.release(turn);
    const delayMs = turn.entries ? this.makeRoom(turn, secondsToRead(textOf(turn))) * 1000 : 0;
    this.holdFor(turn, delayMs + BROWSER_BREATH_MS);
    turn.sayAtMs = this.playedMs(turn) + delayMs;
    this.sayIfDue();
  }

  /** By the newest package: a pause moves the item's start. */
  private playedMs({ item }: Turn): number {
    return this.playback.played(this.playback.item ?? item);
  }

  private holdFor(turn: Turn, ms: number): void {
    if (this.turn === turn)
      this.hold.doiGiong = { id: turn.item.id, untilMs: Math.max(1, this.playedMs(turn) + ms) };
  }

  private release(turn: Turn): void {
    if (this.turn === turn) this.hold.doiGiong = { id: turn.item.id, untilMs: 0 };
  }
}
