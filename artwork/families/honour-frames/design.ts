// How a frame is described, and how its layers become one looping scene.

import { FRAME_SIDE, NAME_KEY, type ShippedFrame } from '../../../app/common/honour/shipped-frames.ts';
import { type Box, circle, type Pen, type Point, paint, roundRect, sparkle } from '../../kit/index.ts';
import {
  type Actor,
  breathe,
  type Cutout,
  cutOut,
  glow,
  type Move,
  placed,
  type Scene,
  shine,
  slot,
  sway,
  twinkle,
} from '../../kit/motion/index.ts';

export const LOOP_SECONDS = 4;

type Draw = (pen: Pen) => void;

/** Drawn with the origin in the middle of the hole. */
export interface Layer {
  name: string;
  draw: Draw;
  pivot?: Point;
  moves?: readonly Move[];
  /** When, in the loop, a band of light sweeps over it. */
  shineAt?: number;
  /** Shows only for moments, and so is no part of the still picture. */
  fleeting?: boolean;
}

export interface Design {
  /** Back to front. */
  layers: Layer[];
  /** Of the glow and the sparkles, `#rrggbb`. */
  light: string;
  sparkles: readonly Point[];
}

/** The name box, and the lowest row that may be drawn, from the middle of the hole. */
export interface Room {
  name: Box;
  floor: number;
}

export const roomOf = ({ hole, nameBox, lowestRow }: ShippedFrame): Room => ({
  name: { ...nameBox, x: nameBox.x - hole.cx, y: nameBox.y - hole.cy },
  floor: lowestRow - hole.cy,
});

/** A right wing and its mirror image, which beat about their roots. */
export function wings(draw: Draw, [x, y]: Point, turn = 0.03, name = 'canh', phase = 0): Layer[] {
  return [-1, 1].map(side => ({
    name: `${name}-${side === 1 ? 'phai' : 'trai'}`,
    draw: pen => pen.at({ scale: [side, 1] }, () => draw(pen)),
    pivot: [side * x, y],
    moves: [sway(LOOP_SECONDS, { turn: side * turn }, phase)],
  }));
}

export const hovering = (reach = 4, phase = 0): Move[] => [sway(LOOP_SECONDS / 2, { y: reach }, phase)];

export interface Drawn extends Layer {
  cutout: Cutout;
}

export function drawLayers({ layers }: Design, { hole }: ShippedFrame): Drawn[] {
  const ringIndex = layers.findIndex(layer => layer.name === 'vong');
  return layers.map((layer, index) => {
    const draw = (pen: Pen) => {
      pen.at({ x: hole.cx, y: hole.cy }, () => layer.draw(pen));
      // What lies behind the ring ends under it, and never shows on the photo.
      if (index < ringIndex)
        pen.fill(circle(hole.cx, hole.cy, hole.r + 22), '#000', { mode: 'destination-out' });
    };
    return { ...layer, cutout: cutOut(paint(FRAME_SIDE, FRAME_SIDE, draw, { oversample: 1.5 })) };
  });
}

/** The glow keeps off the photo, and fades before the lowest row. */
function aura(layers: readonly Drawn[], colour: string, { hole, lowestRow }: ShippedFrame): Cutout {
  const soft = glow(
    layers.map(layer => layer.cutout),
    `${colour}90`,
    10,
  );
  const picture = paint(
    FRAME_SIDE,
    FRAME_SIDE,
    pen => {
      pen.image(soft.picture, soft);
      pen.fill(circle(hole.cx, hole.cy, hole.r + 16), '#000', { mode: 'destination-out' });
      const fade = pen.linear([0, lowestRow - 50], [0, lowestRow - 6], '#0000', '#000');
      pen.fill(roundRect(0, lowestRow - 50, FRAME_SIDE, FRAME_SIDE), fade, { mode: 'destination-out' });
    },
    { scale: 0.25, oversample: 1 },
  );
  return { ...cutOut(picture, 0.25), fullColour: true };
}

/** `resting` is the frame without motion, sparkles and name. */
export function scenesOf(
  design: Design,
  layers: readonly Drawn[],
  frame: ShippedFrame,
): Record<'moving' | 'resting', Scene> {
  const { cx, cy } = frame.hole;
  const lasting = layers.filter(layer => !layer.fleeting);
  const halo: Actor = {
    cutout: aura(lasting, design.light, frame),
    moves: [breathe(LOOP_SECONDS, { alpha: 0.45 })],
  };
  const parts = layers.flatMap(({ cutout, pivot, moves = [], shineAt }) => {
    const actor: Actor = { cutout, moves, ...(pivot && { pivot: [cx + pivot[0], cy + pivot[1]] }) };
    return shineAt === undefined
      ? [actor]
      : [actor, ...shine(actor, { period: LOOP_SECONDS, start: shineAt, length: 1.3, reach: 56 })];
  });
  const spark = {
    ...cutOut(paint(128, 128, pen => sparkle(pen, 64, 64, 60, design.light))),
    fullColour: true,
  };
  const sparks = design.sparkles.map(
    ([x, y], index): Actor => ({
      cutout: placed(spark, cx + x, cy + y),
      moves: [twinkle(LOOP_SECONDS, index / design.sparkles.length, 1.1)],
    }),
  );
  const stage = { width: FRAME_SIDE, height: FRAME_SIDE, seconds: LOOP_SECONDS, fps: 30 };
  return {
    moving: { ...stage, actors: [halo, ...parts, ...sparks, slot(NAME_KEY, frame.nameBox)] },
    resting: { ...stage, actors: [halo, ...lasting].map(({ cutout }) => ({ cutout })) },
  };
}
