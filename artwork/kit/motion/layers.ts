// A drawing as a tree of layers, each drawn round its own origin and moving about it.

import { type Place, paint } from '../pen.ts';
import type { Draw } from '../placing.ts';
import type { Move } from './moves.ts';
import { type Actor, type Cutout, cutOut, type Joint } from './scene.ts';

export interface Layer {
  place: Place;
  /** A picture, or layers from back to front that move with this one. */
  content: Draw | readonly Layer[];
  moves: readonly Move[];
}

export const layer = (place: Place, content: Layer['content'], ...moves: Move[]): Layer => ({
  place,
  content,
  moves,
});

/** A right-hand layer and its mirror image, which also moves as one. */
export const pair = (axisX: number, half: Layer): Layer[] =>
  [1, -1].map(side => layer({ x: axisX, scale: [side, 1] }, [half]));

export interface Stage {
  width: number;
  height: number;
  /** Pixels of the pictures for each unit of the scene. */
  density: number;
}

const mirrored =
  (move: Move): Move =>
  seconds => {
    const { x = 0, turn = 0, ...rest } = move(seconds);
    return { ...rest, x: -x, turn: -turn };
  };

function withPlace(matrix: DOMMatrix, { x = 0, y = 0, turn = 0, scale = 1 }: Place): DOMMatrix {
  const [across, down] = typeof scale === 'number' ? [scale, scale] : scale;
  return matrix
    .translate(x, y)
    .rotate((turn * 180) / Math.PI)
    .scale(across, down);
}

/** Paints every layer by itself and makes it an actor. */
export function rig(
  layers: readonly Layer[],
  stage: Stage,
  parent: Joint = {},
  outer = new DOMMatrix(),
): Actor[] {
  return layers.flatMap(({ place, content, moves }) => {
    const matrix = withPlace(outer, place);
    const { a, b, c, d, e, f } = matrix;
    const joint: Joint = { parent, pivot: [e, f], moves: a * d < b * c ? moves.map(mirrored) : moves };
    if (typeof content !== 'function') return rig(content, stage, joint, matrix);
    const draw: Draw = pen => {
      pen.context.transform(a, b, c, d, e, f);
      content(pen);
    };
    const picture = paint(stage.width, stage.height, draw, { scale: stage.density, oversample: 1.6 });
    return [{ ...joint, cutout: cutOut(picture, stage.density) }];
  });
}

/** A small drawing round its origin, to be `placed` many times. */
export function stamp(draw: Draw): Cutout {
  return cutOut(
    paint(80, 80, pen => pen.at({ x: 40, y: 40 }, () => draw(pen)), { scale: 2 }),
    2,
  );
}
