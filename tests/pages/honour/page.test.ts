// The cards as OBS shows them, fed by the whole server.
import assert from 'node:assert/strict';
import { afterEach, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { SHIPPED_FRAMES } from '../../../app/common/honour/shipped-frames.ts';
import { launchObsBrowser } from '../../support/browser.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';

declare global {
  // Both globals live in the browser page, not in the test process. The init script sets them anew
  // in each document the page loads, so the counts start over with a navigation.
  var draws: number;
  var cues: string[];
}

/**
 * One server and one browser serve the whole file, so what a test stores outlives it. That is why
 * the hook below resets the configuration and the gifts before each test.
 */
const { server, browser } = await startServerAndBrowser(launchObsBrowser);
let page: Page;

beforeEach(async () => {
  await configure({ bat: true, the: null });
  await server.call('POST /api/vinh-danh/dat-lai');
  page = await browser.newPage({ viewport: { width: 1200, height: 900 } });
  await page.addInitScript(() => {
    globalThis.draws = 0;
    globalThis.cues = [];
    // The browser's own drawImage is kept first, because the replacement must still paint with it.
    // Only offscreen canvases are counted; a drawImage on a canvas in the document goes unseen.
    const { drawImage } = OffscreenCanvasRenderingContext2D.prototype;
    OffscreenCanvasRenderingContext2D.prototype.drawImage = function (
      this: OffscreenCanvasRenderingContext2D,
      ...given: unknown[]
    ) {
      draws++;
      Reflect.apply(drawImage, this, given);
    };
    addEventListener('animationstart', ({ animationName }) => {
      // Animation events bubble, so one listener on the window hears every card. The filter keeps
      // other animations out, since cuesAre compares the whole list.
      if (['vd-hien', 'vd-nay', 'vd-nhip-xu'].includes(animationName)) cues.push(animationName);
    });
  });
});
afterEach(() => page.close());

const configure = (change: object) => server.call('POST /api/vinh-danh/config', change);
/**
 * The name doubles as the unique id, so two calls with the same name add up on one person.
 */
const give = (user: string, diamonds: number) =>
  server.call('POST /api/gia-lap/su-kien', {
    type: 'gift',
    user,
    value: 'Hoa',
    meta: { uniqueId: user, diamonds },
  });
const open = (query = '') => page.goto(`${server.url}/morvantine/vinhdanh.live${query}`);
/**
 * A count of 0 also holds before anything has been drawn. Wait for the elements to be present
 * first where their going away is the point.
 */
const has = (selector: string, count: number) =>
  until(async () => (await page.locator(selector).count()) === count);
const reads = (selector: string, ...texts: string[]) =>
  until(async () => (await page.locator(selector).allTextContents()).join('|') === texts.join('|'));
/**
 * The list runs from the page load on, so each call repeats the cues that came before. A second
 * pop-in would show up as an extra name and fail the wait.
 */
const cuesAre = (...names: string[]) =>
  until(async () => (await page.evaluate(() => cues.join())) === names.join());

/** How often a picture is drawn to a canvas within twenty display frames. */
const drawsInAWhile = () =>
  page.evaluate(async () => {
    const before = draws;
    // The promise hands its resolve function to requestAnimationFrame as the callback, so each
    // turn of the loop lasts until the next display frame.
    for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame);
    return draws - before;
  });

test('three ranks stand as a podium, with names as text, and are back after a restart', async () => {
  for (const [user, coins] of [
    ['<b>An</b>', 30_000],
    ['Binh', 200],
    ['Chi', 10],
  ] as const)
    await give(user, coins);
  // The gifts were given to the first process and are read from the second, so they must have
  // survived outside its memory.
  await server.kill('SIGTERM');
  await server.start();
  await open();
  await reads('.vd-ten-chu', '<b>An</b>', 'Binh', 'Chi');
  await reads('.vd-xu', '30.000', '200', '10');
  // Cards are sorted by where they stand on the screen, as their order in the document may differ.
  // Rank 2 is left, 1 in the middle and 3 right; the middle card is 408 wide, 1.2 times 340.
  const places = await page.$$eval('.vd-the', (cards: HTMLElement[]) =>
    cards
      .sort((one, other) => one.offsetLeft - other.offsetLeft)
      .map(card => `${card.dataset['hang']}:${card.offsetWidth}`),
  );
  assert.deepEqual(places, ['2:340', '1:408', '3:340']);
});

test('a card pops in once; more coins pulse the figure, and another person bounces the frame', async () => {
  await configure({ the: [{ khung: 'hoang-gia-1' }] });
  await give('An', 5);
  await open();
  await cuesAre('vd-hien');
  await give('An', 5);
  await cuesAre('vd-hien', 'vd-nhip-xu');
  // An has 10 coins by now, so Binh's 50 put another person on the card. That must start the
  // bounce and not the pulse of the figure.
  await give('Binh', 50);
  await cuesAre('vd-hien', 'vd-nhip-xu', 'vd-nay');
});

test('a page for one card draws it even when switched off, and previews show samples', async () => {
  await configure({ the: { id: 'top2', bat: false, duoi: 'ca-hai', nhan: '' } });
  await open('?mau=1');
  // The card top2 was switched off above, so the samples show just ranks 1 and 3. Naming that card
  // in the address, as the next step does, draws it anyway.
  await reads('.mau .vd-ten-chu', 'Top 1', 'Top 3');
  await open('?chinh=1&the=top2');
  await reads('.vd-duoi > :not([hidden])', '99.999');
  await has('.buc', 0);
  await configure({ bat: false });
  await has('.vd-the', 0);
});

test('nothing draws on or moves after the cards have gone', async () => {
  await configure({ the: [{ khung: 'hoa-long-de-vuong' }, { khung: 'hoang-gia-2' }] });
  await give('An', 5);
  await give('Binh', 3);
  await open();
  const layersMoving = () =>
    page.$$eval('.vd-anh-khung canvas', all => all.flatMap(one => one.getAnimations()).length);
  // Drawing and layer movement must both have been seen to happen; otherwise the two zeros at the
  // end would prove nothing.
  await until(drawsInAWhile);
  await until(layersMoving);
  await server.call('POST /api/vinh-danh/dat-lai');
  await has('.vd-the', 0);
  assert.deepEqual(
    [await drawsInAWhile(), await page.evaluate(() => document.getAnimations().length)],
    [0, 0],
  );
});

test('the block of the screen overlay holds cards only while it is shown', async () => {
  await give('An', 5);
  await page.goto(`${server.url}/morvantine/lopphu.live`);
  // The second showing must build the canvas again, and exactly one of it, after the block was
  // emptied.
  for (const hien of [true, false, true]) {
    await server.call('POST /api/lop-phu/config', { khoi: { vinhdanh: { hien } } });
    await has('#khoi-vinhdanh .vd-v3-svga canvas', hien ? 1 : 0);
  }
});

test('the animation carries the name, and gives way to the still picture when asked, or for as long as it is broken', async () => {
  const { x, y, width, height } = SHIPPED_FRAMES['hoa-long-de-vuong'].nameBox;
  const whiteOnPlate = () =>
    page.$eval(
      '.vd-v3-svga canvas',
      (canvas: HTMLCanvasElement, plate) => {
        // The name box is measured on a square of 1024, so it is scaled to the canvas. At a width
        // of 340, a part of 512 becomes 170.
        const area = plate.map(part => (part * canvas.getContext('2d')!.canvas.width) / 1024) as [
          number,
          number,
          number,
          number,
        ];
        const { data } = canvas.getContext('2d')!.getImageData(...area);
        // The data holds four bytes per pixel, and index % 4 === 1 picks the green one. Dividing
        // by a quarter of the length gives the share of bright pixels, from 0 to 1.
        return data.filter((green, index) => index % 4 === 1 && green > 240).length / (data.length / 4);
      },
      [x, y, width, height],
    );
  await configure({ the: [{ cheDo: 'tay', tiktokId: 'an', tenHien: 'WWWWWW' }] });
  await open();
  await has('.vd-v3-svga canvas', 1);
  await until(async () => (await whiteOnPlate()) > 0.1);
  // The wide name must cover over a tenth of the plate, and a single dot under a fortieth. So the
  // bright pixels come from the name and not from the plate.
  await configure({ the: { id: 'top1', tenHien: '.' } });
  await until(async () => (await whiteOnPlate()) < 0.025);

  // a canvas of the movie's full size costs several times as much in every frame
  const sides = () =>
    page.$eval('.vd-v3-svga canvas', (canvas: HTMLCanvasElement) =>
      [canvas.getContext('2d')!.canvas.width, Math.round(canvas.getBoundingClientRect().width)].join(),
    );
  await until(async () => (await sides()) === '340,340');
  await configure({ the: { id: 'top1', co: 250 } });
  // The canvas follows the card's size: 340 at 100 percent becomes 850 at 250. Pixels and shown
  // width must agree.
  await until(async () => (await sides()) === '850,850');

  await configure({ the: { id: 'top1', kieuKhung: 'tinh' } });
  await has('.vd-v3-anh, .vd-v3-ten', 2);
  assert.equal(await drawsInAWhile(), 0);

  await page.route('**/*.svga', route => route.fulfill({ body: 'no movie' }));
  // Another frame is chosen while the route answers with rubbish, so the movie loaded for the
  // previous frame cannot stand in for it.
  await configure({ the: { id: 'top1', kieuKhung: 'dong', khung: 'cute-gau-mat-ong' } });
  await has('.vd-v3-anh[src*="cute-gau"] + .vd-v3-ten', 1);
  // The page is not reloaded or configured again here, so it has to try the movie once more by
  // itself.
  await page.unroute('**/*.svga');
  await has('.vd-v3-svga canvas', 1);
});

test('an animation that takes long plays once it has come; the still picture stands in until then', async () => {
  const { promise: arrival, resolve: arrive } = Promise.withResolvers<void>();
  await page.route('**/*.svga', async route => {
    await arrival;
    await route.continue();
  });
  // The clock has to be installed before the page opens, so that the page's own timers run on it
  // and the jump of eight seconds reaches them.
  await page.clock.install();
  await give('An', 5);
  await open();
  await has('.vd-the', 1);
  await page.clock.fastForward(8000);
  await has('.vd-v3-anh', 1);
  await page.addStyleTag({ content: '.vd-the { --s: 300px !important }' }); // as wide as a canvas that nobody has sized
  arrive();
  await has('.vd-v3-svga canvas', 1);
  await has('.vd-v3-anh', 0);
  // A canvas starts out 300 wide and 150 high, so at this card size its width would look right
  // untouched. The height tells whether it was really sized.
  await until(() =>
    page.$eval(
      '.vd-v3-svga canvas',
      (canvas: HTMLCanvasElement) => canvas.getContext('2d')!.canvas.height === 300,
    ),
  );
});

test('short, long and heavily accented names keep off the edges of every shipped plate', async () => {
  const rims = () =>
    page.$$eval('.vd-v3-ten', async (canvases: HTMLCanvasElement[]) => {
      await document.fonts.ready;
      return canvases.map(canvas => {
        const { data, width, height } = canvas
          .getContext('2d')!
          .getImageData(0, 0, canvas.width, canvas.height);
        // The fourth byte of a pixel is its alpha, so any trace of ink counts, however faint. A
        // blank canvas is reported as empty and cannot pass for a name that keeps its distance.
        const inked = [...Array(width * height).keys()].filter(pixel => data[pixel * 4 + 3]! > 0);
        const isEdge = (pixel: number) =>
          [0, width - 1].includes(pixel % width) || [0, height - 1].includes(Math.floor(pixel / width));
        return inked.length === 0 ? 'empty' : inked.some(isEdge) ? 'touches' : 'inside';
      });
    });
  await open();
  const codes = Object.keys(SHIPPED_FRAMES);
  // The frames go in two batches, because the panel's tests show that a list takes at most eight
  // cards.
  for (const frames of [codes.slice(0, 5), codes.slice(5)])
    for (const tenHien of ['a', 'ẤỖẶỵ', 'Nguyễn Thị Phượng Ẩn 🌸 Đẫm Lệ Quyên Ơi']) {
      await configure({
        the: frames.map(khung => ({
          id: khung,
          khung,
          kieuKhung: 'tinh',
          cheDo: 'tay',
          tiktokId: 'an',
          tenHien,
        })),
      });
      // The new name must be on every card before the canvases are read, or the previous round's
      // drawing would be measured.
      await reads('.vd-ten-chu', ...frames.map(() => tenHien));
      assert.deepEqual(
        await rims(),
        frames.map(() => 'inside'),
        tenHien,
      );
    }
});
