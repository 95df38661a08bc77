// What the pictures of the gift jar and the page that moves things over them must agree on.
import { box } from '../box.ts';

/** The side of a painted jar, in jar units. */
export const JAR_SIDE = 440;

/** Half the thickness of the wall; its inner face is the edge of the glass. */
export const DAY_THANH = 9;

/** The inner edges of the glass: rim line, neck bottom, shoulder end, neck, body, bottom, corner radius. */
export const GLASS_MEASURES = {
  cute: { vanh: 36, co: 128, vai: 180, mieng: [96, 344], than: [76, 367], day: 369, bo: 58 },
  luxury: { vanh: 40, co: 136, vai: 186, mieng: [100, 341], than: [67, 373], day: 353, bo: 60 },
  mystical: { vanh: 30, co: 132, vai: 180, mieng: [96, 345], than: [68, 376], day: 361, bo: 58 },
  minimal: { vanh: 34, co: 136, vai: 186, mieng: [94, 349], than: [72, 372], day: 356, bo: 56 },
} as const;

export type GlassMeasures = (typeof GLASS_MEASURES)[keyof typeof GLASS_MEASURES];

/** The centre line of the cauldron's wall, from the left rim round the bottom to the right rim. */
export const HALLOWEEN_WALL = [
  [147, 70],
  [147, 145],
  [113, 175],
  [94, 220],
  [100, 270],
  [124, 309],
  [168, 329],
  [220, 331],
  [272, 329],
  [316, 309],
  [340, 270],
  [346, 220],
  [327, 175],
  [293, 145],
  [293, 70],
] as const;

/** The centre and size of each name plaque as shares of the side, and the default colour of its text. */
export const PLAQUES = {
  cute: { x: 0.5, y: 0.224, w: 0.55, h: 0.126, color: '#cfedff' },
  luxury: { x: 0.492, y: 0.245, w: 0.57, h: 0.132, color: '#ffe0a0' },
  mystical: { x: 0.506, y: 0.222, w: 0.55, h: 0.128, color: '#c6eeff' },
  minimal: { x: 0.517, y: 0.233, w: 0.55, h: 0.124, color: '#fff3d6' },
  halloween: { x: 0.5, y: 0.271, w: 0.4, h: 0.078, color: '#ffd18b' },
} as const;

/** The game's pictures by tier: sizes in pixels, anchors as shares of the picture. */
export const NEO = {
  1: {
    station: { width: 400, height: 495, ropeX: 0.5061 },
    claw: { width: 220, height: 219, hangX: 0.4995, gripDepth: 0.95 },
    aircraft: { width: 560, height: 287, doorX: 0.4997, doorY: 0.9889 },
  },
  2: {
    station: { width: 400, height: 538, ropeX: 0.4817 },
    claw: { width: 220, height: 210, hangX: 0.4987, gripDepth: 0.95 },
    aircraft: { width: 560, height: 282, doorX: 0.4942, doorY: 0.906 },
  },
  3: {
    station: { width: 400, height: 413, ropeX: 0.5064 },
    claw: { width: 220, height: 206, hangX: 0.4975, gripDepth: 0.95 },
    aircraft: { width: 560, height: 223, doorX: 0.5023, doorY: 0.9986 },
  },
  4: {
    station: { width: 400, height: 381, ropeX: 0.494 },
    claw: { width: 220, height: 217, hangX: 0.4996, gripDepth: 0.9378 },
    aircraft: { width: 560, height: 277, doorX: 0.4977, doorY: 0.8023 },
  },
} as const;

/** The square of a rank frame, and the hole for the avatar in it. */
export const TOP_FRAME = { size: 512, avatar: { cx: 256, cy: 266, radius: 145 } } as const;

/** Where each layer of a rank frame lies at rest, from back to front. */
export const TOP_FRAME_BOXES = {
  'laurel-left': box(30, 86, 151, 342),
  'laurel-right': box(331, 86, 151, 342),
  ring: box(76, 86, 360, 360),
  crest: box(87, 348, 338, 157),
  crown: box(128, 25, 256, 109),
  'rank-label': box(191, 445, 130, 43),
} as const;
