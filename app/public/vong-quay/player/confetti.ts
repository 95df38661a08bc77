// Confetti over the whole window. Speeds are per sixtieth of a second, whatever the source's frame rate.
import { randomBetween } from '../../../common/numbers.ts';
import { freshCanvas, screenPen } from '../../shared/lib/screen-canvas.ts';
import { TURN } from '../renderer/angles.ts';
import { apart, type Pen } from '../renderer/pen.ts';

/**
 * Throws bursts of coloured pieces from the wheel and moves and draws them on one canvas over the
 * window. `banPhao` adds a burst and makes the pen if there is none; after that `vePhao` has to be
 * called for each frame, and it moves, drops and draws the pieces. Once the last piece is gone the
 * pen is given up, so the next burst starts on a fresh canvas.
 */
const CANVAS = 'vq-phao';
const PIECES = 140;
const COLOURS = ['#ffd76a', '#ff4f73', '#5ff3ff', '#7cff8a', '#ffffff', '#b388ff'];

function newPiece(wheel: DOMRect, index: number) {
  const direction = randomBetween(0, TURN);
  // A wheel 350 wide throws at 2 to 6.5 where one of 700 throws at 4 to 13; the lift of 4 below is
  // the same for both.
  const speed = randomBetween(4, 13) * (wheel.width / 700);
  return {
    x: wheel.left + wheel.width / 2,
    y: wheel.top + 0.45 * wheel.height,
    speedX: speed * Math.cos(direction),
    speedY: speed * Math.sin(direction) - 4,
    width: randomBetween(6, 14),
    height: randomBetween(4, 9),
    angle: randomBetween(0, 6),
    spin: randomBetween(-0.2, 0.2),
    colour: COLOURS[index % COLOURS.length]!,
    life: 1,
  };
}

type Piece = ReturnType<typeof newPiece>;

/**
 * `frames` may be a fraction: at 120 frames a second it is 0.5. A life of 1 lasts about 167
 * sixtieths, or 2.8 seconds.
 */
function move(piece: Piece, frames: number): void {
  piece.speedY += 0.25 * frames;
  piece.speedX *= 0.99 ** frames;
  piece.x += piece.speedX * frames;
  piece.y += piece.speedY * frames;
  piece.angle += piece.spin * frames;
  piece.life -= 0.006 * frames;
}

export class Confetti {
  private pieces: Piece[] = [];
  private pen: Pen | undefined;

  get isFlying(): boolean {
    return this.pieces.length > 0;
  }

  banPhao(wheel: DOMRect): void {
    this.pieces.push(...Array.from({ length: PIECES }, (_, index) => newPiece(wheel, index)));
    const [width, height] = [innerWidth, innerHeight].map(length => Math.round(length * devicePixelRatio));
    // A burst during another one joins it on the same canvas, which keeps its size.
    this.pen ??= screenPen(freshCanvas(CANVAS, width, height));
  }

  vePhao(stepSeconds: number): void {
    if (!this.pen) return;
    for (const piece of this.pieces) move(piece, stepSeconds * 60);
    // Only the bottom edge ends a piece early, since one above the window still falls back into
    // it.
    const floor = innerHeight + 20;
    this.pieces = this.pieces.filter(({ life, y }) => life > 0 && y < floor);
    if (this.isFlying) this.draw(this.pen);
    else this.clear();
  }

  /** An empty canvas of the window's size would still cost its memory and a layer. */
  private clear(): void {
    this.pen = undefined;
    freshCanvas(CANVAS);
  }

  private draw(pen: Pen): void {
    pen.resetTransform();
    pen.clearRect(0, 0, pen.canvas.width, pen.canvas.height);
    // Positions are in CSS pixels, the canvas in device pixels.
    pen.scale(devicePixelRatio, devicePixelRatio);
    for (const { x, y, angle, width, height, colour, life } of this.pieces)
      apart(pen, () => {
        pen.translate(x, y);
        pen.rotate(angle);
        // Opaque for the first half of its life, then fading: a life of 0.25 gives 0.5.
        pen.globalAlpha = Math.min(1, 2 * life);
        pen.fillStyle = colour;
        pen.fillRect(-width / 2, -height / 2, width, height);
      });
  }
}
