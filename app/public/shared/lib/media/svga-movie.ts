// What pages read of a parsed SVGA file.

/** A sprite in one frame. The transform maps x to tx + a·x + c·y, and y to ty + b·x + d·y. */
export interface SvgaPose {
  alpha: number;
  layout: { x: number; y: number; width: number; height: number };
  transform: { a: number; b: number; c: number; d: number; tx: number; ty: number };
  /** What shows of it, in its own units: a path as SVG writes it. */
  maskPath?: { _d: string } | null;
  shapes?: unknown[] | null;
}

export interface SvgaSprite {
  imageKey: string;
  matteKey?: string | null;
  frames: SvgaPose[];
}

export interface SvgaMovie {
  videoSize: { width: number; height: number };
  FPS: number;
  frames: number;
  /** Base64 of PNG files, by image key. */
  images: Record<string, string>;
  sprites: SvgaSprite[];
}

/** One for each frame; none when the movie lacks the image key. */
export const posesOf = (movie: SvgaMovie, key: string): SvgaPose[] =>
  movie.sprites.find(sprite => sprite.imageKey === key)?.frames ?? [];

/** The box that the picture of an image key is drawn into. */
export const slotSize = (movie: SvgaMovie, key: string): { width: number; height: number } | undefined =>
  posesOf(movie, key).find(pose => pose.layout.width > 0)?.layout;
