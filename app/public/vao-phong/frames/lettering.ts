// The viewer's texts and picture, drawn once at twice the size of their slots.
import type { Size } from '../../../common/box.ts';
import { standingPen } from '../../shared/lib/kept-canvas.ts';
import { initialOf } from '../../shared/lib/picture.ts';
import { taiAnh } from '../stage/loading.ts';
import { fitText } from './wording.ts';

const FONT = '"Segoe UI", system-ui, sans-serif';
const MARGIN = 12;

export interface Lettering {
  weight: number;
  colour: string;
  /** In the slot's units. */
  size: number;
}

/**
 * Canvas sizes are whole numbers, so the doubled slot is rounded here; the drawing code reads the
 * size back from the canvas instead of doubling again.
 */
const sheetFor = ({ width, height }: Size): CanvasRenderingContext2D =>
  standingPen(Math.round(width * 2), Math.round(height * 2));

/**
 * Fits the text to the slot by measuring with the same pen that draws it, then paints outline and
 * letters from the left margin.
 */
export function anhChu(text: string, slot: Size, { weight, colour, size }: Lettering): HTMLCanvasElement {
  const pen = sheetFor(slot);
  const { width, height } = pen.canvas;
  const fontOf = (pixels: number) => `${weight} ${pixels}px ${FONT}`;
  // Everything is measured in canvas pixels, so the slot's units are doubled. A slot 40 high with
  // size 50 starts at min(32.8, 50) * 2 = 65.6 pixels. MARGIN is already in canvas pixels and is
  // not doubled.
  const line = fitText(text, Math.min(0.82 * slot.height, size) * 2, width - 2 * MARGIN, (part, pixels) => {
    pen.font = fontOf(pixels);
    return pen.measureText(part).width;
  });
  // Measuring leaves the pen at the last size tried, which need not be the chosen one.
  pen.font = fontOf(line.size);
  pen.textBaseline = 'middle';
  pen.lineJoin = 'round';
  pen.lineWidth = 0.16 * line.size;
  pen.strokeStyle = 'rgba(0,0,0,.55)';
  // The outline goes first. A stroke lies half inside the letter, and the fill then covers that
  // half, so the letters keep their full weight.
  pen.strokeText(line.text, MARGIN, height / 2);
  pen.fillStyle = colour;
  pen.fillText(line.text, MARGIN, height / 2);
  return pen.canvas;
}

/** The viewer's picture cut round; without one, their initial on a disc. */
export async function anhDaiDien(url: string | null, name: string, slot: Size): Promise<HTMLCanvasElement> {
  const photo = await taiAnh(url);
  const pen = sheetFor(slot);
  const { width, height } = pen.canvas;
  pen.ellipse(width / 2, height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI);
  // The clip stays on the pen, so the photo and the initial are both cut by it. A slot that is not
  // square gives an oval.
  pen.clip();
  if (photo) drawCovering(pen, photo);
  else drawInitial(pen, name);
  return pen.canvas;
}

function drawCovering(pen: CanvasRenderingContext2D, photo: HTMLImageElement): void {
  const { width, height } = pen.canvas;
  // The larger ratio fills the sheet and lets the rest hang over. A 400 by 200 photo on a 200 by
  // 200 sheet keeps scale 1 and is drawn from x = -100, losing 100 on each side.
  const scale = Math.max(width / photo.width, height / photo.height);
  const [wide, high] = [photo.width * scale, photo.height * scale];
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(photo, (width - wide) / 2, (height - high) / 2, wide, high);
}

function drawInitial(pen: CanvasRenderingContext2D, name: string): void {
  const { width, height } = pen.canvas;
  const ground = pen.createLinearGradient(0, 0, width, height);
  ground.addColorStop(0, '#8b5cf6');
  ground.addColorStop(1, '#ec4899');
  pen.fillStyle = ground;
  pen.fillRect(0, 0, width, height);
  pen.fillStyle = '#fff';
  pen.font = `900 ${width / 2}px ${FONT}`;
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  // The factor sets the letter slightly below the exact middle.
  pen.fillText(initialOf(name), width / 2, (height / 2) * 1.05);
}
