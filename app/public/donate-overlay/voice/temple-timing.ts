// The sound of each merit tier, and when the voice comes in. Times are seconds on the audio clock.
import { type Cue, isKnock } from '../../shared/lib/media/temple-cues.ts';

export interface Treatment {
  /** Changes speed and pitch together. */
  rate: number;
  echoMix: number;
  echoSeconds: number;
}

export const PLAIN_VOICE: Treatment = { rate: 1, echoMix: 0, echoSeconds: 0 };

export const GIONG_CHUA: Treatment[] = [
  { ...PLAIN_VOICE, rate: 1.13 },
  { ...PLAIN_VOICE, rate: 1.07 },
  PLAIN_VOICE,
  { rate: 1, echoMix: 0.16, echoSeconds: 1.6 },
  { rate: 0.97, echoMix: 0.28, echoSeconds: 2.4 },
  { rate: 0.94, echoMix: 0.42, echoSeconds: 3.2 },
  { rate: 0.9, echoMix: 0.55, echoSeconds: 4.2 },
];

const repeated = (name: Cue[0], ...starts: number[]): Cue[] => starts.map(start => [name, start]);

export const AM_CHUA: Cue[][] = [
  repeated('mo-nhe', 0),
  repeated('mo', 0, 0.32),
  repeated('mo', 0, 0.3, 0.6),
  repeated('chuong-nho', 0),
  repeated('chuong-dong', 0),
  repeated('dai-hong-chung', 0),
  [...repeated('mo', 0), ...repeated('dai-hong-chung', 0.45, 2.65, 4.85)],
];

/** What is scheduled closer to now than this may lose its beginning. */
export const LEAD_SECONDS = 0.05;
export const MADE_KNOCK_SECONDS = 0.18;
const BELL_ALONE_SECONDS = 1.2;
const OVERRUN_SECONDS = 6;

export interface VoiceEntries {
  /** After all cues. */
  normal: number;
  /** After the first bell has been heard. */
  earliest: number;
}

/** `lengths` are those of the cues' recordings, where they have one. */
export function voiceEntries(cues: Cue[], lengths: (number | undefined)[], start: number): VoiceEntries {
  const ends = cues.map(([name, at], index) => {
    const knockSeconds = Math.min(lengths[index] ?? MADE_KNOCK_SECONDS, 0.6) + 0.3;
    return start + at + (isKnock(name) ? knockSeconds : BELL_ALONE_SECONDS);
  });
  const normal = Math.max(...ends);
  return { normal, earliest: Math.min(normal, ...ends.filter((_, index) => !isKnock(cues[index]![0]))) };
}

/** A long voice cuts in over the bells, so as to end soon after the frame. */
export function lucVaoGiong(
  entries: VoiceEntries,
  voiceSeconds: number,
  frameEnd: number,
  now: number,
): number {
  const latest = Math.max(frameEnd + OVERRUN_SECONDS - voiceSeconds, entries.earliest);
  return Math.max(now + LEAD_SECONDS, Math.min(entries.normal, latest));
}
