// The name frames in the real player, and the Top clips and small pictures, against the tables of the pages.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import {
  ANH_CHU_MAC_DINH,
  frameFile,
  frameThumbnail,
  SAMPLE_AVATAR,
  SAMPLE_SENDER,
  tierBadge,
  topFolder,
} from '../../../app/common/room-entry/artwork.ts';
import {
  FRAME_REST,
  FRAME_SIZE,
  FRAME_SLOTS,
  TEN_KHUNG,
  TOP_DAI,
  TOP_DAI_RC,
  TOP_GRID,
  TOP_HIEN_DEN,
  TOP_HIEN_TU,
} from '../../../app/common/room-entry/geometry.ts';
import { TOP_RANKS } from '../../../app/common/room-entry/rules.ts';
import { BAC_TIM_DOI } from '../../../app/common/room-entry/tiers.ts';
import { openObsBench } from '../../support/page-bench.ts';

const bench = await openObsBench('vao-phong');
after(() => bench.close());
/**
 * The top-level constants of this script stay visible to the code strings that playFrame and
 * playClip build, so renaming one here breaks them. Alpha below 40 counts as clear and above 230
 * as solid; a pixel between is neither. In hasClearEdge, far = 0 reads the left column and the top
 * row, far = 1 the right column and the bottom row.
 */
const page =
  await bench.open(`<div id="host" style="width: ${FRAME_SIZE.width}px; height: ${FRAME_SIZE.height}px"></div>
  <script src="/vao-phong/vendor/svga.min.js"></script>
  <script>
    const player = new SVGA.Player('#host');
    const alphas = (context, ...box) => context.getImageData(...box).data.filter((_, at) => at % 4 === 3);
    const isClear = (context, ...box) => alphas(context, ...box).every(alpha => alpha < 40);
    const isSolid = (context, ...box) => alphas(context, ...box).every(alpha => alpha > 230);
    const hasClearEdge = (context, width, height) =>
      [0, 1].every(far => isClear(context, far * (width - 1), 0, 1, height) && isClear(context, 0, far * (height - 1), width, 1));
  </script>`);

/** Of the ids below 17, only these three still have a file. */
const FRAME_IDS = Object.keys(TEN_KHUNG).filter(id => id >= '17' || /^(02|03|15)_/.test(id));

/**
 * Both tables are in the units of TOP_GRID; density is the number of clip pixels to one such unit.
 */
const TOP_SETS = [
  { folder: topFolder('tu-linh'), table: TOP_DAI, density: 1 },
  { folder: topFolder('rong-con'), table: TOP_DAI_RC, density: 2 },
];

test('every picture is there and has the proportions of its box', async () => {
  const squares = [
    ...BAC_TIM_DOI.map((_, tier) => tierBadge(tier)),
    ...[10, 20, 30, 40, 50].map(level => `/vao-phong/tim-doi/cap-${level}.png`),
    ...['ho-ve', 'super-fan'].map(name => `/vao-phong/danh-hieu/icon-${name}.png`),
    ...[SAMPLE_AVATAR, SAMPLE_SENDER, ANH_CHU_MAC_DINH],
  ];
  // The ratios are compared exactly, without tolerance: a thumbnail of 600 by 312 equals 300 /
  // 156, one of 600 by 311 does not.
  const expected = Object.fromEntries([
    ...squares.map(address => [address, 1]),
    ...FRAME_IDS.map(id => [frameThumbnail(id), 300 / 156]),
    ...TOP_SETS.flatMap(({ folder }) =>
      TOP_RANKS.map(rank => [`${folder}/top-${rank}.png`, TOP_GRID.width / TOP_GRID.height]),
    ),
  ]);
  const found = await page.evaluate(async addresses => {
    const aspectOf = async (src: string) => {
      const image = Object.assign(new Image(), { src });
      // A picture that does not decode gives its error text in place of a ratio, so the comparison
      // shows every bad address at once instead of stopping at the first.
      return [src, await image.decode().then(() => image.width / image.height, String)];
    };
    return Object.fromEntries(await Promise.all(addresses.map(aspectOf)));
  }, Object.keys(expected));
  assert.deepEqual(found, expected);
});

/**
 * Builds code to run in the page, where the player lives. A share of 0 to 1 becomes a frame
 * number: with 101 frames, 0.5 is frame 50 and 1 is the last, 100. boxAt gives false unless the
 * sprite is fully opaque, so a name slot that is faded halfway through throws when it is spread.
 * Pictures may show some time after setVideoItem, hence the loop that redraws until the name slot
 * is no longer clear; without it the checks could read an empty canvas. A slot is at rest if its
 * box is the same at all five shares.
 */
const playFrame = (id: string) => `(async () => {
  const movie = await new Promise((resolve, reject) => new SVGA.Parser().load('${frameFile(id)}', resolve, reject));
  const { width, height } = movie.videoSize;
  const frameAt = share => Math.floor((movie.frames - 1) * share);
  const boxAt = (key, share) => {
    const { alpha, layout, transform } = movie.sprites.find(each => each.imageKey === key).frames[frameAt(share)];
    return alpha === 1 && [transform.tx, transform.ty, layout.width * transform.a, layout.height * transform.d];
  };
  const drawnAt = share => {
    player.stepToFrame(frameAt(share));
    return document.querySelector('#host canvas').getContext('2d');
  };
  player.setVideoItem(movie);
  const middle = boxAt('name_dynamic', 0.5);
  player.clear();
  while (isClear(drawnAt(0.5), ...middle)) await new Promise(requestAnimationFrame);
  const rest = [${FRAME_REST.from}, 0.4, 0.55, 0.65, ${FRAME_REST.to}];
  return {
    size: { width, height },
    restingSlots: ${JSON.stringify(Object.keys(FRAME_SLOTS))}.filter(key =>
      rest.every(share => boxAt(key, share) && String(boxAt(key, share)) === String(boxAt(key, 0.5)))),
    hasPlate: isSolid(drawnAt(0.5), ...middle),
    hasClearEdge: rest.every(share => hasClearEdge(drawnAt(share), width, height)),
    comesAndGoes: [0, 1].every(share => isClear(drawnAt(share), 0, 0, width, height)),
  };
})()`;

for (const id of FRAME_IDS) {
  // The loop in playFrame has no limit of its own; a movie that never paints its name slot ends by
  // this timeout.
  test(`${id} comes, rests with its slots still and a plate under the name, and goes`, {
    timeout: 60_000,
  }, async () => {
    assert.deepEqual(await page.evaluate(playFrame(id)), {
      size: FRAME_SIZE,
      restingSlots: Object.keys(FRAME_SLOTS),
      hasPlate: true,
      hasClearEdge: true,
      comesAndGoes: true,
    });
  });
}

/**
 * The clip is loaded whole into a blob, so seeking needs no further requests. Each wait sets its
 * handler in the same turn as the step that causes the event, so the event cannot come first.
 * Frames are drawn at the size of TOP_GRID, which lets the table's numbers hold at either density.
 * The strip is joined by commas when put into the text and so becomes the last four arguments of
 * isSolid.
 */
const playClip = (address: string, strip: number[]) => `(async () => {
  const video = document.createElement('video');
  const event = name => new Promise((resolve, reject) => Object.assign(video, { [name]: resolve, onerror: reject }));
  video.src = URL.createObjectURL(await (await fetch('${address}')).blob());
  await event('onloadeddata');
  const { width, height } = ${JSON.stringify(TOP_GRID)};
  const drawnAt = async seconds => {
    video.currentTime = seconds;
    await event('onseeked');
    const context = new OffscreenCanvas(width, height).getContext('2d');
    context.drawImage(video, 0, 0, width, height);
    return context;
  };
  const still = [await drawnAt(${TOP_HIEN_TU}), await drawnAt(3), await drawnAt(${TOP_HIEN_DEN})];
  const hidden = [await drawnAt(0.1), await drawnAt(6.95)];
  return {
    width: video.videoWidth,
    seconds: Math.round(video.duration),
    hasStrip: still.every(context => isSolid(context, ${strip})),
    hasClearEdge: still.every(context => hasClearEdge(context, width, height)),
    comesAndGoes: hidden.every(context => isClear(context, 0, 0, width, height)),
  };
})()`;

for (const { folder, table, density } of TOP_SETS) {
  test(`the clips of ${folder} are transparent and hold their strip where the table says`, async () => {
    for (const rank of TOP_RANKS) {
      const { x, y, w, h } = table[rank];
      // The rank stands on both sides only so that a failure shows which clip it was. At density 2
      // a grid 400 wide would call for a clip of 800 pixels.
      assert.deepEqual(
        { rank, ...(await page.evaluate<object>(playClip(`${folder}/top-${rank}.webm`, [x, y, w, h]))) },
        {
          rank,
          width: TOP_GRID.width * density,
          seconds: 7,
          hasStrip: true,
          hasClearEdge: true,
          comesAndGoes: true,
        },
      );
    }
  });
}

test('the places shipped with the baby dragons are those of the table', async () => {
  // The folder carries its own copy of the table, so a place changed in one must be changed in the
  // other.
  const response = await fetch(`${bench.url}${topFolder('rong-con')}/vi-tri.json`);
  assert.deepEqual(await response.json(), TOP_DAI_RC);
});
