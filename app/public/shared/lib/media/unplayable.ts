// Clips that cannot be shown: the overlay in OBS would stay empty without a word.
import type { ListedVideo } from '../../../../types/rows.ts';
import { el } from '../dom.ts';
import { thongBao } from '../layers/toast.ts';
import { fileAddress, tenVideo } from './library-files.ts';
import { releaseMedia } from './release-media.ts';

export const UNPLAYABLE =
  'Không phát được clip này — file hỏng, hoặc định dạng mà trình duyệt không đọc được.';

/** Phones record in it. This page's browser may well show it, and the one in OBS play no more than its sound. */
const HEVC = ['hvc1', 'hev1', 'dvh1', 'dvhe', 'V_MPEGH/ISO/HEVC'];

export const MAY_LOSE_PICTURE =
  'Trong OBS, clip định dạng HEVC (iPhone thường quay) có thể chỉ có tiếng mà không có hình. Nên đổi sang H.264 trước khi live.';

export const mayLosePicture = ({ picture = '' }: ListedVideo): boolean => HEVC.includes(picture);

/** For whoever has just chosen these clips. */
export function warnOfLostPicture(...chosen: ListedVideo[]): void {
  const names = chosen.filter(mayLosePicture).map(clip => `“${tenVideo(clip)}”`);
  if (names.length > 0) thongBao(`${names.join(', ')}: ${MAY_LOSE_PICTURE}`, 'loi');
}

/** Whether this browser plays all that is in the clip. Reads no more of the file than tells it. */
export function isPlayable({ filename, picture }: ListedVideo): Promise<boolean> {
  const video = el('video', { muted: true, preload: 'metadata' });
  return new Promise<boolean>(resolve => {
    // of a clip with an unknown picture format only the sound is left
    video.onloadedmetadata = () => resolve(video.videoWidth > 0 || picture === '');
    video.onerror = () => resolve(false);
    video.src = fileAddress(filename);
  }).finally(() => {
    video.onerror = null;
    releaseMedia(video);
  });
}
