// The pictures of like board, jar, wheel and honour frames against the tables that the pages use.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import type { Box } from '../../../app/common/box.ts';
import { FRAME_SIDE, NAME_KEY, SHIPPED_FRAMES } from '../../../app/common/honour/shipped-frames.ts';
import { NEO, PLAQUES, TOP_FRAME_BOXES } from '../../../app/common/jar/geometry.ts';
import { DRAGON_BOXES, HEART_SHAPE, PODIUM_SLOTS } from '../../../app/common/likeboard/geometry.ts';
import {
  RESULT_SPACE,
  RESULT_TEXT_BOXES,
  type ResultFrameFile,
  SKIN_GEOMETRY,
  type SparkleFrame,
} from '../../../app/common/wheel/geometry.ts';
import { openObsBench } from '../../support/page-bench.ts';

/**
 * These names are the first parts of the addresses fetched below; the last one is there for the
 * SVGA player.
 */
const bench = await openObsBench(
  'likeboard',
  'likeboard-admin',
  'shared',
  'vong-quay',
  'vinh-danh',
  'vao-phong',
);
after(() => bench.close());
const page = await bench.open('<script src="/vao-phong/vendor/svga.min.js"></script>');

type Size = Pick<Box, 'width' | 'height'>;
/** An address, and the proportions of its box where the page fixes them. */
type Expected = [address: string, size?: Size];

/**
 * Besides giving proportions, this is the one-pixel area that inspect reads when no other is asked
 * for, so its numbers must stay whole pixels.
 */
const SQUARE = { width: 1, height: 1 };
const RANKS = [1, 2, 3] as const;
/**
 * The keys of the text boxes decide which skins are tested, so a skin added there needs its folder
 * of pictures and tracks.
 */
const SKINS = Object.keys(RESULT_TEXT_BOXES).map(skin => `/vong-quay/skin/${skin}`);

/**
 * Turns a table of layer names into addresses: star in the folder /a becomes /a/star.png with its
 * size.
 */
const inFolder = (folder: string, sizes: Record<string, Size>, extension = 'png'): Expected[] =>
  Object.entries(sizes).map(([name, size]) => [`${folder}/${name}.${extension}`, size]);

/**
 * The bar has a box but is not looked for as a picture.
 */
const { bar: _, ...dragonLayers } = DRAGON_BOXES;

/**
 * Most layers take their size from the geometry tables, so a changed box asks for a redrawn
 * picture. An entry without a size only has to show something.
 */
const PICTURES: Expected[] = [
  ...inFolder('/likeboard/dragon-leaderboard/layers', {
    ...dragonLayers,
    nameplate: PODIUM_SLOTS[1].name,
    heart: HEART_SHAPE,
    star: SQUARE,
    gem: SQUARE,
    glint: SQUARE,
  }),
  ...RANKS.flatMap((rank): Expected[] => [
    [`/likeboard/dragon-leaderboard/layers/podium-${rank}.png`, PODIUM_SLOTS[rank].frame],
    [`/likeboard/skin/rank${rank}.png`, SQUARE],
    ...inFolder(`/likeboard/top-frames/layers/top-${rank}`, { ...TOP_FRAME_BOXES, glint: SQUARE }),
  ]),
  ['/likeboard/vua-tap-tap-frame.png', SQUARE],
  ['/likeboard/halloween/board-halloween.png', { width: 300, height: 450 }],
  ['/shared/frames/top1-anim.png', SQUARE],
  ...inFolder('/likeboard-admin', { 'avt-morvantine': SQUARE, 'hu-demo-morvantine': SQUARE }),
  ...['tim', 'hong', 'hoangkim', 'rong-vang'].map(
    (theme): Expected => [`/likeboard-admin/goi/bxh-${theme}.webp`],
  ),
  ...Object.keys(PLAQUES).map((skin): Expected => [`/likeboard/jar-3d/assets/jar-${skin}.png`, SQUARE]),
  ...Object.entries(NEO).flatMap(([tier, { station, claw, aircraft }]) =>
    inFolder(
      '/likeboard/tro-choi/gap',
      {
        [`tram-${tier}`]: station,
        [`gap-${tier}-mo`]: claw,
        [`gap-${tier}-dong`]: claw,
        [`bay-${tier}`]: aircraft,
      },
      'webp',
    ),
  ),
  ...SKINS.flatMap(folder =>
    inFolder(folder, {
      ornament_frame: SKIN_GEOMETRY.frame,
      pointer: { width: SKIN_GEOMETRY.pointer.width, height: SKIN_GEOMETRY.pointer.length },
      center_medallion: SQUARE,
      sparkle: SQUARE,
      kq_frame: RESULT_SPACE,
      kq_sparkle: SQUARE,
    }),
  ),
  ...Object.keys(SHIPPED_FRAMES).map((code): Expected => [`/vinh-danh/khung/${code}/xem-truoc.webp`, SQUARE]),
];

/** The size of a picture, its lowest solid row, and how much of a box (in its own pixels) is solid. */
const inspect = (address: string, area: Box = { x: 0, y: 0, ...SQUARE }) =>
  page.evaluate(
    async ({ address, area }) => {
      // The decoder's own error does not say which file it was about, so it is replaced by one
      // with the address. An error page sent in place of a picture ends here too.
      const image = await createImageBitmap(await (await fetch(address)).blob()).catch(() => {
        throw new Error(`${address} is no picture`);
      });
      const { width, height } = image;
      const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!;
      context.drawImage(image, 0, 0);
      // Keeps each fourth byte, the alpha, and makes it 1 or 0, so the result has one entry per
      // pixel, row by row.
      const solid = ({ data }: ImageData) =>
        data.filter((_, at) => at % 4 === 3).map(alpha => Number(alpha > 127));
      const inArea = solid(context.getImageData(area.x, area.y, area.width, area.height));
      // The last solid pixel gives the row: at a width of 100, index 2345 lies in row 23. With no
      // solid pixel the index is -1 and the row is -1 too, which the test for emptiness relies on.
      const lowestRow = Math.floor(solid(context.getImageData(0, 0, width, height)).lastIndexOf(1) / width);
      return { width, height, lowestRow, covered: inArea.filter(Boolean).length / inArea.length };
    },
    { address, area },
  );

/**
 * This fetch runs in Node, outside the page, so the address needs the server's URL in front;
 * inspect can leave it out.
 */
const readJson = async (address: string) => (await fetch(bench.url + address)).json();

test('every picture is there, shows something, and has the proportions of its box', async () => {
  for (const [address, size] of PICTURES) {
    const { width, height, lowestRow } = await inspect(address);
    assert.ok(lowestRow > 0, `${address} is empty`);
    // Without a size the stretch is set to 1, which passes the next check.
    const stretch = size ? width / height / (size.width / size.height) : 1;
    assert.ok(Math.abs(stretch - 1) < 0.01, `${address} is ${width} by ${height}`);
  }
});

test('the sparkle tracks of the wheel loop in 8 s, those of its result frame in 4 s', async () => {
  // Reduces each track to its number of frames and whether its opacity ever rises above 0.9, so a
  // track of the right length that stays dim fails.
  const shape = (tracks: SparkleFrame[][]) =>
    tracks.map(track => [track.length, track.some(([opacity]) => opacity > 0.9)]);
  for (const folder of SKINS) {
    const result: ResultFrameFile = await readJson(`${folder}/kq.json`);
    // 480 frames in 8 s and 240 in 4 s are both 60 a second; there must be exactly four tracks in
    // each file.
    assert.deepEqual(shape(await readJson(`${folder}/sparkle.json`)), Array(4).fill([480, true]));
    assert.deepEqual(shape(result.sang), Array(4).fill([240, true]));
  }
});

for (const [code, { title, hole, nameBox, lowestRow }] of Object.entries(SHIPPED_FRAMES)) {
  test(`${code} keeps its hole clear, has a plate under the name and ends at its lowest row`, async () => {
    const folder = `/vinh-danh/khung/${code}`;
    const { ten, lo, day, oTen, anh, svga } = await readJson(`${folder}/khung.json`);
    // The file has its own names for width and height, so the box is rebuilt before it is
    // compared.
    const fileBox = { x: oTen.x, y: oTen.y, width: oTen.rong, height: oTen.cao };
    assert.deepEqual([ten, lo, day, fileBox], [title, hole, lowestRow, nameBox]);

    // Paws and jewels may reach a little over the rim of the photo.
    const half = Math.floor(hole.r * 0.65);
    const face = await inspect(`${folder}/${anh}`, {
      x: hole.cx - half,
      y: hole.cy - half,
      width: 2 * half,
      height: 2 * half,
    });
    const plate = await inspect(`${folder}/${anh}`, nameBox);
    // The shares must be exactly 0 and 1: one solid pixel over the face, or one that is not solid
    // under the name, is enough to fail.
    assert.deepEqual([face.width, face.height, face.covered, plate.covered], [FRAME_SIDE, FRAME_SIDE, 0, 1]);
    // For a stated row of 700 this accepts 691 to 700.
    assert.ok(face.lowestRow <= lowestRow && face.lowestRow > lowestRow - 10, `ends at ${face.lowestRow}`);

    // Reads where the animation puts the name, from the first frame of its sprite. The size is
    // that of the layout, without any scale in the transform, and must equal the box used for the
    // still picture. A failed load rejects, and so fails the test.
    const slot = await page.evaluate(`new Promise((resolve, reject) =>
      new SVGA.Parser().load('${folder}/${svga}', movie => {
        const { layout, transform } = movie.sprites.find(sprite => sprite.imageKey === '${NAME_KEY}').frames[0];
        resolve({ x: transform.tx, y: transform.ty, width: layout.width, height: layout.height });
      }, reject))`);
    assert.deepEqual(slot, nameBox);
  });
}
