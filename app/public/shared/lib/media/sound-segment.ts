// The part of a sound file that plays, chosen on its waveform. All times are milliseconds.
import { clamp } from '../../../../common/numbers.ts';
import { releaseMedia } from './release-media.ts';

export interface SoundSegment {
  start: number;
  end: number;
}

/** Anything shorter is only a click. */
const SHORTEST_SEGMENT_MS = 100;

/** The start handle dragged to a point. */
export const dragStart = ({ end }: SoundSegment, at: number): SoundSegment => ({
  start: clamp(at, 0, end - SHORTEST_SEGMENT_MS),
  end,
});

/** The end handle dragged to a point of a file of that length. */
export const dragEnd = ({ start }: SoundSegment, at: number, length: number): SoundSegment => ({
  start,
  end: Math.min(length, Math.max(at, start + SHORTEST_SEGMENT_MS)),
});

/** The whole segment moved, as long as before, and never beyond the file. */
export function shiftSegment({ start, end }: SoundSegment, by: number, length: number): SoundSegment {
  const span = end - start;
  const moved = clamp(start + by, 0, Math.max(0, length - span));
  return { start: moved, end: moved + span };
}

/** A new segment swept between two points; null while it is too short. */
export function sweepSegment(from: number, to: number): SoundSegment | null {
  const segment = { start: Math.min(from, to), end: Math.max(from, to) };
  return segment.end - segment.start >= SHORTEST_SEGMENT_MS ? segment : null;
}

/** Where a segment lies on a track, as shares of its width; the end is never left of the start. */
export function segmentShares({ start, end }: SoundSegment, length: number): { from: number; to: number } {
  const scale = length || 1;
  const from = Math.min(1, start / scale);
  return { from, to: Math.min(1, Math.max(from, end / scale)) };
}

/** The point of the file under the pointer. */
export function pointOnTrack(track: Element, clientX: number, length: number): number {
  const { left, width } = track.getBoundingClientRect();
  return width > 0 ? clamp((clientX - left) / width, 0, 1) * length : 0;
}

/**
 * The length of a sound file, 0 when the file does not tell it: a recording made in a browser often does not.
 * Rejects for a file that cannot be read.
 */
export async function soundLengthMs(url: string): Promise<number> {
  const audio = new Audio();
  audio.preload = 'metadata';
  const { duration } = await new Promise<HTMLAudioElement>((resolve, reject) => {
    audio.onloadedmetadata = () => resolve(audio);
    audio.onerror = () => reject(new Error(`${url}: ${audio.error?.message}`));
    audio.src = url;
  });
  // A file that is half read holds one of the few connections that the browser opens to the server.
  releaseMedia(audio);
  return Number.isFinite(duration) ? duration * 1000 : 0;
}
