// The thirteen layers of the like board's theme "Rồng Vàng".

import { DRAGON_BOXES, HEART_SHAPE, PODIUM_SLOTS } from '../../../app/common/likeboard/geometry.ts';
import {
  arc,
  type Box,
  circle,
  type Family,
  gem,
  gloss,
  heart,
  laurel,
  leaf,
  material,
  PEARL,
  type Pen,
  type Picture,
  paint,
  paintBox,
  plate,
  ring,
  roundRect,
  royalRows,
  save,
  scroll,
  show,
  sparkle,
  spread,
  star,
  WINE,
  wing,
} from '../../kit/index.ts';
import { RANK_LIVERIES, RANKS, type Rank } from '../../motifs/livery.ts';
import { cartouche, crown, grown, lily } from '../../motifs/regalia.ts';
import { dragon, flag } from './header.ts';
import { panel } from './panel.ts';

const DARK_LACQUER = material('#0a0002 #1c0106 #30030c #4a0714 #701024 #c05060');

/**
 * One step of the podium, drawn with the avatar's centre as the origin. Positions taken from the
 * slot must therefore be made relative first, as is done for the height of the rank figure. The
 * order runs from back to front: side ornaments, ring, crown or lily, leaves and scrolls, then the
 * plate for the figure and the lower gem.
 */
function podium(pen: Pen, rank: Rank): void {
  const { avatar, figure } = PODIUM_SLOTS[rank];
  const livery = RANK_LIVERIES[rank];
  const { metal, jewel, pale } = livery;
  const { radius } = avatar;
  const top = figure.y - avatar.y;
  pen.at(avatar, () => {
    // These ornaments differ by rank and are drawn before the ring, which covers their inner ends.
    // Only the right half is described; the mirror makes the left.
    pen.mirrored(0, () => {
      if (rank === 1)
        wing(pen, { bone: 'M56 84C108 60 96 -20 112 -62', rows: royalRows(52), fan: [0.9, -1.1], arm: null });
      if (rank === 2) laurel(pen, arc(0, 0, 102, 1.3, -0.75), 9, 30, { material: metal, lift: 0.08 });
      if (rank === 3)
        for (const turn of spread(11, -0.9, 1.2))
          pen.at({ turn }, () =>
            pen.part('M92 -11L119 0L92 11Z', { material: metal, profile: 'chisel', lift: 0.1 }),
          );
    });
    // The inner edge reaches 2 px into the avatar's circle, so no gap can open between picture and
    // metal.
    ring(pen, {
      x: 0,
      y: 0,
      inner: radius - 2,
      outer: radius + 17,
      metal,
      enamel: jewel,
      stones: [PEARL],
      studs: 16,
      leaves: 2,
    });
    if (rank === 1) pen.at({ y: top + 26, scale: [0.62, 0.44] }, () => crown(pen, 7, livery));
    else pen.at({ y: top - 9, scale: 0.31 }, () => lily(pen, { material: metal }));
    pen.mirrored(0, () => {
      // The slice leaves three leaves a side for rank 2 and two for rank 3. Rank 1 has none, as
      // its crown fills that place.
      if (rank > 1)
        for (const turn of [0.1, -0.3, -0.7].slice(0, 5 - rank))
          pen.at({ x: 16, y: top + 6, turn }, () => leaf(pen, 52, 8, { material: pale, lift: 0.05 }));
      pen.at({ x: 4, y: radius + 3, turn: -0.35, scale: [1, -1] }, () =>
        scroll(pen, 100, 3.5, { material: metal }),
      );
    });
    // The figure's plate has to follow the crown or lily, because it lies over the foot of it.
    plate(pen, circle(0, top, rank === 1 ? 25 : 23), rank === 2 ? jewel : WINE, 6, metal);
    gem(pen, 0, radius + 10, 9, 10, { material: jewel, setting: metal });
  });
}

/**
 * The outline is drawn in from the area by the length of the tip, the rim and a little air, so
 * that the points and the metal stay within the layer's box. With a height of 100 and a rim of 6
 * the tip is 26, which takes 35 off each side and 6 off top and bottom.
 */
function studdedPlate(pen: Pen, area: Box, rim: number): void {
  const tip = area.height * 0.26;
  plate(pen, cartouche(grown(area, -tip - rim - 3, -rim / 2 - 3), tip), DARK_LACQUER, rim);
  for (const x of [area.x + rim + 9, area.x + area.width - rim - 9])
    gem(pen, x, area.y + area.height / 2, 6, 8, { sides: 4 });
}

function track(pen: Pen): void {
  const { x, y, width, height } = grown(DRAGON_BOXES.bar, 5);
  plate(pen, roundRect(x, y, width, height, height / 2), DARK_LACQUER, 8);
  // Inside the mirror x counts from the axis, so this gem sits 6 px beyond the end of the plate,
  // while y is still a canvas position.
  pen.mirrored(x + width / 2, () => gem(pen, width / 2 + 6, y + height / 2, 6, 11, { sides: 4 }));
}

/**
 * The heart's centre and size are fixed numbers, while the picture's size comes from HEART_SHAPE,
 * so a change to one calls for a look at the other.
 */
function jewelHeart(pen: Pen): void {
  pen.part(heart(132, 113, 116), { material: gloss('#f5205a'), depth: 0.8 });
  pen.wire(heart(132, 113, 116), 13, { lift: 0.14 });
  sparkle(pen, 72, 62, 34, '#ffd0e0');
}

const saveLayer = (name: string, picture: Picture, palette = true) =>
  save(`likeboard/dragon-leaderboard/layers/${name}.png`, picture, { palette });

/** The layers that have a fixed place, from back to front. */
const PLACED: [name: string, area: Box, draw: (pen: Pen) => void][] = [
  ['flag', DRAGON_BOXES.flag, flag],
  ['dragon', DRAGON_BOXES.dragon, dragon],
  ['panel', DRAGON_BOXES.panel, panel],
  ['nameplate', PODIUM_SLOTS[1].name, pen => studdedPlate(pen, PODIUM_SLOTS[1].name, 6)],
  ['row', DRAGON_BOXES.row, pen => studdedPlate(pen, DRAGON_BOXES.row, 3.5)],
  ['track', DRAGON_BOXES.track, track],
  ...RANKS.map((rank): (typeof PLACED)[number] => [
    `podium-${rank}`,
    PODIUM_SLOTS[rank].frame,
    pen => podium(pen, rank),
  ]),
];

export const family: Family = {
  board: async () => {
    // Every layer is painted once, and the same picture serves both the saved file and the preview
    // below.
    const layers = PLACED.map(([name, area, draw]) => ({ name, area, picture: paintBox(area, draw) }));
    // The panel, with its wide radial gradient, is the one layer here saved with the palette off.
    for (const { name, picture } of layers) await saveLayer(name, picture, name !== 'panel');
    show(
      'board',
      paint(
        1024,
        1536,
        pen => {
          // The order of PLACED decides what covers what, so the podiums end up in front of the
          // panel and the flag at the very back.
          for (const { area, picture } of layers) pen.image(picture, area);
        },
        { oversample: 1 },
      ),
    );
  },
  marks: async () => {
    await saveLayer('heart', paint(HEART_SHAPE.width, HEART_SHAPE.height, jewelHeart), false);
    await saveLayer(
      'star',
      paint(160, 160, pen => pen.part(star(80, 86, 76, 35), { profile: 'chisel', lift: 0.14 })),
    );
    await saveLayer(
      'gem',
      paint(160, 160, pen => gem(pen, 80, 80, 46, 58)),
    );
    await saveLayer(
      'glint',
      paint(128, 128, pen => sparkle(pen, 64, 64, 62)),
      false,
    );
  },
};
