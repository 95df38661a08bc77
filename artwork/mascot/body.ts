// One chibi body for every mascot. The origin is the middle of the head; the feet end near y = 230.
import {
  circle,
  type Draw,
  ellipse,
  mix,
  type Pen,
  type Point,
  petalWidth,
  stationAt,
  swell,
} from '../kit/index.ts';
import { type Expression, type Features, face } from './face.ts';
import { lineOf, plush } from './plush.ts';

export interface Mascot extends Features {
  fur: string;
  head?: string;
  /** These four move with the head: behind it, on its fur, over the face with its glance, and over everything. */
  ears?: Draw;
  markings?: Draw;
  snout?: Draw;
  hat?: Draw;
  /** A tail, a cape or wings. */
  back?: Draw;
  /** The colour of the trunk and the sleeves. `dress` paints over the trunk, `collar` over the shoulders. */
  cloth?: string;
  dress?: Draw;
  collar?: Draw;
  /** Half the width of a sleeve at the wrist: 17 fits closely, 28 is a robe's. */
  sleeve?: number;
  cuff?: string;
  paws?: string;
  pads?: string;
  trousers?: string;
  shoes?: string;
  /** A bird has wings of this colour for arms. */
  flippers?: string;
}

export interface Arm {
  /** For the arm on the right of the picture; the left one is mirrored. The shoulder is at (42, 104). */
  elbow: Point;
  wrist: Point;
  /** Shows the palm. */
  open?: boolean;
}

export interface Pose extends Expression {
  arms: readonly [left: Arm, right: Arm];
  legs: 'stand' | 'skip' | 'sit' | 'none';
  /** Of the head and of the whole figure. Radians. */
  tilt?: number;
  lean?: number;
  /** Drawn between the body and the hands. */
  holds?: Draw;
}

export const HEADS = {
  round: 'M0 -96C62 -96 104 -56 108 0C120 66 66 94 0 94C-66 94 -120 66 -108 0C-104 -56 -62 -96 0 -96Z',
  tufted:
    'M0 -92C60 -92 100 -56 107 -2Q112 14 126 22Q120 30 113 32Q117 42 124 48Q114 55 104 55C88 84 48 94 0 94' +
    'C-48 94 -88 84 -104 55Q-114 55 -124 48Q-117 42 -113 32Q-120 30 -126 22Q-112 14 -107 -2C-100 -56 -60 -92 0 -92Z',
};

export const TRUNK =
  'M0 70C40 70 54 100 62 140C72 186 56 204 0 204C-56 204 -72 186 -62 140C-54 100 -40 70 0 70Z';
const SHOULDER = '42 104';
export const NECK_Y = 84;

export function mascotHead(pen: Pen, mascot: Mascot, expression: Expression): void {
  const { fur, head = HEADS.round } = mascot;
  const [x, y] = expression.glance ?? [0, 0];
  mascot.ears?.(pen);
  plush(pen, head, fur, { depth: 0.7, shadow: 12 });
  pen.clipped(head, () => pen.at({ x, y }, () => mascot.markings?.(pen)));
  face(pen, expression, mascot);
  pen.at({ x, y }, () => mascot.snout?.(pen));
  mascot.hat?.(pen);
}

function pawPads(pen: Pen, colour: string): void {
  plush(pen, 'M-9 8Q-9 -3 0 -3Q9 -3 9 8Q0 12 -9 8Z', colour, { shadow: 0 });
  for (const x of [-10, 0, 10]) pen.fill(ellipse(x, Math.abs(x) * 0.4 - 12, 3.6, 4.4), colour);
}

function hand(pen: Pen, { fur, paws = fur, pads }: Mascot, open: boolean): void {
  if (pads) {
    plush(pen, ellipse(0, -8, 20, 21), paws);
    if (open) pen.at({ y: -8 }, () => pawPads(pen, pads));
    else pen.stroke('M-6 -27V-19M6 -27V-19', lineOf(paws), 1.8);
    return;
  }
  const fingers = open ? [-0.95, 0.6, 0.22, -0.16] : [];
  for (const turn of fingers)
    pen.at({ y: -6, turn }, () => plush(pen, ellipse(0, -17, 6.5, 13), paws, { shadow: 0 }));
  if (open) pen.fill(circle(0, -7, 15), paws, { blur: 2 });
  else {
    plush(pen, ellipse(0, -8, 16, 18), paws);
    pen.stroke('M-5 -24V-16M4 -24V-16', lineOf(paws), 1.6);
  }
}

export function mascotArm(pen: Pen, mascot: Mascot, { elbow, wrist, open = false }: Arm): void {
  const { fur, cloth = fur, sleeve = 17, cuff } = mascot;
  const bone = `M${SHOULDER}Q${elbow.join(' ')} ${wrist.join(' ')}`;
  if (mascot.flippers) {
    plush(pen, swell(bone, petalWidth(20)), mascot.flippers);
    return;
  }
  const rounded = (share: number) => Math.sqrt(1 - Math.max(0, 1 - share * 4) ** 2);
  plush(
    pen,
    swell(bone, share => mix(19, sleeve, share) * rounded(share)),
    cloth,
  );
  const end = stationAt(bone, 1);
  pen.at({ ...end, turn: end.turn + Math.PI / 2 }, () => {
    if (cuff) plush(pen, ellipse(0, 2, sleeve + 4, 10), cuff, { shadow: 3 });
    pen.at({ y: -4 }, () => hand(pen, mascot, open));
  });
}

function leg(pen: Pen, { fur, trousers = fur, shoes = fur }: Mascot, turn: number): void {
  pen.at({ x: 28, y: 178, turn }, () => {
    plush(pen, 'M-23 -6H25L20 40H-19Z', trousers);
    plush(pen, 'M-21 42C-22 24 22 22 28 40C32 56 -22 60 -21 42Z', shoes);
  });
}

function sittingLeg(pen: Pen, { fur, trousers = fur, shoes = fur, pads }: Mascot): void {
  plush(pen, ellipse(50, 186, 33, 24), trousers);
  pen.at({ x: 68, y: 192, turn: 0.4 }, () => {
    plush(pen, ellipse(0, 0, 24, 29), shoes);
    if (pads) pen.at({ y: 2, scale: 1.2 }, () => pawPads(pen, pads));
  });
}

export function mascotTrunk(pen: Pen, mascot: Mascot, { legs, lean = 0 }: Pose): void {
  if (legs === 'stand') pen.mirrored(0, () => leg(pen, mascot, -0.04));
  if (legs === 'skip') pen.mirrored(0, side => leg(pen, mascot, side * lean > 0 ? 0.1 : -0.8));
  plush(pen, TRUNK, mascot.cloth ?? mascot.fur);
  mascot.dress?.(pen);
  if (legs === 'sit') pen.mirrored(0, () => sittingLeg(pen, mascot));
  mascot.collar?.(pen);
}

export function drawMascot(pen: Pen, mascot: Mascot, pose: Pose): void {
  const { arms, tilt = 0, lean = 0 } = pose;
  pen.at({ turn: lean }, () => {
    mascot.back?.(pen);
    mascotTrunk(pen, mascot, pose);
    pen.at({ y: NECK_Y, turn: tilt }, () => pen.at({ y: -NECK_Y }, () => mascotHead(pen, mascot, pose)));
    pose.holds?.(pen);
    pen.mirrored(0, side => mascotArm(pen, mascot, arms[side === 1 ? 1 : 0]));
  });
}

export const ARMS = {
  down: { elbow: [72, 118], wrist: [80, 150] },
  out: { elbow: [76, 124], wrist: [108, 116], open: true },
  raised: { elbow: [102, 112], wrist: [122, 66], open: true },
  hugging: { elbow: [84, 136], wrist: [56, 156] },
  chin: { elbow: [78, 160], wrist: [34, 112] },
  chest: { elbow: [76, 150], wrist: [34, 146] },
} as const satisfies Record<string, Arm>;
