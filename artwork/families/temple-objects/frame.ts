// The roof, corners and medals of the temple's boards, and the cloud that a new title rises on.
import {
  alongBothEdges,
  BRONZE,
  bead,
  cabochon,
  circle,
  FIRE,
  flame,
  GOLD,
  hornWidth,
  JADE,
  type Material,
  material,
  mix,
  PALE_GOLD,
  type Pen,
  type Point,
  polygon,
  polyline,
  RUBY,
  roundRect,
  SAPPHIRE,
  SILVER,
  scroll,
  seeded,
  spread,
  stations,
  swell,
} from '../../kit/index.ts';
import { carvedLotus } from '../../motifs/flowers.ts';
import { RANK_LIVERIES } from '../../motifs/livery.ts';
import { dragonBody, dragonHead, flamingPearl } from '../../motifs/serpent-dragon.ts';
import { LACQUER, woodenFish } from '../../props/instruments.ts';
import { goldCloud } from '../../props/temple-clouds.ts';

/**
 * The size in the roof's own units. It sets the saved picture and also centres the roof over the
 * bell in the offerings.
 */
export const ROOF = { width: 900, height: 234 };
const TILE = material('#3a0c02 #782408 #b84614 #e8742c #ffb068 #fff0d8', 'gloss');

/** A place on the roof: `across` runs from -1 to 1, `down` from the ridge to the eaves. */
function onRoof(across: number, down: number): Point {
  // Half the width grows from 286 at the ridge to 402 at the eaves. `down` must not be negative,
  // because a negative number to the power 1.9 is NaN.
  const half = 286 + 116 * down ** 1.9;
  // The high power keeps the eaves nearly level and lifts only the corners. At the eaves, `across`
  // 0.5 rises 0.3 and `across` 1 rises 40, to y 150.
  return [across * half, mix(92, 190, down) - 40 * Math.abs(across) ** 7 * down ** 2];
}

const eaves = (drop: number): Point[] =>
  spread(80, -1, 1)
    .map(across => onRoof(across, 1))
    .map(([x, y]) => [x, y + drop]);

function tiles(pen: Pen): void {
  // A fixed seed gives the tiles the same uneven shades on each drawing, also when the roof is
  // reused over the bell.
  const chance = seeded(5);
  const hip = (side: number) => spread(12).map(down => onRoof(side, down));
  // The outline runs down the left hip, along the eaves and back up the right one, hence the
  // `reverse`. Without it the shape would cross itself.
  pen.fill(polygon([...hip(-1), ...eaves(0), ...hip(1).reverse()]), '#4a1204');
  // Rows go from the eaves up, so a higher row is painted over the one below. The last row, at
  // 1/6, reaches up to 0.037 after taking off 0.13, which keeps `onRoof` clear of negative input.
  for (const down of spread(6, 1, 1 / 6))
    for (const across of spread(39, -0.975, 0.975)) {
      const tile = polyline([onRoof(across, down - 0.13), onRoof(across, down - 0.03)]);
      pen.wire(tile, 12 + down * 4, {
        material: TILE,
        lift: chance.between(-0.08, 0.04) + down * 0.06,
        shadow: 3,
      });
    }
  // Uses the same spread as the tiles, so that a stone ends each column.
  for (const across of spread(39, -0.975, 0.975))
    cabochon(pen, ...onRoof(across, 1), 5.4, { material: JADE });
}

function hipAndBlade(pen: Pen): void {
  // Follows the hip that `onRoof` gives, from about (286, 92) to (402, 150), before curling up.
  // Reshape the roof and this path has to be redrawn.
  const blade = 'M286 90C310 126 360 160 402 152C436 144 442 104 424 88C410 78 396 92 406 102';
  for (const { x, y, turn } of stations(blade, 7, 0.08, 0.5))
    pen.at({ x, y, turn: turn - 1.5 }, () => flame(pen, 26, 6, { lift: 0.12 }));
  pen.part(swell(blade, hornWidth(11, 4.5)), { lift: 0.12 });
  bead(pen, 406, 102, 7, RUBY);
}

function ridgeDragon(pen: Pen): void {
  // Coordinates inside are nearly four times the roof's: the body starts at 1110, or 289 on the
  // roof, and the head sits at 350, or 91.
  pen.at({ scale: 0.26 }, () => {
    dragonBody(
      pen,
      'M1110 170C1040 330 950 320 900 230S760 130 720 230S560 330 530 230S440 130 370 170',
      38,
      RANK_LIVERIES[1],
    );
    pen.at({ x: 350, y: 170, scale: 1.05 }, () => dragonHead(pen, RANK_LIVERIES[1]));
  });
}

export function roof(pen: Pen): void {
  // Moves x 0 to the middle of the roof, which the mirrored parts depend on.
  pen.at({ x: ROOF.width / 2 }, () => {
    pen.part(roundRect(-372, 176, 744, 48, 8), { material: LACQUER, bevel: 6, lift: -0.06 });
    pen.wire('M-370 224H370', 7, { lift: 0.12, shadow: 1 });
    pen.mirrored(0, () => {
      for (const x of spread(7, 26, 330)) goldCloud(pen, { x, y: 211, scale: 0.19 });
    });
    pen.wire(polyline(eaves(5)), 10, { material: LACQUER });
    tiles(pen);
    pen.mirrored(0, () => {
      ridgeDragon(pen);
      hipAndBlade(pen);
    });
    // The ridge beam covers the top of the tiles at y 92, so it comes after them.
    pen.part(roundRect(-296, 80, 592, 18, 6), { material: LACQUER, shadow: 6 });
    pen.wire('M-294 80H294M-294 98H294', 5, { lift: 0.14, shadow: 2 });
    for (const x of spread(25, -280, 280)) bead(pen, x, 89, 3.4, PALE_GOLD);
    pen.at({ y: 54 }, () => flamingPearl(pen, 19, FIRE, RUBY));
    pen.wire(circle(0, 54, 19), 5, { lift: 0.15 });
    pen.at({ y: 96, scale: 0.3 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
  });
}

/** The top-left one: a key fret along both edges, with a lotus that points inward. */
export function fretCorner(pen: Pen): void {
  alongBothEdges(pen, () => {
    pen.at({ x: 150, y: 22, turn: 0.3 }, () => scroll(pen, 150, 6.5));
    pen.wire('M14 14H170V62H126V38H148', 13, { lift: 0.12, bend: 0.1 });
    pen.wire('M14 38H102V62', 10, { material: PALE_GOLD, bend: 0.1 });
  });
  // A turn of 135 degrees takes an upright lotus to face down and right, away from the corner.
  pen.at({ x: 46, y: 46, turn: Math.PI * 0.75, scale: 0.55 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
  cabochon(pen, 32, 32, 17);
}

export interface Medal {
  metal: Material;
  ribbon: Material;
  /** The petals round the disc, and how far they reach. */
  petals: number;
  /**
   * Measured from the centre of the medal, so a petal shows only as far as it passes the disc and
   * its rim.
   */
  reach: number;
}

/**
 * The keys become part of the file names, and `satisfies` checks the entries without losing those
 * keys.
 */
export const MEDALS = {
  vang: { metal: GOLD, ribbon: RUBY, petals: 16, reach: 172 },
  bac: { metal: SILVER, ribbon: SAPPHIRE, petals: 8, reach: 160 },
  dong: { metal: BRONZE, ribbon: JADE, petals: 0, reach: 0 },
} as const satisfies Record<string, Medal>;

export function medal(pen: Pen, { metal, ribbon, petals, reach }: Medal): void {
  const cast = { material: metal, lift: 0.12 };
  pen.mirrored(0, () => {
    const tail = 'M10 90L76 70L126 186L84 176L62 214Z';
    pen.part(tail, { material: ribbon, bevel: 12, lift: 0.12 });
    pen.wire(tail, 5, cast);
  });
  // Petal widths add up to 880 for any count: 16 petals are 55 wide and 8 are 110. With 0 petals
  // this is Infinity, which does no harm as long as `around` makes no calls for a count of 0.
  const half = 440 / petals;
  pen.around(0, 0, petals, () =>
    pen.part(`M${-half} -100Q${-half} ${30 - reach} 0 ${-reach}Q${half} ${30 - reach} ${half} -100Z`, {
      ...cast,
      profile: 'ridge',
    }),
  );
  // Hides the petal roots, which start at 100, inside the disc's radius of 118.
  pen.part(circle(0, 0, 118), { material: ribbon, bevel: 30, depth: -0.4, lift: -0.12 });
  pen.wire(circle(0, 0, 118), 20, { ...cast, bend: 0.1 });
  pen.around(0, 0, 28, () => bead(pen, 0, -118, 5, metal));
  pen.at({ y: 12, scale: 0.66 }, () => woodenFish(pen, { ...metal, finish: 'gloss' }, metal));
}
