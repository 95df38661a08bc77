/*
 * Draws a mascot in one of four poses. Each function hands drawMascot the arms, legs and
 * expression and then paints its ornaments over the result, in the accent colour where they take
 * one. Things held by the mascot go in as a `holds` callback instead, so drawMascot decides when
 * they are painted.
 */
import { type Pen, sparkle } from '../kit/index.ts';
import { ARMS, drawMascot, type Mascot } from '../mascot/index.ts';
import { microphone, note, puffyHeart, questionMark } from '../props/presents.ts';

export interface Cast {
  mascot: Mascot;
  accent: string;
  /** What it hugs when it gives thanks, about 120 wide round the origin. */
  treasure: (pen: Pen) => void;
}

/**
 * Needs no treasure, so it can also be called with just a mascot and an accent.
 */
export function waving(pen: Pen, { mascot, accent }: Omit<Cast, 'treasure'>): void {
  const arms = [ARMS.down, ARMS.raised] as const;
  drawMascot(pen, mascot, {
    arms,
    legs: 'skip',
    lean: 0.07,
    tilt: -0.2,
    eyes: ['open', 'happy'],
    mouth: 'laugh',
  });
  pen.stroke('M160 28Q176 46 172 70M176 20Q194 44 189 72', accent, 5);
}

function thanking(pen: Pen, { mascot, accent, treasure }: Cast): void {
  // The treasure is drawn round the origin, so it has to be moved down to the hugging arms.
  const holds = () => pen.at({ y: 158 }, () => treasure(pen));
  drawMascot(pen, mascot, {
    arms: [ARMS.hugging, ARMS.hugging],
    legs: 'sit',
    tilt: 0.08,
    eyes: 'open',
    mouth: 'laugh',
    holds,
  });
  puffyHeart(pen, { x: -146, y: 100, turn: -0.3, scale: 0.36 }, accent);
  puffyHeart(pen, { x: 146, y: 124, turn: 0.3, scale: 0.28 }, accent);
  sparkle(pen, 128, 176, 20);
  sparkle(pen, -134, 156, 16);
}

function wondering(pen: Pen, { mascot, accent }: Cast): void {
  const arms = [ARMS.chin, ARMS.chest] as const;
  drawMascot(pen, mascot, {
    arms,
    legs: 'stand',
    tilt: -0.22,
    eyes: 'open',
    mouth: 'round',
    glance: [9, -5],
    brows: 0.25,
  });
  questionMark(pen, { x: 146, y: 30, turn: 0.25, scale: 1.15 }, accent);
}

function singing(pen: Pen, { mascot, accent }: Cast): void {
  const holds = () => pen.at({ x: -52, y: 102, turn: 0.5 }, () => microphone(pen, accent));
  // One arm is given by its own joints rather than a preset, to bring the hand to the microphone.
  const arms = [{ elbow: [84, 112], wrist: [80, 140] }, ARMS.out] as const;
  drawMascot(pen, mascot, {
    arms,
    legs: 'skip',
    lean: -0.08,
    tilt: 0.2,
    eyes: 'happy',
    mouth: 'laugh',
    glance: [-6, -3],
    holds,
  });
  note(pen, { x: -150, y: 110, turn: -0.25, scale: 0.85 }, accent);
  note(pen, { x: 174, y: 44, turn: 0.25 }, '#ffc83a');
}

/**
 * All four accept a full Cast, so a caller can pick a pose by key and call it without knowing
 * which one it is.
 */
export const POSES = { 'vay-tay': waving, 'linh-vat': thanking, 'cau-hoi': wondering, micro: singing };
