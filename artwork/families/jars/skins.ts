/*
 * Paints five jar pictures, one function per skin, each working from the back of the picture to
 * the front with the pen it is given. Foot and side ornaments come first, then the glass, then the
 * lip, whose returned curve carries beads or stones, then the name plate and the ornaments over
 * it. Four skins build their glass with vessel from GLASS_MEASURES, while halloween shapes its own
 * wall from HALLOWEEN_WALL. Many ornaments have fixed coordinates, so a change in the shared
 * geometry moves the glass and the plaque but leaves those ornaments where they are.
 */
import { DAY_THANH, GLASS_MEASURES, HALLOWEEN_WALL } from '../../../app/common/jar/geometry.ts';
import {
  AMBER,
  AQUAMARINE,
  BRONZE,
  bead,
  cabochon,
  circle,
  DIAMOND,
  ellipse,
  GOLD,
  gem,
  glass,
  gloss,
  hornWidth,
  IVORY,
  JADE,
  laurel,
  leaf,
  leafWidth,
  material,
  matte,
  PALE_GOLD,
  PEARL,
  type Pen,
  plate,
  polar,
  SAPPHIRE,
  SILVER,
  scroll,
  sparkle,
  spread,
  star,
  stations,
  swell,
  TURN,
} from '../../kit/index.ts';
import { candy } from '../../mascot/index.ts';
import { carvedLotus, crystal, curledCloud, puffyCloud } from '../../motifs/flowers.ts';
import { bat, pumpkin, VINE, witchHat } from '../../motifs/night.ts';
import { cartouche, grown } from '../../motifs/regalia.ts';
import { bow, puffyHeart, softStar } from '../../props/presents.ts';
import { atEnds, glassWall, lip, middleOf, pill, plaqueBox, vessel } from './vessel.ts';

/**
 * Everything scales with the radius, so small bubbles keep the same look. With radius 9 the band
 * is 3 wide, and the shine bends from 5.85 left of the centre to 5.85 above it.
 */
function bubble(pen: Pen, x: number, y: number, radius: number): void {
  const shine = `M${x - radius * 0.65} ${y}Q${x - radius * 0.6} ${y - radius * 0.6} ${x} ${y - radius * 0.65}`;
  glass(pen, circle(x, y, radius), { tint: '#d8c0ff', band: radius / 3, highlights: [shine] });
}

function cute(pen: Pen): void {
  const measures = GLASS_MEASURES.cute;
  const plaque = plaqueBox('cute');
  // The x position doubles as the angle in radians, which gives stars at different places
  // different tilts while the picture stays the same on each run.
  const sweetStar = (x: number, y: number, radius: number, colour: string) =>
    pen.at({ x, y, turn: x }, () => candy(pen, softStar(radius), colour));
  // Set ahead of the first shape, because a shape painted earlier would take its shadow from the
  // colour the pen had before.
  pen.shadowColour = '#60206080';
  pen.wire('M110 390H332', 26, { material: gloss('#c49cff', '#5a2cb0') });
  vessel(pen, measures, ['#ffb4e0', '#a884ff']);
  // Calling lip is what paints the mouth, and the loop merely decorates the curve it returns.
  // Taking the sprinkles away must therefore leave the lip call in place. The added 0.7 slants
  // each sprinkle against the curve's own direction.
  for (const place of stations(lip(pen, measures, gloss('#ffa0d0', '#a02c90'), 17), 15, 0.04, 0.96)) {
    pen.at({ ...place, turn: place.turn + 0.7 }, () => pen.fill(ellipse(0, 0, 3.2, 9), '#ffffffd0'));
  }
  // With no radius given, pill uses half the height of the box after it has grown, so the ends
  // stay fully round whatever the growth.
  plate(pen, pill(grown(plaque, 14, 3)), gloss('#7a48d0'), 8, gloss('#ffc4e6', '#a02c90'));
  pen.stroke(pill(grown(plaque, 6, -4)), '#ffffff50', 1);
  bow(pen, { x: 74, y: 84, turn: -0.5, scale: 0.85 }, '#ff6cb4');
  puffyHeart(pen, { x: 368, y: 84, turn: 0.35, scale: 0.42 }, '#ff6cb4');
  sweetStar(380, 124, 16, '#ffe070');
  // Inside mirrored, x counts outwards from the axis while y stays a jar coordinate: x 132 lands
  // 132 to either side of the middle. The callback runs once per side, and the tests on side vary
  // sizes, heights and colours so that the halves don't match exactly.
  pen.mirrored(middleOf(measures), side => {
    pen.at({ x: 132, y: 386, scale: 0.68 }, () => puffyCloud(pen, matte('#fff0fa', '#b080e0')));
    puffyHeart(
      pen,
      { x: 164, y: 340, turn: 0.35, scale: side === 1 ? 0.44 : 0.56 },
      side === 1 ? '#b48cff' : '#ff6cb4',
    );
    sweetStar(118, 378, 22, side === 1 ? '#ffe070' : '#8ce0ff');
    puffyHeart(pen, { x: 72, y: 394, turn: 0.2, scale: 0.24 }, '#ffa8d4');
    for (const x of [28, 44]) bead(pen, x, 393, 6);
    sweetStar(166, side === 1 ? 214 : 250, 13, '#ffe070');
  });
  puffyHeart(pen, { x: middleOf(measures), y: 394, scale: 0.34 }, '#ff5ca8');
  // These places are plain jar coordinates, not distances from the middle, since the bubbles are
  // scattered unevenly. They come last and so lie over the glass and the ornaments.
  for (const [x, y, radius] of [
    [40, 290, 14],
    [30, 200, 9],
    [48, 166, 15],
    [404, 272, 16],
    [412, 176, 10],
    [396, 152, 6],
  ] as const)
    bubble(pen, x, y, radius);
}

function luxury(pen: Pen): void {
  const measures = GLASS_MEASURES.luxury;
  const plaque = plaqueBox('luxury');
  const middle = middleOf(measures);
  pen.part(`M130 360H310Q316 388 352 398H88Q124 388 130 360Z`, { material: JADE, bevel: 12, lift: -0.05 });
  pen.wire('M88 400H352', 14, { lift: 0.1, bend: 0.05 });
  pen.mirrored(middle, () => pen.at({ x: 150, y: 160, turn: -0.35 }, () => scroll(pen, 96, 5)));
  vessel(pen, measures, ['#ffeab0', '#d8a040']);
  // The line goes down at x 54, rounds a corner of 73 to reach 127, 366, runs to 313 and climbs
  // again at x 386. Its figures are written out here, so they need changing by hand if the
  // measures of the glass change.
  pen.wire('M54 200V293a73 73 0 0 0 73 73H313a73 73 0 0 0 73 -73V200', 6, { lift: 0.12, bend: 0.05 });
  // An odd count puts a gem at both ends: of indices 0 to 12, the seven even ones are jade and the
  // six odd ones are beads.
  for (const [index, { x, y }] of stations(lip(pen, measures, GOLD, 17), 13, 0.06, 0.94).entries()) {
    if (index % 2) bead(pen, x, y, 3.5);
    else gem(pen, x, y, 5.5, 5, { material: JADE, sides: 6 });
  }
  // The leaves come before the plate, so the plate covers them wherever the two overlap.
  atEnds(pen, plaque, () => {
    for (const turn of spread(5, -0.9, 0.9)) pen.at({ x: 8, turn }, () => leaf(pen, 46, 8, { lift: 0.1 }));
  });
  plate(
    pen,
    cartouche(grown(plaque, 2, 2), 20),
    material('#00100a #012a1c #04482e #0a6c44 #20a068 #c0ffe0'),
    7,
  );
  // The origin is the end of the plaque itself, not of the grown plate, so the stones stay put if
  // the plate's margin changes.
  atEnds(pen, plaque, () => gem(pen, 22, 0, 7, 10, { material: JADE }));
  pen.mirrored(middle, () => {
    laurel(pen, 'M70 372C140 384 178 340 172 236', 9, 30, { lift: 0.1 });
    pen.at({ x: 150, y: 384, turn: 0.25, scale: 0.42 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
    gem(pen, 166, 200, 6, 9, { material: JADE });
  });
  pen.at({ x: middle, y: 412, scale: 0.66 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
  gem(pen, middle, 408, 11, 13, { material: JADE });
}

function mystical(pen: Pen): void {
  const measures = GLASS_MEASURES.mystical;
  const plaque = plaqueBox('mystical');
  // The order of the list decides both overlap and material: later shards cover earlier ones, and
  // a fourth shard takes the first material again. Width follows length, so a shard of 78 is 12
  // wide and one of 150 about 17.5.
  const cluster = (shards: (readonly [turn: number, length: number])[]) => {
    for (const [index, [turn, length]] of shards.entries()) {
      pen.at({ turn }, () =>
        crystal(pen, length, 6 + length / 13, [AQUAMARINE, SAPPHIRE, DIAMOND][index % 3]!),
      );
    }
  };
  pen.shadowColour = '#0a1850b0';
  pen.wire('M110 384H334', 20, { material: SILVER, lift: 0.05 });
  vessel(pen, measures, ['#b8ecff', '#5a90f0']);
  const front = lip(pen, measures, SILVER, 14);
  for (const { x, y } of stations(front, 9, 0.08, 0.92))
    gem(pen, x, y, 4.5, 7, { material: AQUAMARINE, setting: SILVER, sides: 4 });
  // A crystal stands upright at turn 0, so the quarter turn makes the cluster point away from the
  // plaque. The longest shard is last and lies on top.
  atEnds(pen, plaque, () =>
    pen.at({ x: 8, turn: TURN / 4 }, () =>
      cluster([
        [-0.75, 48],
        [0.75, 40],
        [-0.35, 56],
        [0.1, 68],
      ]),
    ),
  );
  plate(
    pen,
    cartouche(grown(plaque, 2, 2), 18),
    material('#020620 #06164a #0c2c80 #1848b4 #4080e8 #d0ecff'),
    7,
    SILVER,
  );
  atEnds(pen, plaque, () => cabochon(pen, 18, 0, 7, { material: AQUAMARINE, setting: SILVER }));
  pen.mirrored(middleOf(measures), side => {
    // Here the longest shard comes first, so the shorter ones stand in front of it and hide its
    // foot.
    pen.at({ x: 156, y: 390 }, () =>
      cluster([
        [0.1, side === 1 ? 150 : 122],
        [0.34, 108],
        [-0.2, 78],
        [0.66, 70],
      ]),
    );
    // The negative first scale flips the cloud sideways within its own half, so it curls the
    // opposite way from the small cloud higher up.
    pen.at({ x: 152, y: 392, scale: [-0.72, 0.72] }, () => curledCloud(pen, { material: SILVER }));
    pen.at({ x: 62, y: 398, scale: [-0.46, 0.46] }, () => curledCloud(pen, { material: SILVER }));
    pen.at({ x: 166, y: side === 1 ? 190 : 214, scale: [0.36, 0.36] }, () =>
      curledCloud(pen, { material: SILVER }),
    );
    sparkle(pen, 176, side === 1 ? 250 : 276, 20, '#a8e4ff');
  });
  pen.part(star(middleOf(measures), 394, 34, 14, 8), { material: SILVER, profile: 'chisel', lift: 0.1 });
  gem(pen, middleOf(measures), 394, 11, 14, { material: AQUAMARINE, setting: SILVER });
}

function minimal(pen: Pen): void {
  const measures = GLASS_MEASURES.minimal;
  const plaque = plaqueBox('minimal');
  const string = (curve: string, count: number, radius: number) => {
    for (const { x, y } of stations(curve, count)) bead(pen, x, y, radius);
  };
  vessel(pen, measures, ['#fffaf0', '#d8c8b0']);
  pen.wire('M118 374H326', 12, { material: PALE_GOLD, bend: 0.05 });
  // The beads fill the gap between the two wires, whose edges lie at 380 and 393 when half their
  // thickness is counted. Each bead is 12.4 across and the spacing is at most 220 / 18, about
  // 12.2, so the row shows no gaps.
  string('M112 387H332', 19, 6.2);
  pen.wire('M102 398H342', 10, { material: PALE_GOLD, bend: 0.05 });
  lip(pen, measures, PALE_GOLD, 12);
  pen.wire('M80 103H364', 7, { material: PALE_GOLD, bend: 0.05 });
  pen.mirrored(middleOf(measures), () => {
    string('M142 108C150 130 176 150 168 196', 10, 4.8);
    // The strand ends at y 196 and the drop begins at y 200. The small gold bead at y 202 is
    // painted after both and covers the join.
    pen.part('M168 200C186 226 178 236 168 236C158 236 150 226 168 200Z', { material: PEARL, lift: 0.08 });
    bead(pen, 168, 202, 4, PALE_GOLD);
  });
  plate(
    pen,
    pill(grown(plaque, 6, 2), 16),
    material('#0c0808 #201818 #382a28 #584440 #907868 #fff0d0'),
    5,
    PALE_GOLD,
  );
  pen.stroke(pill(grown(plaque, 0, -4), 11), '#ffe8b060', 0.8);
  // A second mirrored pass, because these pearls must cover the ends of the wire at y 103 and the
  // first beads of the strands.
  pen.mirrored(middleOf(measures), () =>
    cabochon(pen, 141, 103, 7.5, { material: PEARL, setting: PALE_GOLD }),
  );
}

/** The cauldron's wall, `grow` outside its centre line, with its corners rounded. */
function cauldronOutline(grow: number): string {
  // Taking as many stations as the wall has points gives a place and a direction for each. A
  // quarter turn from that direction points across the wall, so a positive grow moves the point to
  // one side and a negative one to the other.
  const points = stations(HALLOWEEN_WALL, HALLOWEEN_WALL.length).map(({ x, y, turn }) =>
    polar(x, y, grow, turn + TURN / 4),
  );
  // Each inner point becomes a control point, and the curve ends halfway to its successor. With
  // points at 10, 0 and 20, 10 the first bend ends at 15, 5. Because slice drops the first point,
  // index 0 here is point 1, and index + 2 is the one after it.
  const bends = points.slice(1, -1).map(([x, y], index) => {
    const [nextX, nextY] = points[index + 2]!;
    return `Q${x} ${y} ${(x + nextX) / 2} ${(y + nextY) / 2}`;
  });
  // A pair put into a template prints as "x,y", which path data accepts. The last curve closes the
  // top, with both control points at height 50. The wall must not be empty, or reading the first
  // point throws.
  return `M${points[0]}${bends.join('')}L${points.at(-1)}C${points.at(-1)![0]} 50 ${points[0]![0]} 50 ${points[0]}Z`;
}

function halloween(pen: Pen): void {
  const bronze = { material: BRONZE, lift: 0.12 };
  const plaque = plaqueBox('halloween');
  pen.mirrored(220, () => {
    pen.wire('M112 178C176 140 196 226 136 246', 12, bronze);
    // Uses the same curve as the wire above, so the beads sit on it. The two strings must be
    // changed together.
    for (const { x, y } of stations('M112 178C176 140 196 226 136 246', 3, 0.3, 0.7))
      bead(pen, x, y, 8.5, BRONZE);
    pen.wire('M88 338C128 340 94 366 112 380', 24, bronze);
    for (const turn of spread(4, 0.1, 1.9)) pen.at({ x: 88, y: 332, turn }, () => leaf(pen, 40, 9, bronze));
    // The outer claws come first and the inner two overlap them. Within each claw the wire follows
    // the ivory, covering the root, which starts at x 16 where the wire ends.
    for (const turn of [0.2, 2.4, 0.95, 1.7])
      pen.at({ x: 112, y: 380, turn }, () => {
        pen.part(swell('M16 0Q28 -2 35 6', hornWidth(5)), { material: IVORY });
        pen.wire('M0 0H16', 13, bronze);
      });
  });
  // Both outlines come from the same wall points, so the thickness stays even. glassWall fills
  // them together by the even-odd rule, which leaves the inside clear.
  const outer = cauldronOutline(13);
  glassWall(
    pen,
    outer,
    cauldronOutline(-DAY_THANH),
    ['#b060ff', '#5a18b8'],
    ['M140 180Q106 216 118 268', 'M324 244Q318 290 280 310'],
  );
  pen.mirrored(220, () => {
    // Each rib is painted twice along one curve, first wide and blurred, then thin and bright on
    // top, which reads as a glowing edge.
    for (const rib of ['M26 150C58 200 58 290 26 338', 'M62 150C122 200 116 290 60 336']) {
      pen.fill(swell(rib, leafWidth(5)), '#a858ff', { alpha: 0.4, blur: 2 });
      pen.fill(swell(rib, leafWidth(1.3)), '#f0dcff', { alpha: 0.6 });
    }
  });
  pen.wire('M116 322C160 356 280 356 324 322', 10, bronze);
  // The lip needs just a height and the two sides of the mouth, so the cauldron passes those
  // without a full set of measures. The lip reaches 14 further on both sides, from 130 to 310,
  // centred on 220.
  for (const { x, y } of stations(lip(pen, { vanh: 70, mieng: [144, 296] }, BRONZE, 15), 7, 0.1, 0.9))
    bead(pen, x, y, 4, AMBER);
  plate(
    pen,
    cartouche(grown(plaque, 3, 3), 14),
    material('#06010e #14042a #260a4c #3c1470 #6030a8 #e0c0ff'),
    6,
    BRONZE,
  );
  pen.mirrored(220, () => {
    pen.at({ x: 92, y: 146, turn: 0.7 }, () => scroll(pen, 80, 3, { material: VINE }));
    gem(pen, 105, plaque.y + plaque.height / 2, 6, 8, { material: AMBER, setting: BRONZE });
  });
  // From here on the props are placed singly in jar coordinates, outside any mirrored pass, so
  // nothing is repeated on the other side.
  pen.at({ x: 116, y: 88, turn: -0.5, scale: 0.5 }, () => witchHat(pen));
  pen.at({ x: 366, y: 84, turn: 0.35, scale: 0.5 }, () => bat(pen));
  pen.at({ x: 220, y: 364, scale: 0.42 }, () => pumpkin(pen));
  pen.at({ x: 48, y: 378, turn: -0.15, scale: 0.36 }, () => pumpkin(pen));
  pen.at({ x: 394, y: 384, turn: 0.15, scale: 0.3 }, () => pumpkin(pen));
}

export const SKINS = { cute, luxury, mystical, minimal, halloween };
