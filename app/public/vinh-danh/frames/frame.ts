// What every kind of frame has in common.
import { type Box, box } from '../../../common/box.ts';
import type { FolderFrame, FrameHole } from '../../../types/honour.ts';

/** A frame in a card's frame area. */
export interface BuiltFrame {
  element: HTMLElement;
  /** For a frame that carries the name itself. */
  veTenV3?(name: string): void;
  /** Ends whatever would run on after the element is gone. */
  stop?(): void;
}

export type FrameCanvas = Pick<FolderFrame, 'rong' | 'cao'>;

export const percent = (part: number, whole: number): string => `${(100 * part) / whole}%`;

/** A box of the frame's canvas as styles within the frame area. */
export const placeOf = ({ x, y, width, height }: Box, { rong, cao }: FrameCanvas) => ({
  left: percent(x, rong),
  top: percent(y, cao),
  width: percent(width, rong),
  height: percent(height, cao),
});

export const boxAround = ({ cx, cy, r }: FrameHole): Box => box(cx - r, cy - r, 2 * r, 2 * r);
