// The classic style, drawn wholly in code.
import { pointerAngle, TURN } from './angles.ts';
import { drawSlotMarks, drawViewer, type FaceLook, sector, type WheelFrame } from './face.ts';
import { circle, fill, glowing, type Pen, polygon, shaded, stroke } from './pen.ts';

/**
 * Paints the whole wheel anew at each call, in a square of 1000 units around its centre that
 * `drawClassic` fits to the canvas. The layers go from back to front: rim, lights, slots, their
 * marks, hub and needle. Rim and hub stand still, the slots take the frame's rotation into their
 * own angles, and the needle comes last because the pen itself is turned for it. The pen is left
 * scaled and turned, so the caller has to restore it.
 */
const SIDE = 1000;
const RADIUS = 395;
/**
 * Rim and shadow have to stay within half of `SIDE`: 395 + 43.45 + 18 is 456.45 of 500.
 */
const RIM = 0.11 * RADIUS;
const HUB = 0.15 * RADIUS;
/**
 * Must be even, or two neighbours would be lit together where the ring closes.
 */
const BULBS = 24;
const SHADOW = 'rgba(0,0,0,.5)';
const SHADOW_WIDTH = 18;
const SHEEN = ['#c98a12', '#fff6c8', '#f2c14e', '#fff3b8', '#e0a526', '#fff6c8', '#c98a12'];
const PALETTE = ['#ff3b5c', '#ffb020', '#22c55e', '#0ea5e9', '#a855f7', '#f97316'];

const LOOK: FaceLook = {
  radius: RADIUS,
  divider: 'rgba(255,255,255,.85)',
  dividerWidth: 4,
  dividerStart: 0.16 * RADIUS,
  text: '#ffffff',
  outline: 'rgba(0,0,0,.35)',
  lit: '255,255,255',
};

/** The last slot never repeats the colour of the first, which lies beside it. */
export function slotColour(slot: number, count: number): string {
  // With 7 slots, slot 6 would be red like slot 0 and takes the green instead; with 8 it stays
  // red, since slot 7 lies between them.
  const place = slot % PALETTE.length;
  return PALETTE[place === 0 && slot === count - 1 ? 2 : place]!;
}

function lightened(colour: string): string {
  // Reads only the form #rrggbb. Each channel goes 18% of the way to white: #22c55e becomes
  // rgb(74,207,123).
  const channels = [1, 3, 5].map(at => Number.parseInt(colour.slice(at, at + 2), 16));
  return `rgb(${channels.map(channel => Math.round(channel + (255 - channel) * 0.18)).join()})`;
}

/**
 * The inner circle sits above the centre, so the light seems to fall from above.
 */
const gold = (pen: Pen, inner: number, outer: number): CanvasGradient =>
  shaded(
    pen.createRadialGradient(0, -0.3 * outer, 0.2 * inner, 0, 0, outer),
    ['#fff6c8', '#f2c14e', '#c98a12', '#7a4d00'],
    [0, 0.55, 0.8, 1],
  );

function drawRim(pen: Pen): void {
  const outer = RADIUS + RIM;
  // The shadow is a gradient, which spares every frame the blurring of the whole disc.
  const shadow = pen.createRadialGradient(0, 0, outer, 0, 0, outer + SHADOW_WIDTH);
  // A stroke spreads to both sides of its path, so the path runs through the middle of the band.
  circle(pen, outer + SHADOW_WIDTH / 2);
  stroke(pen, shaded(shadow, ['rgba(0,0,0,.3)', 'rgba(0,0,0,.08)', 'rgba(0,0,0,0)']), SHADOW_WIDTH);
  circle(pen, RADIUS + RIM / 2);
  // The 2 extra units overlap the neighbours by one on each side and leave no seam.
  stroke(pen, gold(pen, RADIUS, outer), RIM + 2);
  // Two polished edges, without which the rim looks brown.
  const sheen = shaded(pen.createLinearGradient(-outer, -outer, outer, outer), SHEEN);
  for (const edge of [0.07, 0.88]) {
    circle(pen, RADIUS + edge * RIM);
    stroke(pen, sheen, 0.17 * RIM);
  }
  circle(pen, RADIUS + 0.98 * RIM);
  stroke(pen, 'rgba(122,77,0,.9)', 4);
}

/** Every second bulb, from this one on. */
function bulbs(pen: Pen, first: number, radius = 0.2 * RIM): void {
  const distance = RADIUS + RIM / 2;
  pen.beginPath();
  for (let bulb = first; bulb < BULBS; bulb += 2) {
    const angle = (bulb * TURN) / BULBS;
    const [x, y] = [distance * Math.cos(angle), distance * Math.sin(angle)];
    // Without the move a line would join each bulb to the one before.
    pen.moveTo(x + radius, y);
    pen.arc(x, y, radius, 0, TURN);
  }
}

function drawLights(pen: Pen, { thoiGian, dangQuay }: WheelFrame): void {
  // Either 0 or 1, changing every 0.6 seconds, or every 0.12 during a spin. At 0.7 seconds at rest
  // it is 1: the odd bulbs are lit and the even ones dark.
  const phase = Math.floor(thoiGian / (dangQuay ? 0.12 : 0.6)) % 2;
  bulbs(pen, 1 - phase);
  fill(pen, '#a8741a');
  stroke(pen, '#f2c14e', 2);
  // Four faint discs on top of each other add up towards the bulb, which looks like a glow without
  // any blurring.
  for (const halo of [0.5, 0.42, 0.34, 0.27]) {
    bulbs(pen, phase, halo * RIM);
    fill(pen, 'rgba(255,226,122,.22)');
  }
  bulbs(pen, phase);
  fill(pen, '#fffbe0');
}

function drawSlots(pen: Pen, frame: WheelFrame): void {
  for (const slot of frame.o.keys()) {
    const colour = slotColour(slot, frame.o.length);
    sector(pen, frame, slot, RADIUS);
    fill(
      pen,
      shaded(pen.createRadialGradient(0, 0, 0.1 * RADIUS, 0, 0, RADIUS), [lightened(colour), colour]),
    );
  }
}

/**
 * Ten corners, far and near by turns, make five points; corner 0 points straight up.
 */
const STAR = Array.from({ length: 10 }, (_, corner): [number, number] => {
  const distance = HUB * (corner % 2 ? 0.3 : 0.66);
  return [distance * Math.sin((corner * TURN) / 10), -distance * Math.cos((corner * TURN) / 10)];
});

function drawHub(pen: Pen, frame: WheelFrame): void {
  circle(pen, HUB);
  glowing(pen, SHADOW, 20, () => fill(pen, gold(pen, 0.3 * HUB, HUB)));
  stroke(pen, '#7a4d00', 5);
  // The picture leaves a ring of gold around it; the star is drawn only when there is no picture.
  if (drawViewer(pen, frame, 0.8 * HUB, '#fff3b8')) return;
  polygon(pen, STAR);
  fill(pen, '#fffbea');
}

/** Along the x axis, in face radii. */
function drawNeedle(pen: Pen): void {
  const across = (colours: string[]) =>
    shaded(pen.createLinearGradient(0, -0.045 * RADIUS, 0, 0.045 * RADIUS), colours);
  const at = (x: number, y: number): [number, number] => [x * RADIUS, y * RADIUS];
  // The needle starts at 0.1, inside the hub's 0.15, so no gap shows between them.
  polygon(pen, [at(0.1, -0.045), at(0.8, -0.014), at(0.8, 0.014), at(0.1, 0.045)]);
  glowing(pen, SHADOW, 12, () => fill(pen, across(['#fff3b8', '#e0a526', '#8a5a00'])));
  // The ruby begins at 0.77, before the needle ends at 0.8, and so covers its tip.
  polygon(pen, [at(0.77, 0), at(0.82, -0.045), at(0.89, 0), at(0.82, 0.045)]);
  glowing(pen, 'rgba(255,30,60,.9)', 16, () => fill(pen, across(['#ff8a9a', '#e0102f', '#7a0010'])));
  // The ruby would be lost on a red slot.
  stroke(pen, '#fff3b8', 3);
}

export function drawClassic(pen: Pen, size: number, frame: WheelFrame): void {
  pen.scale(size / SIDE, size / SIDE);
  // After the scaling, so the shift counts in units: on a canvas of 500 pixels it comes to 250.
  pen.translate(SIDE / 2, SIDE / 2);
  drawRim(pen);
  drawLights(pen, frame);
  drawSlots(pen, frame);
  drawSlotMarks(pen, frame, LOOK);
  drawHub(pen, frame);
  pen.rotate(pointerAngle(frame.kim) + frame.rung);
  drawNeedle(pen);
}
