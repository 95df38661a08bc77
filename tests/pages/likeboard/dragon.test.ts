/*
 * Checks the dragon theme of the like board on two levels. The functions that place the layers of
 * a frame and pick the listed ranks are called directly, with sizes and viewers made up here. The
 * drawn board runs in browser pages of one shared bench: a test opens it, sets its status and
 * data, and reads back pixels, the theme or a record of canvas calls. Where paints are counted,
 * the page's clock is run forward by hand, so the count follows simulated time and not the speed
 * of the machine.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import type { Page } from 'playwright-core';
import { clean, listedViewers } from '../../../app/public/likeboard/dragon/board-data.ts';
import { parts, type Scene, scenes, timeline } from '../../../app/public/likeboard/dragon/timeline.ts';
import { DEFAULT_CONFIG } from '../../../app/server/likeboard/config.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { openBoard, stateOf } from './board-page.ts';

const bench = await openObsBench('likeboard', 'shared');
after(() => bench.close());

/**
 * Each layer gets the same box of 200 by 100, so that expected positions can be worked out by
 * hand: its centre is at (100, 50).
 */
const SIZES = Object.fromEntries(parts.map(part => [part, { width: 200, height: 100 }]));
const DRAGON = { config: { ...DEFAULT_CONFIG, theme: 'rongvang' as const } };
/**
 * One flat colour, so that a single pixel inside the photo tells whether it has been drawn.
 */
const RED_SQUARE = {
  contentType: 'image/svg+xml',
  body: '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><path d="M0 0h8v8H0z" fill="red"/></svg>',
};

/** Notes every text that a canvas is given, with its type size, and the moments of the paints. */
const watchCanvases = (page: Page) =>
  page.addInitScript(() => {
    // Properties of globalThis are global names, which is why later evaluate strings can say
    // written and paints without a prefix.
    const seen = Object.assign(globalThis, {
      written: {} as Record<string, string>,
      paints: new Set<number>(),
    });
    // Texts are caught on offscreen contexts and paints on those of canvas elements. The original
    // methods are taken before they are replaced, since the wrappers still have to call them.
    const [shown, kept] = [CanvasRenderingContext2D.prototype, OffscreenCanvasRenderingContext2D.prototype];
    const [{ clearRect }, { fillText }] = [shown, kept];
    kept.fillText = function (text, ...place) {
      // Keeps the first px size of the font shorthand, such as "12px"; a text that is written
      // again keeps its latest size.
      seen.written[text] = this.font.match(/[\d.]+px/)![0];
      fillText.call(this, text, ...place);
    };
    shown.clearRect = function (...area) {
      // A set of moments and not a counter, so several clears at the same moment of the page's
      // clock count as one paint.
      seen.paints.add(performance.now());
      clearRect.call(this, ...area);
    };
  });

/**
 * Needs a page opened with watchCanvases, which makes the global paints. The set is emptied first,
 * so only paints within these simulated milliseconds count.
 */
async function paintsIn(page: Page, ms: number): Promise<number> {
  await page.evaluate('paints.clear()');
  await page.clock.runFor(ms);
  return page.evaluate('paints.size');
}

test('every scene loops in 180 frames, and stands at its first without motion', () => {
  for (const scene of Object.keys(scenes) as Scene[]) {
    // Frame -160 is 20 - 180, one whole loop earlier, so negative frames have to wrap as well.
    assert.deepEqual(timeline(-160, SIZES, scene), timeline(20, SIZES, scene));
    assert.notDeepEqual(timeline(20, SIZES, scene), timeline(0, SIZES, scene));
    assert.deepEqual(timeline(20, SIZES, scene, false), timeline(0, SIZES, scene));
  }
  // Plain objects inherit a property called constructor, so a bare lookup of the scene would find
  // something; the name must still count as unknown.
  assert.throws(() => timeline(0, SIZES, 'constructor' as Scene), /Unknown scene constructor/);
  assert.throws(() => timeline(0, {}), /Missing layer flag/);
});

test('a layer turns around the centre of its box', () => {
  const { a, b, c, d, tx, ty } = timeline(45, SIZES, 'header')[1]!.transform;
  // The matrix takes a point (x, y) to (a·x + c·y + tx, b·x + d·y + ty). Fed with the centre of
  // the box, (100, 50), it gives the point that must stay put while the layer turns; atan2(b, a)
  // is the turn in radians.
  const centre = [a * 100 + c * 50 + tx, b * 100 + d * 50 + ty];
  assert.deepEqual(
    [...centre, Math.atan2(b, a)].map(value => Number(value.toFixed(4))),
    [360.5, 212.5, 0.003],
  );
});

test('the rows begin below the podium and wrap', () => {
  // Ranks 1 to 3 are not listed, so ten viewers leave seven rows, of which five show. Offset 9
  // wraps to 9 - 7 = 2 and begins at rank 4 + 2 = 6; offset 5.5 begins at rank 9 and goes on with
  // 4 after 10. Eight viewers leave just five rows, which stay in order at offset 2.
  for (const [count, rowOffset, ranks] of [
    [10, 9, [6, 7, 8, 9, 10]],
    [10, 5.5, [9, 10, 4, 5, 6]],
    [8, 2, [4, 5, 6, 7, 8]],
    [2, -1, []],
  ] as const) {
    const listed = listedViewers(clean({ top: Array(count).fill(null), rowOffset }));
    assert.deepEqual(
      listed.map(({ rank }) => rank),
      ranks,
    );
  }
});

test('the board writes its data, follows the title, and works only while it is seen', async () => {
  const { page, status, show } = await openBoard(bench, '', watchCanvases);
  await status('connected');
  const long = 'W'.repeat(60);
  await show(['  Nguyễn  thị 🌸mai ', long], DRAGON);
  await page.evaluate(`document.querySelector('.title-text').textContent = ' Đêm nay '`);
  // Gives undefined until the new title has been written, then the whole record. The title is
  // changed in the document after the data came, and it must arrive without its outer spaces.
  const written = await until(() => page.evaluate<Record<string, string>>(`written['Đêm nay'] && written`));
  assert.equal(written[long], '12px');
  for (const text of ['T🌸', 'W', 'Chờ người tham gia', '4.000', 'Mục tiêu: 5.000 tim'])
    assert.ok(written[text], text);

  const paints = await paintsIn(page, 1000);
  // A simulated second holds about thirty paints, even if the page asks for frames more often.
  assert.ok(paints >= 28 && paints <= 30, `${paints}`);
  await status('idle');
  assert.equal(await paintsIn(page, 1000), 0);
  await status('connected');
  assert.ok(await paintsIn(page, 100));
  // Without the DRAGON config the dragon canvas has to stop, although the status is still
  // connected.
  await show('a');
  assert.equal(await paintsIn(page, 1000), 0);
});

test('without its artwork the board stays "tim", without a blink, until the artwork comes', async () => {
  const { page, status, show, theme } = await openBoard(bench);
  await status('connected');
  await page.route('**/gem.png', route => route.abort());
  await show('a', DRAGON);
  await until(async () => (await theme()) === 'tim');
  // Shows the same state again while the picture is still blocked: the theme must not switch over
  // even for a moment.
  await show('a', DRAGON);
  assert.equal(await theme(), 'tim');
  // Waits for handlers that are still running, so that no abort from before falls into the
  // attempts below.
  await page.unrouteAll({ behavior: 'wait' });
  await until(async () => {
    // The state is shown anew in each round, which gives the board another occasion to load its
    // artwork.
    await show('a', DRAGON);
    return (await theme()) === 'rongvang';
  });
});

test('a photo is asked for once, and one that comes after the end paints nothing', async () => {
  const { page } = await openBoard(bench, '', watchCanvases);
  const asked: string[] = [];
  // Holds back the answer for photo c until the view has been destroyed.
  const late = Promise.withResolvers<void>();
  await page.route('**/photos/*', async route => {
    const name = route.request().url().split('/').at(-1)!;
    asked.push(name);
    if (name === 'c') await late.promise;
    await (name === 'b' ? route.abort() : route.fulfill(RED_SQUARE));
  });
  const data = JSON.stringify({
    top: stateOf('abc').top.map(viewer => ({ ...viewer, avatar: `/photos/${viewer.id}` })),
  });
  // Canvas and view are assigned without a declaration and so become globals for the later calls.
  // The closing view.ready makes evaluate wait for that promise.
  await page.evaluate(`canvas = document.createElement('canvas');
    view = VZLDragonLeaderboard.create(canvas, { base: '/likeboard/dragon-leaderboard', data: ${data} });
    view.ready`);
  await until(() =>
    page.evaluate(`canvas.getContext('2d').getImageData(511, 662, 1, 1).data.join() === '255,0,0,255'`),
  );
  // The same data once more must not ask for a photo again, not even for b, whose request failed.
  // Paints are cleared last, so that only those after destroy count.
  await page.evaluate(`view.setData(${data}); view.destroy(); paints.clear()`);
  late.resolve();
  // The page loads photo c itself, so the check below does not run before the released answer can
  // reach the browser.
  await page.evaluate(
    `new Promise(done => Object.assign(new Image(), { onload: done, src: '/photos/c' })).then(() => {})`,
  );
  await page.clock.runFor(1000);
  assert.equal(await page.evaluate('paints.size'), 0);
  // Photo c is left out because the test has asked for it too.
  assert.deepEqual(asked.filter(name => name !== 'c').sort(), ['a', 'b']);
});

test('the canvas has the pixels that it shows, up to those of the artwork', async () => {
  const { page, status, show } = await openBoard(bench);
  await show('a', DRAGON);
  await status('connected');
  // The canvas follows the scale up to a limit: at 5 it would need 1500 by 2250 pixels, but stays
  // at 1024 by 1536.
  for (const [scale, size] of [
    [1, '300,450'],
    [2, '600,900'],
    [5, '1024,1536'],
  ] as const) {
    await page.evaluate(`document.querySelector('#khoi-likeboard').style.transform = 'scale(${scale})'`);
    // Setting the size of a canvas empties it, so an opaque pixel in the middle shows that it was
    // painted again at its new size.
    await until(async () => {
      await page.clock.runFor(250);
      return page.evaluate(`canvas = document.querySelector('.rong-canvas');
        [canvas.width, canvas.height].join() === '${size}' &&
          canvas.getContext('2d').getImageData(canvas.width / 2, canvas.height / 2, 1, 1).data[3] === 255`);
    });
  }
});

test('painting only what moves leaves no trace of earlier frames', async () => {
  const { page } = await openBoard(bench);
  // Walks through the loop frame by frame and stops at 29, 59 and so on up to 179. There the
  // picture built up by seek is compared with the one after setData at the same frame. A channel
  // may differ by 24 of 255 before the frame counts as differing; the opaque fill beneath keeps
  // old pixels of the comparison canvas from showing through.
  const differing = await page.evaluate(`(async () => {
    const canvas = document.createElement('canvas');
    const view = VZLDragonLeaderboard.create(canvas, { base: '/likeboard/dragon-leaderboard' });
    await view.ready;
    view.setWidth(300);
    const seen = new OffscreenCanvas(300, 450).getContext('2d');
    const pixels = () => {
      seen.fillRect(0, 0, 300, 450);
      seen.drawImage(canvas, 0, 0);
      return seen.getImageData(0, 0, 300, 450).data;
    };
    const differing = [];
    for (let frame = 0; frame < 180; frame++) {
      view.seek(frame);
      if (frame % 30 < 29) continue;
      const patched = pixels();
      view.setData({ rowOffset: frame });
      if (pixels().some((value, index) => Math.abs(value - patched[index]) > 24)) differing.push(frame);
    }
    return differing;
  })()`);
  assert.deepEqual(differing, []);
});
