// What all name frames share: where name and photo stand, and how a frame comes, rests and goes.

import { FRAME_SIZE, type FrameSlot } from '../../../app/common/room-entry/geometry.ts';
import { type Box, blend, circle, type Draw, type Point, seeded, sparkle, spread } from '../../kit/index.ts';
import {
  type Actor,
  breathe,
  easeOut,
  enter,
  glow,
  type Joint,
  keyframes,
  type Layer,
  layer,
  leave,
  linear,
  placed,
  repeat,
  rig,
  type Scene,
  shine,
  slot,
  stamp,
  sway,
  twinkle,
} from '../../kit/motion/index.ts';
import { BEAT, FRAME_SECONDS } from '../../motifs/beat.ts';

const STAGE = { ...FRAME_SIZE, density: 1.5 };

export const MIDDLE = FRAME_SIZE.width / 2;
export const PLATE: Box = { x: 160, y: 252, width: 430, height: 78 };
export const PHOTO_RADIUS = 46;

/** The usual places of the photo. */
export const LEFT: Point = [152, 288];
/**
 * `LEFT` and `RIGHT` lie 223 to either side of x = 375, the plate's centre, so the photo overlaps
 * the plate's end by 38.
 */
export const RIGHT: Point = [598, 288];

/**
 * `light` must have exactly six hex digits: `motesOf` reads them as a number for its seed, and
 * `sceneOf` appends two more for alpha.
 */
export interface Design {
  /** The colour of glow and sparkles, `#rrggbb`. */
  light: string;
  photo: Point;
  behind: readonly Layer[];
  plate: Draw;
  /** Round the photo, whose middle is the origin. */
  ring: Draw;
  before?: readonly Layer[];
  /** One of the small things that fill the air, about 20 wide round the origin. */
  mote: Draw;
  motes: 'rise' | 'fall';
  /** Metalwork: light sweeps over the largest layers as it does over the plate. */
  gleams?: boolean;
  /** Its layers move so far that they would leave their glow behind, so only plate and ring have one. */
  isRestless?: boolean;
}

/** The badges hang under the message's slot, so that reaches down to the plate's edge. */
export function slotBoxes({ photo }: Design): Record<FrameSlot, Box> {
  const [x, y] = photo;
  // This compares the array itself, so a photo place with equal numbers but its own array counts
  // as not `LEFT`. On the left the text starts at 230, clear of the photo that ends at 198;
  // otherwise it runs from 186 to 516, short of a right-hand photo at 552.
  const line = { x: photo === LEFT ? 230 : 186, width: 330 };
  const size = 2 * PHOTO_RADIUS;
  return {
    avatar_dynamic: { x: x - PHOTO_RADIUS, y: y - PHOTO_RADIUS, width: size, height: size },
    name_dynamic: { ...line, y: PLATE.y + 11, height: 32 },
    message_dynamic: { ...line, y: PLATE.y + 26, height: 54 },
  };
}

function motesOf({ mote, motes, light }: Design, parent: Joint): Actor[] {
  const cutout = stamp(mote);
  // The colour is the seed, so a design gets the same scatter each time. The values are drawn in a
  // fixed order, and an extra call would shift all that follow.
  const chance = seeded(Number.parseInt(light.slice(1), 16));
  const way = motes === 'rise' ? -1 : 1;
  return spread(14, 64, 686).map((x, index) => {
    const turn = chance.between(-1, 1);
    const flight = keyframes([0, { y: -way * 60, turn: -turn }], [BEAT, { y: way * 60, turn }, linear]);
    // The mote is invisible at both ends of its life, which hides the jump back when the flight
    // repeats. This needs the same phase for `flight` and `life`.
    const life = keyframes(
      [0, { alpha: 0, scale: 0.4 }],
      [0.6, {}],
      [BEAT - 0.8, {}],
      [BEAT, { alpha: 0, scale: 0.6 }],
    );
    // Steps of 0.382 wrapped at 1 give 0, 0.382, 0.764, 0.146 and so on, so neighbours are at
    // quite different points of their flight.
    const phase = (index * 0.382) % 1;
    return {
      parent,
      cutout: placed(cutout, x, chance.between(100, 210), chance.between(0.6, 1.1)),
      moves: [
        repeat(BEAT, flight, phase),
        repeat(BEAT, life, phase),
        sway(BEAT, { x: 9 }, phase),
        enter(0.7, 0.5, {}, linear),
      ],
    };
  });
}

function sparklesOf({ light, photo: [x, y] }: Design, parent: Joint): Actor[] {
  const cutout = { ...stamp(pen => sparkle(pen, 0, 0, 26, light)), fullColour: true };
  const bottom = PLATE.y + PLATE.height;
  const places: Point[] = [
    [x - 38, y - 40],
    [540, PLATE.y],
    [250, bottom],
    [x + 42, y + 38],
    [290, PLATE.y],
    [570, bottom],
  ];
  const glints = places.map(
    (place, index): Actor => ({
      parent,
      cutout: placed(cutout, ...place, index % 2 ? 0.75 : 1),
      moves: [twinkle(BEAT, index / places.length), enter(0.8, 0.3, {}, linear)],
    }),
  );
  // A single burst at the photo, over after 0.6 seconds. It has no parent, so the frame's shared
  // leaving move does not touch it.
  const flash = keyframes(
    [0, { scale: 0.2, alpha: 0 }],
    [0.18, { scale: 2.6, turn: 0.3 }],
    [0.6, { alpha: 0, turn: 0.8 }],
  );
  return [...glints, { cutout: placed(cutout, x, y), moves: [flash] }];
}

function gleaming(actors: readonly Actor[]): Actor[] {
  const area = ({ cutout }: Actor) => cutout.width * cutout.height;
  // `toSorted` works on a copy, so the drawing order of `actors` is kept. With fewer than two
  // layers, those there are get the light.
  const largest = actors.toSorted((a, b) => area(b) - area(a)).slice(0, 2);
  const sweep = { period: BEAT, start: 2, length: 0.9, reach: 28 };
  // The sweep goes directly after its own layer, so later layers still cover it.
  return actors.flatMap(actor => [actor, ...(largest.includes(actor) ? shine(actor, sweep) : [])]);
}

export function sceneOf(design: Design): Scene {
  const { photo, light, behind, before = [] } = design;
  const [x, y] = photo;
  // Leaving ends at `FRAME_SECONDS` - 0.05, just before the scene does. The parts below have this
  // joint as parent, so they shrink and sink as one.
  const whole: Joint = {
    pivot: [MIDDLE, 290],
    moves: [leave(FRAME_SECONDS - 0.6, 0.55, { scale: 0.82, y: 16 })],
  };
  // The pivot is the photo's x, so the plate unrolls out from under the photo. It is at full width
  // by 0.65 seconds; the writing starts at 0.55 and settles at 0.9.
  const unrolling: Joint = {
    parent: whole,
    pivot: [x, 290],
    moves: [enter(0.15, 0.5, { scaleX: 0.05 }, easeOut)],
  };
  const popping: Joint = { parent: whole, pivot: photo, moves: [enter(0, 0.5, { scale: 0.2, turn: -0.8 })] };
  const rising = (start: number, scale: number): Joint => ({
    parent: whole,
    pivot: [MIDDLE, 280],
    moves: [enter(start, 0.6, { scale })],
  });
  const writing: Joint = { parent: whole, moves: [enter(0.55, 0.35, { x: -14 }, easeOut)] };

  const back = rig(behind, STAGE, rising(0.38, 0.3));
  const [plate] = rig([layer({}, design.plate)], STAGE, unrolling) as [Actor];
  const disc: Draw = pen => pen.fill(circle(0, 0, PHOTO_RADIUS), blend(light, '#201030', 0.6));
  // Disc and ring are separate actors because the photo's slot has to go between them. All three
  // use `popping`, or they would come apart as they appear.
  const [backing, ring] = rig([layer({ x, y }, disc), layer({ x, y }, design.ring)], STAGE, popping) as [
    Actor,
    Actor,
  ];
  const front = rig(before, STAGE, rising(0.5, 0.7));
  const glowing = design.isRestless ? [plate, ring] : [...back, plate, ring, ...front];
  // The glow is made from the resting cutouts, so it fades in from 0.9 seconds, when photo and
  // plate have stopped moving.
  const halo: Actor = {
    parent: whole,
    cutout: glow(
      glowing.map(actor => actor.cutout),
      `${light}b0`,
      9,
    ),
    moves: [enter(0.9, 0.55, {}, linear), breathe(BEAT, { alpha: 0.55 })],
  };
  const boxes = slotBoxes(design);
  // Listed from back to front. The text slots come after the front layers, so no figure can cover
  // a name or message.
  const actors = [
    halo,
    ...motesOf(design, whole),
    ...(design.gleams ? gleaming(back) : back),
    plate,
    ...shine(plate, { period: BEAT, start: 0.6, length: 0.85 }),
    backing,
    slot('avatar_dynamic', boxes.avatar_dynamic, { parent: popping }),
    ring,
    ...front,
    slot('name_dynamic', boxes.name_dynamic, { parent: writing }),
    slot('message_dynamic', boxes.message_dynamic, { parent: writing }),
    ...sparklesOf(design, whole),
  ];
  return { ...FRAME_SIZE, seconds: FRAME_SECONDS, fps: 30, actors };
}
