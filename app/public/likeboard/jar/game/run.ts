// What the two kinds of turn have in common. Points are in pixels of the screen unless they say otherwise.
import type { JarGameLevel } from '../../../../types/jar.ts';
import type { Point } from '../shape/frame.ts';

/** Multiplies the size that the streamer gave the block. */
export const CO_CAP: Record<JarGameLevel, number> = { 1: 0.78, 2: 0.92, 3: 1.1, 4: 1.32 };

export interface Burst {
  at: Point;
  count: number;
  radius: number;
  signs: readonly string[];
}

export interface Scenery {
  burst(burst: Burst): void;
  /** Beside the station the point is the label's top left corner, under the aircraft its top centre. */
  label(text: string, at: Point): void;
  /** Takes everything of the turn off the picture. */
  clear(): void;
}

/** A turn on stage. After a stall one frame may pass several of its phases. */
export interface Run {
  /** Shows the turn as it is so long after its start, and tells whether it goes on. */
  show(ms: number): boolean;
  clear(): void;
  /** Where a claw holds its loot. */
  readonly grip?: Point | undefined;
}
