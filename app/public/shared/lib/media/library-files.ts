// How pages name, load and picture the files of the clip and sound libraries.
import type { LibraryVideo } from '../../../../types/rows.ts';

export const fileAddress = (filename: string): string => `/uploads/${encodeURIComponent(filename)}`;

export const tenVideo = (v: Pick<LibraryVideo, 'display_name' | 'original_name'>): string =>
  v.display_name?.trim() || v.original_name || '(không tên)';

/**
 * The frame that stands for a clip, in per cent of its length: clips for OBS begin with a few empty seconds to
 * fade in. Every page shows the same one, so one stored picture serves them all.
 */
export const THUMB_PERCENT = 80;
