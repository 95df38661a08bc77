// The Buddha in meditation on a lotus throne. The origin is the middle of his head.
import {
  AMBER,
  annulus,
  bead,
  cabochon,
  circle,
  ellipse,
  flame,
  gloss,
  JADE,
  leafWidth,
  PALE_GOLD,
  type Pen,
  RUBY,
  sparkle,
  spread,
  stations,
  swell,
} from '../../kit/index.ts';
import { folds, lineOf, plush, tint } from '../../mascot/index.ts';
import { lotusPetal } from '../../props/blossoms.ts';

const SKIN = '#ffdca8';
const ROBE = '#f7a41e';
const HAIR = '#2c3480';
const INK = '#5a2c20';

function hair(pen: Pen): void {
  const curls = (row: string, count: number) => {
    for (const { x, y } of stations(row, count)) bead(pen, x, y, 9.5, gloss(HAIR, '#080824'));
  };
  // The jewel goes first so that the curls overlap its foot: the top row, at -133 in the middle
  // with beads of 9.5, reaches up to -142.5.
  cabochon(pen, 0, -148, 9, { material: AMBER });
  // Topknot and cap are joined in one path, so they are shaded as one piece.
  plush(
    pen,
    `${ellipse(0, -108, 36, 30)}M-88 -8C-104 -130 104 -130 88 -8Q74 -50 0 -48Q-74 -50 -88 -8Z`,
    HAIR,
  );
  // Rows go from the crown down, so lower curls lie over upper ones. The last row follows the dip
  // of the hairline and hides the cap's edge on the forehead.
  curls('M-16 -128Q0 -138 16 -128', 3);
  curls('M-30 -110Q0 -122 30 -110', 5);
  curls('M-54 -86Q0 -112 54 -86', 8);
  curls('M-74 -64Q0 -104 74 -64', 10);
  curls('M-86 -40C-60 -78 60 -78 86 -40', 12);
  curls('M-88 -16C-72 -60 -20 -50 0 -50S72 -60 88 -16', 13);
}

function head(pen: Pen): void {
  // The ears come before the face, which then covers their inner edges.
  pen.mirrored(0, () => {
    plush(pen, 'M82 -10C108 -24 108 20 100 44C106 82 78 88 78 60Z', SKIN);
    pen.stroke('M94 2Q98 18 92 30M91 48V64', '#d8905c', 3.5, { blur: 0.8 });
  });
  plush(pen, 'M0 -90C60 -90 88 -50 88 2C90 58 50 86 0 86C-50 86 -90 58 -88 2C-88 -50 -60 -90 0 -90Z', SKIN, {
    depth: 0.65,
    lift: 0.07,
    shadow: 10,
  });
  pen.mirrored(0, () => {
    tint(pen, ellipse(54, 42, 17, 10), '#ffa898b0', 7);
    pen.fill(swell('M16 -10Q40 -28 66 -8', leafWidth(2.2)), INK);
    // The curve sags from 12 and 16 to about 22, which makes the eye look lowered and closed.
    // swell turns the line into a tapering shape, so it is filled and not stroked.
    pen.fill(swell('M64 12C50 25 32 25 18 16', leafWidth(3.2)), INK);
    pen.stroke('M22 8Q40 0 60 7', '#e0a070', 2, { blur: 1 });
  });
  pen.stroke('M-8 38Q0 44 8 38', '#d08858', 2.6);
  pen.fill('M-17 54Q-6 55 0 54Q6 55 17 54Q0 71 -17 54Z', '#e8786c');
  pen.fill(swell('M-21 52Q0 65 21 52', leafWidth(1.5)), '#a03c34');
  bead(pen, 0, -22, 4.5, RUBY);
  // The hair comes last because it has to lie over the top of the face.
  hair(pen);
}

function body(pen: Pen): void {
  plush(pen, 'M0 74C56 74 84 92 96 136L112 204H-112L-96 136C-84 92 -56 74 0 74Z', ROBE);
  // The bare chest is painted over the robe, so its outline forms the open collar. The red band
  // then covers the edge between them.
  plush(pen, 'M-36 78H36C34 116 14 138 0 148C-14 138 -34 116 -36 78Z', SKIN);
  pen.mirrored(0, () => pen.part(swell('M42 80C40 120 16 148 -4 158', 8), { material: RUBY, lift: 0.12 }));
  plush(
    pen,
    'M0 190C60 176 146 176 150 222C150 256 60 256 0 254C-60 256 -150 256 -150 222C-146 176 -60 176 0 190Z',
    ROBE,
  );
  folds(pen, 'M-130 216Q-80 244 -20 236M130 216Q80 244 20 236', ROBE);
  pen.mirrored(0, () => {
    // The sleeves follow the lap so that the forearms rest in front of it, and the hands come
    // after the sleeves to cover the cuffs. The second hand lies on the first.
    plush(pen, 'M62 92C100 100 124 170 104 200C90 220 56 220 34 214L38 184C70 180 62 140 62 92Z', ROBE);
    folds(pen, 'M96 150Q96 190 64 200', ROBE);
    pen.wire('M38 184L34 214', 7, { lift: 0.14 });
  });
  plush(pen, 'M-36 192C-20 192 0 202 26 204Q34 212 22 216C0 220 -24 218 -35 212Z', SKIN, { shadow: 3 });
  plush(pen, 'M36 186C22 182 10 190 -22 193Q-31 200 -20 204C0 210 24 210 35 208Z', SKIN, { shadow: 3 });
  pen.stroke('M-21 199Q-6 201 6 199', lineOf(SKIN), 1.2);
}

function throne(pen: Pen): void {
  // Petals go from the outside in, so the middle ones overlap the rest. The outer ones sit higher,
  // lean more and are longer: x 168 lands at (138, 275) with a turn of 0.73, x 20 at (16, 300)
  // almost upright.
  for (const x of [168, 134, 98, 60, 20])
    pen.mirrored(0, () =>
      pen.at({ x: x * 0.82, y: 300 - x * x * 0.0009, turn: x / 230, scale: [0.85, 0.62 + x / 1100] }, () =>
        lotusPetal(pen),
      ),
    );
  pen.wire('M-132 284Q0 318 132 284', 13, { lift: 0.12 });
  // The beads follow nearly the same curve as the wire, both passing y 301 in the middle, so they
  // sit on it.
  for (const { x, y } of stations('M-124 286Q0 317 124 286', 11)) bead(pen, x, y, 4, JADE);
}

function halo(pen: Pen): void {
  pen.fill(circle(0, -16, 146), pen.radial(0, -16, 146, '#fff', '#fffbe0', '#fff0b0', '#ffc850'));
  pen.wire(circle(0, -16, 146), 8, { lift: 0.16, bend: 0.1 });
}

export function buddha(pen: Pen): void {
  halo(pen);
  body(pen);
  head(pen);
  throne(pen);
}

/** Before a ring of golden flames. */
export function radiantBuddha(pen: Pen): void {
  pen.mirrored(0, () => {
    // The turns go from low at the side to just short of straight up, -1.57, so the top flame and
    // its mirror image stand side by side. Lengths grow on the way from about 50 to 73.
    for (const turn of spread(15, 0.85, -1.52))
      pen.at({ y: 40, turn }, () => pen.at({ x: 186 }, () => flame(pen, 58 - turn * 10, 17, { lift: 0.14 })));
  });
  // The disc of 190 and the band from 180 to 204 cover the flames' roots at 186, so they have to
  // come later.
  pen.fill(circle(0, 40, 190), pen.radial(0, 40, 190, '#ffe9a0', '#ffb43c', '#e0501c'));
  pen.around(0, 40, 48, () => pen.fill('M0 0L-5 -180H5Z', '#fff4c070'));
  pen.part(annulus(0, 40, 204, 180), { material: RUBY, lift: 0.08, bend: 0.1 });
  pen.wire(circle(0, 40, 204) + circle(0, 40, 181), 7, { lift: 0.14, bend: 0.1 });
  // Radius 192 is the middle of the red band.
  pen.around(0, 40, 40, () => bead(pen, 0, -192, 5, PALE_GOLD));
  pen.at({ y: 12, scale: 0.94 }, () => buddha(pen));
  sparkle(pen, -140, -96, 34);
}
