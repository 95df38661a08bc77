import { blank, contextOf, type Picture, resized } from './canvas.ts';
import { boundsOf } from './curves.ts';
import { emboss, type Relief } from './emboss.ts';
import { angles, type Box, type Point } from './shapes.ts';

export interface Look extends Relief {
  /** The blur of the shadow on what lies below; 0 for none. */
  shadow?: number;
  shadowColour?: string;
  rule?: CanvasFillRule;
}

export interface Place {
  x?: number;
  y?: number;
  /** Radians, clockwise. */
  turn?: number;
  /** One factor, or one for each axis: `[-1, 1]` mirrors. */
  scale?: number | Point;
}

export type Paint = string | CanvasGradient | CanvasPattern;

export interface Wash {
  blur?: number;
  alpha?: number;
  /** `source-atop` keeps to what is painted already, `destination-out` erases, `lighter` adds light. */
  mode?: GlobalCompositeOperation;
  rule?: CanvasFillRule;
}

const WARM_SHADOW = 'rgba(35,8,0,.75)';
const MASK_MARGIN = 6;

/** Draws in the units of the drawing. Shapes are moved and mirrored before they are lit, so light stays top left. */
export class Pen {
  readonly context: CanvasRenderingContext2D;
  /** For parts that name no colour of their own; pastel pieces want a lighter one. */
  shadowColour = WARM_SHADOW;

  constructor(context: CanvasRenderingContext2D) {
    this.context = context;
  }

  /** Pixels for each unit of the drawing, here. */
  get scale(): number {
    const { a, b, c, d } = this.context.getTransform();
    return Math.sqrt(Math.abs(a * d - b * c));
  }

  /** Embosses an outline and lays it on what is there. */
  part(path: string, look: Look = {}): void {
    this.body(boundsOf(path), mask => mask.fill(new Path2D(path), look.rule), look);
  }

  /** Embosses a line of even width with round ends: rims, rails, limbs. */
  wire(path: string, thickness: number, look: Look = {}): void {
    const { x, y, width, height } = boundsOf(path);
    const box = {
      x: x - thickness,
      y: y - thickness,
      width: width + 2 * thickness,
      height: height + 2 * thickness,
    };
    this.body(box, mask => strokeRound(mask, path, thickness), look);
  }

  /** Embosses whatever `paintMask` paints within `box`. */
  body(box: Box, paintMask: (mask: CanvasRenderingContext2D) => void, look: Look = {}): void {
    const { x, y, width, height } = this.pixelBox(box);
    const { a, b, c, d, e, f } = this.context.getTransform();
    const scratch = blank(width, height);
    const mask = contextOf(scratch);
    mask.setTransform(a, b, c, d, e - x, f - y);
    paintMask(mask);
    const pixels = mask.getImageData(0, 0, width, height);
    emboss(pixels, look, this.scale);
    mask.putImageData(pixels, 0, 0);
    const shadow = (look.shadow ?? 4) * this.scale;
    this.keep(() => {
      this.context.resetTransform();
      this.context.shadowColor = look.shadowColour ?? this.shadowColour;
      this.context.shadowBlur = shadow;
      this.context.shadowOffsetY = shadow * 0.35;
      this.context.drawImage(scratch, x, y);
    });
  }

  fill(path: string, paint: Paint, wash: Wash = {}): void {
    this.washed(wash, () => {
      this.context.fillStyle = paint;
      this.context.fill(new Path2D(path), wash.rule);
    });
  }

  stroke(path: string, paint: Paint, thickness: number, wash: Wash = {}): void {
    this.washed(wash, () => {
      this.context.strokeStyle = paint;
      strokeRound(this.context, path, thickness);
    });
  }

  image(source: CanvasImageSource, { x, y, width, height }: Box, wash: Wash = {}): void {
    this.washed(wash, () => this.context.drawImage(source, x, y, width, height));
  }

  /** Colours at equal steps from one point to another. */
  linear(from: Point, to: Point, ...colours: string[]): CanvasGradient {
    return withStops(this.context.createLinearGradient(...from, ...to), colours);
  }

  /** Colours at equal steps from the middle outward. */
  radial(x: number, y: number, radius: number, ...colours: string[]): CanvasGradient {
    return withStops(this.context.createRadialGradient(x, y, 0, x, y, radius), colours);
  }

  at({ x = 0, y = 0, turn = 0, scale = 1 }: Place, draw: () => void): void {
    const [across, down] = typeof scale === 'number' ? [scale, scale] : scale;
    this.keep(() => {
      this.context.translate(x, y);
      this.context.rotate(turn);
      this.context.scale(across, down);
      draw();
    });
  }

  /** Draws the right half and its mirror image, with x = 0 on the axis. */
  mirrored(axisX: number, draw: (side: 1 | -1) => void): void {
    for (const side of [1, -1] as const) this.at({ x: axisX, scale: [side, 1] }, () => draw(side));
  }

  /** Draws `count` times round a centre, which is the origin meanwhile. */
  around(x: number, y: number, count: number, draw: (index: number) => void): void {
    for (const [index, turn] of angles(count).entries()) this.at({ x, y, turn }, () => draw(index));
  }

  clipped(path: string, draw: () => void, rule?: CanvasFillRule): void {
    this.keep(() => {
      this.context.clip(new Path2D(path), rule);
      draw();
    });
  }

  washed({ blur = 0, alpha = 1, mode = 'source-over' }: Wash, draw: () => void): void {
    this.keep(() => {
      if (blur) this.context.filter = `blur(${blur * this.scale}px)`;
      this.context.globalAlpha *= alpha;
      this.context.globalCompositeOperation = mode;
      draw();
    });
  }

  private keep(draw: () => void): void {
    this.context.save();
    draw();
    this.context.restore();
  }

  private pixelBox({ x, y, width, height }: Box): Box {
    const matrix = this.context.getTransform();
    const corners = [x, x + width].flatMap(cornerX =>
      [y, y + height].map(cornerY => matrix.transformPoint({ x: cornerX, y: cornerY })),
    );
    const [xs, ys] = [corners.map(corner => corner.x), corners.map(corner => corner.y)];
    const left = Math.floor(Math.min(...xs)) - MASK_MARGIN;
    const top = Math.floor(Math.min(...ys)) - MASK_MARGIN;
    const [right, bottom] = [Math.ceil(Math.max(...xs)), Math.ceil(Math.max(...ys))];
    return { x: left, y: top, width: right + MASK_MARGIN - left, height: bottom + MASK_MARGIN - top };
  }
}

function strokeRound(context: CanvasRenderingContext2D, path: string, thickness: number): void {
  context.lineWidth = thickness;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.stroke(new Path2D(path));
}

function withStops(gradient: CanvasGradient, colours: string[]): CanvasGradient {
  for (const [index, colour] of colours.entries())
    gradient.addColorStop(index / (colours.length - 1), colour);
  return gradient;
}

export interface Fineness {
  /** Pixels of the result for each unit of the drawing. */
  scale?: number;
  /** It is drawn this many times larger and then reduced. */
  oversample?: number;
}

/** A new transparent picture, `width` by `height` units. */
export function paint(
  width: number,
  height: number,
  draw: (pen: Pen) => void,
  { scale = 1, oversample = 2 }: Fineness = {},
): Picture {
  const large = blank(width * scale * oversample, height * scale * oversample);
  const context = contextOf(large);
  context.scale(large.width / width, large.height / height);
  draw(new Pen(context));
  return oversample === 1 ? large : resized(large, width * scale, height * scale);
}

/** One box of a larger drawing, painted in the units of that drawing. */
export function paintBox(box: Box, draw: (pen: Pen) => void, fineness?: Fineness): Picture {
  return paint(box.width, box.height, pen => pen.at({ x: -box.x, y: -box.y }, () => draw(pen)), fineness);
}
