import type { PlaySoundMessage } from '../../app/types/playback.ts';

/** The whole of a tone that a test page hands out, for the page that plays it. */
export const toneMessage = (fields: Partial<PlaySoundMessage> = {}): PlaySoundMessage => ({
  playId: 1,
  slotId: 7,
  soundUrl: '/uploads/tone.wav',
  volume: 100,
  masterVolume: 10,
  startMs: 0,
  endMs: null,
  fadeInMs: 0,
  fadeOutMs: 0,
  waitsOn: [],
  lap: false,
  ...fields,
});

/** A WAV file with a quiet tone. */
export function toneWav(seconds: number): Buffer<ArrayBuffer> {
  const rate = 8000;
  const samples = Buffer.from(Array.from({ length: rate * seconds }, (_, i) => 128 + 40 * Math.sin(i / 3)));
  const header = Buffer.alloc(44);
  header.write('RIFF');
  header.writeUInt32LE(36 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20); // plain samples
  header.writeUInt16LE(1, 22); // one channel
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}
