// The artwork of the dragon board: loading it, and drawing one frame of it around the board's data.
import { DRAGON_CANVAS } from '../../../common/likeboard/geometry.ts';
import { loadImage } from '../../shared/lib/picture.ts';
import { type Avatars, drawData, drawRanks } from './paint-data.ts';
import { type Part, parts, type Scene, timeline } from './timeline.ts';

export type Layers = Record<Part, HTMLImageElement>;

const FAINTEST_ALPHA = 0.05;

export async function load(base = '.', loader = loadImage): Promise<Layers> {
  const loading = parts.map(async part => [part, await loader(`${base}/layers/${part}.png`)]);
  return Object.fromEntries(await Promise.all(loading));
}

export function drawLayer(
  context: CanvasRenderingContext2D,
  layers: Layers,
  frame: number,
  scene: Scene = 'background',
  motion = true,
): void {
  for (const { key, alpha, transform } of timeline(frame, layers, scene, motion)) {
    if (alpha < FAINTEST_ALPHA) continue;
    const { a, b, c, d, tx, ty } = transform;
    context.save();
    context.globalAlpha *= alpha;
    context.transform(a, b, c, d, tx, ty);
    context.drawImage(layers[key], 0, 0);
    context.restore();
  }
}

export function drawAround(
  context: CanvasRenderingContext2D,
  layers: Layers,
  frame: number,
  motion: boolean,
  drawMiddle: () => void,
): void {
  context.clearRect(0, 0, DRAGON_CANVAS.width, DRAGON_CANVAS.height);
  drawLayer(context, layers, frame, 'background', motion);
  drawMiddle();
  drawLayer(context, layers, frame, 'foreground', motion);
  drawRanks(context);
}

export const draw = (
  context: CanvasRenderingContext2D,
  layers: Layers,
  frame: number,
  data: unknown,
  avatars?: Avatars,
  motion = true,
): void => drawAround(context, layers, frame, motion, () => drawData(context, data, avatars));
