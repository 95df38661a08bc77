// The screen overlay as OBS shows it.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, afterEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import type { OverlayLayersState } from '../../../app/types/layers.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { cellOf, listOf, stateOf } from './layouts.ts';

const bench = await openObsBench('shared', 'likeboard');
after(() => bench.close());

/**
 * One page at a time, shared by the helpers below: open replaces it and the hook closes it, so the
 * tests here cannot run side by side.
 */
let page: Page;
afterEach(() => page.close());

/** The first state comes only when the page asks for it. */
async function open(state: OverlayLayersState): Promise<void> {
  // The bench's server outlives each test. Without this, the handler of an earlier test would
  // answer the new page too, with its own old state.
  bench.io.removeAllListeners('connection');
  bench.io.on('connection', socket => socket.on('xin-trang-thai', () => socket.emit('lop-phu', state)));
  page = await bench.open('/likeboard/', { width: 1080, height: 1920 });
  await present('.qua-bang');
}

/** Returns once the page has heard it. */
async function tell(name: string, payload: object): Promise<void> {
  // The listener has to be in place before the event is sent. The void keeps evaluate from waiting
  // here for a promise that only the emit below can fulfil. Listeners run in the order they were
  // added, so this one fires after those that the page already had.
  await page.evaluate(`void (window.heard = new Promise(resolve => socket.once('${name}', resolve)))`);
  bench.io.emit(name as 'lop-phu', payload as OverlayLayersState);
  // The empty callback drops the event's payload, so that nothing has to be passed back from the
  // page.
  await page.evaluate('heard.then(() => {})');
}

/**
 * From here on the page's timers move only through runFor, which makes the exact times in the
 * tests possible. Call it after open, as it needs the page.
 */
async function stopClock(): Promise<void> {
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(3_600_000);
}

/**
 * Counts elements in the document, shown or not. So open also returns for a board that is still
 * hidden, and boxesOf is the one to ask about what shows.
 */
const has = async (selector: string) => (await page.locator(selector).count()) > 0;
const present = (selector: string) => until(() => has(selector));
const numbers = () => page.locator('.qo-so').allTextContents();

/** Left, top, width and height of each of these that shows. */
const boxesOf = (selector: string): Promise<number[][]> =>
  page.evaluate(
    wanted =>
      [...document.querySelectorAll(wanted)]
        .flatMap(element => [...element.getClientRects()])
        .map(({ left, top, width, height }) => [left, top, width, height].map(Math.round)),
    selector,
  );

test('blocks keep to their edges and scale with the source, upright and wide', async () => {
  const state = stateOf([listOf('ab')]);
  state.config.khoi['ds1'] = { hien: true, ngang: 'phai', doc: 'duoi', x: 0.1, y: 0.25, co: 1.5 };
  await open(state);
  // x and y are fractions of the gap to the right and bottom edges: 1080 - 108 = 972 = 507 + 465,
  // and 1920 - 480 = 1440 = 1128 + 312. The size follows the shorter side of the source, so 1920
  // by 1080 keeps 465 by 312 while 720 by 1280 has two thirds of it.
  const cases = [
    [1080, 1920, '507,1128,465,312'],
    [720, 1280, '338,752,310,208'],
    [1920, 1080, '1263,498,465,312'],
  ] as const;
  for (const [width, height, box] of cases) {
    await page.setViewportSize({ width, height });
    await until(async () => (await boxesOf('[data-khoi=ds1]')).join() === box);
  }
  state.config.khoi.tramgap.hien = true;
  await tell('lop-phu', state);
  assert.deepEqual(await boxesOf('#khoi-tramgap'), [], 'a station needs its jar');
  state.config.khoi.hu.hien = true;
  await tell('lop-phu', state);
  assert.equal((await boxesOf('#khoi-tramgap')).length, 1);
});

test('a gift counts up and glows for its time; a reset and another counter do neither', async () => {
  const lists = [listOf('ab')];
  await open(stateOf(lists, { a: 1 }));
  await stopClock();
  assert.deepEqual([await numbers(), await has('.chay')], [['10', '0'], false]);
  await tell('lop-phu', stateOf(lists, { a: 11 }));
  await page.clock.runFor(350);
  const [halfway] = await numbers();
  // Caught in the middle of the count from 10 to 110: past 60 after 350 ms, but not yet at the
  // end.
  assert.ok(Number(halfway) > 60 && Number(halfway) < 110, halfway);
  assert.equal(await page.textContent('.bay'), '+100');
  // Brings the time since the gift to 7950 ms, when the glow must still be on.
  await page.clock.runFor(7600);
  assert.deepEqual([await numbers(), await has('[data-id=a].chay')], [['110', '0'], true]);
  await page.clock.runFor(100);
  await tell('lop-phu', stateOf(lists, { a: 11, b: 500 }, { so: 'so-luong' }));
  // Read without moving the clock: a change from diamonds to numbers of gifts is put up at once,
  // even for b, whose total rose in the same message.
  assert.deepEqual(await numbers(), ['11', '500']);
  await tell('lop-phu', stateOf(lists, {}, { so: 'so-luong' }));
  await page.clock.runFor(800);
  assert.deepEqual([await numbers(), await has('.chay, .bay')], [['0', '0'], false]);
});

test('the time bar holds the glow, and ends with it also when the last report is lost', async () => {
  await open(stateOf([listOf('ab')]));
  await stopClock();
  const report = (id: string) => ({ giftId: `gift-${id}`, ten: null, conMs: 20_000, dangChayMs: 0 });
  await tell('qua-dem', { ds: [report('a'), report('b')] });
  await page.clock.runFor(10_000);
  assert.equal(await page.locator('.chay.cho-luot .qo-dem.hien').count(), 2);
  // Leaving a out of the report ends its bar at once, but its glow goes on for a while.
  await tell('qua-dem', { ds: [report('b')] });
  assert.deepEqual([await has('[data-id=a] .hien'), await has('[data-id=a].chay')], [false, true]);
  // b was last reported at 10 s with 20 s left. It still glows 34.9 s after that report and is out
  // at 35.1 s, so a lost last report cannot leave it lit for good.
  await page.clock.runFor(34_900);
  assert.deepEqual([await has('[data-id=a].chay'), await has('[data-id=b].chay')], [false, true]);
  await page.clock.runFor(200);
  assert.equal(await has('.qo.chay, .qo-dem.hien, .cho-luot'), false);
});

test('a board for the live only stays up through a reconnect, and its long label scrolls once it shows', async () => {
  const nhan = '<b>Nhảy</b> 一曲 thật dài 💃';
  const list = listOf('ab', { o: [cellOf('a', { nhan, anh: '/gone.png' }), cellOf('b')] });
  await open(stateOf([list, listOf('..', { id: 'empty' })], {}, { hienKhi: 'live' }));
  const shown = [];
  // The same lack of a connection counts differently: connecting before the first live shows
  // nothing, while reconnecting after one keeps the board. The second list has no cells and adds
  // no box, so the count never reaches 2.
  for (const status of ['connecting', 'connected', 'reconnecting', 'disconnected', 'connected']) {
    await tell('connection-status', { status });
    shown.push((await boxesOf('.qua-bang')).length);
  }
  assert.deepEqual(shown, [0, 1, 1, 0, 1]);
  await present('[data-id=a] .qo-nhan.cuon');
  await present('[data-id=a] .no-picture');
  // The long label is there twice, the second copy following the first as it scrolls, and its tags
  // are plain text. The other cell has no label and falls back to its name.
  assert.deepEqual(await page.locator('.qo-chu > span').allTextContents(), [nhan, nhan, 'B']);
});

test('a loop has a seamless copy that counts along, totals do not restart it, and it moves again after a change while hidden', async () => {
  const lists = [listOf('abcdef', { cuon: 'ngang', cuonKieu: 'lap' })];
  await open(stateOf(lists));
  // Keeps the animation object itself. Had new totals built another one, this one would no longer
  // be running, and the check of its playState would fail.
  await page.evaluate("void (window.loop = document.querySelector('.qua-dai').getAnimations()[0])");
  await tell('lop-phu', stateOf(lists, { a: 3 }));
  await present('.qua-bang-sao [data-id=a].chay .qo-so:text-is("30")');
  assert.equal(await page.evaluate('loop.playState'), 'running');
  const [cell, twin] = await boxesOf('[data-id=b]');
  // The copy lies one full round further on, 6 × (150 + 10) = 960, so the jump back to the start
  // cannot be seen.
  assert.equal(twin![0]! - cell![0]!, 960);
  assert.equal((await boxesOf('[data-khoi=ds1]'))[0]?.[2], 310);

  const hidden = stateOf(lists);
  hidden.config.khoi['ds1'] = { ...hidden.config.khoi['ds1']!, hien: false };
  await tell('lop-phu', hidden);
  await until(() => page.evaluate("loop.playState === 'paused'"));
  await tell('lop-phu', stateOf(lists));
  await until(() => page.evaluate("loop.playState === 'running'"));
  await tell('lop-phu', hidden);
  // Goes to the other kind of scrolling and back while the board is hidden, so the settings end as
  // they began. The strip may have a new animation by then, hence the last check asks the element
  // and not the loop kept above.
  for (const cuonKieu of ['qua-lai', 'lap'] as const)
    await tell('lop-phu', {
      ...hidden,
      config: { ...hidden.config, danhSach: [{ ...lists[0]!, cuonKieu }] },
    });
  await tell('lop-phu', stateOf(lists));
  await until(() => page.evaluate(`document.querySelector('.qua-dai').getAnimations().length`));
});

test('a cell keeps its element from list to list, and what has left the layout leaves nothing behind', async () => {
  const scrolling = listOf('abc', { cuon: 'doc', cuonKieu: 'lap' });
  await open(stateOf([scrolling, listOf('d.', { id: 'other' })]));
  await page.evaluate("void (window.cell = BangQua.phan('a').element)");
  await tell('lop-phu', stateOf([listOf('da', { id: 'other' })], { a: 1 }));
  // The very element kept above now sits in the other block, at slot index 1, the second slot of
  // da.
  assert.equal(await page.evaluate("cell.closest('.khoi').dataset.khoi + cell.dataset.cho"), 'other1');
  await tell('lop-phu', stateOf([]));
  assert.equal(await has('.qo, .qua-bang, .qua-khung'), false);
  assert.equal(await page.evaluate("BangQua.phan('a')"), undefined);
});
