// The idle motion of what greets a viewer who enters the room.
import { FRAME_REST } from '../../app/common/room-entry/geometry.ts';
import { breathe, sway } from '../kit/motion/index.ts';

export const FRAME_SECONDS = 6;
/** A sample loops the rest, so the period of every move divides it. */
export const BEAT = FRAME_SECONDS * (FRAME_REST.to - FRAME_REST.from);

export const flap = (turn = 0.045, phase = 0) => sway(BEAT / 2, { turn }, phase);
export const rock = (turn = 0.04, phase = 0) => sway(BEAT, { turn }, phase);
export const float = (y = 4, phase = 0) => sway(BEAT, { y }, phase);
export const pulse = (scale = 1.06, phase = 0) => breathe(BEAT / 2, { scale }, phase);
