/*
 * Checks helpers for floating layers, copying and keyed lists in a small window of 400 by 300. A
 * script built by the bench puts the helpers on `window`, where the code strings given to
 * page.evaluate can call them. The tests share that page, each working with its own element of it.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { openBench, type PageBench } from '../../support/page-bench.ts';

let bench: PageBench;
let page: Page;

before(async () => {
  bench = await openBench('shared');
  const script = await bench.script(`
    import { copyText } from './shared/lib/copy-text.ts';
    import { placeInWindow, openFloatLayer } from './shared/lib/layers/float-layer.ts';
    import { patchList } from './shared/lib/keyed-list.ts';
    Object.assign(window, { copyText, placeInWindow, openFloatLayer, patchList });`);
  page = await bench.open(
    `<link rel="stylesheet" href="/shared/theme.css"><input id="address" value="http://máy/overlay">
     <p id="outside" style="margin-top:200px">Ngoài</p><div id="grid"></div><script src="${script}"></script>`,
    { width: 400, height: 300 },
  );
});
after(() => bench.close());

test('a floating layer stays inside the window, is the only one, and outlives a selection drawn too far', async () => {
  // The wanted corner, 390/290, lies almost at the window's edge. A layer of 200 by 60 is pushed
  // back to x = 400 - 200 - 4 = 196 and y = 300 - 60 - 4 = 236, which keeps a margin of 4 px.
  const open = (id: string) =>
    page.evaluate(`{
      const layer = Object.assign(document.createElement('div'), { id: '${id}', className: 'menu', textContent: 'Tên nút' });
      layer.style.cssText = 'width:200px;height:60px';
      openFloatLayer(layer);
      placeInWindow(layer, 390, 290);
    }`);
  await open('first');
  await open('second');
  const layer = page.locator('.menu');
  assert.equal(await layer.getAttribute('id'), 'second');
  assert.deepEqual(await layer.boundingBox(), { x: 196, y: 236, width: 200, height: 60 });

  // The button goes down inside the layer and comes up outside it, as when a text selection
  // overshoots. That must not count as a click outside; the plain click on #outside afterwards
  // does.
  await page.mouse.move(300, 260);
  await page.mouse.down();
  await page.mouse.move(20, 100, { steps: 4 });
  await page.mouse.up();
  assert.equal(await layer.count(), 1);
  await page.locator('#outside').click();
  assert.equal(await layer.count(), 0);
});

test('without a clipboard API the text is copied out of its field, and only a real copy counts', async () => {
  // Needed for the readText that verifies the result, not for the copying itself.
  await page.context().grantPermissions(['clipboard-read'], { origin: bench.url });
  // An own property hides the browser's clipboard object, and deleting it brings the inherited one
  // back. The reference taken beforehand still reads what was copied. When execCommand reports
  // false the result is false, yet the field's text stays selected.
  const copied = await page.evaluate(`(async () => {
    const field = document.getElementById('address');
    const clipboard = navigator.clipboard;
    Object.defineProperty(navigator, 'clipboard', { value: undefined, configurable: true });
    const worked = await copyText(field.value, field);
    document.execCommand = () => false;
    const refused = await copyText(field.value, field);
    delete navigator.clipboard;
    return [worked, await clipboard.readText(), refused, getSelection().toString()];
  })()`);
  assert.deepEqual(copied, [true, 'http://máy/overlay', false, 'http://máy/overlay']);
});

test('a grid is patched in place: known elements stay, only misplaced ones move, "+" comes last', async () => {
  // takeRecords runs in the same synchronous stretch as the drawing, before the observer's
  // callback could empty the queue, so 0 means the repeated draw touched no child. Four elements
  // are built in all: a, b and c at first, then d; a and c are reused.
  const drawn = await page.evaluate(`(() => {
    const grid = document.getElementById('grid');
    const more = Object.assign(document.createElement('i'), { textContent: '+' });
    let built = 0;
    const view = {
      cells: new Map(), tail: more,
      create: () => (built++, document.createElement('b')),
      update: (cell, item) => { cell.textContent = item.name; },
    };
    const draw = names => patchList(grid, names.map(name => ({ id: name, name })), view);
    draw(['a', 'b', 'c']);
    const moves = new MutationObserver(() => {});
    moves.observe(grid, { childList: true });
    draw(['a', 'b', 'c']);
    const idle = moves.takeRecords().length;
    draw(['d', 'a', 'c']);
    return [idle, built, grid.textContent];
  })()`);
  assert.deepEqual(drawn, [0, 4, 'dac+']);
});
