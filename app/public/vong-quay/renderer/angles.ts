// Angles are radians, clockwise from the screen's right. The wheel's rotation is where slot 0 begins.
import type { PointerSide } from '../../../types/wheel.ts';

export const TURN = 2 * Math.PI;

const POINTER_ANGLES: Record<PointerSide, number> = {
  tren: -TURN / 4,
  phai: 0,
  duoi: TURN / 4,
  trai: TURN / 2,
};

export const pointerAngle = (kim: PointerSide): number => POINTER_ANGLES[kim] ?? POINTER_ANGLES.tren;

const withinTurn = (angle: number): number => ((angle % TURN) + TURN) % TURN;

/** The slot under the pointer. */
export const oDuoiKim = (rotation: number, count: number, kim: PointerSide): number =>
  Math.floor(withinTurn(pointerAngle(kim) - rotation) / (TURN / count)) % count;

/** The first rotation after so many turns at which the pointer is `offset` slots from the winner's middle. */
export function gocDich(
  start: number,
  count: number,
  winner: number,
  kim: PointerSide,
  turns: number,
  offset: number,
): number {
  const stop = pointerAngle(kim) - (winner + 0.5 + offset) * (TURN / count);
  return start + turns * TURN + withinTurn(stop - start);
}
