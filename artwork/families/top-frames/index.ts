// The three rank frames, each in seven layers: wings for the first, laurels for the second, scrolls for the third.
import { TOP_FRAME, TOP_FRAME_BOXES } from '../../../app/common/jar/geometry.ts';
import {
  arc,
  bead,
  type Family,
  feather,
  gem,
  laurel,
  leaf,
  letters,
  material,
  PEARL,
  type Pen,
  paint,
  paintBox,
  plate,
  ring,
  royalRows,
  save,
  scroll,
  show,
  sparkle,
  spread,
  stations,
  tone,
  WINE,
  wing,
  write,
} from '../../kit/index.ts';
import { RANK_LIVERIES, RANKS, type Rank } from '../../motifs/livery.ts';
import { cartouche, crown, grown, palmette, ribbonTail } from '../../motifs/regalia.ts';

const { cx, cy, radius } = TOP_FRAME.avatar;
const GLINT_COLOURS = { 1: '#ffd978', 2: '#a8d4ff', 3: '#ffb070' };
/**
 * Shrinks from first to third place, as do the number of leaves in the crest and the size of the
 * crown.
 */
const SCROLL_LENGTHS = { 1: 228, 2: 222, 3: 208 };
const LABEL_FACES = {
  1: WINE,
  2: material('#01030e #040e30 #081c58 #10308a #2858c0 #b0d0ff'),
  3: material('#0e0400 #2a0e02 #4a1c04 #70300a #a85416 #ffd0a0'),
};

/** The right branch, with x = 0 in the middle of the frame. */
function branch(pen: Pen, rank: Rank): void {
  // Each rank takes its own path: the first draws a wing and returns, the second feathers and
  // returns, and the third falls through to plain laurel and beads. In the first two, the laurel
  // comes last to cover the roots.
  const { metal, pale, jewel } = RANK_LIVERIES[rank];
  if (rank === 1) {
    wing(pen, {
      bone: 'M100 384C170 340 158 250 166 210C170 190 176 176 182 160',
      rows: royalRows(80),
      fan: [0.45, -1.15],
      arm: null,
    });
    laurel(pen, arc(0, cy, 177, 0.95, -0.5), 8, 30, { material: metal, lift: 0.1 });
    return;
  }
  // Second place runs on to -0.62 and third stops at -0.3, so the second's branch is the longer
  // one.
  const stem = arc(0, cy, 182, 0.95, rank === 2 ? -0.62 : -0.3);
  if (rank === 2) {
    for (const place of stations(stem, 10, 1, 0.08))
      pen.at({ ...place, turn: place.turn + 0.5, scale: [1, -1] }, () =>
        feather(pen, 56, 10, { material: metal, inlay: jewel, lift: 0.06 }),
      );
    laurel(pen, stem, 10, 40, { material: pale, lift: -0.04 });
    return;
  }
  laurel(pen, stem, 7, 52, { material: metal, lift: 0.1 });
  for (const { x, y } of stations(arc(0, cy, 203, 0.62, -0.3), 5)) bead(pen, x, y, 6.5, jewel);
}

function crest(pen: Pen, rank: Rank): void {
  const livery = RANK_LIVERIES[rank];
  const { metal, pale, jewel } = livery;
  // Inside, x is the distance from the middle of the frame, and whatever is drawn appears on both
  // sides. The palmette and middle gem come after it, to cover the seam where the halves meet.
  pen.mirrored(cx, () => {
    if (rank < 3)
      pen.at({ x: 44, y: 458, turn: -0.22, scale: rank === 1 ? 0.6 : 0.48 }, () =>
        ribbonTail(pen, jewel, metal),
      );
    // Four leaves a side for the first rank, three for the second and two for the third.
    for (const turn of spread(5 - rank, -0.5, -0.1))
      pen.at({ x: 20, y: 438, turn }, () => leaf(pen, 95, 12, { material: pale }));
    pen.at({ x: 14, y: 442, turn: -0.15, scale: [1, -1] }, () =>
      scroll(pen, SCROLL_LENGTHS[rank], 6.5, { material: metal }),
    );
    if (rank === 1) gem(pen, 122, 384, 10, 13, { material: jewel, setting: metal });
  });
  pen.at({ x: cx, y: 464 }, () => palmette(pen, 38, livery));
  gem(pen, cx, 427, 19 - rank, 16, { material: jewel, setting: metal });
}

function label(pen: Pen, rank: Rank): void {
  const { metal, pale } = RANK_LIVERIES[rank];
  // Negative growth draws the plate in by 18 at the sides and 5 above and below, which leaves room
  // for its rim inside the box.
  plate(pen, cartouche(grown(TOP_FRAME_BOXES['rank-label'], -18, -5), 12), LABEL_FACES[rank], 4.5, metal);
  const text = { text: `TOP ${rank}`, x: cx, y: 475.5, size: 26 };
  write(pen, { ...text, grow: 1.5 }, tone(metal, 0.05));
  letters(pen, text, { material: pale, bevel: 1.2, lift: 0.25, shadow: 1 });
}

/**
 * The type asks for one drawing per box, so a new box fails to compile until it is drawn here. All
 * of them draw in the coordinates of the whole frame, and their order is the stacking order of the
 * preview.
 */
function layersOf(rank: Rank): Record<keyof typeof TOP_FRAME_BOXES, (pen: Pen) => void> {
  const livery = RANK_LIVERIES[rank];
  const { metal, jewel, accent } = livery;
  return {
    'laurel-left': pen => pen.at({ x: cx, scale: [-1, 1] }, () => branch(pen, rank)),
    'laurel-right': pen => pen.at({ x: cx }, () => branch(pen, rank)),
    // Lower ranks get a thinner, plainer band: the outer edge is 175, 173 and 171, with 16, 12 and
    // 8 studs. The inner edge lies 2 units inside the avatar's radius, so no gap shows.
    ring: pen =>
      ring(pen, {
        x: cx,
        y: cy,
        inner: radius - 2,
        outer: 177 - rank * 2,
        metal,
        enamel: jewel,
        stones: [accent, PEARL],
        studs: 20 - rank * 4,
        leaves: rank + 1,
      }),
    crest: pen => crest(pen, rank),
    // Ranks one to three get 7, 5 and 3 for the crown's count, at widths of 0.78, 0.70 and 0.62.
    crown: pen =>
      pen.at({ x: cx, y: 128, scale: [0.86 - rank * 0.08, 0.61 - rank * 0.02] }, () =>
        crown(pen, 9 - rank * 2, livery),
      ),
    'rank-label': pen => label(pen, rank),
  };
}

async function drawFrame(rank: Rank): Promise<void> {
  const folder = `likeboard/top-frames/layers/top-${rank}`;
  // Each layer is painted once, and the same picture is both saved and used in the preview, so the
  // two can't differ.
  const layers = Object.entries(layersOf(rank)).map(([name, draw]) => {
    const area = TOP_FRAME_BOXES[name as keyof typeof TOP_FRAME_BOXES];
    return { name, area, picture: paintBox(area, draw, { scale: 1.5 }) };
  });
  for (const { name, picture } of layers) await save(`${folder}/${name}.png`, picture, { palette: true });
  await save(
    `${folder}/glint.png`,
    paint(132, 132, pen => sparkle(pen, 66, 66, 60, GLINT_COLOURS[rank])),
  );
  show(
    `top-${rank}`,
    paint(TOP_FRAME.size, TOP_FRAME.size, pen => {
      // Puts each picture back at its own box, which shows whether the separate layers still line
      // up.
      for (const { area, picture } of layers) pen.image(picture, area);
    }),
  );
}

export const family: Family = Object.fromEntries(RANKS.map(rank => [`top-${rank}`, () => drawFrame(rank)]));
