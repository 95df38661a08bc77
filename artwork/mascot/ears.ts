// Ears and tails that many animals share. Each ear is the right one: draw it inside `pen.mirrored(0, …)`.
import { circle, ellipse, type Pen, swell } from '../kit/index.ts';
import { plush } from './plush.ts';

/** The inside of an ear. */
export const HOLLOW = { depth: -0.5, shadow: 0 };

export function pointedEar(pen: Pen, fur: string, inner: string): void {
  plush(pen, 'M24 -84C44 -116 76 -140 94 -138C108 -120 110 -70 98 -36Z', fur);
  plush(pen, 'M48 -80C60 -102 76 -118 88 -120C96 -104 96 -76 90 -54Z', inner, HOLLOW);
}

export function roundEar(pen: Pen, fur: string, inner: string): void {
  plush(pen, circle(80, -76, 34), fur);
  plush(pen, circle(80, -76, 19), inner, HOLLOW);
}

export function longEar(pen: Pen, fur: string, inner: string, turn = 0.2): void {
  pen.at({ x: 42, y: -78, turn }, () => {
    plush(pen, 'M-18 4C-40 -50 -28 -112 0 -116C28 -112 40 -50 18 4Z', fur);
    plush(pen, ellipse(0, -50, 14, 46), inner, HOLLOW);
  });
}

export function whiskers(pen: Pen, colour: string): void {
  pen.mirrored(0, () => pen.stroke('M88 36Q110 28 130 30M88 47Q108 46 126 54', colour, 2.2));
}

/** A tail of even thickness with a round end. */
export function tail(pen: Pen, curve: string, half: number, fur: string): void {
  plush(
    pen,
    swell(curve, share => half * Math.sqrt(1 - Math.max(0, share * 7 - 6) ** 2)),
    fur,
  );
}
