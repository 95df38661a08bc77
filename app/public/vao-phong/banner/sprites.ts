// Small pictures of light, drawn once for each colour: a blurred shadow for every particle would cost the frame.
import { keptPen } from '../../shared/lib/kept-canvas.ts';

type Pen = CanvasRenderingContext2D;

const SIZE = 64;
const MIDDLE = SIZE / 2;

const sprites = new Map<string, HTMLCanvasElement>();

function sprite(key: string, draw: (pen: Pen) => void): HTMLCanvasElement {
  const known = sprites.get(key);
  if (known) return known;
  const pen = keptPen(SIZE, SIZE);
  draw(pen);
  sprites.set(key, pen.canvas);
  return pen.canvas;
}

/** Fills the sprite with a gradient of these colours, each at its share of the way. */
function wash(pen: Pen, gradient: CanvasGradient, stops: [number, string][]): void {
  for (const [share, colour] of stops) gradient.addColorStop(share, colour);
  pen.fillStyle = gradient;
  pen.fillRect(0, 0, SIZE, SIZE);
}

function veTraiTimPath(pen: Pen, x: number, y: number, r: number): void {
  pen.beginPath();
  pen.moveTo(x, y + 0.32 * r);
  pen.bezierCurveTo(x, y - 0.25 * r, x - r, y - 0.25 * r, x - r, y + 0.28 * r);
  pen.bezierCurveTo(x - r, y + 0.72 * r, x, y + 0.96 * r, x, y + 1.18 * r);
  pen.bezierCurveTo(x, y + 0.96 * r, x + r, y + 0.72 * r, x + r, y + 0.28 * r);
  pen.bezierCurveTo(x + r, y - 0.25 * r, x, y - 0.25 * r, x, y + 0.32 * r);
}

/** The heart is half as wide as its sprite; the rest is its glow. */
export const heartSprite = (colour: string) =>
  sprite(`heart ${colour}`, pen => {
    Object.assign(pen, { fillStyle: colour, shadowColor: colour, shadowBlur: SIZE / 5 });
    veTraiTimPath(pen, MIDDLE, MIDDLE - SIZE / 8, SIZE / 4);
    pen.fill();
    pen.fill();
  });

export const diamondSprite = (colour: string) =>
  sprite(`diamond ${colour}`, pen => {
    pen.fillStyle = colour;
    pen.fill(new Path2D('M32 0L54 32 32 64 10 32Z'));
    pen.fillStyle = '#0002';
    pen.fill(new Path2D('M32 0L54 32H10L32 64Z'));
  });

export const glowSprite = (colour: string) =>
  sprite(`glow ${colour}`, pen =>
    wash(pen, pen.createRadialGradient(MIDDLE, MIDDLE, 0, MIDDLE, MIDDLE, MIDDLE), [
      [0, '#fff'],
      [0.35, colour],
      [1, `${colour.slice(0, 7)}00`],
    ]),
  );

/** A beam that fades towards its ends and its sides. */
export const pillarSprite = (main: string, ray: string) =>
  sprite(`pillar ${main}`, pen => {
    wash(pen, pen.createLinearGradient(0, 0, 0, SIZE), [
      [0, `${ray}00`],
      [0.25, `${ray}33`],
      [0.5, `${main}66`],
      [0.75, `${ray}22`],
      [1, `${ray}00`],
    ]);
    pen.globalCompositeOperation = 'destination-in';
    wash(pen, pen.createLinearGradient(0, 0, SIZE, 0), [
      [0, '#0000'],
      [0.35, '#000'],
      [0.65, '#000'],
      [1, '#0000'],
    ]);
  });
