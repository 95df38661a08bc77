// The wheel in the browser that OBS has, with a clock that stands still.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, afterEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import type { WheelConfig } from '../../../app/types/wheel.ts';
import { OBS_VIEWPORT } from '../../support/every-feature.ts';
import { graphicsMegabytes } from '../../support/graphics-memory.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { loseGraphics, openBoard, shownTexts, tell } from '../likeboard/board-page.ts';
import { spinOf, stateOf } from './spins.ts';

const bench = await openObsBench('likeboard', 'vong-quay', 'shared');
after(() => bench.close());

let page: Page;
afterEach(() => page.close());

/** Counts the frames of the wheel's canvas and the notes that were made. */
const COUNTERS = `{
  globalThis.counts = { frames: 0, notes: 0 };
  const { clearRect } = OffscreenCanvasRenderingContext2D.prototype;
  OffscreenCanvasRenderingContext2D.prototype.clearRect = function (...area) {
    if (this === document.getElementById('vq-banh')?.getContext('2d')) counts.frames++;
    clearRect.apply(this, area);
  };
  OscillatorNode.prototype.start = () => counts.notes++;
  OscillatorNode.prototype.stop = () => {};
}`;

const counts = () => page.evaluate<{ frames: number; notes: number }>('counts');
const texts = (selector: string) => shownTexts(page, selector);
/**
 * Hides or shows the block from outside, without telling the wheel's code.
 */
const showBlock = (isShown: boolean) =>
  page.evaluate(`document.getElementById('khoi-vongquay').hidden = ${!isShown}`);

/**
 * Opens the board with the counters and the blocked files in place before its scripts run, then
 * shows the block and sends the state. The default pattern is one that the page's addresses are
 * not expected to match.
 */
async function openBlock(config: Partial<WheelConfig>, missingFiles = /never/, query = ''): Promise<void> {
  ({ page } = await openBoard(bench, query, async page => {
    await page.addInitScript(COUNTERS);
    await page.route(missingFiles, route => route.abort());
  }));
  await showBlock(true);
  await tell(page, 'vong-quay', stateOf(config));
}

/**
 * Sends a spin and moves the clock just past its stop: 20 + 7700 + 50 = 7770 ms, where an
 * appearing wheel needs about 7650. The jump fires due timers at most once, so the frames in
 * between are not drawn one by one, and the last 50 ms paint the result.
 */
async function spinToItsEnd(...spin: Parameters<typeof spinOf>): Promise<void> {
  await tell(page, 'vong-quay-quay', spinOf(...spin));
  await page.clock.runFor(20); // it begins with its first frame
  await page.clock.fastForward(7700);
  await page.clock.runFor(50);
}

test('the slot painted under the needle is the announced one, which no block covers, and the wheel rests once it has left', async () => {
  await openBlock({ kim: 'trai' });
  // Gives the id of whatever lies topmost at the centre of the wheel, which shows whether another
  // block covers it.
  const onTop = () =>
    page.evaluate(`{
      const { x, y, width, height } = document.getElementById('vq-banh').getBoundingClientRect();
      document.elementFromPoint(x + width / 2, y + height / 2).id;
    }`);
  // Puts a block as large as the board behind the wheel's in document order, so that it covers the
  // wheel until a spin lifts it.
  await page.evaluate(`document.getElementById('khoi-vongquay').after(Object.assign(
    document.createElement('div'),
    { id: 'other', className: 'khoi', style: 'width: 1080px; height: 1920px' },
  ))`);
  assert.equal(await onTop(), 'other');
  await spinToItsEnd(2, 6, { nguoi: '<b>An</b>' });
  assert.equal(await onTop(), 'vq-banh');
  const [red = 0, green = 0, blue = 0] = await page.evaluate(() => {
    // Reads one pixel near the left edge at half height, where the needle of 'trai' points.
    // Winners count from 0, so winner 2 is the third slot.
    const canvas = document.getElementById('vq-banh') as HTMLCanvasElement;
    return [...canvas.getContext('2d')!.getImageData(canvas.width * 0.118, canvas.height / 2, 1, 1).data];
  });
  assert.ok(green > red + 40 && green > blue + 30, `the third slot is green, not ${[red, green, blue]}`);
  assert.deepEqual(await texts('#vq-kq > *, #vq-phao'), ['🎉 <b>An</b> quay trúng', 'Ô 2', '']);
  assert.ok((await counts()).notes >= 4);

  // Passes the time of the result and of the leaving. From then on a further second must add
  // neither a frame nor a note.
  await page.clock.fastForward(6000);
  await page.clock.runFor(3000);
  const before = await counts();
  await page.clock.runFor(1000);
  assert.deepEqual([await texts('#vq-san, #vq-phao'), await counts()], [[], before]);
  // the picture of the whole window is not kept
  await until(() => page.$eval('#vq-phao', canvas => (canvas as HTMLCanvasElement).width === 0));
});

test('however often the confetti flies, its pictures do not pile up in the graphics process', async () => {
  // Each win fires the confetti and steps it by 0.1 per animation frame until nothing flies, so
  // the wins come one after another and never overlap.
  const script = await bench.script(`
    import { Confetti } from './vong-quay/player/confetti.ts';
    const confetti = new Confetti();
    globalThis.win = async times => {
      for (; times > 0; times--) {
        confetti.banPhao(document.body.getBoundingClientRect());
        while (confetti.isFlying) {
          await new Promise(requestAnimationFrame);
          confetti.vePhao(0.1);
        }
      }
    }`);
  const style = 'position: fixed; width: 100%; height: 100%';
  page = await bench.open(
    `<body><canvas id="vq-phao" style="${style}"></canvas><script src="${script}"></script>`,
    OBS_VIEWPORT,
  );
  // The first wins claim memory that is needed only once; measuring after them leaves just what
  // each further win adds.
  await page.evaluate('win(3)');
  const before = await graphicsMegabytes(bench.browser);
  await page.evaluate('win(10)');
  const grown = (await graphicsMegabytes(bench.browser)) - before;
  assert.ok(grown < 100, `ten wins took ${grown.toFixed()} MB`);
});

test('slot texts are written once for a turning wheel, and anew for other slots, styles and sizes', async () => {
  await openBlock({});
  // Records which texts each frame writes. The second frame differs from the first in its angle
  // alone and writes none; then the slots, the size and the style change in turn, and each change
  // writes them again. The slots are a new array in each frame, so they have to be compared by
  // content.
  const written = await page.evaluate(`{
    const written = [];
    OffscreenCanvasRenderingContext2D.prototype.fillText = text => written.push(text);
    const pen = document.createElement('canvas').getContext('2d');
    const frames = [[100, '1', 'ab'], [100, '1', 'ab'], [100, '1', 'cd'], [200, '1', 'cd'], [200, 'ac-quy', 'cd']];
    frames.map(([size, kieu, slots], goc) => {
      BanhXe.ve(pen, size, { kieu, o: [...slots], goc });
      return written.splice(0).join('');
    });
  }`);
  assert.deepEqual(written, ['ab', '', 'cd', 'cd', 'cd']);
});

test('a hidden block plays its spins unseen and unheard, and draws again when it is shown', async () => {
  await openBlock({ hienKhi: 'luon' });
  await showBlock(false);
  await spinToItsEnd(1);
  // The text is read straight from the element, because the hidden block has no visible texts to
  // list.
  assert.equal(await page.evaluate(`document.getElementById('vq-kq-chu').textContent`), 'Ô 1');
  assert.deepEqual([await counts(), await texts('#vq-phao')], [{ frames: 0, notes: 0 }, []]);
  await page.clock.runFor(100);
  await showBlock(true);
  // The clock moves only when told to, so it is pushed on by 20 ms at each try until a frame
  // comes.
  await until(async () => {
    await page.clock.runFor(20);
    return (await counts()).frames > 0;
  });
});

test('a preview sounds only while no source in OBS does', async () => {
  // The page without a query is a source itself and sounds although one is announced; with
  // '?chinh' it is a preview and gives way to that source.
  for (const [query, sources, isHeard] of [
    ['', { vongquay: true }, true],
    ['?chinh', {}, true],
    ['?chinh', { vongquay: true }, false],
  ] as const) {
    // The listener has to be there before the page opens, since the page registers itself once it
    // is connected.
    const announced = new Promise(resolve =>
      bench.io.once('connection', socket => socket.once('am-dang-ky', resolve)),
    );
    await openBlock({}, /never/, query);
    assert.deepEqual(await announced, { trang: 'vongquay', xemTruoc: query !== '' });
    await tell(page, 'am-nguon', sources);
    await spinToItsEnd(1);
    assert.equal((await counts()).notes > 0, isHeard);
    // Only the last row is not heard, and its page is left to afterEach; the others must close
    // here before the next one opens.
    if (isHeard) await page.close();
  }
});

test('a skin shows its result in its own frame, and on the card when a file is missing', async () => {
  await openBlock({ kieu: 'thien-than', amThanh: false }, /ac-quy\/(kq\.json|pointer)/);
  // The skin's files load in real time while the clock stands still, so the spin is ended and
  // repeated until its result appears in the frame.
  await until(async () => {
    await tell(page, 'vong-quay-ket-thuc', null);
    await spinToItsEnd(1);
    return (await texts('#vq-kq-khung')).length === 1;
  });
  assert.deepEqual(await texts('#vq-kq'), []);
  await tell(page, 'vong-quay-ket-thuc', null);

  // a canvas that is made anew just before it shows is seen at once
  await loseGraphics(page);
  await page.clock.fastForward(10_000);
  await page.clock.fastForward(3000);
  await spinToItsEnd(1);
  // An empty opacity means that no fade is left on the canvas, so the result is visible from its
  // first moment.
  assert.equal(
    await page.$eval('#vq-kq-khung:not([hidden])', (canvas: HTMLElement) => canvas.style.opacity),
    '',
  );
  await tell(page, 'vong-quay-ket-thuc', null);

  // The files blocked at the start belong to this skin, so its result falls back to the card. With
  // amThanh off, no spin of the whole test made a note.
  await tell(page, 'vong-quay', stateOf({ kieu: 'ac-quy', amThanh: false }));
  await spinToItsEnd(3);
  assert.deepEqual(
    [await texts('#vq-kq > *, #vq-kq-khung'), (await counts()).notes],
    [['🎉 Kết quả', 'Ô 3'], 0],
  );
});

test('the page of its own shows a preview at once, and counts the spins that a pause holds', async () => {
  // Sends the paused state before the spins, as soon as the page connects, so that all three are
  // held and counted.
  bench.io.once('connection', socket => {
    socket.emit('vong-quay', stateOf({}, true));
    for (const winner of [1, 2, 3]) socket.emit('vong-quay-quay', spinOf(winner));
  });
  page = await bench.open('/vong-quay/?chinh');
  await until(async () => (await texts('#vq-tieu-de, #vq-cho')).join() === 'Vòng quay may mắn,+3 lượt');
});
