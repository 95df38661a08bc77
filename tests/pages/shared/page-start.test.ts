/*
 * Loads shared page scripts in a real browser and checks what a visitor sees first: the loading
 * screen, the entry animations and the drawn title bar. One bench serves the whole file, opened
 * before the first test and closed after the last. Most tests hand it a small piece of HTML, while
 * the test of the two admin pages loads them by address with a controlled clock and held API
 * answers.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { after, before, test } from 'node:test';
import type {} from '../../../app/public/shared/globals.d.ts';
import { pageNameOf } from '../../../app/public/shared/lib/window-title.ts';
import { openBench, type PageBench } from '../../support/page-bench.ts';

/**
 * The path is relative to the working directory, so the tests have to be started from the root of
 * the project.
 */
const LOADING_SCREEN = readFileSync('app/public/shared/markup/loading-screen.html', 'utf8');

let bench: PageBench;

before(async () => {
  bench = await openBench('shared', 'donate-admin', 'chua-admin');
});
after(() => bench.close());

test('the loading screen leaves by itself when every other script is missing, and only once', async () => {
  // The markup stands alone with a script address that leads nowhere, so only what the snippet
  // itself contains can take the screen away.
  const page = await bench.open(`<body>${LOADING_SCREEN}<script src="/no-such-script.js"></script>`);
  await page.locator('#app-loading').waitFor({ state: 'detached' });
  // An error thrown in the page would reject this call and fail the test, so a second removal has
  // to pass quietly. The optional call also accepts a page where appReady is absent.
  await page.evaluate(() => appReady?.());
});

test('the pages of donations and temple are shown with their first state, or after a second', async () => {
  const open = async (path: string, state: Promise<object>) => {
    const page = await bench.browser.newPage();
    await page.clock.install();
    // From here page time stands still and moves only through runFor, which makes the limit of one
    // second exact however slow the machine is.
    await page.clock.pauseAt(Date.now() + 60_000);
    await page.route('**/api/**', async route => route.fulfill({ json: await state }));
    await page.goto(bench.url + path);
    await page.clock.runFor(900);
    assert.equal(await page.locator('#app-loading.done').count(), 0);
    return page;
  };
  // Holding the answer back proves that the screen is still up after 900 ms without state and goes
  // once the state arrives, with no further page time run.
  const state = Promise.withResolvers<object>();
  const donations = await open('/donate-admin/', state.promise);
  state.resolve({ enabled: true, history: [], top: [] });
  await donations.locator('#app-loading.done').waitFor({ state: 'attached' });
  assert.equal(await donations.locator('#switch-title').innerText(), 'Donate đang bật');

  // This promise never settles. The 900 ms inside open and the 100 ms below add up to the full
  // second after which the page shows itself without state.
  const temple = await open('/chua-admin/', new Promise(() => {}));
  await temple.clock.runFor(100);
  assert.equal(await temple.locator('#app-loading.done').count(), 1);
});

/** A page that believes itself hidden until the test says otherwise. */
const HIDDEN = `<script>
  let seen = 'hidden';
  Object.defineProperty(document, 'visibilityState', { get: () => seen });
  window.show = () => { seen = 'visible'; document.dispatchEvent(new Event('visibilitychange')); };
</script><link rel="stylesheet" href="/shared/theme.css"><script src="/shared/hoat-anh.js"></script>`;

test('blocks that enter in a hidden window are finished at once, also behind an endless spinner', async () => {
  // Pausing .rise holds it at its first frame, where its opacity is 0, so a value of 1 can only
  // come from the script finishing the animation.
  const page = await bench.open(`${HIDDEN}<style>.rise { animation-play-state: paused }</style>
    <body><div class="skel"></div><div id="first" class="rise">Thẻ</div></body>`);
  const opacity = (id: string) =>
    page.evaluate(key => getComputedStyle(document.getElementById(key)!).opacity, id);
  assert.equal(await opacity('first'), '1');
  // This block arrives after the page has loaded, so it stays at opacity 0 until chotHoatAnhVao is
  // called for it.
  await page.evaluate(() => {
    document.body.insertAdjacentHTML(
      'beforeend',
      '<div class="skel"></div><div id="later" class="rise">Hộp</div>',
    );
  });
  assert.equal(await opacity('later'), '0');
  await page.evaluate(() => chotHoatAnhVao?.());
  assert.equal(await opacity('later'), '1');
});

test('in a visible window, only what is stuck at its first frame is finished', async () => {
  const page = await bench.open(`${HIDDEN}<body></body>`);
  const states = await page.evaluate(() => {
    document.body.innerHTML = '<div class="pop">kẹt</div><div class="pop">đang chạy</div>';
    // CSS animations are listed in document order, so the first belongs to the first block.
    const [stuck, moving] = document.getAnimations();
    // Both are paused so that their times stay put: 0 ms counts as stuck, 60 ms as under way. The
    // second must keep its state and not jump to its end.
    for (const animation of [stuck!, moving!]) animation.pause();
    stuck!.currentTime = 0;
    moving!.currentTime = 60;
    (window as unknown as { show(): void }).show();
    chotHoatAnhVao?.();
    return [stuck!.playState, moving!.playState];
  });
  assert.deepEqual(states, ['finished', 'paused']);
});

test('what a page is called in the title bar', () => {
  // The brand is cut off before the dash or at the end, a title without it stays whole, and the
  // brand alone leaves an empty name.
  const titles = {
    'Velmora — Phát Video Tự Động': 'Phát Video Tự Động',
    'Cập nhật Velmora': 'Cập nhật',
    'Bảng điều khiển': 'Bảng điều khiển',
    Velmora: '',
  };
  for (const [title, name] of Object.entries(titles)) assert.equal(pageNameOf(title), name);
});

test('the title bar appears once, when the window is first shown, outside the body', async () => {
  // The fake overlay has to be in place before thanh-tren.js runs, hence the order of the scripts.
  const page = await bench.open(`<title>Velmora — Tapdesk</title><script>
      const overlay = Object.assign(new EventTarget(), { visible: false });
      Object.defineProperty(navigator, 'windowControlsOverlay', { value: overlay });
      const show = visible => { overlay.visible = visible; overlay.dispatchEvent(new Event('geometrychange')); };
    </script><link rel="stylesheet" href="/shared/theme.css"><script src="/shared/thanh-tren.js"></script><body>`);
  const bars = page.locator('html > .vzl-thanh-tren');
  // The expression is passed as text because show is a const of the page's own script, which test
  // code cannot refer to.
  await page.evaluate('show(false)');
  assert.equal(await bars.count(), 0);
  // Showing, hiding and showing again would leave two bars if each showing added one.
  await page.evaluate('show(true); show(false); show(true)');
  assert.equal(await bars.count(), 1);
  assert.equal(await bars.innerText(), 'Velmora\nTapdesk');
  assert.match((await page.locator('html').getAttribute('class')) ?? '', /co-thanh-tren/);
});

test('an ordinary browser gets no title bar and no free space for one', async () => {
  const page = await bench.open(
    '<link rel="stylesheet" href="/shared/theme.css"><script src="/shared/thanh-tren.js"></script><body>',
  );
  assert.equal(await page.locator('.vzl-thanh-tren').count(), 0);
  // A top edge at 0 means that no strip was kept free above the content.
  assert.equal(await page.evaluate(() => document.body.getBoundingClientRect().top), 0);
});
