// Faces, in a head whose middle is the origin and which is about 220 wide.
import { blend, circle, ellipse, gloss, leafWidth, type Pen, type Point, swell } from '../kit/index.ts';
import { tint } from './plush.ts';

export type Eye = 'open' | 'happy' | 'calm' | 'sly';
export type Mouth = 'smile' | 'laugh' | 'round' | 'smirk';

export interface Expression {
  /** One kind for both, or the left and the right one of the picture: a wink. */
  eyes: Eye | readonly [Eye, Eye];
  mouth: Mouth;
  /** Where the face turns, up to about 12 each way. */
  glance?: Point;
  /** Raises the brows' inner ends (worry) or, below 0, lowers them (mischief). Radians. */
  brows?: number;
}

export interface Features {
  iris?: string;
  /** An animal's nose, which also splits the upper lip. */
  nose?: string;
  /**
   * Left out, it takes the default colour in `face`; null skips the brows.
   */
  brow?: string | null;
}

const LASH = '#3a1620';

/**
 * `side` is 1 for the eye on the right of the picture and -1 for the left. It mirrors the white
 * and the lash, but not the two highlights, so light falls from the same side in both eyes.
 */
function openEye(pen: Pen, iris: string, side: number): void {
  const ball = ellipse(0, 0, 20, 24);
  pen.fill(ellipse(side * 1.5, 0.5, 23, 26), '#fffaf6');
  pen.fill(ball, pen.linear([0, -24], [0, 24], '#200c1c', blend(iris, '#200c1c', 0.55), iris));
  // The glow reaches y = 28 and the ball ends at 24, so without the clip it would spill out. The
  // outline comes afterwards, to lie over the cut edge.
  pen.clipped(ball, () => {
    pen.fill(ellipse(0, 19, 14, 9), blend(iris, '#fff2d0', 0.6), { blur: 3 });
    pen.fill(ellipse(0, -3, 11, 14), '#1a0814', { blur: 1 });
  });
  pen.stroke(ball, LASH, 2);
  pen.at({ scale: [side, 1] }, () => pen.fill(swell('M27 -5C20 -31 -14 -33 -22 -7', leafWidth(3.4)), LASH));
  pen.fill(ellipse(-7, -10, 7.5, 8.5), '#fff');
  pen.fill(circle(8, 9, 3.4), '#ffffffe0');
}

function eye(pen: Pen, kind: Eye, iris: string, side: number): void {
  const line = (curve: string, half: number) =>
    pen.at({ scale: [side, 1] }, () =>
      pen.fill(
        swell(curve, share => 1.2 + leafWidth(half)(share)),
        LASH,
      ),
    );
  if (kind === 'open') openEye(pen, iris, side);
  if (kind === 'happy') line('M22 9C14 -14 -12 -14 -20 9', 3.4);
  if (kind === 'calm') line('M24 0C12 16 -10 16 -21 3', 2.6);
  if (kind !== 'sly') return;
  // The clip removes what lies above a lid slanting down towards the nose, from y = -18 outside to
  // 0 inside. The line below follows that edge: at x = -24 it stands at -1.8, and the stroke ends
  // at -2.
  pen.clipped(`M${side * 30} -18L${-side * 30} 0V40H${side * 30}Z`, () => openEye(pen, iris, side));
  line('M30 -18L-24 -2', 3);
}

const OPEN_MOUTHS = {
  laugh: 'M-17 -1Q-8 4 0 0Q8 4 17 -1C17 28 -17 28 -17 -1Z',
  round: ellipse(0, 11, 9, 11),
};

/**
 * An open mouth does not return early: with a muzzle, `laugh` also gets the split lip over it,
 * while `round` stays bare. A smirk ignores the muzzle.
 */
function mouth(pen: Pen, kind: Mouth, hasMuzzle: boolean): void {
  if (kind === 'laugh' || kind === 'round') {
    pen.fill(OPEN_MOUTHS[kind], '#8a1830');
    pen.clipped(OPEN_MOUTHS[kind], () => pen.fill(ellipse(0, 20, 12, 10), '#ff8494', { blur: 1 }));
    pen.stroke(OPEN_MOUTHS[kind], '#6a1c28', 2);
  }
  if (kind === 'smirk') {
    pen.fill('M7 4L12 16L17 1Z', '#fff');
    pen.stroke('M-16 1Q-7 8 0 0Q12 9 24 -6', LASH, 3);
  } else if (hasMuzzle && kind !== 'round') pen.stroke('M-19 -3Q-9 8 0 -3Q9 8 19 -3M0 -3V-9', '#5a2028', 2.8);
  else if (kind === 'smile')
    pen.fill(
      swell('M-16 2Q0 16 16 2', share => 1 + leafWidth(1.6)(share)),
      '#9a3434',
    );
}

export function face(pen: Pen, expression: Expression, features: Features = {}): void {
  const { eyes, glance = [0, 0], brows = 0 } = expression;
  const { iris = '#b8682c', nose, brow = '#7a4430' } = features;
  pen.at({ x: glance[0], y: glance[1] }, () => {
    // Left comes first, so that `index` matches the order of a pair in `eyes`.
    for (const [index, side] of [-1, 1].entries()) {
      tint(pen, ellipse(side * 70, 48, 19, 12), '#ff8a98d0', 6);
      pen.at({ x: side * 48, y: 14 }, () =>
        eye(pen, typeof eyes === 'string' ? eyes : eyes[index]!, iris, side),
      );
      // Brows at rest already tilt by 0.1, inner ends up; `brows` = -0.1 levels them. The turn
      // changes sign with the side because `at` rotates before it mirrors.
      const place = { x: side * 50, y: -27, turn: side * (brows + 0.1), scale: [side, 1] as const };
      if (brow) pen.at(place, () => pen.fill(swell('M-15 1Q0 -8 17 1', leafWidth(3)), brow));
    }
    pen.at({ y: 50 }, () => mouth(pen, expression.mouth, nose !== undefined));
    // Painted after the mouth, as the lip's middle line runs up to y = 41 and the nose reaches
    // down to 42, hiding the join.
    if (nose) pen.part('M-10 31Q0 25 10 31Q9 39 0 42Q-9 39 -10 31Z', { material: gloss(nose), shadow: 1.5 });
    else tint(pen, ellipse(0, 37, 6, 3.5), '#f0a890', 1.6);
  });
}
