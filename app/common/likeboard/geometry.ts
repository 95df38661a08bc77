// What the like board's pictures and the page that fills them must agree on.
import { box } from '../box.ts';

/** The dragon board's canvas; all of its boxes are in these pixels. */
export const DRAGON_CANVAS = { width: 1024, height: 1536 } as const;

export const DRAGON_BOXES = {
  panel: box(17, 190, 990, 1310),
  dragon: box(38, 49, 645, 331),
  flag: box(450, 72, 554, 230),
  /** The first of the list rows. */
  row: box(153, 896, 718, 61),
  track: box(165, 1265, 505, 54),
  bar: box(188, 1278, 457, 25),
} as const;

export const DRAGON_ROWS = { count: 5, step: 65 } as const;

/** Centres of texts. */
export const DRAGON_TEXTS = {
  title: { x: 512, y: 402, maxWidth: 684 },
  total: { x: 778, y: 1284, maxWidth: 208 },
  goal: { x: 538, y: 1357, maxWidth: 484 },
} as const;

export const PODIUM_SLOTS = {
  1: {
    frame: box(362, 496, 300, 297.12),
    avatar: { x: 511.3, y: 662.2, radius: 89.9 },
    figure: { x: 511.3, y: 548 },
    name: box(365, 790, 293, 90),
  },
  2: {
    frame: box(140, 538, 250, 270.55),
    avatar: { x: 264.66, y: 693.1, radius: 88 },
    figure: { x: 264.66, y: 587 },
    name: box(139, 797, 252, 78),
  },
  3: {
    frame: box(634, 542, 250, 262.63),
    avatar: { x: 759, y: 691.27, radius: 84 },
    figure: { x: 759, y: 585 },
    name: box(633, 797, 252, 78),
  },
} as const;

export const HEART_SHAPE = { width: 264, height: 229 } as const;

/** The photo in the square crown of the tapping card, as shares of its side. */
export const CROWN_PHOTO = { x: 0.495, y: 0.514, diameter: 0.52 } as const;

/** The side of a square podium ring for a photo of size 1, which lies in its middle. */
export const RING_SCALES = { phoenix: 2.12, crystal: 1.7 } as const;
