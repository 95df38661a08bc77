import { ffmpeg } from './ffmpeg.ts';

/** Writes a real effect clip: transparent for its first half, then a red bar on a transparent ground. */
export function makeClip(
  path: string,
  { seconds = 2, width = 720, height = 1280, framesPerSecond = 10 } = {},
): string {
  const bar = `color=red:s=${width / 2}x${height}:r=${framesPerSecond}:d=${seconds},format=yuva420p`;
  const ground = `pad=${width}:${height}:${width / 4}:0:black@0`;
  const picture = `${bar},${ground},fade=in:st=${seconds / 2}:d=0.1:alpha=1`;
  // One thread: this codec's own threads spin while they wait, and on a busy machine they never get done.
  const codec = '-threads 1 -c:v libvpx -auto-alt-ref 0 -b:v 300k -deadline realtime'.split(' ');
  ffmpeg('-f', 'lavfi', '-i', picture, ...codec, path);
  return path;
}
