// The image styles: a face drawn in code under the pictures of a skin.
import { SKIN_GEOMETRY } from '../../../common/wheel/geometry.ts';
import type { WheelSkin } from '../../../types/wheel.ts';
import { pointerAngle, TURN } from './angles.ts';
import { drawSlotMarks, drawViewer, type FaceLook, sector, type WheelFrame } from './face.ts';
import { apart, circle, drawSparkles, fill, type Pen, shaded, stroke } from './pen.ts';
import type { WheelFiles } from './skin-files.ts';

const { side, centre, faceRadius, frame: ornament, pointer, medallion, photoRadius } = SKIN_GEOMETRY;

interface SkinLook extends FaceLook {
  face: string[];
  /** Washes every second slot. */
  tint: string;
}

const FACE = { radius: faceRadius, dividerWidth: 1.6, dividerStart: 0 };

const LOOKS: Record<WheelSkin, SkinLook> = {
  'thien-than': {
    ...FACE,
    face: ['#fefced', '#f8f1dc', '#e5cda0'],
    tint: 'rgba(184,147,74,.07)',
    divider: '#b8934a',
    text: '#413725',
    outline: 'rgba(255,251,238,.9)',
    lit: '255,255,255',
  },
  'ac-quy': {
    ...FACE,
    face: ['#511b26', '#441924', '#1a111b'],
    tint: 'rgba(0,0,0,.12)',
    divider: '#a26c4f',
    text: '#ffe6c1',
    outline: 'rgba(20,4,10,.85)',
    lit: '255,210,140',
  },
};

function drawFace(pen: Pen, frame: WheelFrame, look: SkinLook): void {
  circle(pen, faceRadius);
  fill(pen, shaded(pen.createRadialGradient(0, 0, 0, 0, 0, faceRadius), look.face, [0, 0.55, 1]));
  for (let slot = 1; slot < frame.o.length; slot += 2) {
    sector(pen, frame, slot, faceRadius);
    fill(pen, look.tint);
  }
  drawSlotMarks(pen, frame, look);
}

function drawPictures(pen: Pen, frame: WheelFrame, look: SkinLook, files: WheelFiles): void {
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(
    files.ornament,
    ornament.x - centre.x,
    ornament.y - centre.y,
    ornament.width,
    ornament.height,
  );
  apart(pen, () => {
    pen.rotate(pointerAngle(frame.kim) + TURN / 4 + frame.rung);
    pen.drawImage(files.pointer, -pointer.width / 2, -pointer.length, pointer.width, pointer.length);
  });
  pen.drawImage(files.medallion, -medallion / 2, -medallion / 2, medallion, medallion);
  drawViewer(pen, frame, photoRadius, look.divider);
  pen.translate(-centre.x, -centre.y);
  drawSparkles(pen, files.sparkle, files.tracks, frame.thoiGian);
}

function drawBareRim(pen: Pen, { divider }: SkinLook): void {
  circle(pen, 190);
  stroke(pen, divider, 16);
  circle(pen, 30);
  fill(pen, divider);
}

export function drawSkinned(pen: Pen, size: number, frame: WheelFrame, skin: WheelSkin, files?: WheelFiles) {
  const look = LOOKS[skin];
  pen.scale(size / side, size / side);
  pen.translate(centre.x, centre.y);
  drawFace(pen, frame, look);
  if (files) drawPictures(pen, frame, look, files);
  else drawBareRim(pen, look);
}
