// The wooden fish, its mallet and the bell.
import {
  bead,
  cabochon,
  circle,
  ellipse,
  GOLD,
  gloss,
  hornWidth,
  type Material,
  material,
  type Pen,
  roundRect,
  spread,
  stations,
  swell,
  WINE,
} from '../kit/index.ts';
import { carvedLotus } from '../motifs/flowers.ts';
import { tassel } from './presents.ts';

/**
 * Draws a carved wooden fish, a cushion, a mallet and a bell, with shared materials whose six
 * colours run from dark to light. Broad shapes go down first; trim, studs and stones then cover
 * joints and inner ends. Mirrored halves keep the two sides alike, and curved rows get their
 * height from the square of x, so ornaments follow the rounded forms. The four props are
 * independent, so a caller can place them separately.
 */
export const LACQUER = material('#2a0404 #5c0c08 #981a0e #cc3418 #f07a44 #fff0dc', 'gloss');
export const WOOD = material('#2c1004 #5e2a0c #96501c #c8843a #eebc74 #fff4dc', 'gloss');
const OLD_BRONZE = material('#1c0e02 #57340c #9a6a20 #d6a648 #f8e09c #ffffff');

/**
 * Serves both as the solid body and as the clip for its scales, so the two edges must stay the
 * same.
 */
const FISH_BODY =
  'M0 -86C84 -86 132 -34 132 22C132 82 76 108 0 108C-76 108 -132 82 -132 22C-132 -34 -84 -86 0 -86Z';

/** Two carved fish that hold a pearl between them make the handle. */
function fishHandle(pen: Pen, wood: Material, trim: Material): void {
  pen.mirrored(0, () => {
    for (const { x, y, turn } of stations('M96 -56C104 -108 70 -142 26 -136', 6, 0.1, 0.85))
      pen.at({ x, y, turn }, () =>
        pen.part('M-12 -4Q-14 14 -20 20Q4 16 12 -4Z', { material: trim, lift: 0.1, shadow: 2 }),
      );
    // Drawn after the fins, so the fish's back hides the roots of its fins.
    pen.part(swell('M74 -40C104 -100 62 -134 12 -118', hornWidth(22, 17)), { material: wood, lift: 0.04 });
    pen.wire('M52 -134Q62 -118 48 -104M70 -122Q76 -106 60 -94M86 -102Q84 -86 66 -82', 3.5, {
      material: trim,
      lift: 0.14,
      shadow: 1,
    });
    cabochon(pen, 34, -123, 4.5, { material: WINE, setting: trim });
  });
  // Comes after both halves because it has to cover the two snouts, which stop 12 from the middle.
  bead(pen, 0, -116, 18, trim);
}

/** 264 wide, from -150 to 108. */
export function woodenFish(pen: Pen, wood = LACQUER, trim = GOLD): void {
  const carving = { material: trim, lift: 0.14, shadow: 2 };
  fishHandle(pen, wood, trim);
  pen.part(FISH_BODY, { material: wood, lift: 0.04, depth: 0.85, shadow: 8 });
  pen.clipped(FISH_BODY, () => {
    // Rows hold 7, 8 and 9 scales about 26 apart, the width of one scale, so they just touch.
    // Adding one per row also shifts them by half a scale. The x * x term bends a row downward at
    // its ends, by about 10 at x = 78.
    for (let row = 0; row < 3; row++)
      for (const x of spread(7 + row, -78 - row * 14, 78 + row * 14)) {
        const place = { x, y: -74 + row * 17 + (x * x) / 620, turn: x / 330 };
        pen.at(place, () => pen.wire('M-13 -3C-11 14 11 14 13 -3', 3.6, carving));
      }
  });
  const mouth = 'M-104 42Q0 70 104 42Q0 98 -104 42Z';
  pen.fill(mouth, '#1c0402');
  pen.wire(mouth, 5, carving);
  pen.mirrored(0, () => {
    // A ring of radius 12 under a dark disc of 7.5 leaves a rim of 4.5 round the holes that end
    // the mouth.
    pen.part(circle(104, 40, 12), { ...carving, bevel: 4 });
    pen.fill(circle(104, 40, 7.5), '#1c0402');
  });
  pen.at({ y: 36, scale: 0.44 }, () => carvedLotus(pen, trim, trim));
}

/** A tasselled cushion whose top is the origin. */
export function cushion(pen: Pen, colour = '#f4b024'): void {
  const shape = 'M-150 -6Q0 -44 150 -6Q176 18 152 44Q0 78 -152 44Q-176 18 -150 -6Z';
  pen.part(shape, { material: gloss(colour, '#701808'), depth: 0.7 });
  pen.wire('M-162 20Q0 62 162 20', 7, { material: LACQUER, lift: 0.08 });
  // The beads use the same curve as the piping; change both together or they will drift off it.
  for (const { x, y } of stations('M-162 20Q0 62 162 20', 17)) bead(pen, x, y, 3.4, GOLD);
  pen.mirrored(0, () => tassel(pen, 164, 24, 48));
}

/** Its head is the origin; the grip ends 250 to the right. */
export function mallet(pen: Pen): void {
  pen.part(swell('M10 0H240', hornWidth(8, 11)), { material: WOOD, lift: 0.06 });
  pen.part(roundRect(168, -13, 72, 26, 8), { material: LACQUER, lift: 0.06 });
  for (const x of [40, 166, 236]) pen.part(roundRect(x - 5, -15, 10, 30, 4), { lift: 0.12 });
  bead(pen, 246, 0, 11, GOLD);
  // The head follows the shaft and the ring at x = 40, hiding the shaft's start and the ring's
  // inner half.
  pen.part(ellipse(0, 0, 40, 33), { material: WOOD, lift: 0.14 });
  pen.wire('M-9 -31Q-19 0 -9 31M11 -31Q1 0 11 31', 5, { material: LACQUER, lift: 0.1, shadow: 1.5 });
}

/** 220 wide, from -170 to 130. */
export function templeBell(pen: Pen): void {
  const cast = { material: OLD_BRONZE, lift: 0.14, shadow: 3 };
  pen.mirrored(0, () => pen.wire('M0 -128C-2 -176 52 -172 40 -136Q34 -120 46 -110', 17, { lift: 0.1 }));
  pen.part(
    'M0 -122C66 -122 82 -90 84 -30C86 40 88 74 106 110Q0 138 -106 110C-88 74 -86 40 -84 -30C-82 -90 -66 -122 0 -122Z',
    { ...cast, lift: 0.1, depth: 0.7 },
  );
  pen.wire('M-74 -80Q0 -64 74 -80M-84 14Q0 34 84 14M-87 46Q0 66 87 46M-14 -70V22M14 -70V22', 6, cast);
  pen.mirrored(0, () => {
    // Outer studs sit higher, by 5.6 at x = 67, in step with the curved band above them.
    for (const x of [32, 50, 67]) for (const y of [-50, -28, -6]) bead(pen, x, y - x / 12, 6, GOLD);
  });
  // The petals drop and tilt along the rim: those at x = 80 or -80 stand 8 higher than the middle
  // one and lean by 0.19.
  for (const x of spread(9, -80, 80))
    pen.at({ x, y: 114 - (x * x) / 800, turn: -x / 420 }, () =>
      pen.part('M-12 0C-15 -20 -6 -28 0 -36C6 -28 15 -20 12 0Z', { lift: 0.1, shadow: 2 }),
    );
  pen.wire('M-104 110Q0 138 104 110', 15, { lift: 0.12 });
  // The petals reach inward to 9 from the centre, so the stone of radius 10 covers their inner
  // ends.
  pen.around(0, 40, 10, () => pen.part(ellipse(0, -19, 7, 10), { lift: 0.14, shadow: 2 }));
  cabochon(pen, 0, 40, 10);
}
