// The six dressed animals of the donation themes, which also play in the jar's game.
import {
  AQUAMARINE,
  bead,
  cabochon,
  circle,
  ellipse,
  GOLD,
  gem,
  glass,
  gloss,
  heart,
  hornWidth,
  type Pen,
  roundRect,
  SAPPHIRE,
  SILVER,
  spread,
  star,
  stations,
  swell,
} from '../kit/index.ts';
import {
  candy,
  folds,
  HEADS,
  longEar,
  type Mascot,
  plush,
  pointedEar,
  roundEar,
  TRUNK,
  tail,
  tint,
  whiskers,
} from '../mascot/index.ts';
import { APRICOT, blossom, CHERRY } from '../props/blossoms.ts';
import { bow, furTrim, softStar } from '../props/presents.ts';

/** A pale patch of fur round the mouth. */
const muzzle = (pen: Pen, path: string) =>
  pen.fill(path, pen.linear([0, 20], [0, 110], '#fffaf0', '#fff0dc', '#e8b898'), { blur: 1.6 });

/**
 * The two ears stand at different angles: the mirrored callback gets the side it is drawing, and
 * one side turns by 0.55 where the other turns by 0.1.
 */
export const BUNNY: Mascot = {
  fur: '#fff4f4',
  iris: '#e0509c',
  nose: '#ff8ab0',
  brow: '#e0a0b0',
  pads: '#ffa4c4',
  cloth: '#ffa6cf',
  cuff: '#fffaf6',
  ears: pen => pen.mirrored(0, side => longEar(pen, '#fff4f4', '#ffb0cc', side === 1 ? 0.55 : 0.1)),
  hat: pen => bow(pen, { x: 58, y: -80, turn: 0.5, scale: 0.95 }, '#ff5fa8'),
  back: pen => furTrim(pen, stations(circle(-76, 176, 11), 6), 13),
  // The hem trim is laid first, so the skirt drawn next covers its upper half and only the lower
  // edge of fur shows. Folds and heart come last because they lie on the skirt.
  dress(pen) {
    furTrim(pen, stations('M-76 184Q0 216 76 184', 10), 11);
    plush(pen, 'M-54 136Q0 150 54 136L80 180Q0 210 -80 180Z', '#c4a4ff');
    folds(pen, 'M-32 150L-44 188M0 154V194M32 150L44 188', '#c4a4ff');
    candy(pen, heart(0, 130, 15), '#ff4f98');
  },
  collar: pen => pen.mirrored(0, () => plush(pen, 'M0 92C4 122 44 122 46 88Z', '#fffaf6')),
};

/**
 * Everything here is drawn in layers from back to front, so the order of the calls within each
 * method matters as much as the paths.
 */
export const REINDEER: Mascot = {
  fur: '#d08e54',
  nose: '#f02c38',
  cloth: '#e23b4a',
  cuff: '#fffaf6',
  paws: '#7a4630',
  pads: '#b0765a',
  shoes: '#6a3a2a',
  ears: pen =>
    pen.mirrored(0, () => {
      // The last curve is the main beam and the first two are its branches. The beam passes
      // through about (90, -120) halfway up, close to the first branch's start at (84, -116), and
      // being drawn last it covers both roots. Move the beam and the starts of the other two must
      // follow.
      for (const tine of [
        'M84 -116Q112 -114 128 -134',
        'M92 -138Q74 -150 72 -170',
        'M58 -70Q100 -116 102 -178',
      ])
        tail(pen, tine, 10, '#f4d8a4');
      plush(pen, 'M88 -46C110 -76 146 -70 158 -54C146 -26 116 -14 94 -20Z', '#d08e54');
      plush(pen, 'M104 -38C118 -58 136 -58 144 -52C134 -36 118 -30 104 -38Z', '#ffc4b0', {
        depth: -0.5,
        shadow: 0,
      });
    }),
  markings(pen) {
    muzzle(pen, ellipse(0, 66, 62, 44));
    pen.mirrored(0, () =>
      pen.fill(ellipse(88, -14, 6, 5) + ellipse(78, -34, 5, 4) + circle(96, 4, 3.5), '#fff0dc'),
    );
  },
  snout: pen => candy(pen, ellipse(0, 31, 16, 13), '#f42c38'),
  hat(pen) {
    // The cap bends over to one side and ends near (56, -112). The ring of fur at (56, -116) is
    // the pompom on that tip, so the two have to move together. The brim's fur is drawn after the
    // cap to hide its lower edge.
    plush(
      pen,
      'M-58 -78C-56 -140 -10 -176 30 -160C52 -150 58 -130 56 -112L38 -120C46 -106 54 -92 56 -78Z',
      '#e23b4a',
    );
    furTrim(pen, stations('M-58 -72Q0 -96 58 -72', 8), 14);
    furTrim(pen, stations(circle(56, -116, 7), 6), 10);
  },
  dress(pen) {
    // Hem and front seam go into one list, so they are trimmed in a single pass. The seam runs
    // from y 110 to 190 without a break, and the belt painted next, from about y 150 to 184,
    // covers its middle.
    furTrim(pen, [...stations('M-58 186Q0 210 58 186', 9), ...stations('M0 110V190', 7)], 10);
    pen.part('M-65 150Q0 166 65 150L66 168Q0 184 -66 168Z', { material: gloss('#3a2428'), bevel: 5 });
    pen.wire(roundRect(-13, 156, 26, 21, 4), 5, { lift: 0.12 });
  },
  collar(pen) {
    // The hanging end and its stripes come first, and the wrap round the neck then hides the top
    // of the end. The wrap's lower edge reaches about y 113 in the middle, so the stripes, which
    // begin at y 124, stay clear of it.
    plush(pen, 'M-42 100L-16 106L-22 148L-50 142Z', '#2aa85c');
    pen.stroke('M-44 124l23 5M-46 135l23 5', '#fff8e8', 4);
    plush(pen, 'M-56 80H56C64 124 -64 124 -56 80Z', '#2aa85c');
  },
};

/**
 * The crown stands on its origin: the band lies round y 0 and the points rise to negative y, so a
 * caller places it by its base. The band is drawn after the velvet and the points because it hides
 * the lower edges of both, at y 0 and y 4. The three beads sit just above the tips of the points,
 * at the same x.
 */
export function velvetCrown(pen: Pen): void {
  pen.part('M-44 0C-56 -58 56 -58 44 0Z', { material: gloss('#c81838') });
  pen.part('M-46 4L-60 -46L-28 -22L0 -64L28 -22L60 -46L46 4Z', { bevel: 9, lift: 0.12 });
  for (const [x, y] of [
    [-60, -48],
    [0, -67],
    [60, -48],
  ] as const)
    bead(pen, x, y, 7.5);
  pen.part(roundRect(-50, -6, 100, 17, 8), { lift: 0.14 });
  gem(pen, 0, -22, 9, 12);
  for (const x of [-30, 0, 30]) bead(pen, x, 2, 4.5, SAPPHIRE);
}

export const LION: Mascot = {
  fur: '#ffcb62',
  nose: '#a04830',
  pads: '#f09470',
  cloth: '#fff2d4',
  cuff: '#f0b030',
  trousers: '#34307c',
  // The mane is two rings of one lock, which points straight up from the origin and is repeated
  // round it. The back ring has 15 locks and the front ring 14, about 24 and 26 degrees apart, so
  // the locks do not line up all the way round. A tip 146 from the centre lands about 152 out
  // sideways in the back ring and 139 in the front one, which leaves a dark fringe showing. The
  // ears come last and lie over both rings.
  ears(pen) {
    const lock = 'M-32 -80C-44 -116 -20 -136 8 -146C6 -130 42 -116 32 -80Z';
    pen.at({ y: -6, scale: [1.04, 0.9] }, () =>
      pen.around(0, 0, 15, () => plush(pen, lock, '#c8621e', { profile: 'ridge' })),
    );
    pen.at({ y: -4, scale: [0.95, 0.82] }, () =>
      pen.around(0, 0, 14, () => plush(pen, lock, '#f08c2a', { profile: 'ridge' })),
    );
    pen.mirrored(0, () => roundEar(pen, '#ffcb62', '#ffa488'));
  },
  markings: pen => muzzle(pen, ellipse(0, 60, 44, 32)),
  hat: pen => pen.at({ x: 6, y: -92, turn: 0.1 }, () => velvetCrown(pen)),
  back(pen) {
    const cape = 'M-44 90C-84 120 -100 170 -108 208Q0 228 108 208C100 170 84 120 44 90Z';
    plush(pen, cape, '#c01836');
    furTrim(pen, stations('M-106 206Q0 226 106 206', 15), 10);
  },
  dress(pen) {
    // The sash is a slanting band that would run past the body at both ends, so it is clipped to
    // the trunk. The star and the stone share the centre (0, 140) and lie over the sash.
    pen.clipped(TRUNK, () => plush(pen, swell('M48 92L-62 184', 11), '#2c5ad0'));
    pen.wire('M-62 182Q0 204 62 182', 8, { lift: 0.12 });
    pen.part(star(0, 140, 21, 11, 8), { profile: 'chisel', lift: 0.15 });
    cabochon(pen, 0, 140, 6);
  },
};

export const SPACE_CAT: Mascot = {
  fur: '#c6b6ff',
  head: HEADS.tufted,
  iris: '#22b8e8',
  nose: '#ff8ab8',
  brow: '#7c64d0',
  cloth: '#f0f2ff',
  trousers: '#f0f2ff',
  cuff: '#8c6cf8',
  shoes: '#8c6cf8',
  paws: '#f0f2ff',
  pads: '#ff9cc8',
  // The tinted ellipse is the back of the helmet and has the same measures as the glass in `hat`;
  // change both or neither. The ears are drawn at nine tenths of their size inside it.
  ears(pen) {
    pen.fill(ellipse(0, -22, 146, 134), pen.radial(0, -22, 150, '#5a3cc0a0', '#4a30b080', '#7c8cf8a0'));
    pen.at({ scale: 0.9 }, () => pen.mirrored(0, () => pointedEar(pen, '#c6b6ff', '#ffb4dc')));
  },
  markings(pen) {
    muzzle(pen, ellipse(0, 66, 46, 36));
    pen.at({ y: -52 }, () => candy(pen, softStar(17), '#ffe066'));
  },
  snout: pen => whiskers(pen, '#fff'),
  hat(pen) {
    // The aerial is drawn before the glass. Its foot at (70, -136) lies a little inside the
    // helmet's outline, which is at about y -140 there, so the glass covers the joint.
    pen.wire('M70 -136L88 -170', 5, { material: SILVER });
    pen.at({ x: 92, y: -178, turn: 0.4 }, () => candy(pen, softStar(19), '#ffd84a'));
    glass(pen, ellipse(0, -22, 146, 134), {
      band: 11,
      highlights: ['M-122 -50Q-106 -116 -44 -136', 'M128 0Q122 44 92 68'],
    });
    pen.wire('M-72 94Q0 124 72 94', 15, { material: gloss('#8c6cf8') });
    pen.mirrored(0, () => cabochon(pen, 144, -8, 13, { material: AQUAMARINE, setting: SILVER }));
  },
  back: pen => tail(pen, 'M-40 186C-110 200 -130 170 -116 130', 13, '#c6b6ff'),
  dress(pen) {
    pen.part(roundRect(-30, 130, 60, 36, 9), { material: gloss('#40349c'), bevel: 6 });
    // `index * 17 - 17` gives x -17, 0 and 17, which centres three lights on the panel. A fourth
    // colour would need a new offset.
    for (const [index, colour] of ['#ff6aa8', '#ffe066', '#58e8f0'].entries())
      bead(pen, index * 17 - 17, 148, 6, gloss(colour));
    pen.wire('M-62 178Q0 196 62 178', 9, { material: gloss('#8c6cf8') });
  },
};

export const SHIBA: Mascot = {
  fur: '#f4a850',
  head: HEADS.tufted,
  nose: '#40202a',
  brow: null,
  cloth: '#ff9cbc',
  sleeve: 25,
  cuff: '#fff4f4',
  paws: '#fff2e0',
  shoes: '#fff2e0',
  pads: '#f8909c',
  ears: pen => pen.mirrored(0, () => pointedEar(pen, '#f4a850', '#fff0dc')),
  markings(pen) {
    muzzle(pen, 'M-140 30C-90 20 -60 50 -30 34Q-12 14 0 14Q12 14 30 34C60 50 90 20 140 30V110H-140Z');
    pen.mirrored(0, () => pen.fill(ellipse(40, -30, 14, 9), '#fff6e4', { blur: 1 }));
  },
  hat(pen) {
    blossom(pen, { x: -44, y: -92, scale: 0.42, turn: 1 }, CHERRY);
    blossom(pen, { x: -80, y: -66, scale: 0.68 }, CHERRY);
  },
  back: pen => tail(pen, 'M-40 186C-130 200 -136 120 -96 126C-80 130 -80 150 -94 156', 18, '#f4a850'),
  dress(pen) {
    plush(pen, 'M-58 140H58L68 204Q0 218 -68 204Z', '#ff9cbc');
    // The x position also serves as the angle, which turns each flower differently. Spreading
    // `CHERRY` into a new object changes the colour here without touching the shared blossom.
    for (const x of [-46, -10, 40])
      blossom(pen, { x, y: 190, scale: 0.24, turn: x }, { ...CHERRY, colour: '#ffffff' });
    pen.mirrored(0, () => plush(pen, swell('M36 86L-6 140', 7), '#fff4f4'));
    // The sash starts at y 136 and the lapels end at y 140, so it must follow them to hide their
    // ends. Cord and bow share y 152, the middle line of the sash.
    plush(pen, roundRect(-64, 136, 128, 32, 9), '#b8245c');
    pen.wire('M-62 152H62', 4, { lift: 0.15 });
    bow(pen, { y: 152, scale: 0.45 }, '#ffd060');
  },
};

export const PIGLET: Mascot = {
  fur: '#ffc2c0',
  cloth: '#e02820',
  sleeve: 22,
  cuff: '#ffc838',
  trousers: '#fff0c8',
  shoes: '#b01818',
  pads: '#f48890',
  brow: '#c86868',
  snout(pen) {
    plush(pen, ellipse(0, 30, 25, 17), '#ff9ca4', { shadow: 4 });
    pen.mirrored(0, () => tint(pen, ellipse(9, 30, 4, 6.5), '#b84058'));
  },
  hat(pen) {
    // The ears are drawn here and not in an `ears` method, just before the bands of the headdress,
    // which then lap over their inner edges.
    pen.mirrored(0, () => plush(pen, 'M78 -62C100 -92 136 -84 146 -34C128 -24 98 -28 78 -62Z', '#ffb0b0'));
    // Four bands, from the top down, with `rise` at 42, 28, 14 and 0. The remainder by 28 is 14,
    // 0, 14, 0, so the colours alternate yellow, red, yellow, red; another count or height upsets
    // that test. The factor 1.25 lifts the inner ends faster than the outer ones: the lowest band
    // climbs 12 and the highest 22.5. Each half runs 14 past the centre line, so the mirrored
    // halves cross.
    for (const rise of spread(4, 42, 0))
      pen.mirrored(0, () =>
        plush(
          pen,
          swell(`M94 ${-50 - rise}Q50 ${-78 - rise} -14 ${-62 - rise * 1.25}`, hornWidth(12, 8)),
          rise % 28 ? '#ffc838' : '#e02820',
        ),
      );
    blossom(pen, { y: -72, scale: 0.48 }, APRICOT);
  },
  back: pen => tail(pen, 'M-56 176C-104 186 -106 146 -88 150C-74 156 -92 184 -118 164', 6, '#ffb0b0'),
  dress(pen) {
    const panel = 'M-56 140H56L60 208Q0 222 -60 208Z';
    plush(pen, panel, '#e02820');
    pen.wire('M-60 206Q0 220 60 206M0 100Q22 122 48 120', 4.5, { lift: 0.15, shadow: 2 });
    pen.wire(circle(0, 166, 25), 3.5, { lift: 0.15, shadow: 2 });
    blossom(pen, { y: 166, scale: 0.4 }, APRICOT);
    // The buttons follow the wire that crosses the chest: x 14 gives y 111.9 and x 30 gives y
    // 118.6, both on that curve. Reshape the curve and this slope has to change too.
    for (const x of [14, 30]) bead(pen, x, 106 + x * 0.42, 4.5, GOLD);
  },
};
