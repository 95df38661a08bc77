/*
 * Runs the heart board in a browser under a clock that moves only when told to. Each test opens
 * its own page through openBoard, sends connection states and board states straight to the page's
 * socket listeners, and reads back only what is laid out. As nothing runs between two steps but
 * what runFor lets through, flashes, scrolling and celebrations can be checked to the millisecond.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { DEFAULT_CONFIG } from '../../../app/server/likeboard/config.ts';
import { cutTexts } from '../../support/cut-text.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { openBoard, stateOf, tell } from './board-page.ts';

const bench = await openObsBench('likeboard', 'shared');
after(() => bench.close());

/**
 * The connection comes first because a board that is off air is not laid out, and texts would find
 * nothing.
 */
async function liveBoard(names: Iterable<string>, query = '') {
  const board = await openBoard(bench, query);
  await board.status('connected');
  await board.show(names);
  return board;
}

test('names are text of any length, and a photo that fails leaves no broken picture', async () => {
  const names = ['<img src=x>', '🌸Phương Thảo '.repeat(20)];
  const { page, show, texts } = await liveBoard('');
  assert.deepEqual(await texts('#list > *'), ['Chưa có ai thả tim…']);
  await show('', { top: stateOf(names).top.map(viewer => ({ ...viewer, avatar: '/expired.jpg' })) });
  // The podium puts the second place to the left of the first, so two viewers appear there in
  // reverse, while the list keeps its order.
  assert.deepEqual(await texts('.podium-slot:not(.empty) .podium-name'), names.toReversed());
  assert.deepEqual(await texts('#list > *'), [`🥇${names[0]}2.000`, `🥈${names[1]}1.900`]);
  await until(async () => (await texts('[src="/expired.jpg"]')).length === 0);
  // The second name is 20 times as long as usual and must not widen the board.
  assert.equal(await page.evaluate('board.scrollWidth'), 250);
});

test('only real climbs flash, rows keep their elements, and a new occupant does not count across', async () => {
  const { page, show, texts } = await liveBoard('abcde');
  assert.deepEqual(await texts('.level-up, .row-enter'), []);
  const likes = [9000, 3000, 1900, 1700, 10];
  // From abcde to cabdf: c climbs from third to first, a and b each drop one, d stays, and f takes
  // the place of e. So c flashes on the podium and in the list, and f only enters.
  await show('', { top: stateOf('cabdf').top.map((viewer, index) => ({ ...viewer, likes: likes[index]! })) });
  assert.deepEqual(await texts('.level-up .podium-name, .rank-up .row-name, .row-enter .row-name'), [
    ...'ccf',
  ]);
  // Places two, one, three. Each has a new occupant, so the numbers stand at once; counting from
  // the former viewer's likes would mean nothing.
  assert.deepEqual(await texts('.podium-likes'), ['3.000', '9.000', '1.900']);
  assert.deepEqual(await texts('.row-name'), [...'abcdf']);
  // The rows stay in the document as abcdf and only their order value moves them: a is 1, b is 2
  // and c is 0.
  assert.deepEqual(await page.locator('.row').evaluateAll(rows => rows.map(row => row.style.order)), [
    ...'12034',
  ]);
  // The row of a still belongs to a, so it does count, from 2000 to 3000 within 900 ms.
  assert.equal((await texts('.row-likes'))[0], '2.000');
  await page.clock.runFor(900);
  assert.equal((await texts('.row-likes'))[0], '3.000');
  assert.deepEqual(await texts('.level-up, .rank-up, .row-enter'), []);
});

test('a long list scrolls a row every 3 s and comes round; one that shrinks leaves no gap', async () => {
  const { page, show } = await liveBoard('abcdefgh');
  const offset = async () =>
    Math.abs(Number(await page.evaluate('new DOMMatrix(list.style.transform).f'))) / 32;
  const offsets = [];
  for (let step = 0; step < 6; step++) {
    await page.clock.runFor(3000);
    offsets.push(await offset());
  }
  // Eight rows in a window of five leave three steps, then the list is back at 0.
  assert.deepEqual(offsets, [1, 2, 3, 0, 1, 2]);
  await show('abcde');
  assert.equal(await offset(), 0);
});

test('a goal is celebrated for 1.7 s, but not one that was lowered, raised by hand or passed before the app came', async () => {
  const { page, show, texts } = await liveBoard('a', '?chinh');
  const meter = async () => [
    ...(await texts('#goal-text')),
    await page.evaluate(`document.getElementById('progress-fill').style.width`),
  ];
  // The goal is lowered, then raised again with the total unmoved. In the last step the total
  // leaps from 0 to 4000, past the former goal of 100, and that is no celebration either.
  for (const state of [{}, { goal: 4500 }, {}, { goal: 100, totalLikes: 0 }, { totalLikes: 4000 }]) {
    await show('a', state);
    assert.deepEqual(await texts('.goal-hit'), []);
  }
  await show('a', { goal: 7500, totalLikes: 5100, progress: 0 });
  await page.clock.runFor(1699);
  // An update during the celebration must wait: the old goal and the full bar stay until 1700 ms,
  // and only then the newest state shows, its 0.125 rounded to 13%.
  await show('a', { goal: 7500, totalLikes: 5400, progress: 0.125 });
  assert.deepEqual(await meter(), ['🎉 Đạt mục tiêu 5.000 tim!', '100%']);
  await page.clock.runFor(1);
  assert.deepEqual(await meter(), ['Mục tiêu: 7.500 tim', '13%']);
});

test('of the cards that come during one only the last follows, and none outlives the live', async () => {
  const { page, status, texts } = await liveBoard('a');
  const card = (name: string) =>
    tell(page, 'likeboard-card', { name, burst: 1250, threshold: 400, multiplier: 3 });
  const shownAfter = async (ms: number) => {
    await page.clock.runFor(ms);
    return (await texts('.show :is(#milestone-name, #milestone-mult, #milestone-desc)')).join(' ');
  };
  // a shows at once, and b, c and d compete for the one waiting place. The first is gone by 4899
  // ms and d follows at 4900 ms.
  for (const name of 'abcd') await card(name);
  assert.equal(await shownAfter(4499), 'a x3 Tap liên tục 1.250 tim');
  assert.equal(await shownAfter(400), '');
  assert.match(await shownAfter(1), /^d /);
  await card('e');
  // The error takes away d as well as the waiting e, and f is dropped because it comes off air.
  // None may turn up once the room is live again.
  await status('error');
  await card('f');
  await status('connected');
  assert.deepEqual([await shownAfter(0), await shownAfter(5000)], ['', '']);
});

test('a reconnect keeps the board; off air the sample stands in, or the board goes', async () => {
  const { page, status, show, texts } = await liveBoard('ab');
  const seen = async () => [...(await texts('#total')), (await texts('.row')).length];
  await status('reconnecting');
  assert.deepEqual(await seen(), ['4.000', 2]);
  await status('disconnected');
  // No total is laid out, so only the row count of 0 remains in the array.
  assert.deepEqual(await seen(), [0]);
  await page.evaluate('BangTim.datMau(true)');
  await show('ab');
  assert.deepEqual(await seen(), ['7.081', 6]);
  await status('connected');
  // Live but without any ranking so far, the sample stays until the first real names come.
  await show('');
  assert.deepEqual(await seen(), ['7.081', 6]);
  await show('abc');
  assert.deepEqual(await seen(), ['4.000', 3]);
  // stateOf sets hadRanking to false for an empty string, so it is set here by hand: a ranking
  // that was emptied shows the hint and not the sample.
  await show('', { totalLikes: 0, hadRanking: true });
  assert.deepEqual(await texts('.row, .list-hint'), ['Chưa có ai thả tim…']);
  await status('idle');
  assert.deepEqual(await seen(), ['7.081', 6]);
  await page.evaluate('BangTim.datMau(false)');
  assert.deepEqual(await texts('#board'), []);

  // With this query the sample stays even when it is switched off.
  const preview = await openBoard(bench, '?chinh');
  await preview.page.evaluate('BangTim.datMau(false)');
  assert.deepEqual(await preview.texts('#total'), ['7.081']);
});

test('no theme cuts a long title or the marks of a name', async () => {
  for (const name of ['tim', 'hong', 'hoangkim', 'halloween']) {
    const { page, status, show } = await openBoard(bench, `?theme=${name}`);
    await status('connected');
    await show('abcdef');
    // Put in by hand, as a longer title than the board's own is what could be cut.
    const isWhole = await page.$eval('.title-text', element => {
      element.textContent = 'Bảng xếp hạng tim';
      return element.scrollWidth <= element.clientWidth;
    });
    assert.ok(isWhole, name);
    assert.deepEqual(await cutTexts(page), []);
  }
});

test("the address's theme holds over the stored one", async () => {
  for (const [query, expected] of [
    ['', 'halloween'],
    ['?theme=hong', 'hong'],
    ['?theme=abc', 'tim'],
  ]) {
    const { show, theme } = await openBoard(bench, query);
    await show('', { config: { ...DEFAULT_CONFIG, theme: 'halloween' } });
    assert.equal(await theme(), expected);
  }
});
