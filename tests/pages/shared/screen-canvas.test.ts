// The graphics process of the browser takes with it what it shows and keeps.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { launchBrowser, launchObsBrowser } from '../../support/browser.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';

/** Canvases then lie in the graphics process, as with a real graphics card. */
const GRAPHICS = ['--use-gl=angle', '--use-angle=swiftshader', '--ignore-gpu-blocklist'];
/** In which the page looks after its canvases once. */
const ROUND_MS = 11_000;
/**
 * Both areas are in pixels of the 1080 by 1920 page. The jar ends at 1540 and the board begins at
 * 1560, so neither is counted for the other.
 */
const JAR = { x: 30, y: 980, width: 460, height: 560 };
const DRAGON_BOARD = { x: 800, y: 1560, width: 240, height: 300 };

/**
 * This browser serves the first test only; the second launches its own but uses the same server.
 */
const { server, browser } = await startServerAndBrowser(errors => launchObsBrowser(errors, GRAPHICS));

/** The screen overlay, and how much of jar and dragon board is painted. */
async function openOverlay(browser: Browser) {
  // The settings and the gift go through the server before the page opens, so the overlay has
  // something to paint from the start.
  await server.call('POST /api/lop-phu/config', { khoi: { ds1: { hien: false } } });
  await server.call('POST /api/lop-phu/hu-tha-thu', { qua: [{ anh: null, k: 100, so: 40 }] });
  const meta = { diamonds: 1, repeatCount: 1, giftId: '5655' };
  await server.call('POST /api/gia-lap/su-kien', { type: 'gift', value: 'Rose', user: 'Lan', meta });
  await server.call('POST /api/likeboard/config', { theme: 'rongvang' });
  const page = await browser.newPage({ viewport: { width: 1080, height: 1920 } });
  await page.goto(`${server.url}/morvantine/lopphu.live`);
  const paintedShare = async (clip: typeof JAR) => {
    // Without a background, unpainted places stay transparent in the picture, so the alpha values
    // show what is painted.
    const png = (await page.screenshot({ clip, omitBackground: true })).toString('base64');
    // The picture is decoded in the page itself, which saves the test an image library.
    return page.evaluate(async png => {
      const image = Object.assign(new Image(), { src: `data:image/png;base64,${png}` });
      await image.decode();
      const pen = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
      pen.drawImage(image, 0, 0);
      const { data } = pen.getImageData(0, 0, image.width, image.height);
      // Each pixel has four bytes, the last being alpha. The filter keeps the alphas above 0, and
      // the count is divided by the number of pixels, 460 × 560 = 257,600 for the jar.
      return data.filter((alpha, at) => at % 4 === 3 && alpha > 0).length / (data.length / 4);
    }, png);
  };
  const shares = () => Promise.all([JAR, DRAGON_BOARD].map(paintedShare));
  // Waits until more than half of each area is painted, so later comparisons never start from an
  // empty picture.
  await until(async () => (await shares()).every(share => share > 0.5));
  return { page, shares };
}

async function restartGraphics(browser: Browser, shares: () => Promise<number[]>): Promise<void> {
  const before = await shares();
  const devTools = await browser.newBrowserCDPSession();
  // The typed protocol does not list this command; the cast only borrows the type of a known one,
  // and the text sent stays the same.
  await devTools.send('Browser.crashGpuProcess' as 'Browser.getVersion');
  await sleep(ROUND_MS); // the old picture stands for a moment
  // The areas are animated, so an exact match is not asked for: a share of 0.80 before needs more
  // than 0.76 now.
  await until(async () => (await shares()).every((share, area) => share > 0.95 * before[area]!));
}

test('jar, gifts and dragon board are back after each restart of the graphics process, and else stay as they are', async () => {
  const { page, shares } = await openOverlay(browser);
  // A handle stays bound to this one element, whereas a locator would also find a replacement.
  // After a quiet round the same canvas must still be in the page.
  const jar = (await page.$('#hu-canvas'))!;
  await sleep(ROUND_MS);
  assert.ok(await jar.evaluate(canvas => canvas.isConnected), 'a new canvas costs frames');
  // The second restart shows that canvases which were already restored once can be restored again.
  for (let restarts = 0; restarts < 2; restarts++) await restartGraphics(browser, shares);
});

test("they are back in a newer browser without a graphics card as well, and so are the donors' wreaths", async () => {
  const newer = await launchBrowser();
  try {
    const { page, shares } = await openOverlay(newer);
    const paintedLayers = () =>
      page.$$eval('.vzl-rank-canvas canvas', layers =>
        (layers as HTMLCanvasElement[]).map(layer => {
          const { data } = layer.getContext('2d')!.getImageData(0, 0, layer.width, layer.height);
          // An untouched canvas reads as zeros throughout, so one byte above zero proves that
          // something was drawn.
          return data.some(Boolean);
        }),
      );
    // The wait matters for the check at the end, because every is also true for an empty list.
    await until(async () => (await paintedLayers()).length > 0);
    await restartGraphics(newer, shares);
    assert.ok((await paintedLayers()).every(Boolean));
  } finally {
    await newer.close();
  }
});
