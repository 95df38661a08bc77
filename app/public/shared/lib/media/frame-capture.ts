// One still out of a clip, by a video element that nobody ever sees.
import { el } from '../dom.ts';
import { fileAddress } from './library-files.ts';
import { releaseMedia } from './release-media.ts';

const WIDTH = 360;
const QUALITY = 0.72;
const CAPTURE_TIMEOUT_MS = 30_000;
/** Video decoders running at once in one page. */
const MAX_ACTIVE = 2;

/** A hidden page presents no frame at all. */
const LONGEST_PRESENTATION_MS = 1000;

const BLANK = Symbol('blank');
type Captured = Blob | null | typeof BLANK;

const waiting: (() => Promise<void>)[] = [];
let active = 0;

/** Waits for a free decoder. Gives null for a clip without a picture. */
export function captureInTurn(filename: string, percent: number): Promise<Blob | null> {
  return new Promise(resolve => {
    waiting.push(async () => resolve(await captureSeen(filename, percent)));
    pump();
  });
}

let changesOfView = 0;
document.addEventListener('visibilitychange', () => changesOfView++);

/** A browser may load no clip in a page behind others: what fails when the page was hidden meanwhile is done again. */
async function captureSeen(filename: string, percent: number): Promise<Blob | null> {
  await whenSeen();
  const before = changesOfView;
  const frame = await captureTwice(filename, percent);
  return frame || changesOfView === before ? frame : captureSeen(filename, percent);
}

const whenSeen = (): Promise<void> =>
  new Promise(resolve => {
    const look = () => {
      if (document.hidden) return;
      document.removeEventListener('visibilitychange', look);
      resolve();
    };
    document.addEventListener('visibilitychange', look);
    look();
  });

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

/** A still is stored for good, so a blank one is believed only when it comes a second time. */
async function captureTwice(filename: string, percent: number): Promise<Blob | null> {
  const first = await capture(filename, percent, false);
  const frame = first === BLANK ? await capture(filename, percent, true) : first;
  return frame === BLANK ? null : frame;
}

/** At "seeked" a busy machine may have no picture to draw yet. */
const sought = (video: HTMLVideoElement, signal: AbortSignal): Promise<unknown> => {
  const presented = new Promise(resolve => video.requestVideoFrameCallback?.(resolve));
  return new Promise(resolve => {
    const awaitPicture = () => {
      void presented.then(resolve);
      setTimeout(resolve, LONGEST_PRESENTATION_MS);
    };
    video.addEventListener('seeked', awaitPicture, { once: true, signal });
  });
};

function capture(filename: string, percent: number, takesBlank: boolean): Promise<Captured> {
  const video = el('video', { muted: true, playsInline: true, preload: 'metadata' });
  const stop = new AbortController();
  const once = { once: true, signal: stop.signal };
  return new Promise<Captured>(resolve => {
    const watchdog = setTimeout(() => finish(null), CAPTURE_TIMEOUT_MS);
    const finish = (frame: Captured) => {
      if (stop.signal.aborted) return;
      stop.abort();
      clearTimeout(watchdog);
      releaseMedia(video);
      resolve(frame);
    };
    const seek = () => {
      if (!video.duration || !Number.isFinite(video.duration)) return finish(null);
      // The first frames of effect clips are usually transparent: only the frame sought for will do.
      video.currentTime = (video.duration * percent) / 100;
      sought(video, stop.signal)
        .then(() => draw(video, takesBlank))
        .then(finish, () => finish(null));
    };
    video.addEventListener('loadedmetadata', seek, once);
    video.addEventListener('error', () => finish(null), once);
    video.src = fileAddress(filename);
  });
}

/** WebP keeps the transparent background of effect clips. */
async function draw(video: HTMLVideoElement, takesBlank: boolean): Promise<Captured> {
  const { videoWidth, videoHeight } = video;
  if (!videoWidth || !videoHeight) return null;
  const scale = Math.min(1, WIDTH / videoWidth);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(videoWidth * scale));
  canvas.height = Math.max(1, Math.round(videoHeight * scale));
  const context = canvas.getContext('2d')!;
  context.drawImage(video, 0, 0, canvas.width, canvas.height);
  const { data } = context.getImageData(0, 0, canvas.width, canvas.height);
  if (!takesBlank && data.every(value => value === 0)) return BLANK;
  return new Promise(resolve => canvas.toBlob(resolve, 'image/webp', QUALITY));
}
