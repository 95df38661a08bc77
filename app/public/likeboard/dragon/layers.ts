// The artwork of the dragon board: loading it, and drawing one frame of it around the board's data.
import { DRAGON_CANVAS } from '../../../common/likeboard/geometry.ts';
import { loadImage } from '../../shared/lib/picture.ts';
import { type Avatars, drawData, drawRanks } from './paint-data.ts';
import { type Part, parts, type Scene, type Sprite, timeline } from './timeline.ts';

export type Layers = Record<Part, HTMLImageElement | HTMLCanvasElement>;

const FAINTEST_ALPHA = 0.05;

/**
 * Loads all parts side by side. One failure rejects the whole promise, so a caller never gets an
 * incomplete set. `loader` can be replaced where images are loaded in another way.
 */
export async function load(base = '.', loader = loadImage): Promise<Layers> {
  const loading = parts.map(async part => [part, await loader(`${base}/layers/${part}.png`)]);
  return Object.fromEntries(await Promise.all(loading));
}

export const isVisible = ({ alpha }: Sprite): boolean => alpha >= FAINTEST_ALPHA;

export function drawSprites(context: CanvasRenderingContext2D, layers: Layers, sprites: Sprite[]): void {
  for (const { key, alpha, transform } of sprites.filter(isVisible)) {
    const { a, b, c, d, tx, ty } = transform;
    context.save();
    // Multiplied rather than set, so an opacity that the caller has chosen still counts; `restore`
    // keeps it from piling up from sprite to sprite.
    context.globalAlpha *= alpha;
    context.transform(a, b, c, d, tx, ty);
    // Drawn at the origin in its own size, because the matrix holds both place and scale. The
    // sprites must therefore come from a `timeline` that was given these same layers.
    context.drawImage(layers[key], 0, 0);
    context.restore();
  }
}

export const drawLayer = (
  context: CanvasRenderingContext2D,
  layers: Layers,
  frame: number,
  scene: Scene = 'background',
  motion = true,
): void => drawSprites(context, layers, timeline(frame, layers, scene, motion));

export function draw(
  context: CanvasRenderingContext2D,
  layers: Layers,
  frame: number,
  data: unknown,
  avatars?: Avatars,
  motion = true,
): void {
  context.clearRect(0, 0, DRAGON_CANVAS.width, DRAGON_CANVAS.height);
  drawLayer(context, layers, frame, 'background', motion);
  drawData(context, data, avatars);
  drawLayer(context, layers, frame, 'foreground', motion);
  // Last, because the foreground brings the podium frames, which would otherwise cover the
  // figures.
  drawRanks(context);
}
