// The gift jar as OBS shows it.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, afterEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { artworkUrl } from '../../../app/common/jar/artwork.ts';
import type { JarConfig } from '../../../app/types/jar.ts';
import { cutTexts } from '../../support/cut-text.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { stateOf } from '../layers/layouts.ts';
import { loseGraphics, openBoard, shownTexts, tell } from '../likeboard/board-page.ts';
import { beadsOf, turnOf } from './bench.ts';

const bench = await openObsBench('shared', 'likeboard');
after(() => bench.close());

/**
 * Set by open() for each test and closed after it, so no jar state passes from one test to the
 * next.
 */
let page: Page;
afterEach(() => page.close());

/**
 * Sends a complete layout built afresh from stateOf([]), so options given in an earlier call do
 * not carry over. With hien false the three blocks are switched off together.
 */
function configure(hu: Partial<JarConfig> = {}, hien = true) {
  const state = stateOf([]);
  Object.assign(state.config.hu, hu);
  for (const id of ['hu', 'tramgap', 'maybay']) state.config.khoi[id]!.hien = hien;
  return tell(page, 'lop-phu', state);
}

const skinIs = (skin: string) => until(() => page.evaluate(`HuQua.skinVe() === '${skin}'`));
const beadCount = () => page.evaluate('HuQua.soVien()');
const fill = (count: number) => tell(page, 'hu-qua-du', { vien: beadsOf(count), top: [], xuBiTrom: 0 });
const onStage = () => page.locator('#tc-san > *, .dang-dien').count();

/** The pictures and the frame callbacks that the page asks for while this goes on. */
async function workDuring(act: () => Promise<unknown>): Promise<number> {
  // The counters go in front of the page's own functions and still call them, so the page behaves
  // as before while it is measured. They stay in place and stack up on a further call, so an exact
  // bound belongs to the first call on a page.
  await page.evaluate(`{
    window.work = 0;
    for (const [owner, name] of [[window, 'requestAnimationFrame'], [OffscreenCanvasRenderingContext2D.prototype, 'drawImage']]) {
      const real = owner[name];
      owner[name] = function (...values) { work++; return real.apply(this, values); };
    }
  }`);
  await act();
  await page.clock.runFor(500);
  return page.evaluate('work');
}

/**
 * Waiting for the cute skin makes sure that the layout has arrived and its artwork is drawn before
 * a test sends beads.
 */
async function open(hu: Partial<JarConfig> = {}): Promise<void> {
  ({ page } = await openBoard(bench));
  await configure(hu);
  await skinIs('cute');
}

test('a jar at rest does no work, however often the layout is sent', async () => {
  await open();
  await fill(6);
  await page.clock.runFor(11_000); // by then even a rolling bead is eased to a stand, and the jar was painted again
  assert.equal(await beadCount(), 6);
  // once a second the page asks for two frames, to learn whether it is shown
  assert.ok((await workDuring(() => configure())) <= 2);
  // The counterpart to the check above: a layout that does differ must cause drawing, which also
  // proves that the counters work. The beads stay in the jar.
  assert.ok((await workDuring(() => configure({ coQua: 2 }))) > 0);
  assert.equal(await beadCount(), 6);
});

test('a page whose timers come late, all at once, leaves no canvas behind', async () => {
  await open();
  await loseGraphics(page);
  const canvases = () => page.locator('canvas').count();
  const before = await canvases();
  // fastForward fires a due timer at most once, like a page that was suspended for a minute. Any
  // canvas made on such a wake-up and not removed would show in the count below.
  for (let stall = 0; stall < 3; stall++) await page.clock.fastForward(60_000);
  await page.clock.runFor(2500);
  assert.equal(await canvases(), before);
});

test('a jar for the live only takes no gifts before it, and names its giver as text during it', async () => {
  await open({ hienKhi: 'live' });
  const top = [{ hang: 1, ten: '<b>An</b>', avatar: null, giaTri: 1200, soQua: 3 }];
  const drop = { nguoi: '<b>An</b>', ten: 'Rose', anh: null, soLuong: 3, kimCuong: 1, vien: 3, hang: 1, top };
  const texts = () => shownTexts(page, '#hu-tb-ten, #hu-tb-so, .hu-top-ten, .hu-top-xu');
  // Sent before the connection is reported, this drop must vanish: the same drop sent again later
  // gives 3 beads, not 6.
  await tell(page, 'hu-qua', drop);
  assert.deepEqual(await texts(), []);
  await tell(page, 'connection-status', { status: 'connected' });
  await tell(page, 'hu-qua', drop);
  await page.clock.runFor(500);
  // The name comes back with its tags as visible characters, so it was not parsed as HTML. The
  // value 1200 is shown with a dot between the thousands.
  assert.deepEqual([await beadCount(), await texts()], [3, ['<b>An</b>', '×3', '<b>An</b>', '1.200']]);
  await until(async () => (await page.locator('.vzl-ranks-ready .vzl-rank-canvas').count()) === 3);

  // enlarged, the rank frames stay sharp
  const layerWidth = () => page.$eval('.vzl-rank-canvas canvas', (layer: HTMLCanvasElement) => layer.width);
  const before = await layerWidth();
  // The old animations are kept on window because the enlarged frames get new ones. Afterwards the
  // old ones must be idle, that is cancelled; the comparison with a single 'idle' also fails if
  // there were none to begin with.
  await page.evaluate(
    `window.old = document.querySelector('.vzl-rank-canvas canvas').parentElement.getAnimations({ subtree: true })`,
  );
  await page.evaluate(`document.getElementById('khoi-hu').style.transform = 'scale(2)'`);
  await page.clock.runFor(10_000);
  assert.ok((await layerWidth()) > 1.5 * before);
  assert.deepEqual(await page.evaluate('[...new Set(old.map(({ playState }) => playState))]'), ['idle']);

  // one that runs unseen costs the page a turn for every picture of the stream
  const moving = () =>
    page.$eval(
      '#hu-top',
      row => row.getAnimations({ subtree: true }).filter(({ playState }) => playState === 'running').length,
    );
  // Hidden must lead to no running animation, and shown again to at least one, so the pause is
  // proven not to be final.
  for (const isHidden of [true, false]) {
    await page.evaluate(`document.getElementById('khoi-hu').hidden = ${isHidden}`);
    await until(async () => (await moving()) > 0 !== isHidden);
  }
});

test('a steal and a return leave nothing on the picture, also when the jar is emptied or switched off meanwhile', async () => {
  await open();
  // The three rounds share one page, so whatever a round leaves behind would also upset the next.
  // fill() sends xuBiTrom 0, which resets the badge first; the return then reports 7, except where
  // emptying the jar clears it again.
  for (const [disturb, beads, badge] of [
    [async () => {}, 3, ['7']],
    [() => fill(0), 0, []],
    [() => configure({}, false), 3, ['7']],
  ] as const) {
    await fill(3);
    await page.clock.runFor(200);
    await tell(page, 'hu-tro-choi', turnOf({ xuBiTrom: 8 }));
    await tell(page, 'hu-tro-choi', turnOf({ phe: 'cuu', xuBiTrom: 7 }));
    await page.clock.runFor(100);
    // Proves that the turns are really on stage when the disturbance comes; otherwise the final
    // zero would say nothing.
    assert.equal(await onStage(), 2);
    await disturb();
    // Several leaps are needed, 15 seconds in all, because a timer set during one leap may not
    // come due until a later one.
    for (let stall = 0; stall < 6; stall++) await page.clock.fastForward(2500);
    await configure();
    await page.clock.runFor(100);
    assert.deepEqual(
      [await onStage(), await beadCount(), await shownTexts(page, '#hu-khien-so')],
      [0, beads, badge],
    );
  }
});

test("the notice bar shows a game turn's whole line, and the marks of every name", async () => {
  await open();
  // A hundred beads with one picture make the line long, so that the height check and cutTexts()
  // have something to catch.
  const vienTacDong = beadsOf(100, 1, '/gift.png');
  const turn = turnOf({ phe: 'cuu', danhHieu: 'Thiên Nga Thánh Quang', anhQua: '/gift.png', vienTacDong });
  await tell(page, 'hu-tro-choi', turn);
  assert.deepEqual(await shownTexts(page, '#hu-tb-qua'), ['Thiên Nga Thánh Quang · Trả lại 100 quà']);
  assert.ok(
    await page.$eval('.hu-tb-dong', ({ scrollHeight, clientHeight }) => scrollHeight <= clientHeight),
  );
  assert.deepEqual(await cutTexts(page), []);
});

test('a design that is missing at first is fetched again', async () => {
  await open();
  const anhRieng = artworkUrl('01234567-89ab-cdef-0123-456789abcdef');
  // The wait is set up before the layout is sent, or a quick answer could slip by unnoticed.
  const refused = page.waitForResponse(response => response.url().endsWith(anhRieng));
  await configure({ skin: 'custom', anhRieng });
  await refused;
  // As long as the design cannot be loaded, the jar is drawn with the classic skin.
  await skinIs('classic');
  // From here on the server has an answer for the address. The retry hangs on the page's fake
  // clock, so the loop below moves that clock on between its looks.
  bench.app.get(anhRieng, (_req, res) => res.redirect('/likeboard/jar-3d/assets/jar-luxury.png'));
  await until(async () => {
    await page.clock.fastForward(10_000);
    return page.evaluate(`HuQua.skinVe() === 'custom'`);
  });
  assert.deepEqual(await shownTexts(page, '#hu-ten'), []);
});
