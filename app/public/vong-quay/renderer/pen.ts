// Strokes that the wheel's styles and its result frame share.
import { type TextRoom, vietVua } from '../../../common/fit-text.ts';
import { SKIN_GEOMETRY, SPARKLE_FPS, type SparkleFrame } from '../../../common/wheel/geometry.ts';
import { TURN } from './angles.ts';

export type Pen = CanvasRenderingContext2D;
type Paint = string | CanvasGradient;

/** Whatever `draw` sets on the pen is undone afterwards. */
export function apart(pen: Pen, draw: () => void): void {
  pen.save();
  draw();
  pen.restore();
}

export function circle(pen: Pen, radius: number, x = 0, y = 0): void {
  pen.beginPath();
  pen.arc(x, y, radius, 0, TURN);
}

export function polygon(pen: Pen, corners: [x: number, y: number][]): void {
  pen.beginPath();
  for (const corner of corners) pen.lineTo(...corner);
  pen.closePath();
}

export function fill(pen: Pen, paint: Paint): void {
  pen.fillStyle = paint;
  pen.fill();
}

export function stroke(pen: Pen, paint: Paint, width: number): void {
  pen.strokeStyle = paint;
  pen.lineWidth = width;
  pen.stroke();
}

/** Pixels for each unit in which the pen draws now. */
export function scaleOf(pen: Pen): number {
  const { a, b } = pen.getTransform();
  return Math.hypot(a, b);
}

/** A shadow or glow. The canvas leaves shadows out of its transform, so the blur is scaled here. */
export function glowing(pen: Pen, colour: string, blur: number, draw: () => void): void {
  apart(pen, () => {
    pen.shadowColor = colour;
    pen.shadowBlur = blur * scaleOf(pen);
    draw();
  });
}

/** The colours are spread evenly unless their places are given. */
export function shaded(
  gradient: CanvasGradient,
  colours: readonly string[],
  places?: number[],
): CanvasGradient {
  for (const [index, colour] of colours.entries())
    gradient.addColorStop(places?.[index] ?? index / (colours.length - 1), colour);
  return gradient;
}

/** Fits a text into its room and leaves the pen with the font for it. */
export function fitLine(pen: Pen, text: string, weight: number, room: TextRoom) {
  const useSize = (size: number) => {
    pen.font = `${weight} ${size}px "Segoe UI", system-ui, sans-serif`;
  };
  const fitted = vietVua(text, room, (part, size) => {
    useSize(size);
    return pen.measureText(part).width;
  });
  useSize(fitted.size);
  return fitted;
}

export function drawSparkles(
  pen: Pen,
  sparkle: CanvasImageSource,
  tracks: SparkleFrame[][],
  seconds: number,
) {
  const index = Math.floor(seconds * SPARKLE_FPS);
  for (const track of tracks) {
    const frame = track[index % track.length];
    if (!frame || frame[0] <= 0.01) continue;
    const [opacity, scale, x, y] = frame;
    pen.globalAlpha = opacity;
    pen.drawImage(sparkle, x, y, SKIN_GEOMETRY.sparkle * scale, SKIN_GEOMETRY.sparkle * scale);
  }
  pen.globalAlpha = 1;
}
