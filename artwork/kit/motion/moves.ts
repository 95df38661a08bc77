// Small motions, each a function of time, that are stacked on an actor.

/** How far an actor is from where it was drawn. `turn` is in radians. */
export interface Pose {
  x: number;
  y: number;
  scaleX: number;
  scaleY: number;
  turn: number;
  alpha: number;
}

export type PoseChange = Partial<Pose> & { scale?: number };
export type Move = (seconds: number) => PoseChange;
export type Ease = (share: number) => number;

export const linear: Ease = share => share;
export const smooth: Ease = share => share * share * (3 - 2 * share);
export const easeIn: Ease = share => share ** 3;
export const easeOut: Ease = share => 1 - (1 - share) ** 3;
export const overshoot: Ease = share => 1 + 2.4 * (share - 1) ** 3 + 1.4 * (share - 1) ** 2;

const REST: Pose = { x: 0, y: 0, scaleX: 1, scaleY: 1, turn: 0, alpha: 1 };

function poseOf({ scale = 1, ...change }: PoseChange): Pose {
  const pose = { ...REST, ...change };
  return { ...pose, scaleX: pose.scaleX * scale, scaleY: pose.scaleY * scale };
}

/** All the moves together: shifts and turns add up, scales and alphas multiply. */
export function poseAt(moves: readonly Move[], seconds: number): Pose {
  return moves
    .map(move => poseOf(move(seconds)))
    .reduce(
      (sum, pose) => ({
        x: sum.x + pose.x,
        y: sum.y + pose.y,
        scaleX: sum.scaleX * pose.scaleX,
        scaleY: sum.scaleY * pose.scaleY,
        turn: sum.turn + pose.turn,
        alpha: sum.alpha * pose.alpha,
      }),
      REST,
    );
}

function blend(from: PoseChange, to: PoseChange, share: number): Pose {
  const [start, end] = [poseOf(from), poseOf(to)];
  const mix = (field: keyof Pose) => start[field] + (end[field] - start[field]) * share;
  return {
    x: mix('x'),
    y: mix('y'),
    scaleX: mix('scaleX'),
    scaleY: mix('scaleY'),
    turn: mix('turn'),
    alpha: mix('alpha'),
  };
}

/** A time, the pose at that time, and the way in which it is reached. */
export type Keyframe = readonly [seconds: number, pose: PoseChange, ease?: Ease];

/** The first pose holds before the first keyframe, the last one after the last. */
export function keyframes(...keys: Keyframe[]): Move {
  return seconds => {
    const next = keys.findIndex(([time]) => time > seconds);
    if (next <= 0) return keys.at(next)![1];
    const [fromTime, from] = keys[next - 1]!;
    const [toTime, to, ease = smooth] = keys[next]!;
    return blend(from, to, ease((seconds - fromTime) / (toTime - fromTime)));
  };
}

/** Comes out of nothing, from the given pose to rest. */
export function enter(start: number, length: number, from: PoseChange, ease: Ease = overshoot): Move {
  return keyframes([start, { alpha: 0, ...from }], [start + length, {}, ease]);
}

export function leave(start: number, length: number, to: PoseChange, ease: Ease = easeIn): Move {
  return keyframes([start, {}], [start + length, { alpha: 0, ...to }, ease]);
}

/** To the given pose and as far to the other side. `phase` is a share of the period. */
export function sway(period: number, reach: PoseChange, phase = 0): Move {
  return seconds => blend({}, reach, Math.sin(2 * Math.PI * (seconds / period + phase)));
}

/** From rest to the given pose and back. */
export function breathe(period: number, reach: PoseChange, phase = 0): Move {
  return seconds => blend({}, reach, 0.5 - 0.5 * Math.cos(2 * Math.PI * (seconds / period + phase)));
}

/** Plays the move's first `period` seconds over and over. */
export function repeat(period: number, move: Move, phase = 0): Move {
  return seconds => move((((seconds - phase * period) % period) + period) % period);
}

/** A sparkle's life: it flares up, turns a little and is gone for the rest of the period. */
export function twinkle(period: number, phase = 0, length = 0.8): Move {
  const flare = keyframes(
    [0, { scale: 0.1, alpha: 0, turn: -0.3 }],
    [length * 0.4, {}],
    [length, { scale: 0.1, alpha: 0, turn: 0.45 }],
  );
  return repeat(period, flare, phase);
}
