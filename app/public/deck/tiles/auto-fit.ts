// Effect clips are upright frames with the figure somewhere in a transparent middle. The auto fit enlarges the
// visible part to fill the square tile.
import type { Size } from '../../../common/box.ts';

/** The visible part of a picture, in picture pixels. */
export interface VisibleBox extends Size {
  x: number;
  y: number;
}

const MEASURED_SIDE = 96;
const VISIBLE_ALPHA = 24;
const SOLID_SHARE = 0.9;
const MARGIN = 1.2;
/** Of the picture's width: a small speck must not become a grainy tile. */
const SMALLEST_SIDE = 0.38;

/** The box around the visible pixels; null for a picture without any, or with hardly a transparent one. */
export function visibleBox(rgba: Uint8ClampedArray, { width, height }: Size): VisibleBox | null {
  let [left, top, right, bottom, visible] = [width, height, -1, -1, 0];
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      if (rgba[(y * width + x) * 4 + 3]! <= VISIBLE_ALPHA) continue;
      visible++;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = y;
    }
  if (visible === 0 || visible >= SOLID_SHARE * width * height) return null;
  return { x: left, y: top, width: right - left + 1, height: bottom - top + 1 };
}

/** Where the whole picture lies so that its visible part fills the tile: per cent of the tile's side. */
export function placeInTile(box: VisibleBox, picture: Size): VisibleBox {
  const side = Math.max(Math.max(box.width, box.height) * MARGIN, picture.width * SMALLEST_SIDE);
  const centre = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  return {
    x: (0.5 - centre.x / side) * 100,
    y: (0.5 - centre.y / side) * 100,
    width: (picture.width / side) * 100,
    height: (picture.height / side) * 100,
  };
}

/** By picture source; null is a solid picture. */
const measured = new Map<string, VisibleBox | null>();

export function khungTuDong(img: HTMLImageElement): void {
  const picture = { width: img.naturalWidth, height: img.naturalHeight };
  let box = measured.get(img.src);
  if (box === undefined) {
    box = measure(img, picture);
    measured.set(img.src, box);
  }
  if (!box) {
    Object.assign(img.style, { objectFit: 'cover', objectPosition: 'center' });
    return;
  }
  const { x, y, width, height } = placeInTile(box, picture);
  Object.assign(img.style, {
    objectFit: 'fill',
    inset: 'auto',
    left: `${x}%`,
    top: `${y}%`,
    width: `${width}%`,
    height: `${height}%`,
    maxWidth: 'none',
  });
}

/** Reads a small copy of the picture. */
function measure(img: HTMLImageElement, picture: Size): VisibleBox | null {
  const scale = Math.min(1, MEASURED_SIDE / Math.max(picture.width, picture.height));
  const size = {
    width: Math.max(1, Math.round(picture.width * scale)),
    height: Math.max(1, Math.round(picture.height * scale)),
  };
  const canvas = Object.assign(document.createElement('canvas'), size);
  try {
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    context.drawImage(img, 0, 0, size.width, size.height);
    const box = visibleBox(context.getImageData(0, 0, size.width, size.height).data, size);
    if (!box) return null;
    const { x, y, width, height } = box;
    return { x: x / scale, y: y / scale, width: width / scale, height: height / scale };
  } catch {
    return null; // unreadable pixels: cropped to the centre like a solid picture
  }
}
