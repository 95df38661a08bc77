// A mascot in layers: it nods, blinks, waves and wags. Every move repeats after three seconds.
import { ellipse, type Pen, type Place } from '../kit/index.ts';
import { breathe, type Layer, layer, type Move, sway } from '../kit/motion/index.ts';
import { type Arm, type Mascot, mascotArm, mascotHead, mascotTrunk, NECK_Y, type Pose } from './body.ts';
import type { Expression } from './face.ts';
import { lineOf, plush } from './plush.ts';

const isBlinking = (seconds: number): boolean => seconds % 3 > 2.25 && seconds % 3 < 2.6;

/** Draws in the units of the mascot, but turns about the given point of it. */
const hinged = (x: number, y: number, draw: (pen: Pen) => void, ...moves: Move[]): Layer =>
  layer({ x, y }, pen => pen.at({ x: -x, y: -y }, () => draw(pen)), ...moves);

/** The head alone, with its neck at the origin. */
export function puppetHead(place: Place, mascot: Mascot, expression: Expression): Layer {
  const head = (eyes: Expression['eyes'], ...moves: Move[]) =>
    layer({ y: -NECK_Y }, pen => mascotHead(pen, mascot, { ...expression, eyes }), ...moves);
  const heads =
    expression.eyes === 'happy' || expression.eyes === 'calm'
      ? [head(expression.eyes)]
      : [
          head(expression.eyes, seconds => ({ alpha: Number(!isBlinking(seconds)) })),
          head('happy', seconds => ({ alpha: Number(isBlinking(seconds)) })),
        ];
  return layer(place, heads, sway(3, { turn: 0.06 }));
}

function puppetArm(mascot: Mascot, arm: Arm, side: number): Layer {
  const wave = arm.open ? [sway(0.75, { turn: 0.16 })] : [];
  return layer({ scale: [side, 1] }, [hinged(42, 104, pen => mascotArm(pen, mascot, arm), ...wave)]);
}

const SOLES_Y = 216;

/** The whole figure, about 310 high, standing or sitting on the origin. */
export function puppet(place: Place, mascot: Mascot, pose: Pose, ...moves: Move[]): Layer {
  const { arms, tilt = 0, lean = 0, holds } = pose;
  const parts = [
    ...(mascot.back ? [hinged(0, 170, mascot.back, sway(1.5, { turn: 0.06 }))] : []),
    layer({}, pen => mascotTrunk(pen, mascot, pose)),
    puppetHead({ y: NECK_Y, turn: tilt }, mascot, pose),
    ...(holds ? [layer({}, holds)] : []),
    puppetArm(mascot, arms[0], -1),
    puppetArm(mascot, arms[1], 1),
  ];
  const figure = layer({ turn: lean }, [layer({ y: -SOLES_Y }, parts)], breathe(1.5, { scaleY: 1.02 }));
  return layer(place, [figure], ...moves);
}

/** Two paws that hold on to an edge at y = 0, for a head that looks over it. */
export function clingingPaws(pen: Pen, { fur, paws = fur }: Mascot): void {
  pen.mirrored(0, () => {
    plush(pen, ellipse(78, 0, 31, 23), paws);
    pen.stroke('M68 8V20M88 8V20', lineOf(paws), 2.4);
  });
}
