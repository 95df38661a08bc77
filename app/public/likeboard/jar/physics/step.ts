// One step of the beads: circles against circles and against thick lines. Speed is the change of position.
import { clamp } from '../../../../common/numbers.ts';
import { FADE_SECONDS, type JarScreenBead } from './bead.ts';
import { flyBack, type Moment, rideClaw } from './carrying.ts';
import { Neighbours } from './neighbours.ts';
import type { PageSize, Scene } from './scene.ts';

export const DT = 1 / 60;

const GRAVITY = 2600;
const DRAG = 0.993;
/** Jar units in one step. */
const TOP_SPEED = 26;
const PASSES = 4;
const STIFFNESS = 0.8;
/** The lower of two beads counts as heavier, or a deep pile crushes its own bottom and boils. */
const FOOTING = 0.5;
/** What stays of the upward speed that a push gave. */
const BOUNCE = 0.3;
const FLOOR_SLIP = 0.85;
const LONGEST_WAY_IN_SECONDS = 2.5;
const BOX_MARGIN = 14;

export interface StepRules extends Moment {
  /** Beads that spill stay on the picture. */
  tran: boolean;
  /** The share of its way that a bead really makes while it touches something; at 0 the pile stands. */
  liveliness: number;
}

const neighbours = new Neighbours();

function fall(bead: JarScreenBead, { frame, pageScale }: Scene): void {
  const speedX = (bead.x - bead.px) * DRAG;
  const rise = bead.isPressed && bead.y < bead.py ? BOUNCE : DRAG;
  const speedY = (bead.y - bead.py) * rise;
  const brake = Math.min(1, (TOP_SPEED * frame.s) / Math.sqrt(speedX * speedX + speedY * speedY));
  bead.px = bead.x;
  bead.py = bead.y;
  bead.x += speedX * brake;
  bead.y += speedY * brake + GRAVITY * pageScale * DT * DT;
}

function move(bead: JarScreenBead, scene: Scene, rules: StepRules): void {
  if (bead.keoTrom) rideClaw(bead, bead.keoTrom, scene.frame, rules);
  else if (bead.bayCuu) flyBack(bead, bead.bayCuu, scene.frame, rules);
  bead.startX = bead.x;
  bead.startY = bead.y;
  if (bead.isFree) fall(bead, scene);
  else if (bead.treo > 0) bead.treo -= DT;
  bead.isPressed = false;
}

/** Beads on their way in pass through each other, or a stream would push itself off the mouth. */
function separate(a: JarScreenBead, b: JarScreenBead): void {
  const dx = b.x - a.x || 0.01; // or beads at the edge of the page would stand on each other in a column
  const dy = b.y - a.y;
  const touching = a.r + b.r;
  const squared = dx * dx + dy * dy;
  if (squared >= touching * touching || (a.bay && b.bay)) return;
  a.isPressed = b.isPressed = true;
  const distance = Math.sqrt(squared) || 0.001;
  const footing = (FOOTING * dy) / distance;
  const massOfB = b.r * b.r * (1 + footing);
  let shareOfA = massOfB / (a.r * a.r * (1 - footing) + massOfB);
  if (a.treo > 0) shareOfA = 0;
  else if (b.treo > 0) shareOfA = 1;
  else a.bay = b.bay = false;
  const push = (STIFFNESS * (touching - distance)) / distance;
  a.x -= dx * push * shareOfA;
  a.y -= dy * push * shareOfA;
  b.x += dx * push * (1 - shareOfA);
  b.y += dy * push * (1 - shareOfA);
}

function keepOnPage(bead: JarScreenBead, { width, height }: PageSize, rubs: boolean): void {
  bead.x = clamp(bead.x, bead.r, width - bead.r);
  if (bead.y < height - bead.r) return;
  bead.y = height - bead.r;
  if (rubs) bead.px = bead.x - (bead.x - bead.px) * FLOOR_SLIP;
}

function collide(solid: JarScreenBead[], { wall, page }: Scene): void {
  neighbours.find(solid);
  const { pairs, length } = neighbours;
  for (let pass = 1; pass <= PASSES; pass++) {
    for (let at = 0; at < length; at += 2) separate(solid[pairs[at]!]!, solid[pairs[at + 1]!]!);
    for (const bead of solid) {
      if (bead.treo > 0) continue;
      wall.hold(bead, pass === PASSES);
      keepOnPage(bead, page, pass === PASSES);
    }
  }
}

function calm(bead: JarScreenBead, liveliness: number): void {
  bead.px = bead.startX;
  bead.py = bead.startY;
  bead.x = bead.startX + (bead.x - bead.startX) * liveliness;
  bead.y = bead.startY + (bead.y - bead.startY) * liveliness;
}

/** Notes where a free bead has got to. */
function place(bead: JarScreenBead, { frame, geometry }: Scene, tran: boolean): void {
  const x = (bead.x - frame.ox) / frame.s;
  const y = (bead.y - frame.oy) / frame.s;
  bead.trong = x > BOX_MARGIN && x < geometry.w - BOX_MARGIN && y > 0 && y < geometry.h;
  if (bead.bay) {
    bead.bayGiay += DT;
    bead.bay = y <= geometry.yCo + bead.entryDepth && bead.bayGiay <= LONGEST_WAY_IN_SECONDS;
  }
  if (!tran && !bead.trong && !bead.bay) bead.startFading();
  if (bead.mo > 0) bead.mo += DT;
}

/** Takes the beads that are gone off the list, and gives the longest way that one has made. */
export function step(beads: JarScreenBead[], scene: Scene, rules: StepRules): number {
  for (const bead of beads) move(bead, scene, rules);
  collide(
    beads.filter(bead => !bead.isCarried),
    scene,
  );
  let motion = 0;
  let kept = 0;
  for (const bead of beads) {
    if (bead.isPressed && rules.liveliness < 1) calm(bead, rules.liveliness);
    if (bead.isFree) place(bead, scene, rules.tran);
    const isBusy = !bead.isFree || bead.mo > 0;
    motion = Math.max(motion, isBusy ? 1 : Math.abs(bead.x - bead.startX) + Math.abs(bead.y - bead.startY));
    if (bead.mo <= FADE_SECONDS && !bead.daBiAn) beads[kept++] = bead;
  }
  beads.length = kept;
  return motion;
}
