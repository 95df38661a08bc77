/*
 * Draws an ivory and gold winged skin as four drawings and a sparkle colour, gathered in one
 * exported object. Each function paints from back to front round its own origin, so the order of
 * calls decides what covers what. Feather rows come from one helper that scales with length, and
 * paired ornaments are drawn on the right and repeated by mirroring about x = 0. The result frame
 * also takes a text box, and its side parts move with the width of that box.
 */
import { SKIN_GEOMETRY } from '../../../app/common/wheel/geometry.ts';
import {
  AQUAMARINE,
  type Box,
  bead,
  circle,
  type FeatherRow,
  GOLD,
  gem,
  IVORY,
  leaf,
  material,
  matte,
  PEARL,
  type Pen,
  plate,
  ring,
  SAPPHIRE,
  scroll,
  spread,
  star,
  wing,
} from '../../kit/index.ts';
import { puffyCloud } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { beading, cartouche, grown, halo, lily, palmette } from '../../motifs/regalia.ts';
import type { WheelSkin } from './skin.ts';

const { faceRadius, photoRadius } = SKIN_GEOMETRY;
const LIVERY: Livery = { metal: GOLD, pale: IVORY, jewel: AQUAMARINE, accent: PEARL };
const CLOUD = matte('#fffaf0', '#c09868');
const SOFT_SHADOW = '#5a341490';

/**
 * Three rows with the same number of feathers, each row shorter and narrower than the one before.
 * A length of 108 gives 54 to 108 with a half width of 14.4, then about 41 to 73, then about 24 to
 * 39.
 */
const plumage = (length: number, count: number): FeatherRow[] => [
  {
    count,
    lengths: [length * 0.5, length],
    half: length / 7.5,
    material: GOLD,
    inlay: IVORY,
    lift: 0.14,
    shadow: 3,
  },
  {
    count,
    lengths: [length * 0.38, length * 0.68],
    half: length / 9.5,
    material: IVORY,
    lift: 0.12,
    shadow: 3,
  },
  {
    count,
    lengths: [length * 0.22, length * 0.36],
    half: length / 13,
    material: IVORY,
    lift: 0.16,
    shadow: 2,
  },
];

function frame(pen: Pen): void {
  pen.shadowColour = SOFT_SHADOW;
  pen.mirrored(0, () => {
    wing(pen, {
      bone: 'M176 96C226 20 132 -90 190 -180',
      rows: plumage(108, 15),
      fan: [0.95, -1],
      arm: { half: 9 },
    });
    pen.at({ x: 40, y: -232, turn: 0.32 }, () => scroll(pen, 220, 6));
  });
  // Clears the face of wings and scrolls that reach into it. This must come before the ring, whose
  // band starts at faceRadius - 1 and would lose its inner part; drawn afterwards, the band covers
  // the cut.
  pen.fill(circle(0, 0, faceRadius + 10), '#000', { mode: 'destination-out' });
  beading(pen, 0, 0, faceRadius + 38, 5, PEARL);
  pen.stroke(circle(0, 0, faceRadius), '#6a401860', 8, { blur: 3 });
  ring(pen, {
    x: 0,
    y: 0,
    inner: faceRadius - 1,
    outer: faceRadius + 35,
    enamel: IVORY,
    stones: [AQUAMARINE, PEARL],
    studs: 16,
  });
  pen.mirrored(0, () => {
    wing(pen, {
      bone: 'M8 -208C24 -222 34 -236 58 -244',
      rows: plumage(56, 7),
      fan: [0.45, -0.35],
      arm: null,
    });
    pen.at({ x: 204, y: 170, scale: 0.76 }, () => puffyCloud(pen, CLOUD));
    pen.at({ x: 136, y: 208, scale: 0.66 }, () => puffyCloud(pen, CLOUD));
    pen.at({ x: 14, y: 226, turn: 0.06 }, () => scroll(pen, 130, 4.5));
    pen.part(star(236, 152, 19, 8), { profile: 'chisel', lift: 0.18 });
    gem(pen, faceRadius + 20, 0, 11, 15, { material: AQUAMARINE });
  });
  pen.at({ y: -280 }, () => halo(pen, 50));
  pen.at({ y: -214, scale: 0.5 }, () => lily(pen, {}));
  gem(pen, 0, -210, 17, 22, { material: AQUAMARINE });
  pen.at({ y: 208 }, () => palmette(pen, 36, LIVERY));
}

function pointer(pen: Pen): void {
  pen.part('M0 -120L9.5 -92L4 -84L7 -4H-7L-4 -84L-9.5 -92Z', { profile: 'chisel', lift: 0.04, shadow: 1.5 });
  pen.stroke('M0 -120L9.5 -92L4 -84L7 -4H-7L-4 -84L-9.5 -92Z', '#6a3808', 0.9);
  pen.mirrored(0, () => {
    for (const y of [-62, -54, -46])
      pen.at({ x: 1, y, turn: -1 }, () => leaf(pen, 17, 3.6, { material: IVORY, lift: 0.1, shadow: 1 }));
  });
  gem(pen, 0, -94, 4.2, 9, { material: SAPPHIRE, setting: null, sides: 4 });
}

function medallion(pen: Pen): void {
  pen.part(star(0, 0, 39, 29, 16), { profile: 'chisel', lift: 0.14, shadow: 1.5 });
  plate(pen, circle(0, 0, photoRadius + 3), IVORY, 6);
  pen.part(star(0, 0, 23, 9, 8), { profile: 'chisel', lift: 0.14, shadow: 2 });
  // The setting reaches 9 + 1.5 + 9 * 0.26 = 12.84, past the star's inner corners at 9, so only
  // the star's points show round it.
  gem(pen, 0, 0, 9, 9, { material: AQUAMARINE });
}

function result(pen: Pen, text: Box): void {
  const face = grown(text, 8, 10);
  const end = face.width / 2;
  pen.shadowColour = SOFT_SHADOW;
  pen.mirrored(0, () => {
    // The root follows the half width of the plate: with end at 150 the bone runs from x = 150 to
    // x = 180.
    wing(pen, {
      bone: `M${end} 26C${end + 24} 10 ${end + 8} -24 ${end + 30} -46`,
      rows: plumage(88, 9),
      fan: [0.6, -0.5],
      arm: null,
    });
    wing(pen, { bone: 'M8 -46C20 -54 28 -62 46 -66', rows: plumage(50, 6), fan: [0.2, -0.2], arm: null });
    pen.at({ x: 20, y: 50, turn: 0.1 }, () => scroll(pen, 150, 4));
    pen.at({ x: end - 24, y: 50, scale: 0.52 }, () => puffyCloud(pen, CLOUD));
  });
  plate(pen, cartouche(face, 24), material('#060410 #120c24 #22183c #342652 #54427c #e0d0ff'), 9);
  pen.mirrored(0, () => {
    // Starting at 40 leaves the middle free for the crest. With end at 150 the beads run from 40
    // to 142 in steps of 10.2.
    for (const x of spread(11, 40, end - 8)) bead(pen, x, face.y, 3.6);
    gem(pen, end + 24, 0, 9, 12, { material: AQUAMARINE });
  });
  pen.at({ y: -90 }, () => halo(pen, 34));
  gem(pen, 0, -54, 12, 15, { material: AQUAMARINE });
  pen.at({ y: 50 }, () => palmette(pen, 30, LIVERY));
}

export const ANGEL: WheelSkin = { frame, pointer, medallion, result, sparkleColour: '#ffe9a8' };
