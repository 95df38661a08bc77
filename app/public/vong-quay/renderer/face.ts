// What every style draws in the same way, around the pen's origin: slots, texts and the viewer in the hub.
import type { PointerSide, WheelStyle } from '../../../types/wheel.ts';
import { keptPen } from '../../shared/lib/kept-canvas.ts';
import { TURN } from './angles.ts';
import { apart, circle, fill, fitLine, type Pen, scaleOf, stroke } from './pen.ts';

/** All that one frame of the wheel shows. */
export interface WheelFrame {
  kieu: WheelStyle;
  kim: PointerSide;
  goc: number;
  o: readonly string[];
  /** The lit slot. */
  oSang: number | null;
  /** The pointer's recoil, added to its angle. */
  rung: number;
  dangQuay: boolean;
  /** Seconds; they drive the lights, the lit slot's pulse and the sparkles. */
  thoiGian: number;
  anhNguoi: HTMLImageElement | null;
}

export interface FaceLook {
  radius: number;
  divider: string;
  dividerWidth: number;
  /** The distance from the centre at which dividers begin. */
  dividerStart: number;
  text: string;
  outline: string;
  /** As "red,green,blue". */
  lit: string;
}

const angleOf = ({ goc, o }: WheelFrame, slot: number): number => goc + (slot * TURN) / o.length;

export function sector(pen: Pen, frame: WheelFrame, slot: number, radius: number): void {
  pen.beginPath();
  pen.moveTo(0, 0);
  pen.arc(0, 0, radius, angleOf(frame, slot), angleOf(frame, slot + 1));
  pen.closePath();
}

function drawLitSlot(pen: Pen, frame: WheelFrame, { radius, lit }: FaceLook): void {
  if (frame.oSang === null || frame.oSang >= frame.o.length) return;
  sector(pen, frame, frame.oSang, radius);
  fill(pen, `rgba(${lit},${0.45 + 0.15 * Math.sin(9 * frame.thoiGian)})`);
}

function drawDividers(pen: Pen, frame: WheelFrame, look: FaceLook): void {
  pen.beginPath();
  for (const slot of frame.o.keys()) {
    const [x, y] = [Math.cos(angleOf(frame, slot)), Math.sin(angleOf(frame, slot))];
    pen.moveTo(x * look.dividerStart, y * look.dividerStart);
    pen.lineTo(x * look.radius, y * look.radius);
  }
  stroke(pen, look.divider, look.dividerWidth);
}

function drawTexts(pen: Pen, frame: WheelFrame, { radius, ...look }: FaceLook): void {
  const chord = 2 * 0.62 * radius * Math.sin(Math.PI / frame.o.length);
  const room = {
    width: 0.66 * radius,
    largest: Math.min(0.12 * radius, 0.62 * chord),
    smallest: 0.045 * radius,
  };
  pen.textAlign = 'right';
  pen.textBaseline = 'middle';
  pen.lineJoin = 'round';
  pen.strokeStyle = look.outline;
  pen.fillStyle = look.text;
  pen.rotate(angleOf(frame, 0.5));
  for (const whole of frame.o) {
    const { text, size } = fitLine(pen, whole, 800, room);
    pen.lineWidth = Math.max(0.008 * radius, 0.16 * size);
    pen.strokeText(text, 0.9 * radius, 0);
    pen.fillText(text, 0.9 * radius, 0);
    pen.rotate(TURN / frame.o.length);
  }
}

/** Pixels of the texts' picture for each of the wheel's, so that turning it does not blur them. */
const OVERSAMPLING = 1.5;

/** One for the wheel on air, and one for each style in the settings. */
const MOST_TEXT_PICTURES = 4;
const textPictures = new Map<string, HTMLCanvasElement>();

/** The texts of an unturned wheel. Letters at ever new angles are dear to draw; a picture of them turns cheaply. */
function pictureOfTexts(pen: Pen, frame: WheelFrame, look: FaceLook): HTMLCanvasElement {
  const side = Math.max(1, Math.round(2 * look.radius * scaleOf(pen) * OVERSAMPLING));
  const key = JSON.stringify([side, frame.kieu, frame.o]);
  const known = textPictures.get(key);
  if (known) return known;
  const [oldest] = textPictures.keys();
  if (oldest !== undefined && textPictures.size >= MOST_TEXT_PICTURES) textPictures.delete(oldest);
  const picturePen = keptPen(side, side);
  picturePen.scale(side / (2 * look.radius), side / (2 * look.radius));
  picturePen.translate(look.radius, look.radius);
  drawTexts(picturePen, { ...frame, goc: 0 }, look);
  textPictures.set(key, picturePen.canvas);
  return picturePen.canvas;
}

/** Over slots that are already filled. */
export function drawSlotMarks(pen: Pen, frame: WheelFrame, look: FaceLook): void {
  drawLitSlot(pen, frame, look);
  drawDividers(pen, frame, look);
  const texts = pictureOfTexts(pen, frame, look);
  apart(pen, () => {
    pen.rotate(frame.goc);
    pen.drawImage(texts, -look.radius, -look.radius, 2 * look.radius, 2 * look.radius);
  });
}

/** False when there is no picture to draw, or not yet. */
export function drawViewer(pen: Pen, { anhNguoi }: WheelFrame, radius: number, outline: string): boolean {
  if (!anhNguoi?.complete || !anhNguoi.naturalWidth) return false;
  const { naturalWidth: width, naturalHeight: height } = anhNguoi;
  const side = Math.min(width, height);
  const [left, top] = [(width - side) / 2, (height - side) / 2];
  circle(pen, radius);
  apart(pen, () => {
    pen.clip();
    pen.drawImage(anhNguoi, left, top, side, side, -radius, -radius, 2 * radius, 2 * radius);
  });
  stroke(pen, outline, Math.max(2, 0.14 * radius));
  return true;
}
