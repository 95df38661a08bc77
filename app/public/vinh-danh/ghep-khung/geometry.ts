// The nominal v3 frame, and its place around a given avatar.
import { type Box, box } from '../../../common/box.ts';
import { FRAME_SIDE, ROYAL_HOLE } from '../../../common/honour/shipped-frames.ts';

/**
 * In pixels of the square canvas. Freezing is shallow, hence the inner calls; the object is also
 * handed out through the page global.
 */
export const GEOMETRY = Object.freeze({
  canvas: FRAME_SIDE,
  avatar: Object.freeze({
    x: ROYAL_HOLE.cx,
    y: ROYAL_HOLE.cy,
    radius: ROYAL_HOLE.r,
    diameter: 2 * ROYAL_HOLE.r,
  }),
  nameplate: Object.freeze(box(52, 896, 920, 116)),
  text: Object.freeze(box(232, 932, 560, 44)),
});

/** The parts of a layered frame, from bottom to top. */
export const LAYER_ORDER = Object.freeze([
  'vong',
  'canh-trai',
  'canh-phai',
  'vuong-mien',
  'de',
  'bang-ten',
] as const);

type Rectangle = Record<'left' | 'top' | 'width' | 'height', number>;
/**
 * The corner of the square around the avatar, not its centre.
 */
type AvatarPlace = [left: number, top: number, diameter: number];
type Painter = Pick<CanvasRenderingContext2D, 'drawImage'>;

/**
 * All rectangles are in the avatar's own coordinates, already scaled.
 */
export interface FrameLayout {
  scale: number;
  frame: Rectangle;
  nameplate: Rectangle;
  name: Rectangle & { centerX: number; centerY: number };
}

/** Lays the frame's hole exactly on the avatar. */
export function frameLayout(...avatar: AvatarPlace): FrameLayout {
  const [left, top, diameter] = avatar;
  // NaN or an infinity would spread through every rectangle, and a diameter of zero would collapse
  // them all.
  if (![left, top, diameter].every(Number.isFinite) || diameter <= 0)
    throw new RangeError('Avatar coordinates must be finite and diameter must be positive.');
  const scale = diameter / GEOMETRY.avatar.diameter;
  // Distances are taken from the hole's centre, which lands on the avatar's centre, and then
  // scaled. For an avatar half as wide as the hole the scale is 0.5, and the text box of 560 by 44
  // becomes 280 by 22.
  const place = ({ x, y, width, height }: Box): Rectangle => ({
    left: left + diameter / 2 + (x - GEOMETRY.avatar.x) * scale,
    top: top + diameter / 2 + (y - GEOMETRY.avatar.y) * scale,
    width: width * scale,
    height: height * scale,
  });
  const name = place(GEOMETRY.text);
  return {
    scale,
    frame: place(box(0, 0, GEOMETRY.canvas, GEOMETRY.canvas)),
    nameplate: place(GEOMETRY.nameplate),
    name: { ...name, centerX: name.left + name.width / 2, centerY: name.top + name.height / 2 },
  };
}

/**
 * The pixels count from the element's containing block, so the avatar must be given in that
 * block's coordinates. Pointer events pass through to what lies beneath.
 */
export function positionFrameElement(element: HTMLElement, ...avatar: AvatarPlace): FrameLayout {
  const layout = frameLayout(...avatar);
  // The keys of a Rectangle are CSS property names, so they can be set as they are.
  for (const [side, pixels] of Object.entries(layout.frame)) element.style.setProperty(side, `${pixels}px`);
  Object.assign(element.style, { position: 'absolute', objectFit: 'contain', pointerEvents: 'none' });
  return layout;
}

export function drawFrameOnCanvas(
  context: Painter,
  image: CanvasImageSource,
  ...avatar: AvatarPlace
): FrameLayout {
  const layout = frameLayout(...avatar);
  const { left, top, width, height } = layout.frame;
  // The image is stretched over the whole frame square, so it should have been drawn for the full
  // canvas.
  context.drawImage(image, left, top, width, height);
  return layout;
}

export function drawLayersOnCanvas(
  context: Painter,
  images: Partial<Record<(typeof LAYER_ORDER)[number], CanvasImageSource>>,
  ...avatar: AvatarPlace
): FrameLayout {
  const layout = frameLayout(...avatar);
  // Later layers cover earlier ones. Each is painted over the same full square, so a layer image
  // needs its part in the right place within the canvas.
  for (const part of LAYER_ORDER) {
    const image = images[part];
    // Thrown when the loop reaches the gap; the layers below it have been painted by then.
    if (!image) throw new Error(`Missing layer: ${part}`);
    drawFrameOnCanvas(context, image, ...avatar);
  }
  return layout;
}
