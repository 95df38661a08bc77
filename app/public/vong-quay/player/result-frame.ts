// The result of an image style, written into the skin's own frame.
import { RESULT_SPACE, RESULT_TEXT_BOXES } from '../../../common/wheel/geometry.ts';
import type { WheelSkin } from '../../../types/wheel.ts';
import { drawSparkles, fitLine, glowing, type Pen, shaded } from '../renderer/pen.ts';
import type { ResultFiles } from '../renderer/skin-files.ts';

/**
 * Draws a skin's result picture, writes the winner and the prize into its text box and puts
 * sparkles on top. `veKq` sets the scale and the text alignment that `drawTexts` relies on, so
 * boxes and sizes are in units of `RESULT_SPACE` whatever the canvas measures. The prize is first
 * measured for one line, and is split in two when it would have to shrink too far.
 */
export interface FramedResult {
  files: ResultFiles;
  winner: string;
  prize: string;
}

const INKS: Record<WheelSkin, { winner: string; prize: string[]; outline: string; glow: string }> = {
  'thien-than': {
    winner: '#f6e3b0',
    prize: ['#fff6c8', '#f2c14e'],
    outline: 'rgba(40,20,0,.9)',
    glow: 'rgba(255,210,90,.75)',
  },
  'ac-quy': {
    winner: '#f3c9a8',
    prize: ['#ffe6c4', '#ff9a5c'],
    outline: 'rgba(30,0,6,.95)',
    glow: 'rgba(255,90,60,.75)',
  },
};

/** Font sizes, and the lines' middles below the top, as shares of the text box's height. */
const ONE_LINE = { winnerSize: 0.27, winnerAt: 0.2, prizeSize: 0.5, prizeAt: [0.66] };
const TWO_LINES = { winnerSize: 0.22, winnerAt: 0.15, prizeSize: 0.3, prizeAt: [0.5, 0.82] };

/** At the space nearest to the middle, the earlier one on a tie; a text without a space stays whole. */
export function splitInTwo(text: string): string[] {
  const fromMiddle = (at: number) => Math.abs(at - text.length / 2);
  const spaces = Array.from(text.matchAll(/ /g), ({ index }) => index);
  // The sort is stable, which keeps the earlier space first on a tie: "ab c d" has its middle at 3
  // and spaces at 2 and 4, and becomes "ab" and "c d".
  const [at] = spaces.sort((a, b) => fromMiddle(a) - fromMiddle(b));
  return at === undefined ? [text] : [text.slice(0, at), text.slice(at + 1)];
}

function drawTexts(pen: Pen, { files: { skin }, winner, prize }: FramedResult): void {
  const { x: left, y: top, width, height } = RESULT_TEXT_BOXES[skin];
  const ink = INKS[skin];
  const x = left + width / 2;
  const fitted = (text: string, weight: number, share: number, smallest: number) =>
    fitLine(pen, text, weight, { width, largest: share * height, smallest });
  // In a box 200 high one line may be 100 large; a prize that only fits below 70 is tried on two
  // lines of at most 60.
  const isLong = fitted(prize, 900, ONE_LINE.prizeSize, 13).size < 0.7 * ONE_LINE.prizeSize * height;
  const lines = isLong ? splitInTwo(prize) : [prize];
  // Chosen by the lines there are, not by `isLong`: a long prize without a space keeps the layout
  // for one line.
  const { winnerSize, winnerAt, prizeSize, prizeAt } = lines.length > 1 ? TWO_LINES : ONE_LINE;

  pen.fillStyle = ink.winner;
  pen.fillText(fitted(winner, 700, winnerSize, 0.85 * winnerSize * height).text, x, top + winnerAt * height);
  pen.strokeStyle = ink.outline;
  for (const [index, line] of lines.entries()) {
    const { text, size } = fitted(line, 900, prizeSize, 12);
    const y = top + prizeAt[index]! * height;
    pen.lineWidth = Math.max(2, 0.14 * size);
    // The outline goes first, so that the fill covers its inner half and the letters keep their
    // shape.
    glowing(pen, ink.glow, 0.5 * size, () => pen.strokeText(text, x, y));
    pen.fillStyle = shaded(pen.createLinearGradient(0, y - size / 2, 0, y + size / 2), ink.prize);
    pen.fillText(text, x, y);
  }
}

export function veKq(pen: Pen, result: FramedResult, secondsShown: number): void {
  const { picture, khung, sparkle, sang } = result.files;
  // This multiplies the pen's present transform, so the pen must come in reset, as `freshPen`
  // hands it over.
  pen.scale(pen.canvas.width / RESULT_SPACE.width, pen.canvas.height / RESULT_SPACE.height);
  pen.imageSmoothingQuality = 'high';
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  pen.lineJoin = 'round';
  pen.drawImage(picture, ...khung);
  drawTexts(pen, result);
  drawSparkles(pen, sparkle, sang, secondsShown);
}
