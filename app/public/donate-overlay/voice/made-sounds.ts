// Sounds made in the page: a bell and a knock for a recording that cannot be loaded, and the hall's echo.
import { gainInto } from '../../shared/lib/media/temple-cues.ts';
import { MADE_KNOCK_SECONDS } from './temple-timing.ts';

/**
 * Each row holds a frequency in hertz, a peak level and a decay in seconds; the higher a partial,
 * the softer and shorter it is.
 */
const BELL_PARTIALS = [
  [392, 0.3, 4.5],
  [786, 0.13, 3],
  [1176, 0.07, 2.2],
  [1960, 0.035, 1.2],
] as const;

/**
 * The level starts at 0, so nothing is heard until the caller schedules its envelope. The stop is
 * set here already, and the oscillator is handed back so that it can be cut off sooner.
 */
function tone(output: AudioNode, options: OscillatorOptions, at: number, seconds: number) {
  const envelope = gainInto(output, 0);
  const oscillator = new OscillatorNode(output.context, options);
  oscillator.connect(envelope);
  oscillator.start(at);
  oscillator.stop(at + seconds);
  return { oscillator, level: envelope.gain };
}

export const chuong = (output: AudioNode, at: number): OscillatorNode[] =>
  BELL_PARTIALS.map(([frequency, peak, decay]) => {
    const { oscillator, level } = tone(output, { frequency }, at, decay);
    // An exponential ramp can neither start from nor reach zero, hence the linear rise over 5 ms
    // and the fall to 0.0001 instead of 0.
    level
      .setValueAtTime(0, at)
      .linearRampToValueAtTime(peak, at + 0.005)
      .exponentialRampToValueAtTime(0.0001, at + decay);
    return oscillator;
  });

export function mo(output: AudioNode, at: number, isLight: boolean): OscillatorNode[] {
  const { oscillator, level } = tone(output, { type: 'triangle' }, at, MADE_KNOCK_SECONDS);
  // The pitch drops from 1150 to 520 Hz within 70 ms, while the level dies away over 160 ms; a
  // light knock differs only in starting at 0.3 instead of 0.5.
  oscillator.frequency.setValueAtTime(1150, at).exponentialRampToValueAtTime(520, at + 0.07);
  level.setValueAtTime(isLight ? 0.3 : 0.5, at).exponentialRampToValueAtTime(0.001, at + 0.16);
  return [oscillator];
}

/** Noise that dies away; each channel has its own, which widens the echo. */
export function vang(context: BaseAudioContext, seconds: number): ConvolverNode {
  // Length in samples for each channel: 2 seconds at 48,000 Hz make 96,000. The noise below fades
  // along a power curve, so halfway through it is down to 0.5 ** 2.6, about 0.16 of its first
  // strength.
  const length = Math.floor(context.sampleRate * seconds);
  const buffer = context.createBuffer(2, length, context.sampleRate);
  for (const samples of [buffer.getChannelData(0), buffer.getChannelData(1)])
    for (let index = 0; index < length; index++)
      samples[index] = (Math.random() * 2 - 1) * (1 - index / length) ** 2.6;
  return new ConvolverNode(context, { buffer });
}
