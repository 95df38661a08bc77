// SVGA knows no filters and no blend modes, so glow and shine are pictures of their own.
import { blank, contextOf } from '../canvas.ts';
import type { Move } from './moves.ts';
import type { Actor, Cutout } from './scene.ts';

const GLOW_DENSITY = 0.25;

/** A soft light in the outline of the cutouts, to be laid behind them. */
export function glow(cutouts: readonly Cutout[], colour: string, blur: number): Cutout {
  const margin = blur * 2.5;
  const x = Math.min(...cutouts.map(each => each.x)) - margin;
  const y = Math.min(...cutouts.map(each => each.y)) - margin;
  const width = Math.max(...cutouts.map(each => each.x + each.width)) + margin - x;
  const height = Math.max(...cutouts.map(each => each.y + each.height)) + margin - y;
  const picture = blank(width * GLOW_DENSITY, height * GLOW_DENSITY);
  const context = contextOf(picture);
  context.scale(picture.width / width, picture.height / height);
  context.filter = `blur(${blur * GLOW_DENSITY}px)`;
  for (const each of cutouts)
    context.drawImage(each.picture, each.x - x, each.y - y, each.width, each.height);
  context.filter = 'none';
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = colour;
  context.fillRect(0, 0, width, height);
  return { picture, x, y, width, height, fullColour: true };
}

export interface ShineOptions {
  /** Seconds from one sweep to the next. */
  period: number;
  /** When, within the period, the sweep starts and how long it takes. */
  start?: number;
  length?: number;
  /** The band's half width, in scene units. */
  reach?: number;
}

const SHINE_BANDS = [1, 0.75, 0.5, 0.28];
const SHINE_SLANT = 0.4;

/** The bright metal of a picture, nearly white; its dark parts stay clear. */
function highlights(cutout: Cutout): Cutout {
  const picture = blank(cutout.picture.width / 2, cutout.picture.height / 2);
  const context = contextOf(picture);
  context.drawImage(cutout.picture, 0, 0, picture.width, picture.height);
  const image = context.getImageData(0, 0, picture.width, picture.height);
  for (let at = 0; at < image.data.length; at += 4) {
    const brightness = Math.max(...image.data.subarray(at, at + 3)) / 255;
    image.data.set([255, 252, 238, image.data[at + 3]! * Math.min(1, 1.3 * brightness ** 2)], at);
  }
  context.putImageData(image, 0, 0);
  return { ...cutout, picture };
}

/** A band of light that sweeps over the actor from left to right; lay it right after the actor. */
export function shine(actor: Actor, { period, start = 0, length = 1, reach = 40 }: ShineOptions): Actor[] {
  const cutout = highlights(actor.cutout);
  const { width, height } = cutout.picture;
  const [widest, lean] = [(reach * width) / cutout.width, height * SHINE_SLANT];
  const progress = (seconds: number) => ((((seconds - start) % period) + period) % period) / length;
  const fade: Move = seconds => ({ alpha: progress(seconds) < 1 ? 0.24 : 0 });
  return SHINE_BANDS.map(share => ({
    cutout,
    parent: actor,
    moves: [fade],
    clip: seconds => {
      const middle = -widest + progress(seconds) * (width + lean + 2 * widest);
      const [left, right] = [middle - widest * share, middle + widest * share];
      return [
        [left, 0],
        [right, 0],
        [right - lean, height],
        [left - lean, height],
      ];
    },
  }));
}
