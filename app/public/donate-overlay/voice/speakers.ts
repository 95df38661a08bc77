// The page's sound output: Web Audio for recordings and cues, speech synthesis for the browser's voice.
import { clamp } from '../../../common/numbers.ts';
import {
  type CueName,
  gainInto,
  isKnock,
  loadCue,
  loadRecording,
} from '../../shared/lib/media/temple-cues.ts';
import type { Look } from '../play/look.ts';
import { chuong, mo, vang } from './made-sounds.ts';
import type { Treatment } from './temple-timing.ts';

/** Times are seconds on the audio clock, which stands still during a pause. */
export interface Speakers {
  /** Throws where there is no Web Audio. */
  open(): void;
  now(): number;
  loadVoice(itemId: string): Promise<AudioBuffer>;
  loadCue(name: CueName): Promise<AudioBuffer | null>;
  playCue(name: CueName, recording: AudioBuffer | null, at: number): void;
  duckBells(at: number): void;
  playVoice(recording: AudioBuffer, at: number, treatment: Treatment, onEnded: () => void): void;
  /** Whether the browser has a voice at all. */
  canSay(): boolean;
  say(text: string, preset: string, onDone: (isRead: boolean) => void): void;
  setPaused(paused: boolean): void;
  stop(): void;
}

const AM_TO: Record<CueName, number> = {
  'mo-nhe': 0.7,
  mo: 0.85,
  'chuong-nho': 0.8,
  'chuong-dong': 0.85,
  'dai-hong-chung': 0.9,
};
const VOICE_LEVEL = 0.95;
const DUCKED = 0.3;
const DUCKING_SECONDS = 0.5;

const voicePresets: Record<string, { rate: number; pitch: number }> = {
  'vi-standard': { rate: 0.98, pitch: 1 },
  'vi-bright': { rate: 1.08, pitch: 1.18 },
  'vi-warm': { rate: 0.92, pitch: 0.82 },
};

const heSo = (percent: number) => clamp(Number(percent) / 100 || 0, 0, 2);

export class PageSpeakers implements Speakers {
  private readonly look: Look;
  private readonly speech: SpeechSynthesis | undefined = window.speechSynthesis;
  /** The context is made for the first sound, and rests between items. */
  private audio: AudioContext | undefined;
  /** All of one item's sound passes here, so that its echo too can be cut off. */
  private master: GainNode | undefined;
  private sources: AudioScheduledSourceNode[] = [];
  private bells: { level: AudioParam; at: number }[] = [];
  /** For the item's recording: loading on for nobody, it would hold one of the browser's few connections. */
  private wish = new AbortController();

  constructor(look: Look) {
    this.look = look;
    this.canSay(); // the first look makes the browser load its voices
  }

  private get context(): AudioContext {
    this.audio ??= new AudioContext();
    return this.audio;
  }

  open(): void {
    this.master = gainInto(this.context.destination, 1);
    this.runClock(true);
  }

  now(): number {
    return this.context.currentTime;
  }

  loadVoice(itemId: string): Promise<AudioBuffer> {
    this.wish = new AbortController();
    const url = `/api/donate/tieng/${encodeURIComponent(itemId)}`;
    return loadRecording(this.context, url, this.wish, 'no-store');
  }

  loadCue(name: CueName): Promise<AudioBuffer | null> {
    return loadCue(name, this.context);
  }

  playCue(name: CueName, recording: AudioBuffer | null, at: number): void {
    const output = gainInto(this.master!, heSo(this.look.amLuong.chuong) * (recording ? AM_TO[name] : 1));
    if (recording) this.start(recording, at).connect(output);
    else this.sources.push(...(isKnock(name) ? mo(output, at, name === 'mo-nhe') : chuong(output, at)));
    if (!isKnock(name)) this.bells.push({ level: output.gain, at });
  }

  duckBells(voiceAt: number): void {
    for (const { level, at } of this.bells) {
      const full = level.value;
      if (at >= voiceAt) level.value = full * DUCKED;
      else
        level.setValueAtTime(full, voiceAt).linearRampToValueAtTime(full * DUCKED, voiceAt + DUCKING_SECONDS);
    }
  }

  playVoice(recording: AudioBuffer, at: number, treatment: Treatment, onEnded: () => void): void {
    const { rate, echoMix, echoSeconds } = treatment;
    const bus = gainInto(this.master!, VOICE_LEVEL * heSo(this.look.amLuong.giong));
    const source = this.start(recording, at, rate);
    source.onended = onEnded;
    source.connect(bus);
    if (echoMix > 0) source.connect(vang(this.context, echoSeconds)).connect(gainInto(bus, echoMix));
  }

  canSay(): boolean {
    return (this.speech?.getVoices().length ?? 0) > 0;
  }

  say(text: string, preset: string, onDone: (isRead: boolean) => void): void {
    this.wish.abort();
    if (!this.speech) return;
    const utterance = Object.assign(new SpeechSynthesisUtterance(text), {
      ...(voicePresets[preset] ?? voicePresets['vi-standard']),
      lang: 'vi-VN',
      volume: Math.min(1, heSo(this.look.amLuong.giong)),
      voice: this.speech.getVoices().find(({ lang }) => lang.toLowerCase().startsWith('vi')) ?? null,
      onend: () => onDone(true),
      onerror: () => onDone(false),
    });
    this.speech.speak(utterance);
  }

  setPaused(paused: boolean): void {
    if (this.master) this.runClock(!paused);
    if (paused) this.speech?.pause();
    else this.speech?.resume();
  }

  stop(): void {
    this.wish.abort();
    for (const source of this.sources) source.stop();
    this.sources = [];
    this.bells = [];
    this.master?.disconnect();
    this.master = undefined;
    this.runClock(false);
    this.speech?.cancel();
  }

  private start(buffer: AudioBuffer, at: number, playbackRate = 1): AudioBufferSourceNode {
    const source = new AudioBufferSourceNode(this.context, { buffer, playbackRate });
    source.start(at);
    this.sources.push(source);
    return source;
  }

  private runClock(runs: boolean): void {
    // A browser may refuse sound before a click; the card plays all the same.
    (runs ? this.audio?.resume() : this.audio?.suspend())?.catch(() => {});
  }
}
