// Made-up viewers, for where no photo is known.
import {
  type Box,
  bead,
  circle,
  ellipse,
  gloss,
  leafWidth,
  type Pen,
  roundRect,
  sparkle,
  spread,
  swell,
} from '../kit/index.ts';
import { type Expression, type Mascot, mascotHead, plush } from '../mascot/index.ts';
import { blossom, CHERRY } from '../props/blossoms.ts';
import { humanEars, SKIN } from './monks.ts';

/**
 * `expression` belongs to the sitter and not to the mascot, so one mascot can be shown in
 * different moods. `sky` is the background gradient, from top to bottom.
 */
export interface Sitter {
  mascot: Mascot;
  expression: Expression;
  sky: readonly [top: string, bottom: string];
}

/** Locks of hair, each a curve from the parting to its tip. */
export function locks(pen: Pen, colour: string, half: number, curves: readonly string[]): void {
  // Each lock is its own shape with its own shadow, painted in the order given, so the caller puts
  // the locks that should lie on top at the end of the list.
  for (const curve of curves) plush(pen, swell(curve, leafWidth(half)), colour, { shadow: 4, depth: 0.6 });
}

const CHESTNUT = '#7c4434';
const RAVEN = '#3c3450';

export const SAMPLE_VIEWER: Sitter = {
  sky: ['#ffd0e4', '#b890f8'],
  expression: { eyes: 'open', mouth: 'laugh' },
  mascot: {
    fur: SKIN,
    cloth: '#fff4f8',
    // The long back hair belongs in `ears`, since `drawPortrait` paints that before the shoulders
    // and the head. The same hair in `hat` would cover the face.
    ears(pen) {
      plush(
        pen,
        'M0 -118C110 -118 140 -30 134 50C134 100 156 130 110 160H-110C-156 130 -134 100 -134 50C-140 -30 -110 -118 0 -118Z',
        CHESTNUT,
      );
    },
    hat(pen) {
      // The first two curves are the long sides, which reach down to y 84. The shorter ones follow
      // and fall over them from the parting.
      locks(pen, CHESTNUT, 25, [
        'M24 -106C100 -100 128 -10 104 84',
        'M10 -106C-100 -110 -130 -10 -104 84',
        'M24 -108C60 -90 84 -60 96 -14',
        'M24 -108C-30 -104 -80 -70 -98 -12',
        'M26 -110C16 -70 -10 -46 -48 -32',
      ]);
      pen.stroke('M-66 -78Q-40 -96 -12 -98', '#ffffff50', 6, { blur: 2 });
      blossom(pen, { x: 80, y: -66, scale: 0.56 }, CHERRY);
    },
    collar: pen => pen.mirrored(0, () => plush(pen, 'M0 112C6 148 58 142 56 98Z', '#ff8cb8')),
  },
};

export const SAMPLE_SENDER: Sitter = {
  sky: ['#b8f4e8', '#58a8f8'],
  expression: { eyes: ['open', 'happy'], mouth: 'smile' },
  mascot: {
    fur: SKIN,
    cloth: '#ffb838',
    // The hair goes down first, so the ears lie on top of it.
    ears(pen) {
      plush(pen, ellipse(0, -34, 120, 86), RAVEN);
      humanEars(pen);
    },
    hat(pen) {
      // The fringe is worked out from the x of each tip, six of them from 104 to -104. The roots
      // bunch together, between x 10.8 and -30.8, while the tips fan out. A tip hangs lower the
      // further out it is: x 104 ends at y -4.6, x 20.8 at y -34.5.
      locks(
        pen,
        RAVEN,
        23,
        spread(6, 104, -104).map(
          x => `M${x * 0.2 - 10} -118Q${x * 0.95} -100 ${x} ${Math.abs(x) * 0.36 - 42}`,
        ),
      );
      pen.wire('M-122 0C-140 -164 140 -164 122 0', 13, { material: gloss('#ffffff') });
      // The ear pads come after the band and cover its ends at x 122.
      pen.mirrored(0, () => pen.part(roundRect(104, -18, 34, 70, 17), { material: gloss('#ff5c78') }));
    },
    collar(pen) {
      plush(pen, 'M-76 84H76C84 146 -84 146 -76 84Z', '#ffc858');
      pen.mirrored(0, () => {
        pen.wire('M22 126V156', 4, { material: gloss('#ffffff') });
        bead(pen, 22, 158, 5);
      });
    },
  },
};

/** Head and shoulders in a square box; all that matters lies within its circle. */
export function drawPortrait(pen: Pen, { x, y, width }: Box, { mascot, expression, sky }: Sitter): void {
  // `ears` is taken out so that it can be painted behind the shoulders. `mascotHead` then gets a
  // mascot without it, which keeps the ears from being drawn a second time over the body.
  const { ears, ...rest } = mascot;
  // From here on the portrait is 340 units wide with the origin in its middle. A box 85 wide gives
  // a scale of 0.25. Only `width` is read, so the box is taken to be square.
  pen.at({ x: x + width / 2, y: y + width / 2, scale: width / 340 }, () => {
    pen.fill(roundRect(-170, -170, 340, 340), pen.linear([0, -170], [0, 170], ...sky));
    pen.fill(circle(-130, -90, 34) + circle(140, 80, 26) + circle(110, -130, 18), '#ffffff50');
    sparkle(pen, -140, 50, 20, '#ffffff');
    pen.at({ y: -8 }, () => {
      ears?.(pen);
      // A sitter's mascot must have a `cloth`, as the `!` takes it for granted. The shoulders run
      // on below the square's lower edge at y 170, and nothing here clips them. The collar comes
      // before the head so that the chin overlaps it.
      plush(pen, ellipse(0, 190, 112, 100), mascot.cloth!);
      mascot.collar?.(pen);
      mascotHead(pen, rest, expression);
    });
  });
}

/** Nobody in particular, with a microphone: it stands in for any host. */
export const HOST_SVG = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256" width="256" height="256">
  <title>Chủ phòng</title>
  <radialGradient id="stage" cy=".35" r=".8"><stop stop-color="#b868f0"/><stop offset="1" stop-color="#38166e"/></radialGradient>
  <radialGradient id="figure" cx=".35" cy=".25" r=".9"><stop stop-color="#fff"/><stop offset="1" stop-color="#d4b8f8"/></radialGradient>
  <linearGradient id="gold" x2=".4" y2="1"><stop stop-color="#fff2b8"/><stop offset=".5" stop-color="#f3bd3e"/><stop offset="1" stop-color="#b8700c"/></linearGradient>
  <path d="M0 0h256v256H0z" fill="url(#stage)"/>
  <path d="M20 0h40l110 256H40zM236 0h-40L86 256h130z" fill="#fff" opacity=".08"/>
  <path d="M36 256c0-58 38-84 92-84s92 26 92 84z" fill="url(#figure)"/>
  <ellipse cx="128" cy="174" rx="34" ry="11" fill="#6838a8" opacity=".35"/>
  <circle cx="128" cy="116" r="54" fill="url(#figure)"/>
  <g fill="none" stroke="url(#gold)" stroke-linecap="round">
    <path d="M68 116c-2-84 122-84 120 0" stroke-width="10"/>
    <path d="M186 134q-6 24-38 22" stroke-width="5"/>
  </g>
  <g fill="url(#gold)">
    <rect x="58" y="98" width="22" height="44" rx="11"/>
    <rect x="176" y="98" width="22" height="44" rx="11"/>
    <ellipse cx="144" cy="156" rx="10" ry="7"/>
  </g>
  <path d="M128 208c6-14 22-10 22 3 0 11-13 19-22 25-9-6-22-14-22-25 0-13 16-17 22-3z" fill="#ff5488"/>
</svg>
`;
