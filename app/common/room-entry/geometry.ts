// What the room-entry pictures and the pages that write into them must agree on.

/** The canvas of a usual name frame, in frame units. */
export const FRAME_SIZE = { width: 750, height: 400 } as const;

/** The image keys that a name frame leaves to the viewer, with the size assumed where a file gives none. */
export const FRAME_SLOTS = {
  avatar_dynamic: { width: 56, height: 56 },
  name_dynamic: { width: 300, height: 30 },
  message_dynamic: { width: 300, height: 28 },
} as const;

export type FrameSlot = keyof typeof FRAME_SLOTS;

/** Letter heights on screen, in units of the usual frame. */
export const TEXT_SIZE = { name: 20.4, message: 14.4 } as const;

/** The share of a name frame's length in which it is at rest, and which a sample loops. */
export const FRAME_REST = { from: 0.25, to: 0.75 } as const;

/** The grid laid over a Top clip, whatever its size in pixels. */
export const TOP_GRID = { width: 480, height: 220 } as const;

/** A Top clip stands still between these two playback positions, in seconds. */
export const TOP_HIEN_TU = 0.62;
export const TOP_HIEN_DEN = 6.3;

/** Where a Top clip has its name strip and its mascot circle, on `TOP_GRID`. */
export interface TopPlaces {
  x: number;
  y: number;
  w: number;
  h: number;
  /** The strip's colours: top, middle, bottom. */
  m: readonly [string, string, string];
  /** The circle's centre and inner radius. */
  v: readonly [number, number, number];
}

export type TopRank = 1 | 2 | 3 | 4;

/** The set "tu-linh". */
export const TOP_DAI: Readonly<Record<TopRank, TopPlaces>> = {
  1: { x: 135, y: 135, w: 220, h: 30, m: ['#04130d', '#041711', '#041a13'], v: [84, 142, 31] },
  2: { x: 130, y: 135, w: 205, h: 28, m: ['#260304', '#290304', '#2c0304'], v: [84, 142, 31] },
  3: { x: 126, y: 135, w: 209, h: 30, m: ['#1c0733', '#1f0838', '#220938'], v: [84, 143, 30] },
  4: { x: 135, y: 135, w: 193, h: 29, m: ['#02132f', '#021738', '#031b3f'], v: [83, 146, 29] },
};

/** The set "rong-con"; its "vi-tri.json" is written from this table. */
export const TOP_DAI_RC: Readonly<Record<TopRank, TopPlaces>> = {
  1: { x: 183, y: 134, w: 194, h: 32, m: ['#560702', '#5f0802', '#690903'], v: [122.3, 133.2, 33] },
  2: { x: 169, y: 116, w: 160, h: 34, m: ['#0a1949', '#0b1c52', '#0c1e5a'], v: [116.2, 129.2, 33.5] },
  3: { x: 170, y: 128, w: 194, h: 37, m: ['#640738', '#6f073e', '#7a0844'], v: [108.3, 133.1, 36.9] },
  4: { x: 164, y: 126, w: 173, h: 38, m: ['#0c331f', '#0e3923', '#0f3f26'], v: [101.8, 135.7, 35.3] },
};
