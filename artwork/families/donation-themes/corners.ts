// Ornaments for a card's top-left corner, which lies near the origin. Each runs about 280 along both edges.
import {
  alongBothEdges,
  bead,
  circle,
  ellipse,
  GOLD,
  gem,
  gloss,
  hornWidth,
  leaf,
  PALE_GOLD,
  type Pen,
  type Place,
  RUBY,
  roundRect,
  SAPPHIRE,
  scroll,
  seeded,
  sparkle,
  stations,
  swell,
} from '../../kit/index.ts';
import { candy, face, plush } from '../../mascot/index.ts';
import { curledCloud } from '../../motifs/flowers.ts';
import { APRICOT, type Blossom, blossom, CHERRY, lotus, lotusLeaf } from '../../props/blossoms.ts';
import { templeBell } from '../../props/instruments.ts';
import { bow, luckyEnvelope, planet, puffyHeart, softStar, tassel } from '../../props/presents.ts';

/**
 * The origin moves to the end of the thread before `draw` runs, so whatever hangs there is drawn
 * round (0, 0). Callers hang things first and paint the branch or cloud afterwards, which hides
 * the upper ends of the threads.
 */
function hung(pen: Pen, x: number, top: number, bottom: number, draw: () => void): void {
  pen.wire(`M${x} ${top}V${bottom}`, 3, { lift: 0.15, shadow: 1 });
  pen.at({ x, y: bottom }, draw);
}

/**
 * The cap is drawn first and reaches 4 units into the ball, which then covers its lower edge. For
 * radius 25 the cap spans y -33 to -21 and the ball starts at y -25.
 */
function bauble(pen: Pen, radius: number, colour: string): void {
  pen.part(roundRect(-7, -radius - 8, 14, 12, 3), { lift: 0.1 });
  candy(pen, circle(0, 0, radius), colour);
  pen.wire(`M${1 - radius} 0Q0 ${radius * 0.6} ${radius - 1} 0`, 4, { lift: 0.18, shadow: 1 });
}

function firBough(pen: Pen): void {
  // A fixed seed makes the bough come out alike on each run. The numbers are used up in order, so
  // adding or moving a call to `chance` rearranges all the needles after it.
  const chance = seeded(3);
  // Four layers from dark to light, each sparser than the last, with 150, 124, 98 and 72 needles.
  // Each is also 8 percent shorter than the first per step, so the darker needles show round the
  // edge. The curve starts at the far end, so `share` makes the needles longer towards the corner.
  for (const [layer, colour] of ['#0b4a2a', '#17793c', '#35a850', '#8fd87c'].entries())
    for (const { x, y, share } of stations('M250 14C170 -6 110 26 0 4', 150 - layer * 26)) {
      const length = (20 + share * 30) * chance.between(0.7, 1.1) * (1 - layer * 0.08);
      const needle = () => pen.fill(`M0 -2.6L${length} 0L0 2.6Z`, colour);
      pen.at({ x, y: y + chance.between(-8, 8), turn: chance.between(-1.25, 1.25) }, needle);
    }
  for (const x of [108, 190])
    for (const [dx, dy] of [
      [0, 0],
      [14, 6],
      [2, 15],
    ] as const)
      bead(pen, x + dx, dy, 8.5, gloss('#ee2434'));
}

/**
 * The clapper comes first. The mouth of the bell reaches about y 89, so it hides the top of the
 * clapper, which spans y 82 to 102, and leaves the rest showing.
 */
function sleighBell(pen: Pen): void {
  bead(pen, 0, 92, 10, GOLD);
  pen.part('M0 14C30 14 24 60 42 82Q0 96 -42 82C-24 60 -30 14 0 14Z', { lift: 0.12 });
  pen.wire('M-40 82Q0 95 40 82M-27 60Q0 68 27 60', 6, { lift: 0.16, shadow: 2 });
}

/**
 * Threads, boughs, bells and bow are laid in that order, each hiding where the one before it is
 * fastened.
 */
export function garland(pen: Pen): void {
  hung(pen, 160, 10, 98, () => bauble(pen, 25, '#e8283c'));
  hung(pen, 222, 10, 66, () => bauble(pen, 17, '#3ca4f0'));
  alongBothEdges(pen, () => firBough(pen));
  for (const turn of [0.2, -0.7]) pen.at({ x: 22, y: 20, turn, scale: 1.1 }, () => sleighBell(pen));
  bow(pen, { x: 16, y: 12, turn: -0.35, scale: 1.45 }, '#e8283c');
}

export function filigree(pen: Pen): void {
  for (const { x, y } of stations('M176 30C170 130 130 170 30 176', 19)) bead(pen, x, y, 6);
  gem(pen, 148, 156, 11, 16, { material: SAPPHIRE });
  alongBothEdges(pen, () => {
    pen.at({ x: 160, y: 10, turn: 0.35 }, () => scroll(pen, 190, 7));
    // The negative y scale flips this scroll, so it curls the other way from the two beside it.
    pen.at({ x: 110, y: 16, turn: -0.1, scale: [1, -1] }, () => scroll(pen, 150, 6, { material: PALE_GOLD }));
    pen.at({ x: 30, y: 14, turn: 0.35 }, () => scroll(pen, 270, 11));
    // The turn also sets the length: -0.75, -0.4 and -0.1 give leaves of 59, 80 and 98, longer the
    // closer they lie to the edge.
    for (const turn of [-0.75, -0.4, -0.1])
      pen.at({ x: 10, y: 14, turn }, () => leaf(pen, 104 + turn * 60, 14, { lift: 0.1 }));
    gem(pen, 172, 14, 10, 10, { material: SAPPHIRE });
  });
  // Twelve leaves alternate between long gold and short pale gold ones, which needs an even count
  // to close the ring. The ruby goes on last, turned by an eighth of a circle, and covers the
  // place where they meet.
  pen.around(22, 22, 12, index =>
    leaf(pen, index % 2 ? 56 : 68, 14, { material: index % 2 ? PALE_GOLD : GOLD, lift: 0.1 }),
  );
  pen.at({ x: 22, y: 22, turn: -0.785 }, () => gem(pen, 0, 0, 26, 32, { material: RUBY }));
  sparkle(pen, 8, 6, 30);
}

function puff(pen: Pen, place: Place, colour: string): void {
  const lumps = [
    [-62, 8, 30],
    [-26, -16, 40],
    [24, -20, 36],
    [62, 6, 31],
    [26, 18, 30],
    [-22, 20, 29],
  ] as const;
  // The six circles are joined into one path, so the puff is modelled as a single shape and not as
  // six separate balls.
  pen.at(place, () =>
    plush(pen, lumps.map(([x, y, radius]) => circle(x, y, radius)).join(''), colour, { lift: 0.07 }),
  );
}

const hungStar = (pen: Pen, x: number, top: number, bottom: number, radius: number, colour: string) =>
  hung(pen, x, top, bottom, () => candy(pen, softStar(radius), colour));

/**
 * The four threads begin at y 20 or y 120, just where the two puffs are painted later, so the
 * stars seem to hang from the clouds.
 */
export function moonAndStars(pen: Pen): void {
  hungStar(pen, 150, 20, 128, 23, '#ffd84a');
  hungStar(pen, 200, 20, 88, 16, '#7ce8ff');
  hungStar(pen, 0, 120, 236, 22, '#ff9ad8');
  hungStar(pen, 58, 120, 196, 17, '#ffd84a');
  puff(pen, { x: 160, y: 16, scale: 0.75 }, '#8f78f0');
  // Two arcs run between the same two points, out along radius 86 and back along radius 68, and
  // the crescent is what lies between them.
  candy(pen, 'M52 -42A86 86 0 1 0 118 82A68 68 0 0 1 52 -42Z', '#ffd95c');
  pen.stroke('M-22 36Q-12 48 0 40M2 70Q12 78 22 70', '#8a4a18', 3.5);
  pen.fill(ellipse(-16, 60, 11, 7), '#ff8a70', { blur: 3 });
  puff(pen, { x: 26, y: 132, scale: 0.85 }, '#b8a4ff');
  planet(pen, { x: 232, y: -6, scale: 0.52 }, '#ff8ad0');
  sparkle(pen, 82, 36, 26, '#c9b8ff');
}

/**
 * Each bough is a curve and its half width at the root. `floweringBranch` also derives the number
 * of twigs and flowers from that width, so a thicker bough bears more.
 */
const BOUGHS = [
  ['M-24 0C50 34 110 -14 170 12S240 6 272 -4', 13],
  ['M-14 -6C24 60 -14 110 10 170S4 220 -4 250', 11],
  ['M40 14C70 50 96 50 122 84', 6],
] as const;

function floweringBranch(pen: Pen, kind: Blossom, boughs: readonly (readonly [string, number])[]): void {
  const chance = seeded(8);
  // All the wood is painted before any twig or flower, so that no bough covers the blossoms of
  // another.
  for (const [curve, half] of boughs) plush(pen, swell(curve, hornWidth(half, 2.5)), '#7a4630');
  for (const [curve, half] of boughs) {
    for (const { x, y, turn, share } of stations(curve, half, 1, 0.15)) {
      const side = chance.pick([-1, 1]);
      // Twigs lean away from the bough by less and less: about 0.95 at a `share` of 0.15, but 0.18
      // at the tip. Roughly two in five bear a leaf and the others a bud.
      pen.at({ x, y, turn: turn + side * 0.9 * (1.2 - share) }, () => {
        pen.stroke('M0 0H24', '#6a3a28', 3);
        if (chance.between(0, 1) < 0.4) leaf(pen, 46, 10, { material: gloss('#74c048') });
        else plush(pen, ellipse(27, 0, 9, 7), kind.heart);
      });
    }
    // Half widths of 13, 11 and 6 give 6, 5 and 3 flowers. They sit on alternate sides of the
    // bough and shrink towards its tip.
    for (const [index, { x, y, share }] of stations(curve, Math.round(half * 0.45), 0.86, 0.12).entries()) {
      const off = index % 2 ? 14 : -10;
      blossom(pen, { x: x + off * 0.6, y: y + off, turn: x, scale: 0.82 - share * 0.42 }, kind);
    }
  }
}

export function cherryBranch(pen: Pen): void {
  floweringBranch(pen, CHERRY, BOUGHS);
  for (const [x, y] of [
    [180, 90],
    [84, 160],
    [150, 150],
  ] as const)
    pen.at({ x, y, turn: x, scale: 0.55 }, () => plush(pen, CHERRY.petal, '#ffb8d2'));
}

function silkLantern(pen: Pen): void {
  tassel(pen, 0, 56, 46);
  // The ribs are nested ellipses, widest first. The lift grows as they narrow, from about 0.002
  // for 52 to 0.036 for 22, which rounds the lantern towards the viewer.
  for (const half of [52, 40, 22]) {
    pen.part(ellipse(0, 0, half, 42), { material: gloss('#ee2c20'), lift: 0.06 - half / 900, shadow: 2 });
    pen.stroke(ellipse(0, 0, half, 42), '#ffc94a', 1.8);
  }
  pen.fill(circle(0, 4, 34), pen.radial(0, 4, 34, '#ffd860c0', '#ff901000'));
  for (const y of [-48, 36]) pen.part(roundRect(-22, y, 44, 12, 4), { lift: 0.14 });
}

/**
 * The thread runs to y 116, the lantern's centre, and the lantern covers its lower part. Only the
 * first two boughs are used; as the seed is the same, their twigs are laid out as on the cherry
 * branch.
 */
export function apricotBranch(pen: Pen): void {
  hung(pen, 96, 10, 116, () => silkLantern(pen));
  hung(pen, 200, 10, 88, () => luckyEnvelope(pen, { turn: -0.15, scale: 0.9 }));
  floweringBranch(pen, APRICOT, BOUGHS.slice(0, 2));
}

export function lotusSpray(pen: Pen): void {
  hung(pen, 168, 10, 62, () => pen.at({ y: 38, scale: 0.3 }, () => templeBell(pen)));
  pen.at({ x: 176, y: 6, scale: 0.8 }, () => curledCloud(pen, { material: GOLD }));
  // The string of beads starts and ends near y 90, where the leaf and the flower painted
  // afterwards hide both ends.
  for (const { x, y } of stations('M-10 90C-34 200 66 210 52 90', 17)) bead(pen, x, y, 7.5, gloss('#b0561c'));
  tassel(pen, 18, 190, 56);
  lotusLeaf(pen, { x: 24, y: 88, turn: -0.4, scale: [0.85, 1.2] });
  lotus(pen, { x: 44, y: 70, turn: -0.4, scale: 0.9 });
}

export function rainbowCloud(pen: Pen): void {
  for (const [index, colour] of ['#ff86b4', '#ffc27a', '#fff09a', '#98ecc8', '#b4a8ff'].entries()) {
    // The radii are 104, 92, 80, 68 and 56. Each arc starts at 120 minus its radius and spans
    // twice the radius, so all are centred on x 120. The step of 12 is just under the wire's 13,
    // which leaves no gap between the colours.
    const radius = 104 - index * 12;
    pen.wire(`M${120 - radius} 60a${radius} ${radius} 0 0 1 ${radius * 2} 0`, 13, {
      material: gloss(colour),
      shadow: 1,
      depth: 0.6,
    });
  }
  hung(pen, -24, 90, 196, () => puffyHeart(pen, { scale: 0.36 }, '#ff5fa8'));
  hungStar(pen, 30, 90, 166, 21, '#ffd84a');
  hung(pen, 82, 90, 150, () => puffyHeart(pen, { scale: 0.26 }, '#b48cff'));
  // The two clouds come after the rainbow and the threads because they cover the feet of the one
  // and the tops of the others. The face goes on last, on the larger cloud.
  puff(pen, { x: 200, y: 62, scale: 0.55 }, '#ffdcee');
  puff(pen, { x: 30, y: 66, scale: 1.15 }, '#fff6fb');
  pen.at({ x: 30, y: 52, scale: 0.62 }, () => face(pen, { eyes: 'happy', mouth: 'laugh' }, { brow: null }));
}

/**
 * Centred about the origin, not running along two edges: the 'dang-yeu' theme uses it as its
 * particle. The heart is drawn second and overlaps the star.
 */
export function starAndHeart(pen: Pen): void {
  pen.at({ x: -34, y: -26, turn: -0.25 }, () => {
    candy(pen, softStar(112), '#ffd84a');
    pen.at({ y: -10, scale: 0.5 }, () => face(pen, { eyes: 'open', mouth: 'smile' }, { brow: null }));
  });
  puffyHeart(pen, { x: 58, y: 52, turn: 0.3 }, '#ff5fa8');
  sparkle(pen, 84, -62, 30, '#ff9fcb');
}
