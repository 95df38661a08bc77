// The pages on an iPhone that stops at iOS 15: a browser that lacks what such a phone does not have.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';
import { standInPictureHosts } from '../stand-ins/picture-hosts.ts';
import { makeClip } from '../support/clips.ts';
import { dataRoot } from '../support/data-folder.ts';
import { formOf, surely } from '../support/requests.ts';
import { startServerAndBrowser } from '../support/server-and-browser.ts';

/**
 * Each key is a path from the global object and each value a list of names parted by spaces, which
 * the init script below deletes from the object at that path. 'Array.prototype' with 'toSorted',
 * for example, removes `globalThis.Array.prototype.toSorted`.
 */
const UNKNOWN = {
  globalThis: 'OffscreenCanvas requestIdleCallback',
  AbortSignal: 'any timeout',
  Array: 'fromAsync',
  'Array.prototype': 'toReversed toSorted toSpliced with',
  'CanvasRenderingContext2D.prototype': 'reset roundRect',
  'Element.prototype': 'checkVisibility moveBefore',
  'HTMLCanvasElement.prototype': 'transferControlToOffscreen',
  'HTMLInputElement.prototype': 'showPicker',
  'Iterator.prototype': 'drop every filter find flatMap forEach map reduce some take toArray',
  Map: 'groupBy',
  'Navigator.prototype': 'userActivation',
  Object: 'groupBy',
  Promise: 'try withResolvers',
  'Set.prototype': 'difference intersection isDisjointFrom isSubsetOf isSupersetOf symmetricDifference union',
  URL: 'canParse parse',
};

const PREVIEWS = ['morvantine/lopphu?chinh=1', 'morvantine/vaophong?chinh=1', 'chua-overlay/?preview=1'];
/**
 * The pad has to stay last: the tap after the loop happens on whichever page the loop opened last.
 */
const SETUP_PAGES = [
  'admin',
  'deck',
  'likeboard-admin',
  'donate-admin',
  'chua-admin',
  'partner',
  'deck/pad.html',
];

const { server, browser } = await startServerAndBrowser();

test('on an old phone every setup page starts, its previews too, and a pressed tile plays', async () => {
  const call = surely(server.call);
  const video = new File([readFileSync(makeClip(`${dataRoot}/clip.webm`))], 'clip.webm', {
    type: 'video/webm',
  });
  const { id: video_id } = await call<{ id: number }>('POST /api/videos', formOf({ video }));
  const { id } = await call<{ id: number }>('POST /api/deck');
  // The tile is made empty and gets its video here; without one there would be nothing to play
  // when it is tapped.
  await call(`PUT /api/deck/${id}`, { video_id });

  const faults: string[] = [];
  // Playwright's `tap()` fails on a page without touch, so `hasTouch` is needed as well as the
  // small viewport.
  const page = await browser.newPage({ viewport: { width: 375, height: 812 }, hasTouch: true });
  await standInPictureHosts(page);
  page.on('console', line => {
    const isRefusal = line.text().startsWith('Failed to load resource'); // nobody is signed in
    if (line.type() === 'error' && !isRefusal) faults.push(`${page.url()} logged ${line.text()}`);
  });
  // An init script runs on each navigation before the page's own scripts, so they never see the
  // deleted members. It runs inside the browser and cannot reach this module's variables, which is
  // why `UNKNOWN` is handed over as an argument.
  await page.addInitScript(unknown => {
    for (const [path, names] of Object.entries(unknown)) {
      // Each owner must exist in the browser that runs the test, or the walk or the deletion
      // throws. The key 'globalThis' works too, as the global object has a property of that name.
      const owner = path.split('.').reduce((object, name) => Reflect.get(object, name), globalThis);
      for (const name of names.split(' ')) Reflect.deleteProperty(owner, name);
    }
  }, UNKNOWN);
  for (const path of [...PREVIEWS, ...SETUP_PAGES]) {
    await page.goto(`${server.url}/${path}`);
    // The loading cover going away is taken as the sign that the page has started.
    await page.locator('#app-loading').waitFor({ state: 'detached' });
  }
  await page.locator('#pad-grid > .deck-tile').last().tap();
  await page.locator('#pad-grid > .is-playing:not(.is-pending)').waitFor();
  assert.deepEqual(faults, []);
});
