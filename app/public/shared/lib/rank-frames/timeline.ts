// Where the layers of a royal rank frame stand in each frame of its four-second loop.
import { type Box, box } from '../../../../common/box.ts';
import { TOP_FRAME, TOP_FRAME_BOXES } from '../../../../common/jar/geometry.ts';
import { clamp } from '../../../../common/numbers.ts';

export const FPS = 30;
export const FRAMES = 120;
export const PARTS = [
  'laurel-left',
  'laurel-right',
  'crest',
  'ring',
  'crown',
  'rank-label',
  'glint',
] as const;

export type RankLayer = (typeof PARTS)[number];
export type LayerSizes = { [Key in RankLayer]?: readonly [width: number, height: number] };

export interface FrameOptions {
  /** The glints; on when left out. */
  effects?: boolean;
  /** The rank plate; on when left out. */
  label?: boolean;
}

export interface RankSprite {
  /**
   * Tells apart sprites that share one image: up to three glints stand in the same frame.
   */
  id: string;
  key: RankLayer;
  alpha: number;
  layout: Box;
  transform: Record<'a' | 'b' | 'c' | 'd' | 'tx' | 'ty', number>;
}

interface Pose {
  key: RankLayer;
  place: Box;
  id?: string;
  angle?: number;
  /** As shares of the place. */
  pivot?: [x: number, y: number];
  alpha?: number;
}

const RING_RADIUS = 180;
const GLINT_SIDE = 88;

function spriteOf(pose: Pose, sizes: LayerSizes): RankSprite {
  const { key, place, id = key, angle = 0, pivot = [0.5, 0.5], alpha = 1 } = pose;
  const size = sizes[key];
  // Also thrown for a glint whose alpha is 0 at the moment, so its size is needed in every frame
  // while effects are on.
  if (!size) throw new Error(`Missing image: ${key}`);
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  const [scaleX, scaleY] = [place.width / size[0], place.height / size[1]];
  const [pivotX, pivotY] = [place.width * pivot[0], place.height * pivot[1]];
  // Scales the image to its place, then turns it about the pivot; tx and ty are chosen so that the
  // pivot stays where it is. An image 176 wide in a place 88 wide has scaleX 0.5, and at angle 0
  // tx is simply place.x.
  const transform = {
    ...{ a: cos * scaleX, b: sin * scaleX, c: -sin * scaleY, d: cos * scaleY },
    tx: place.x + pivotX - cos * pivotX + sin * pivotY,
    ty: place.y + pivotY - sin * pivotX - cos * pivotY,
  };
  return { id, key, alpha: clamp(alpha, 0, 1), layout: box(0, 0, ...size), transform };
}

/** Twice a loop two glints run up the sides of the ring. */
function ringGlints(frame: number): Pose[] {
  // Runs from 0 to 1 over frames 13 to 43, and again over 73 to 103; outside these there are no
  // glints.
  const progress = ((frame % 60) - 13) / 30;
  if (progress < 0 || progress > 1) return [];
  // From a quarter turn down to minus a quarter turn. As y grows downwards, that leads from the
  // bottom of the ring to its top; at frame 28 the angle is 0 and the glint is at the side.
  const angle = Math.PI / 2 - Math.PI * progress;
  // Zero at both ends and 1 halfway. The power below 1 brightens it sooner: a sine of 0.5 gives
  // about 0.64.
  const alpha = Math.sin(Math.PI * progress) ** 0.65;
  const top = TOP_FRAME.avatar.cy + RING_RADIUS * Math.sin(angle) - GLINT_SIDE / 2;
  const glint = (id: string, side: number): Pose => {
    const left = TOP_FRAME.avatar.cx + side * RING_RADIUS * Math.cos(angle) - GLINT_SIDE / 2;
    return { id, key: 'glint', place: box(left, top, GLINT_SIDE, GLINT_SIDE), angle, alpha };
  };
  return [glint('glint-left', -1), glint('glint-right', 1)];
}

function crownGlint(phase: number): Pose {
  // Peaks at 0.85 near frames 50 and 110. The high power makes each flash short, and since it is
  // even, max must first cut off the negative half, or that would flash too.
  const alpha = 0.85 * Math.max(0, Math.sin(2 * Math.PI * (2 * phase - 0.58))) ** 16;
  return { id: 'glint-crown', key: 'glint', place: box(234, 28, 44, 44), angle: 0.25, alpha };
}

/** The sprites of a frame, from back to front. */
export function timeline(frame: number, sizes: LayerSizes, options: FrameOptions = {}): RankSprite[] {
  const { effects = true, label = true } = options;
  // The remainder of a negative number is negative in JavaScript, hence the second step: -1
  // becomes 119, and 120 becomes 0.
  const inLoop = ((frame % FRAMES) + FRAMES) % FRAMES;
  // One full sine per loop, so the last frame leads into the first without a jump.
  const wave = Math.sin((2 * Math.PI * inLoop) / FRAMES);
  // In radians: 0.016 at frame 0, 0.04 at frame 30 and -0.008 at frame 90.
  const sway = 0.016 + 0.024 * wave;
  const atRest = (key: keyof typeof TOP_FRAME_BOXES): Pose => ({ key, place: TOP_FRAME_BOXES[key] });
  const { crown } = TOP_FRAME_BOXES;
  // The crown gets a copy of its box, since the boxes are shared by all calls; it stands 1.8
  // higher at frame 30 and as much lower at frame 90.
  const poses: Pose[] = [
    { ...atRest('laurel-left'), angle: -sway, pivot: [0.89, 0.92] },
    { ...atRest('laurel-right'), angle: sway, pivot: [0.11, 0.92] },
    atRest('ring'),
    atRest('crest'),
    { key: 'crown', place: { ...crown, y: crown.y - 1.8 * wave } },
  ];
  if (label) poses.push(atRest('rank-label'));
  if (effects) poses.push(...ringGlints(inLoop), crownGlint(inLoop / FRAMES));
  return poses.map(pose => spriteOf(pose, sizes));
}
