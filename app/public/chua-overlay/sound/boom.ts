/*
 * Builds the sound from noise and an oscillator, without a recording. Both pass through one
 * envelope, so they fade together, and everything is scheduled at once on the audio clock.
 */
import { gainInto } from '../../shared/lib/media/temple-cues.ts';

/** A karma strike: noise that darkens as it dies away, over a falling thump. Longer and louder with the tier. */
export function boom(output: AudioNode, tier: number): void {
  const { context } = output;
  // Tier 2 lasts 0.45 + 1 = 1.45 seconds, peaks at 0.55 and opens the filter at 2200 Hz.
  const seconds = 0.45 + tier * 0.5;
  const [start, end] = [context.currentTime, context.currentTime + seconds];
  const envelope = gainInto(output, 0);
  // An exponential ramp cannot reach zero, so it ends at 0.001.
  envelope.gain
    .setValueAtTime(0, start)
    .linearRampToValueAtTime(0.35 + tier * 0.1, start + 0.01)
    .exponentialRampToValueAtTime(0.001, end);

  const buffer = context.createBuffer(1, Math.ceil(context.sampleRate * seconds), context.sampleRate);
  buffer.copyToChannel(
    Float32Array.from({ length: buffer.length }, () => Math.random() * 2 - 1),
    0,
  );
  const noise = new AudioBufferSourceNode(context, { buffer });
  const filter = new BiquadFilterNode(context, { type: 'lowpass' });
  filter.frequency.setValueAtTime(1200 + tier * 500, start).exponentialRampToValueAtTime(120, end);
  noise.connect(filter).connect(envelope);
  noise.start(start);

  const thump = new OscillatorNode(context);
  thump.frequency.setValueAtTime(150 - tier * 15, start).exponentialRampToValueAtTime(35, end);
  thump.connect(gainInto(envelope, 0.6));
  thump.start(start);
  // The noise ends with its buffer, but an oscillator sounds until it is stopped.
  thump.stop(end);
}
