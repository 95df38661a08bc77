/*
 * Drives the donation overlay in a real browser by pushing packages to it over a socket and
 * reading what it draws, says and reports. The bench is shared, while a test that needs a page
 * gets its own from openOverlay, which sets its spies before the page's code runs and pairs the
 * page with its socket. A test then sends an item or null with a chosen server time, and send
 * returns when the page has taken it in. Pages must connect one after another, because the next
 * connection is taken for the page just opened.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, type TestContext, test } from 'node:test';
import { cleanTicker } from '../../../app/common/donations/layout.ts';
import { AM_CHUA } from '../../../app/public/donate-overlay/voice/temple-timing.ts';
import type { DonatePlayback, DonationItem, DonationType } from '../../../app/types/donations.ts';
import { GAME_CONTENT } from '../../stand-ins/cloud/donations.ts';
import { itemOf, packageOf, STARTED_AT } from '../../support/donation-packages.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';

const bench = await openObsBench('donate-overlay', 'chua-overlay', 'shared');
after(() => bench.close());

async function openOverlay(t: TestContext) {
  const page = await bench.browser.newPage({ viewport: { width: 1080, height: 1920 } });
  t.after(() => page.close());
  // This runs before the page's own scripts, so code that keeps a reference to one of these
  // functions keeps the counting one.
  await page.addInitScript(() => {
    const spy = { frames: 0, tones: 0, said: [] as string[] };
    const { requestAnimationFrame } = window;
    const { start } = OscillatorNode.prototype;
    window.requestAnimationFrame = run => {
      spy.frames++;
      return requestAnimationFrame(run);
    };
    OscillatorNode.prototype.start = function (at) {
      spy.tones++;
      start.call(this, at);
    };
    speechSynthesis.speak = ({ text, rate }) => void spy.said.push(`${rate.toFixed(2)} ${text}`);
    Object.assign(window, { spy });
  });
  // The listener is there before the page loads, or a quick connection would be missed. It takes
  // whichever socket comes next.
  const connected = new Promise<string>(resolve => bench.io.once('connection', ({ id }) => resolve(id)));
  await page.goto(`${bench.url}/donate-overlay/`);
  const socket = bench.io.sockets.sockets.get(await connected)!;
  let turn = 0;
  return {
    page,
    socket,
    boxOf: (id: string): Promise<DOMRect> =>
      page.evaluate(`document.getElementById('${id}').getBoundingClientRect().toJSON()`),
    texts: (selector: string) => page.locator(selector).allTextContents(),
    /** Returns once the page has drawn the package. */
    async send(active: DonationItem | null, fields: Partial<DonatePlayback> = {}) {
      // Each call has its own height for the ticker: the third package gives 3%, which no earlier
      // one could have set. A y in the given fields is overwritten.
      const y = ++turn;
      socket.emit(
        'donate-playback',
        packageOf(active, { ...fields, ticker: { ...cleanTicker(fields.ticker), y } }),
      );
      await until(() => page.evaluate(`document.getElementById('ticker').style.top === '${y}%'`));
    },
  };
}

/** Long enough that a slow machine stays within the part of the frame that a test has chosen. */
const durationMs = 1_000_000;
/**
 * At 0.65 the server's time is 650 s after the start. From 0.6 a page has 50 s of real time before
 * it gets there by itself.
 */
const at = (progress: number) => ({ serverNow: STARTED_AT + progress * durationMs });

test('each game shows its outcome at 65 %, also when that arrives only with a later package', async t => {
  const { send, texts } = await openOverlay(t);
  for (const [type, selector, outcome] of [
    ['quiz', '.correct', ['A. Hồng']],
    ['mystery', '.correct', ['B. Nhảy']],
    ['dice', '[data-face]', ['⚅', '⚂', '⚄']],
    ['duck', '.finished .duck-name', ['Vịt Nắng']],
    ['claw', '.success .prize', ['🧸']],
    ['wheel', '#result:not([hidden])', ['Nhảy một điệu']],
  ] as const) {
    const item = itemOf({ ...(GAME_CONTENT[type] as object), id: type, type, durationMs });
    // The page meets the item without its outcome, and the mystery even without its options. The
    // full data follows at 0.6, when the outcome must still be hidden.
    await send({ ...item, ...(type === 'mystery' && { options: {} }), result: {} }, at(0));
    await send(item, at(0.6));
    assert.deepEqual(await texts(selector), [], type);
    await send(item, at(0.65));
    await until(async () => (await texts(selector)).length > 0);
    assert.deepEqual(await texts(selector), outcome);
  }
});

test("strangers' words are text, odd data draws something, and the card stays on the page", async t => {
  const { page, send, texts, boxOf } = await openOverlay(t);
  const markup = '<img src=x onerror=alert(1)>';
  // Eleven answers, two of them not text, a wheel with a null, and an object in place of a number.
  // The result below points to index 99, past the end of both lists.
  const options = {
    question: markup,
    answers: [markup, null, 3, ...'abcdefgh'],
    wheelItems: [markup, null],
    diceCount: {},
  };
  await page.setViewportSize({ width: 400, height: 300 });
  for (const type of [...Object.keys(GAME_CONTENT), 'unknown'] as DonationType[]) {
    const result = { index: 99, label: markup, dice: 'x' };
    const item = itemOf({
      id: type,
      type,
      donorName: markup,
      message: markup.repeat(9),
      options,
      result,
      durationMs,
    });
    await send(item, { ...at(0.9), top: [{ name: markup, amount: 0 }] });
    // Taken as text, the label comes back character for character; parsed as markup it would leave
    // an element without text.
    await until(async () => (await texts('#result'))[0] === markup);
    const box = await boxOf('effect-shell');
    assert.ok(box.width > 0 && box.width <= 385 && box.height <= 283, type);
    assert.equal(await page.locator('img').count(), 0);
  }
});

test('the ticker covers its window with equal halves, and moving it does not rebuild it', async t => {
  const { page, send, boxOf } = await openOverlay(t);
  const top = [{ name: 'An', amount: 20_000 }];
  await send(null, { top, ticker: cleanTicker({ width: 70, scale: 0.6 }) });
  // The handle stays tied to this one element, so after a rebuild isConnected would be false
  // although an equal item is on the page.
  const first = await page.evaluateHandle(() => document.querySelector('.top-item')!);
  await send(null, { top, ticker: cleanTicker({ x: 40, width: 70, scale: 0.6 }) });
  assert.ok(await first.evaluate(item => item.isConnected));
  const { x, width } = await boxOf('ticker');
  // x is the middle of the ticker and width its share of the page: 40 % and 70 % of 1080 are 432
  // and 756. The scale of 0.6 does not enter.
  assert.deepEqual([x + width / 2, width].map(Math.round), [432, 756]);
  const widthOf = async (id: string) => (await boxOf(id)).width;
  await until(async () => (await widthOf('ticker-track')) >= 2 * (await widthOf('ticker-window')));
  assert.equal((await page.locator('.top-item').count()) % 2, 0);
});

test('a theme finds its particles again, and at rest the page asks for no frame', async t => {
  const { page, send } = await openOverlay(t);
  const particles = () => page.locator('#bo-hat').innerHTML();
  await send(itemOf(), { bo: 'noel' });
  const snow = await particles();
  await send(itemOf());
  assert.equal(await page.locator('#bo-hat[hidden]').count(), 1);
  await send(itemOf(), { bo: 'noel' });
  assert.equal(await particles(), snow);
  await send(null, { bo: 'nganha' });
  assert.equal(await page.locator('#bo-hat > *').count(), 14);
  assert.equal(await page.locator('#effect').getAttribute('hidden'), '');
  // The loop itself asks for five frames through the counting function, so a sum of five leaves
  // none for the page.
  const framesAsked = await page.evaluate(`(async before => {
    for (let left = 5; left > 0; left--) await new Promise(requestAnimationFrame);
    return spy.frames - before;
  })(spy.frames)`);
  assert.equal(framesAsked, 5);
});

test("without recordings the page makes the bell itself and reads with the browser's voice", async t => {
  const { page, send } = await openOverlay(t);
  await page.route('**/*.mp3', route => route.abort());
  await send(itemOf({ tts: true, voice: 'vi-warm', amount: 100_000, durationMs }), { bo: 'chua' });
  await until(() => page.evaluate('spy.said.length'));
  assert.deepEqual(await page.evaluate('[spy.tones, spy.said]'), [
    4,
    ['0.92 Thí chủ Minh Anh vừa cúng dường 100.000 đồng. Công đức vô lượng, thiện tai thiện tai!'],
  ]);
});

test('a page that draws no frame reports the end of what it reads out', async t => {
  const { page, socket, send } = await openOverlay(t);
  // No frame callback runs from here on, so the end has to be noticed by something other than
  // drawing.
  await page.evaluate('requestAnimationFrame = () => 0');
  const ended: string[] = [];
  socket.on('donate-ended', ({ eventId }) => ended.push(eventId));
  await send(itemOf({ tts: true, durationMs: 1000 }));
  await until(() => ended.length > 0);
});

test('every picture, font and cue that the page names is served', async () => {
  const sheets = [
    'donate-overlay/overlay.css',
    'donate-overlay/ticker-themes.css',
    'chua-overlay/font/playfair.css',
  ];
  const css = await Promise.all(sheets.map(async sheet => (await fetch(`${bench.url}/${sheet}`)).text()));
  // Addresses that begin with a slash are matched: url("/a/b.webp") gives /a/b.webp, and a data
  // address is passed over.
  const inSheets = [...css.join().matchAll(/url\("?(\/[^")]+)/g)].map(([, address]) => address!);
  const inScripts = [
    'ca.svg',
    'chua/kc.svg',
    ...[1, 2, 3, 4, 5, 6, 7].map(rank => `chua/top-${rank}.webp`),
    ...AM_CHUA.flat().map(([name]) => `chua/am/${name}.mp3`),
  ];
  // Without this, an expression that matches nothing would leave the loop with the script names
  // alone, and the test could still pass.
  assert.ok(inSheets.length > 50);
  for (const address of [...inSheets, ...inScripts.map(path => `/donate-overlay/${path}`)])
    assert.equal((await fetch(bench.url + address, { method: 'HEAD' })).status, 200, address);
});

test('a restarted server reloads the page, but not under a donation', async t => {
  const { page, socket, send } = await openOverlay(t);
  await send(null);
  await send(itemOf(), { ban: 'two' });
  const reloaded = page.waitForEvent('load');
  // Emitted directly, since send would go on asking a page that is being replaced.
  socket.emit('donate-playback', packageOf(null, { ban: 'two' }));
  await reloaded;
});

test('a card leaves the stream when the server stays away, and not when it comes back', async t => {
  const { page, socket, send } = await openOverlay(t);
  const isShown = async () => (await page.locator('#effect:not([hidden])').count()) === 1;
  const cut = async (line: typeof socket) => {
    line.disconnect();
    await until(() => page.locator('#connection-state', { hasText: 'Đang kết nối lại' }).count());
  };
  await page.clock.install();
  await send(itemOf({ durationMs }));
  await cut(socket);
  const returned = new Promise<typeof socket>(resolve => bench.io.once('connection', resolve));
  // A client that the server has disconnected does not reconnect by itself. This event, as on a
  // return from the page cache, makes the page connect again.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  const line = await returned;
  line.emit('donate-playback', packageOf(itemOf({ durationMs, paused: true, pausedAt: STARTED_AT })));
  await until(() => page.locator('#queue-label', { hasText: 'Đang tạm dừng phát' }).count());
  // Twice the length would be enough to remove the card if the loss of the first connection were
  // still being counted.
  await page.clock.fastForward(2 * durationMs);
  assert.equal(await isShown(), true);

  await cut(line);
  await page.clock.fastForward(durationMs / 2);
  assert.equal(await isShown(), true);
  // That makes 1.5 lengths without a server, and the card goes although its item is paused.
  await page.clock.fastForward(durationMs);
  assert.equal(await isShown(), false);
});
