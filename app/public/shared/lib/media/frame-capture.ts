// One still out of a clip, by a video element that nobody ever sees.
import { el } from '../dom.ts';
import { fileAddress } from './library-files.ts';
import { releaseMedia } from './release-media.ts';

const WIDTH = 360;
const QUALITY = 0.72;
const CAPTURE_TIMEOUT_MS = 30_000;
/** Video decoders running at once in one page. */
const MAX_ACTIVE = 2;

const waiting: (() => Promise<void>)[] = [];
let active = 0;

/** Waits for a free decoder. Gives null for a clip without a picture. */
export function captureInTurn(filename: string, percent: number): Promise<Blob | null> {
  return new Promise(resolve => {
    waiting.push(async () => resolve(await capture(filename, percent)));
    pump();
  });
}

function pump(): void {
  while (active < MAX_ACTIVE) {
    const next = waiting.shift();
    if (!next) return;
    active++;
    void next().finally(() => {
      active--;
      pump();
    });
  }
}

function capture(filename: string, percent: number): Promise<Blob | null> {
  const video = el('video', { muted: true, playsInline: true, preload: 'metadata' });
  const stop = new AbortController();
  const once = { once: true, signal: stop.signal };
  return new Promise<Blob | null>(resolve => {
    const watchdog = setTimeout(() => finish(null), CAPTURE_TIMEOUT_MS);
    const finish = (frame: Blob | null) => {
      if (stop.signal.aborted) return;
      stop.abort();
      clearTimeout(watchdog);
      releaseMedia(video);
      resolve(frame);
    };
    const seek = () => {
      if (!video.duration || !Number.isFinite(video.duration)) finish(null);
      else video.currentTime = (video.duration * percent) / 100;
    };
    video.addEventListener('loadedmetadata', seek, once);
    // The first frames of effect clips are usually transparent: only the frame sought for will do.
    video.addEventListener('seeked', () => draw(video).then(finish, () => finish(null)), once);
    video.addEventListener('error', () => finish(null), once);
    video.src = fileAddress(filename);
  });
}

/** WebP keeps the transparent background of effect clips. */
async function draw(video: HTMLVideoElement): Promise<Blob | null> {
  const { videoWidth, videoHeight } = video;
  if (!videoWidth || !videoHeight) return null;
  const scale = Math.min(1, WIDTH / videoWidth);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(videoWidth * scale));
  canvas.height = Math.max(1, Math.round(videoHeight * scale));
  canvas.getContext('2d')!.drawImage(video, 0, 0, canvas.width, canvas.height);
  return new Promise(resolve => canvas.toBlob(resolve, 'image/webp', QUALITY));
}
