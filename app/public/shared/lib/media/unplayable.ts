// Clips that the browser cannot show: OBS could not either, and the overlay would stay empty without a word.
import { el } from '../dom.ts';
import { fileAddress } from './library-files.ts';
import { releaseMedia } from './release-media.ts';

export const UNPLAYABLE =
  'Không phát được clip này — file hỏng, hoặc định dạng mà trình duyệt không đọc được.';

/** Reads no more of the file than tells what is in it. */
export function hasPicture(filename: string): Promise<boolean> {
  const video = el('video', { muted: true, preload: 'metadata' });
  return new Promise<boolean>(resolve => {
    // of a clip with an unknown picture format only the sound is left
    video.onloadedmetadata = () => resolve(video.videoWidth > 0);
    video.onerror = () => resolve(false);
    video.src = fileAddress(filename);
  }).finally(() => {
    video.onerror = null;
    releaseMedia(video);
  });
}
