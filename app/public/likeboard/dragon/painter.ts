// Paints the dragon board thirty times a second beside a video encoder, so what stands still is drawn only once.
import { type Box, box } from '../../../common/box.ts';
import { DRAGON_CANVAS } from '../../../common/likeboard/geometry.ts';
import { keptPen } from '../../shared/lib/kept-canvas.ts';
import type { BoardData } from './board-data.ts';
import { drawSprites, isVisible, type Layers } from './layers.ts';
import { type Avatars, drawData, drawRanks } from './paint-data.ts';
import { FRAMES, type Part, type Sprite, timeline } from './timeline.ts';

type Context = CanvasRenderingContext2D;

const MOVING_PARTS: readonly Part[] = ['flag', 'dragon', 'heart', 'glint'];

const moves = ({ key }: Sprite): boolean => MOVING_PARTS.includes(key);

function sheetOf(width: number, height: number): Context {
  const sheet = keptPen(Math.ceil(width), Math.ceil(height));
  sheet.imageSmoothingQuality = 'high';
  return sheet;
}

const wholeFrame = (frame: number, layers: Layers): Sprite[] => [
  ...timeline(frame, layers, 'background'),
  ...timeline(frame, layers, 'foreground'),
];

/** For each moving sprite, the whole pixels that it touches in the course of a loop. */
function sweptAreas(layers: Layers, scale: number): Box[] {
  const corners = new Map<string, { xs: number[]; ys: number[] }>();
  for (let frame = 0; frame < FRAMES; frame++)
    for (const { id, layout, transform } of wholeFrame(frame, layers).filter(moves).filter(isVisible)) {
      const { a, b, c, d, tx, ty } = transform;
      const { xs, ys } = corners.get(id) ?? { xs: [], ys: [] };
      corners.set(id, { xs, ys });
      for (const x of [0, layout.width])
        for (const y of [0, layout.height]) {
          xs.push((a * x + c * y + tx) * scale);
          ys.push((b * x + d * y + ty) * scale);
        }
    }
  return [...corners.values()].map(({ xs, ys }) => {
    const [left, top] = [Math.floor(Math.min(...xs)), Math.floor(Math.min(...ys))];
    return box(left, top, Math.ceil(Math.max(...xs)) - left, Math.ceil(Math.max(...ys)) - top);
  });
}

/** The moving layers, reduced once to the largest size at which they show. */
function reduced(layers: Layers, scale: number): Layers {
  const sprites = wholeFrame(0, layers);
  const small = { ...layers };
  for (const part of MOVING_PARTS) {
    const factors = sprites.filter(({ key }) => key === part).map(({ transform }) => transform.a * scale);
    const factor = Math.max(...factors);
    const sheet = sheetOf(layers[part].width * factor, layers[part].height * factor);
    sheet.drawImage(layers[part], 0, 0, sheet.canvas.width, sheet.canvas.height);
    small[part] = sheet.canvas;
  }
  return small;
}

/** Serves one size of the canvas. */
export class Painter {
  private readonly context: Context;
  private readonly scale: number;
  private readonly layers: Layers;
  /** The artwork that stands still, behind and before the data. */
  private readonly back: Context;
  private readonly front: Context;
  /** Both with the data between them. */
  private readonly still: Context;
  private readonly swept: Box[];
  /** What the next frame must paint over. */
  private stale: Box[] = [];

  constructor(canvas: HTMLCanvasElement, layers: Layers) {
    this.context = canvas.getContext('2d')!;
    this.scale = canvas.width / DRAGON_CANVAS.width;
    this.layers = reduced(layers, this.scale);
    this.swept = sweptAreas(layers, this.scale);
    const sheet = () => sheetOf(canvas.width, canvas.height);
    [this.back, this.front, this.still] = [sheet(), sheet(), sheet()];
    const standing = (scene: 'background' | 'foreground') =>
      timeline(0, layers, scene).filter(s => !moves(s));
    this.scaled(this.back, back => drawSprites(back, layers, standing('background')));
    this.scaled(this.front, front => {
      drawSprites(front, layers, standing('foreground'));
      drawRanks(front);
    });
  }

  /** Shows with the next frame. */
  setData(data: BoardData, avatars: Avatars): void {
    const { still } = this;
    const { width, height } = still.canvas;
    still.clearRect(0, 0, width, height);
    still.drawImage(this.back.canvas, 0, 0);
    this.scaled(still, () => drawData(still, data, avatars));
    still.drawImage(this.front.canvas, 0, 0);
    this.stale = [box(0, 0, width, height)];
  }

  /** Touches only the places where something moves. */
  paint(frame: number, motion: boolean): void {
    const { context, layers } = this;
    const moving = (scene: 'background' | 'foreground') =>
      timeline(frame, layers, scene, motion).filter(sprite => moves(sprite) && isVisible(sprite));
    const [behind, before] = [moving('background'), moving('foreground')];
    // One area at a time: under a clip of several, the browser of OBS samples pictures differently.
    for (const { x, y, width, height } of this.stale) {
      context.save();
      context.beginPath();
      context.rect(x, y, width, height);
      context.clip();
      context.clearRect(x, y, width, height);
      this.scaled(context, () => drawSprites(context, layers, behind));
      context.drawImage(this.still.canvas, 0, 0);
      this.scaled(context, () => drawSprites(context, layers, before));
      context.restore();
    }
    this.stale = this.swept;
  }

  private scaled(context: Context, draw: (context: Context) => void): void {
    context.save();
    context.scale(this.scale, this.scale);
    draw(context);
    context.restore();
  }
}
