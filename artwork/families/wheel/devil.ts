/*
 * Draws a horned, red and copper skin with leather wings and flames, in the same four drawings
 * that the wheel expects. The horn and the mask are drawn round their own origins, and both the
 * face frame and the result frame place them at smaller scales, so a change to either shows in
 * both. Within each drawing later calls cover earlier ones: flames and wings lie at the back, then
 * the ring or plate, then horns, mask and stones.
 */
import { SKIN_GEOMETRY } from '../../../app/common/wheel/geometry.ts';
import {
  AMBER,
  type Box,
  COPPER,
  circle,
  ellipse,
  FIRE,
  flame,
  gem,
  gloss,
  hornWidth,
  leaf,
  material,
  OBSIDIAN,
  type Pen,
  plate,
  RUBY,
  ring,
  scroll,
  spread,
  stations,
  swell,
  WINE,
} from '../../kit/index.ts';
import { leatherWing } from '../../motifs/night.ts';
import { cartouche, grown } from '../../motifs/regalia.ts';
import { blaze } from '../../motifs/serpent-dragon.ts';
import type { WheelSkin } from './skin.ts';

const { faceRadius, photoRadius } = SKIN_GEOMETRY;
const LEATHER = { skin: material('#14000a #3c0414 #6c0a20 #9c1430 #d83c48 #ffa080', 'matte'), bones: COPPER };
/**
 * Spread into the options of many parts. Keys written after the spread win, so the pointer can
 * raise lift to 0.2 without touching the other copper parts.
 */
const COPPER_WORK = { material: COPPER, lift: 0.1 };
const RED_STONE = { material: RUBY, setting: COPPER };

/** The right horn, 110 high above its root at the origin. */
function horn(pen: Pen): void {
  const curve = 'M0 0C56 -10 76 -56 44 -110';
  const width = hornWidth(20, 0.5);
  pen.part(swell(curve, width), { material: OBSIDIAN, lift: 0.16 });
  // The bands ask the same width function as the horn, so they fit its taper: the half width falls
  // from about 18.8 at share 0.12 to about 8.2 at 0.68. Each station's turn lays the band across
  // the curve, and the control point at -7 bows it towards the root.
  for (const place of stations(curve, 6, 0.12, 0.68)) {
    const half = width(place.share);
    pen.at(place, () => pen.wire(`M0 ${-half}Q-7 0 0 ${half}`, 3.6, { ...COPPER_WORK, shadow: 1.5 }));
  }
}

/** A grinning mask, 100 wide round the origin. */
function mask(pen: Pen): void {
  // Painted before the face, which covers the inner ends of these points.
  pen.mirrored(0, () => pen.part('M30 -14L66 -30L42 14Z', { ...COPPER_WORK, profile: 'ridge' }));
  pen.part('M0 -42C34 -42 46 -20 42 4C38 28 16 38 0 56C-16 38 -38 28 -42 4C-46 -20 -34 -42 0 -42Z', {
    material: gloss('#c41830'),
    depth: 0.7,
  });
  pen.fill('M-27 14Q0 28 27 14Q18 38 0 39Q-18 38 -27 14Z', '#28020a');
  pen.mirrored(0, () => {
    pen.fill('M7 1L33 -13Q32 10 7 1Z', '#ffe45c');
    pen.fill(ellipse(21, -2, 2, 5), '#300');
    pen.at({ x: 3, y: -1, turn: -0.45 }, () => leaf(pen, 42, 5, COPPER_WORK));
    // The roots follow the upper edge of the mouth, which dips to y = 21 at the middle: (14 + 2 *
    // 28 + 14) / 4. Moving the mouth means moving these teeth too.
    pen.fill('M11 19L16 32L21 16ZM0 21L5 27L10 20Z', '#fff4e4');
  });
  gem(pen, 0, -26, 6, 10, { material: AMBER, setting: COPPER, sides: 4 });
}

function frame(pen: Pen): void {
  pen.mirrored(0, () => {
    for (const [turn, size] of [
      [1.75, 62],
      [2, 88],
      [2.25, 104],
      [2.52, 66],
    ] as const) {
      // The outer turn swings the flame round the centre of the face, and the inner one tilts it
      // where it stands. A turn of 1.75 puts its root near (197, 36), just below the right-hand
      // side; 2.52 puts it near (116, 163).
      pen.at({ turn }, () => pen.at({ y: -200, turn: -0.55 }, () => blaze(pen, size)));
    }
    leatherWing(pen, {
      ...LEATHER,
      shoulder: [130, -130],
      wrist: [184, -256],
      tips: [
        [278, -196],
        [280, -96],
        [268, 0],
        [208, 20],
      ],
      half: 6,
    });
  });
  // An even number of spikes lets long obsidian and short copper ones alternate all the way round,
  // with no two alike where the circle closes.
  pen.around(0, 0, 28, index =>
    pen.part(`M206 -11L${index % 2 ? 230 : 242} 0L206 11Z`, {
      material: index % 2 ? COPPER : OBSIDIAN,
      profile: 'chisel',
      lift: 0.16,
    }),
  );
  pen.stroke(circle(0, 0, faceRadius), '#ff401870', 8, { blur: 4 });
  ring(pen, {
    x: 0,
    y: 0,
    inner: faceRadius - 1,
    outer: faceRadius + 35,
    metal: COPPER,
    enamel: WINE,
    stones: [RUBY, AMBER],
    studs: 16,
  });
  pen.mirrored(0, () => {
    pen.at({ x: 36, y: -212, turn: 0.25 }, () => scroll(pen, 190, 5.5, COPPER_WORK));
    pen.at({ x: 24, y: -222, turn: 0.1, scale: 0.78 }, () => horn(pen));
    // The negative vertical scale turns the scroll over for the lower half of the ring.
    pen.at({ x: 10, y: 206, turn: -0.38, scale: [1, -1] }, () => scroll(pen, 190, 5.5, COPPER_WORK));
    gem(pen, faceRadius + 20, 0, 11, 17, RED_STONE);
  });
  pen.at({ y: -228, scale: 0.94 }, () => mask(pen));
  gem(pen, 0, 212, 19, 24, { ...RED_STONE, sides: 6 });
}

function pointer(pen: Pen): void {
  pen.wire('M0 -6V-92', 6, { ...COPPER_WORK, lift: 0.2, shadow: 1.5 });
  pen.mirrored(0, () =>
    pen.part(swell('M0 -62C12 -64 8 -78 9 -92', hornWidth(2.8)), { ...COPPER_WORK, lift: 0.2, shadow: 1 }),
  );
  pen.part('M0 -121Q3 -104 9.5 -92L0 -96L-9.5 -92Q-3 -104 0 -121Z', {
    material: FIRE,
    profile: 'chisel',
    lift: 0.3,
    shadow: 1.5,
  });
  // Sits on the point where the two barbs leave the shaft and hides the joint.
  gem(pen, 0, -62, 4, 6, { ...RED_STONE, sides: 4 });
}

function medallion(pen: Pen): void {
  pen.around(0, 0, 12, () =>
    pen.at({ x: 22, turn: 0.5 }, () => flame(pen, 20, 5.5, { ...COPPER_WORK, shadow: 1 })),
  );
  plate(pen, circle(0, 0, photoRadius + 3), WINE, 6, COPPER);
  gem(pen, 0, 0, 17, 17, { ...RED_STONE, sides: 10 });
}

function result(pen: Pen, text: Box): void {
  const face = grown(text, 10, 11);
  const end = face.width / 2;
  pen.mirrored(0, () => {
    // Runs from the outside inwards, so inner flames overlap outer ones. With end at 150 they
    // stand at 130, 110, 90 and 70, with sizes 58, 44, 58 and 44.
    for (const [index, x] of spread(4, end - 20, 70).entries())
      pen.at({ x, y: face.y + 8, turn: 0.25 }, () => blaze(pen, index % 2 ? 44 : 58));
    leatherWing(pen, {
      ...LEATHER,
      shoulder: [end, 14],
      wrist: [end + 42, -68],
      tips: [
        [end + 128, -34],
        [end + 112, 26],
        [end + 64, 56],
      ],
      half: 4.5,
    });
    pen.at({ x: 14, y: 48, turn: 0.12 }, () => scroll(pen, 190, 4.5, COPPER_WORK));
    for (const x of spread(3, 126, end - 12))
      pen.part(`M${x - 9} 36L${x} 60L${x + 9} 36Z`, { ...COPPER_WORK, profile: 'chisel' });
  });
  plate(pen, cartouche(face, 26), material('#060002 #160208 #28040e #400818 #701428 #ff9a90'), 9, COPPER);
  pen.mirrored(0, () => {
    gem(pen, end + 24, 0, 9, 13, RED_STONE);
    // Follows the plate but precedes the mask, so that the horns rise from behind the head.
    pen.at({ x: 14, y: -60, turn: 0.2, scale: 0.42 }, () => horn(pen));
  });
  pen.at({ y: -60, scale: 0.56 }, () => mask(pen));
  gem(pen, 0, 50, 12, 16, { ...RED_STONE, sides: 6 });
}

export const DEVIL: WheelSkin = { frame, pointer, medallion, result, sparkleColour: '#ff7a40' };
