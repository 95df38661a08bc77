// Whole pictures: making, resizing, trimming, stacking.
import type { Box } from './shapes.ts';

export type Picture = HTMLCanvasElement;

export function blank(width: number, height: number): Picture {
  const size = { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) };
  return Object.assign(document.createElement('canvas'), size);
}

export function contextOf(picture: Picture): CanvasRenderingContext2D {
  const context = picture.getContext('2d', { willReadFrequently: true })!;
  context.imageSmoothingQuality = 'high';
  return context;
}

export const pixelsOf = (picture: Picture): ImageData =>
  contextOf(picture).getImageData(0, 0, picture.width, picture.height);

export function resized(
  source: Picture,
  width: number,
  height = (source.height * width) / source.width,
): Picture {
  const picture = blank(width, height);
  contextOf(picture).drawImage(source, 0, 0, picture.width, picture.height);
  return picture;
}

export function cropped(source: Picture, { x, y, width, height }: Box): Picture {
  const picture = blank(width, height);
  contextOf(picture).drawImage(source, -x, -y);
  return picture;
}

/** The box round everything that is more opaque than `faintest` (0 to 255). */
export function paintedBox(picture: Picture, faintest = 2): Box {
  const { data, width, height } = pixelsOf(picture);
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[(y * width + x) * 4 + 3]! <= faintest) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = y;
    }
  }
  if (left > right) return { x: 0, y: 0, width: 1, height: 1 };
  return { x: left, y: top, width: right - left + 1, height: bottom - top + 1 };
}

/** The edges that something visible runs into. */
export function cutEdges(picture: Picture): string[] {
  const { x, y, width, height } = paintedBox(picture, 110);
  const gaps = { left: x, top: y, right: picture.width - x - width, bottom: picture.height - y - height };
  return Object.entries(gaps).flatMap(([edge, gap]) => (gap === 0 ? [edge] : []));
}

/** The picture without its empty margin, and where that lay. */
export function trimmed(source: Picture): Box & { picture: Picture } {
  const box = paintedBox(source);
  return { ...box, picture: cropped(source, box) };
}

/** What is painted, as large as fits in the middle of a new picture. */
export function fitted(source: Picture, width: number, height: number, margin = 2): Picture {
  const { picture: content } = trimmed(source);
  const scale = Math.min((width - 2 * margin) / content.width, (height - 2 * margin) / content.height);
  const [across, down] = [content.width * scale, content.height * scale];
  const picture = blank(width, height);
  contextOf(picture).drawImage(content, (width - across) / 2, (height - down) / 2, across, down);
  return picture;
}

/** Layers from back to front, all stretched to the size of the last. */
export function stacked(...layers: Picture[]): Picture {
  const { width, height } = layers.at(-1)!;
  const picture = blank(width, height);
  for (const layer of layers) contextOf(picture).drawImage(layer, 0, 0, width, height);
  return picture;
}

/** A copy through a CSS filter, such as `brightness(2)`. */
export function filtered(source: Picture, filter: string): Picture {
  const picture = blank(source.width, source.height);
  const context = contextOf(picture);
  context.filter = filter;
  context.drawImage(source, 0, 0);
  return picture;
}

/** The outline of a picture in one colour, blurred: a glow or a shadow to lay behind it. */
export function glowOf(source: Picture, colour: string, blur: number): Picture {
  const picture = filtered(source, `blur(${blur}px)`);
  const context = contextOf(picture);
  context.filter = 'none';
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = colour;
  context.fillRect(0, 0, picture.width, picture.height);
  return picture;
}

export const withGlow = (source: Picture, colour: string, blur: number): Picture =>
  stacked(glowOf(source, colour, blur), source);

export async function loadPicture(url: string): Promise<Picture> {
  const image = Object.assign(new Image(), { src: url });
  await image.decode();
  const picture = blank(image.naturalWidth, image.naturalHeight);
  contextOf(picture).drawImage(image, 0, 0);
  return picture;
}
