// Where each layer of the dragon board stands in each frame of its loop.
import { type Box, box, type Size } from '../../../common/box.ts';
import {
  DRAGON_BOXES,
  DRAGON_CANVAS,
  DRAGON_ROWS,
  HEART_SHAPE,
  PODIUM_SLOTS,
} from '../../../common/likeboard/geometry.ts';
import { PODIUM_ORDER, type PodiumRank } from '../../../common/likeboard/podium.ts';
import { clamp } from '../../../common/numbers.ts';

export const FPS = 30;
/**
 * 180 frames at 30 a second make a loop of 6 seconds. Each movement completes whole cycles within
 * it, so the last frame runs into the first without a jump; a new one must do the same.
 */
export const FRAMES = 180;

/**
 * Each name is also the file name that `load` asks for. The order here has no bearing on what
 * covers what; that follows from the order of the poses in a scene.
 */
export const parts = [
  'panel',
  'dragon',
  'flag',
  'podium-1',
  'podium-2',
  'podium-3',
  'nameplate',
  'row',
  'track',
  'heart',
  'star',
  'gem',
  'glint',
] as const;

export type Part = (typeof parts)[number];

const RING_SCENE = { width: 400, height: 400 };

/** With the size of canvas that each is meant for. */
export const scenes = {
  background: DRAGON_CANVAS,
  foreground: DRAGON_CANVAS,
  header: { width: DRAGON_CANVAS.width, height: 420 },
  'top-1': RING_SCENE,
  'top-2': RING_SCENE,
  'top-3': RING_SCENE,
  heart: { width: 256, height: 256 },
} satisfies Record<string, Size>;

export type Scene = keyof typeof scenes;

export interface Sprite {
  id: string;
  key: Part;
  alpha: number;
  layout: Box;
  transform: Record<'a' | 'b' | 'c' | 'd' | 'tx' | 'ty', number>;
}

interface Pose {
  id: string;
  key: Part;
  place: Box;
  angle?: number;
  alpha?: number;
}

/** `progress` runs from 0 to 1 in one loop. */
const wave = (progress: number, shift = 0): number => Math.sin(2 * Math.PI * progress + shift);

/**
 * Returns a new box, since the places come from shared geometry that must not change.
 */
const moved = (place: Box, x: number, y: number): Box => ({ ...place, x: place.x + x, y: place.y + y });

function header(progress: number): Pose[] {
  const breath = wave(progress);
  const { flag, dragon } = DRAGON_BOXES;
  return [
    {
      id: 'flag',
      key: 'flag',
      place: moved(flag, 2 * breath, 3 * wave(progress, 0.3)),
      angle: 0.009 * breath,
    },
    { id: 'dragon', key: 'dragon', place: moved(dragon, 0, -2 * breath), angle: 0.003 * breath },
  ];
}

/** Beats twice in a loop. */
function heart(progress: number, id: string, x: number, y: number, width: number): Pose {
  const height = (width * HEART_SHAPE.height) / HEART_SHAPE.width;
  // Swings between -0.025 and 0.025, so a width of 58 goes from 56.55 to 59.45. The box shifts by
  // half the growth, which keeps the centre still; `x` and `y` are the top left corner at rest.
  const growth = 0.025 * wave(2 * progress);
  const place = box(
    x - (growth * width) / 2,
    y - (growth * height) / 2,
    width * (1 + growth),
    height * (1 + growth),
  );
  return { id, key: 'heart', place };
}

/** Flashes once in a loop. */
function glint(progress: number, id: string, x: number, y: number, size: number): Pose {
  // The seventh power makes a short flash out of a slow wave. It peaks at 0.6 when `progress` is
  // 0.25 and is 0 for half the loop. With the limit in `isVisible`, the glint shows for about a
  // quarter of the loop.
  const alpha = 0.6 * Math.max(0, wave(progress)) ** 7;
  return { id, key: 'glint', place: box(x - size / 2, y - size / 2, size, size), angle: 0.12, alpha };
}

/**
 * Listed from back to front: later poses are drawn over earlier ones.
 */
const background = (progress: number): Pose[] => [
  ...header(progress),
  { id: 'panel', key: 'panel', place: DRAGON_BOXES.panel },
  ...PODIUM_ORDER.map(
    (rank): Pose => ({ id: `name-${rank}`, key: 'nameplate', place: PODIUM_SLOTS[rank].name }),
  ),
  ...Array.from(
    { length: DRAGON_ROWS.count },
    (_, row): Pose => ({
      id: `row-${row}`,
      key: 'row',
      place: moved(DRAGON_BOXES.row, 0, row * DRAGON_ROWS.step),
    }),
  ),
  { id: 'track', key: 'track', place: DRAGON_BOXES.track },
];

/**
 * The shift by rank sets the medal flashes apart: rank 1 peaks at a progress of 0.04, rank 3 at
 * 0.62 and rank 2 at 0.83. Sums above 1 do no harm, because the wave repeats.
 */
function podiumSlot(progress: number, rank: PodiumRank): Pose[] {
  const { frame, avatar, figure } = PODIUM_SLOTS[rank];
  return [
    { id: `podium-${rank}`, key: `podium-${rank}`, place: frame },
    heart(progress, `heart-${rank}`, avatar.x + 0.56 * avatar.radius, avatar.y + 0.59 * avatar.radius, 58),
    glint(progress + rank * 0.21, `medal-glint-${rank}`, figure.x - 20, figure.y - 25, 47),
  ];
}

function foreground(progress: number): Pose[] {
  // Shared by the glints that travel while they flash. The left corner peaks at progress 0.25,
  // when `breath` is 1 and `y` is 910; the right one peaks at 0.75, when `breath` is -1 and `y` is
  // 1070.
  const breath = wave(progress);
  return [
    ...PODIUM_ORDER.flatMap(rank => podiumSlot(progress, rank)),
    heart(progress, 'goal-heart', 249, 1333, 52),
    glint(progress, 'corner-left', 130, 810 + 100 * breath, 65),
    glint(progress + 0.5, 'corner-right', 902, 970 - 100 * breath, 60),
    glint(progress + 0.2, 'title-light', 354 + 250 * (1 + breath), 333, 58),
    glint(progress + 0.7, 'bottom-light', 445, 1433, 54),
  ];
}

function loneRing(progress: number, rank: PodiumRank): Pose[] {
  const { frame } = PODIUM_SLOTS[rank];
  // The height follows the frame's proportions, and the box is centred in the scene, which puts
  // its left edge at 31.
  const [width, height] = [338, (338 * frame.height) / frame.width];
  const place = box((RING_SCENE.width - width) / 2, (RING_SCENE.height - height) / 2, width, height);
  return [
    { id: 'ring', key: `podium-${rank}`, place },
    heart(progress, 'heart', 278, 287, 75),
    glint(progress + rank * 0.15, 'sparkle', 99, 134, 65),
  ];
}

const POSES: Record<Scene, (progress: number) => Pose[]> = {
  background,
  foreground,
  header,
  'top-1': progress => loneRing(progress, 1),
  'top-2': progress => loneRing(progress, 2),
  'top-3': progress => loneRing(progress, 3),
  // At rest the heart is centred across the 256-pixel canvas: 36 + 184 / 2 = 128.
  heart: progress => [heart(progress, 'heart', 36, 48, 184)],
};

/** The matrix scales the layer to its box and turns it around the box's centre. */
function spriteOf({ id, key, place, angle = 0, alpha = 1 }: Pose, image: Size | undefined): Sprite {
  // `timeline` accepts an incomplete set of sizes, so a part is missed only when a scene uses it.
  if (!image) throw new Error(`Missing layer ${key}`);
  const { x, y, width, height } = place;
  // `tx` and `ty` make up for what the turn does to the corner, so the image's centre always lands
  // on the box's centre. At angle 0 they are simply `x` and `y`.
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return {
    id,
    key,
    alpha: clamp(alpha, 0, 1),
    layout: box(0, 0, image.width, image.height),
    transform: {
      a: (cos * width) / image.width,
      b: (sin * width) / image.width,
      c: (-sin * height) / image.height,
      d: (cos * height) / image.height,
      tx: x + (width - cos * width + sin * height) / 2,
      ty: y + (height - sin * width - cos * height) / 2,
    },
  };
}

export function timeline(
  frame: number,
  sizes: Partial<Record<Part, Size>>,
  scene: Scene = 'background',
  motion = true,
): Sprite[] {
  // Checks own keys only, so a name such as "toString", which each object inherits, is also
  // refused.
  if (!Object.hasOwn(POSES, scene)) throw new Error(`Unknown scene ${scene}`);
  // The second remainder brings negative frames into the loop: -1 becomes 179. Without motion each
  // frame gives the pose at progress 0, in which some shifted glints are still lit.
  const progress = motion ? (((frame % FRAMES) + FRAMES) % FRAMES) / FRAMES : 0;
  return POSES[scene](progress).map(pose => spriteOf(pose, sizes[pose.key]));
}
