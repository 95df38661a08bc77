/*
 * Poses for the mascot as plain data, except that the last one takes a drawing and returns a pose
 * that holds it 156 below the origin.
 */
import type { Draw } from '../kit/index.ts';
import { ARMS, type Pose } from './body.ts';

export const WAVING: Pose = {
  arms: [ARMS.down, ARMS.raised],
  legs: 'sit',
  eyes: 'open',
  mouth: 'laugh',
  tilt: -0.1,
};
export const CHEERING: Pose = {
  arms: [ARMS.raised, ARMS.raised],
  legs: 'skip',
  lean: 0.06,
  eyes: 'open',
  mouth: 'laugh',
};

export const hugging = (thing: Draw): Pose => ({
  arms: [ARMS.hugging, ARMS.hugging],
  legs: 'sit',
  eyes: 'open',
  mouth: 'laugh',
  tilt: 0.08,
  holds: pen => pen.at({ y: 156 }, () => thing(pen)),
});
