// What the pictures of the wheel's skins and the pages that draw them must agree on.
import { box } from '../box.ts';

/** In the square of `side` units in which an image skin is drawn. */
export const SKIN_GEOMETRY = {
  side: 640,
  centre: { x: 320.5, y: 344.6 },
  faceRadius: 182,
  frame: box(17, 40, 594, 553),
  pointer: { width: 24, length: 122 },
  medallion: 82,
  photoRadius: 25,
  sparkle: 48,
} as const;

/** Sparkle tracks play at this many frames a second. */
export const SPARKLE_FPS = 60;

/** One moment of a sparkle; `x` and `y` are its top left corner. */
export type SparkleFrame = [opacity: number, scale: number, x: number, y: number];

/** A skin's `kq.json`: where its result frame is drawn, and the sparkle tracks over it. */
export interface ResultFrameFile {
  khung: [x: number, y: number, width: number, height: number];
  sang: SparkleFrame[][];
}

export const RESULT_SPACE = { width: 640, height: 200 } as const;

/** The dark area of each result frame, in which the page writes. */
export const RESULT_TEXT_BOXES = {
  'thien-than': box(130, 80, 380, 60),
  'ac-quy': box(150, 80, 340, 52),
} as const;
