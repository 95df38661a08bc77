import type { Box, Pen } from '../../kit/index.ts';

type Draw = (pen: Pen) => void;

/** Each drawing has its origin in the middle: of the face, the hub, the text, or the pointer's base. */
export interface WheelSkin {
  frame: Draw;
  pointer: Draw;
  medallion: Draw;
  /** Round a text area of this outline. */
  result(pen: Pen, text: Box): void;
  sparkleColour: string;
}
