// How beads move while the game has them.
import { clamp } from '../../../../common/numbers.ts';
import { between, type JarFrame, type Point, toScreen } from '../shape/frame.ts';
import type { JarScreenBead, ReturnFlight, StealMotion } from './bead.ts';

const GRIP_MS = 200;

/** What moves beads besides the physics. */
export interface Moment {
  now: number;
  /** In jar units, while a claw is out. */
  clawTip: Point | null;
}

export function rideClaw(
  bead: JarScreenBead,
  steal: StealMotion,
  frame: JarFrame,
  { now, clawTip }: Moment,
): void {
  if (!steal.grip) return;
  const { at, start } = steal.grip;
  // Without a claw tip the last target stands, so the bead holds its place in the jar.
  if (clawTip) steal.target = [clawTip[0] + steal.offset[0], clawTip[1] + steal.offset[1]];
  const progress = clamp((now - at) / GRIP_MS, 0, 1);
  // Eases out: halfway through the grip time the bead has made 0.75 of the way. The start is in
  // pixels, the target in jar units.
  bead.stand(between(start, steal.target ? toScreen(frame, steal.target) : start, progress * (2 - progress)));
}

export function flyBack(bead: JarScreenBead, flight: ReturnFlight, frame: JarFrame, { now }: Moment): void {
  if (!flight.drop) return;
  const { at, from, durationMs } = flight.drop;
  flight.progress = clamp((now - at) / durationMs, 0, 1);
  bead.stand(toScreen(frame, between(from, flight.to, flight.progress ** 2)));
  if (flight.progress < 1) return;
  // `fall` reads speed as position minus `px` and `py`, so shifting these back sends the bead on
  // downwards with a little of its sideways way.
  bead.px -= 0.012 * (flight.to[0] - from[0]) * frame.s;
  bead.py -= 3.6 * frame.s;
  bead.bayCuu = null;
}
