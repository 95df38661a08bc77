import { remembered } from '../../../common/again.ts';
import { quaApp } from '../../../common/room-entry/artwork.ts';
import { within } from '../../../common/waiting.ts';

const PICTURE_LIMIT_MS = 4000;

/** Nothing for a picture that fails or takes too long. */
export async function taiAnh(url: string | null | undefined): Promise<HTMLImageElement | undefined> {
  if (!url) return undefined;
  const image = new Image();
  const loaded = new Promise<HTMLImageElement | undefined>(resolve => {
    image.onload = () => resolve(image);
    image.onerror = () => resolve(undefined);
  });
  image.src = quaApp(url);
  const picture = await within(PICTURE_LIMIT_MS, loaded);
  if (!picture) image.removeAttribute('src'); // it would go on holding one of the browser's few connections
  return picture;
}

/** Keeps what has come. For the app's own pictures only: those of viewers would pile up. */
export const napAnh = remembered((url: string) => taiAnh(url));

/** Waits until a clip has reached this stage of loading, has failed, or has used up its time. */
export async function clipLoads(
  video: HTMLVideoElement,
  stage: 'loadedmetadata' | 'loadeddata',
  limitMs: number,
): Promise<void> {
  const needed = stage === 'loadedmetadata' ? video.HAVE_METADATA : video.HAVE_CURRENT_DATA;
  if (video.readyState < needed && !video.error) await clipEvent(video, [stage, 'error'], limitMs);
}

/** Waits for the first of these events, at most for this time. */
export async function clipEvent(video: HTMLVideoElement, types: string[], limitMs: number): Promise<void> {
  const stop = new AbortController();
  const heard = new Promise(resolve => {
    for (const type of types) video.addEventListener(type, resolve, { signal: stop.signal });
  });
  await within(limitMs, heard);
  stop.abort();
}

/** Keeps a clip that is loaded already; one that failed gets another try. */
export function useClip(video: HTMLVideoElement, url: string): void {
  if (video.getAttribute('src') !== url || video.error) video.src = url;
}
