// What the tiles of the video deck and of the sound board may hold.
import type { ThumbnailCrop, TileColor } from '../types/rows.ts';

export const COLORS: readonly TileColor[] = [
  'slate',
  'emerald',
  'sky',
  'violet',
  'amber',
  'rose',
  'teal',
  'zinc',
];
export const CROPS: readonly ThumbnailCrop[] = ['auto', 'bottom', 'center', 'top', 'contain'];
export const DISPLAY_MODES = ['thumbnail', 'text'] as const;
export const LABEL_MAX = 40;
