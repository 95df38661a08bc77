/*
 * Checks building blocks of pages: guarded start-up, keyed lists, running numbers, pictures and
 * links between frames. Apart from the first test, each one builds a small page through
 * `pageWith`, whose script imports the real modules and wires them to the markup. The tests then
 * act from outside through events, globals or the mouse and read the result from the document. One
 * bench serves them all and is opened before any test is registered.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { startBlocks } from '../../../app/public/shared/lib/guarded.ts';
import { openBench } from '../../support/page-bench.ts';

const bench = await openBench('shared');
after(() => bench.close());

/**
 * The script stands after the markup, so elements exist when it runs and can be reached by their
 * ids as globals, such as `list` or `count`.
 */
const pageWith = async (markup: string, source: string) =>
  bench.open(`${markup}<script src="${await bench.script(source)}"></script>`);

test('a block that fails to start costs only itself', t => {
  // Catches the expected error report so it does not clutter the output; the mock belongs to this
  // test and is undone when it ends.
  const logged = t.mock.method(console, 'error', () => {});
  const started = startBlocks({ first: () => 1, broken: () => assert.fail(), last: () => 3 });
  // The failed block keeps its key with undefined, so callers can tell that it did not start, and
  // `last` still runs after it.
  assert.deepEqual(started, { first: 1, broken: undefined, last: 3 });
  assert.equal(logged.mock.calls[0]?.arguments[0], '[broken]');
});

test('a list that is drawn again and again costs no click, no focus and no keystroke', async () => {
  const page = await pageWith(
    '<div id="list"></div><p id="clicks"></p>',
    `import { el } from './shared/lib/dom.ts';
     import { patchList } from './shared/lib/keyed-list.ts';
     const view = {
       cells: new Map(),
       spareTouched: true,
       create: ({ id }) => el('div', { id }),
       update: (cell, { text }) =>
         cell.replaceChildren(el('input', { value: text }), el('button', { onclick: () => clicks.append('x') }, text)),
     };
     addEventListener('draw', ({ detail: [ids, text] }) => patchList(list, [...ids].map(id => ({ id, text })), view));`,
  );
  // The list lives inside the page's script, so a custom event carries the ids and text there.
  // Listeners run synchronously, so the list is drawn when evaluate returns.
  const draw = (...detail: string[]) =>
    page.evaluate(detail => dispatchEvent(new CustomEvent('draw', { detail })), detail);
  await draw('abc', 'one');
  await page.fill('#c input', 'typed');
  // `update` replaces a cell's whole content, which would throw away the typed text and the focus.
  // Cell c has to move to the front and keep its input for the '!' to land there.
  await draw('cab', 'two');
  await page.keyboard.type('!');
  assert.equal(await page.inputValue('#list > :first-child input'), 'typed!');

  await page.hover('#a button');
  await page.mouse.down();
  // Redrawn between press and release: replacing the button now would leave no common target and
  // the click would be lost.
  await draw('cab', 'three');
  await page.mouse.up();
  // Sparing a cell only postpones its update. After the release, the pressed cell and the formerly
  // focused one must both show the newest text.
  await page.waitForFunction(() => document.getElementById('list')!.textContent === 'three'.repeat(3));
  assert.equal(await page.textContent('#clicks'), 'x');
});

test('a number runs to its value, and a picture that fails gives way to its stand-in', async () => {
  const page = await pageWith(
    '<b id="count"></b><i id="box"></i>',
    `import { CountUp } from './shared/lib/count-up.ts';
     import { showPicture } from './shared/lib/picture.ts';
     const number = new CountUp(count, { durationMs: 1000 });
     number.to(0);
     onclick = () => number.to(8000);
     showPicture(box, '/gone.png');`,
  );
  await page.waitForSelector('#box .no-picture:text("🎁")');
  await page.clock.install({ time: 0 });
  // Time stands still from here, so the number advances by the amounts given to runFor and not by
  // the speed of the machine.
  await page.clock.pauseAt(60_000);
  await page.dispatchEvent('#count', 'click');
  await page.clock.runFor(500);
  // Halfway through the time the number is near 7.000, not 4.000: it starts fast and slows down,
  // as 1 - 0.5³ = 0.875 of 8000. The pattern leaves room for a frame more or less.
  assert.match((await page.textContent('#count'))!, /^(6\.9|7\.0)\d\d$/);
  await page.clock.runFor(600);
  // 1100 ms have passed, more than the duration of 1000, and the number rests exactly on its
  // target.
  assert.equal(await page.textContent('#count'), '8.000');
});

test('a picture that failed comes later, and nobody’s photo stands under another name', async () => {
  const page = await pageWith(
    '<img id="photo" width="20" height="20"><i id="box"></i>',
    `import { setImage, showPicture } from './shared/lib/picture.ts';
     globalThis.show = url => setImage(photo, url);
     showPicture(box, '/late.svg');`,
  );
  await page.waitForSelector('#box .no-picture');
  const body =
    '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>';
  // Set up after the first failure has been seen. Nobody calls showPicture again, so the picture
  // that appears comes from a later attempt of its own.
  await page.route(/late|An/, route => route.fulfill({ contentType: 'image/svg+xml', body }));
  // Never answers, so these pictures stay loading. Playwright asks the route added last first,
  // which is why 'An.png?sign=slow' hangs although the pattern above fits it too.
  await page.route(/slow/, () => {});
  await page.waitForSelector('#box img');

  const seenAfter = async (url: string) => {
    await page.evaluate(`show('${url}')`);
    // A picture that hangs fires no event to wait for, hence a fixed pause.
    await page.waitForTimeout(200);
    return (await page.locator('#photo').screenshot()).toString('base64');
  };
  // Must come first: it records how the element looks before any photo has loaded.
  const empty = await seenAfter('https://p16.example/slow.png');
  const photo = await seenAfter('https://p16.example/An.png?sign=1');
  assert.notEqual(photo, empty);
  // Host and query differ but the path is the same, so the loaded photo stays while the new
  // address hangs. A different path, as in the next check, has to clear it at once.
  assert.equal(await seenAfter('https://p19.example/An.png?sign=slow'), photo, 'signed anew');
  assert.equal(await seenAfter('https://p16.example/slow.png?sign=1'), empty, 'of somebody else');
});

test('a page hears its own frame and no other', async () => {
  const inner = await bench.script(
    `import { linkToParent } from './shared/lib/frame-link.ts';
     const parent = linkToParent();
     parent.on('ask', () => parent.post('answer', { from: name }));`,
  );
  bench.app.get('/inner', (_req, res) => void res.send(`<script src="${inner}"></script>`));
  // Both frames load the same page and differ in name alone, which is what they send back. The
  // questions go out on load, when the scripts inside the frames are already listening.
  const page = await pageWith(
    '<iframe name="other" src="/inner"></iframe><iframe name="ours" src="/inner"></iframe><p id="heard"></p><p id="all"></p>',
    `import { linkToFrame } from './shared/lib/frame-link.ts';
     const [other, ours] = [...document.querySelectorAll('iframe')].map(frame => linkToFrame(frame));
     ours.on('answer', ({ from }) => heard.append(from));
     addEventListener('message', () => all.append('x'));
     onload = () => [other, ours].forEach(link => link.post('ask', {}));`,
  );
  // Two marks show that both answers reached the window. Without this wait, a missing 'other'
  // could just mean that its message was late.
  await page.waitForSelector('#all:text("xx")');
  assert.equal(await page.textContent('#heard'), 'ours');
});
