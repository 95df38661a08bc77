/*
 * Plays the banner's fanfare from oscillators. fanfareOf lays out the notes in seconds from the
 * start of the performance, with the chord on the burst; phatAmThangCap moves them onto the audio
 * clock and passes them to sound. One AudioContext is made at the first fanfare and kept for later
 * ones. If it cannot be resumed within the limit, the turn stays silent.
 */
import { within } from '../../../common/waiting.ts';
import type { Rise } from './turn.ts';

const RESUME_LIMIT_MS = 300;
/**
 * Not zero, because an exponential ramp can neither start from zero nor reach it.
 */
const SILENCE = 0.0001;

const ARPEGGIO = [523.25, 659.25, 783.99, 1046.5, 1174.66, 1318.51, 1567.98];
const FULL_CHORD = [523.25, 659.25, 783.99, 1046.5, 1318.51, 1567.98, 2093];
const PLAIN_CHORD = [523.25, 659.25, 783.99, 1046.5, 1567.98];
const HEARTBEATS = [0.5, 0.68, 1, 1.18];

/** Times are in seconds. */
interface Note {
  hertz: number;
  start: number;
  length: number;
  wave: OscillatorType;
  peak: number;
}

export function fanfareOf({ isJoin, dotPhaBac, newTier, burstMs }: Rise): Note[] {
  const burst = burstMs / 1000;
  const note = (
    hertz: number,
    start: number,
    length: number,
    peak: number,
    wave: OscillatorType = 'sine',
  ) => ({ hertz, start, length, wave, peak });
  const chord = dotPhaBac || newTier >= 5 ? FULL_CHORD : PLAIN_CHORD;
  // The arpeggio fills the first part of the charge: with a burst at 2 s its seven notes come
  // about 0.25 s apart, the last at 1.47 s. The chord is strummed, 40 ms from note to note.
  return [
    ...ARPEGGIO.map((hertz, index) => note(hertz, (index * 0.86 * burst) / ARPEGGIO.length, 0.24, 0.055)),
    ...(isJoin ? HEARTBEATS : []).map(start => note(98, start, 0.16, 0.1)),
    ...chord.map((hertz, index) =>
      note(hertz, burst + 0.04 * index, 1.35, 0.075, index % 2 ? 'sine' : 'triangle'),
    ),
    note(130.81, burst, 0.7, 0.14),
  ];
}

let audio: AudioContext | undefined;

export async function phatAmThangCap(rise: Rise): Promise<void> {
  audio ??= new AudioContext();
  if (audio.state !== 'running') await within(RESUME_LIMIT_MS, audio.resume());
  // notes put on a clock that stands still would all sound together after the first click
  if (audio.state !== 'running') return;
  const now = audio.currentTime;
  for (const note of fanfareOf(rise)) sound(audio, { ...note, start: now + note.start });
}

function sound(context: AudioContext, { hertz, start, length, wave, peak }: Note): void {
  const tone = new OscillatorNode(context, { frequency: hertz, type: wave });
  const envelope = new GainNode(context, { gain: SILENCE });
  envelope.gain.setValueAtTime(SILENCE, start);
  envelope.gain.exponentialRampToValueAtTime(peak, start + 0.03);
  envelope.gain.exponentialRampToValueAtTime(SILENCE, start + length);
  tone.connect(envelope).connect(context.destination);
  tone.onended = () => envelope.disconnect();
  tone.start(start);
  // Stops slightly after the envelope has sunk to silence, so that the cut is not heard as a
  // click.
  tone.stop(start + length + 0.02);
}
