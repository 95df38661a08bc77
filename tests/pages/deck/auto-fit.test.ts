/*
 * Checks, with small made-up numbers, how the visible part of a picture is found from its alpha
 * values and how a picture is placed so that this part fills a tile.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { placeInTile, visibleBox } from '../../../app/public/deck/tiles/auto-fit.ts';

const PICTURE = { width: 360, height: 640 };

test('the visible part fills the tile, and a speck is not blown up', () => {
  const fit = (width: number, height: number) => placeInTile({ x: 100, y: 200, width, height }, PICTURE);
  assert.deepEqual(fit(100, 150).width, 200, 'a square of 180 pixels');
  const speck = fit(20, 20);
  // The tile shows at least 136.8 picture pixels, 0.38 of 360, so a speck of 20 takes about 15 %
  // of it.
  assert.equal(Math.round((PICTURE.width / speck.width) * 1000) / 10, 136.8);
  const middle = speck.x + ((100 + 10) / PICTURE.width) * speck.width;
  assert.equal(Math.round(middle), 50, 'its middle lies in the middle of the tile');
});

test('only a picture with a good part of transparency has a visible part', () => {
  const size = { width: 10, height: 10 };
  const pixels = (alphaAt: (index: number) => number) =>
    Uint8ClampedArray.from({ length: 400 }, (_, at) => (at % 4 === 3 ? alphaAt((at - 3) / 4) : 0));
  const boxOf = (alphaAt: (index: number) => number) => visibleBox(pixels(alphaAt), size);
  assert.equal(
    boxOf(() => 24),
    null,
  );
  assert.equal(
    boxOf(at => (at < 90 ? 255 : 0)),
    null,
  );
  // Alpha 25 counts where 24 did not. Pixel 23 is at 3, 2 and pixel 47 at 7, 4, and both ends
  // belong to the box.
  assert.deepEqual(
    boxOf(at => (at === 23 || at === 47 ? 25 : 0)),
    { x: 3, y: 2, width: 5, height: 3 },
  );
});
