/*
 * Checks in a real browser how loading placeholders turn into the animated logo, and what that
 * costs the page. All tests share one page, opened once, and add to it without tidying up. The
 * test of the gradients therefore looks at the logos left by the one before it, and the last test
 * switches the page to reduced motion.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { openBench, type PageBench } from '../../support/page-bench.ts';

const HEAD = `<script src="/shared/brand-loading.js"></script><link rel="stylesheet" href="/shared/theme.css">
  <link rel="stylesheet" href="/shared/brand-loading.css">`;

let bench: PageBench;
let page: Page;

before(async () => {
  bench = await openBench('shared');
  // The loading screen is in the markup from the start, while the other placeholders are added
  // later by script. Both ways have to get a logo.
  page = await bench.open(`${HEAD}<body><div id="app-loading"><div class="ring"></div></div></body>`);
});
after(() => bench.close());

test('placeholders of every kind get one loader of their size, whenever they appear', async () => {
  const sizes = await page.evaluate(async () => {
    const markup = {
      row: '<div class="skel skel-row"></div>',
      card: '<div class="skel skel-card"></div>',
      line: '<div class="skel skel-line"></div>',
      tile: '<div class="tile-loading"></div>',
      own: '<div class="vzl-brand-loader"></div>',
      update: '<button class="nav-ban-nut dang"></button>',
    };
    const found: Record<string, number[]> = {};
    for (const [name, html] of Object.entries(markup)) {
      const box = document.createElement('div');
      box.innerHTML = html;
      document.body.append(box);
      // Leaves the page a frame to notice the new placeholder. Then the same box is appended
      // again, which takes it out and puts it back, and a second loader must not appear in it.
      await new Promise(requestAnimationFrame);
      document.body.append(box);
      await new Promise(requestAnimationFrame);
      found[name] = [...box.querySelectorAll<HTMLElement>('.vzl-brand-loader')].map(
        loader => loader.offsetWidth,
      );
    }
    return found;
  });
  // One number for each loader found, its width in pixels. A line placeholder gets none, and an
  // element that already is a loader counts once, as itself.
  assert.deepEqual(sizes, { row: [32], card: [54], line: [], tile: [54], own: [112], update: [24] });
  assert.equal(await page.locator('#app-loading .vzl-motion-assembly').count(), 1);
});

test('each rocket draws with gradients of its own', async () => {
  const ids = await page.evaluate(() => [...document.querySelectorAll('linearGradient')].map(({ id }) => id));
  assert.ok(ids.length > 3);
  // A reference by id finds the first element that has it, so logos with equal ids would all draw
  // from the gradients of one.
  assert.equal(new Set(ids).size, ids.length);
});

test('a grid keeps the page free: placeholders move as one, spinners only while they are shown', async () => {
  const moving = await page.evaluate(async () => {
    const running = async (className: string) => {
      const tile = document.createElement('div');
      tile.className = className;
      document.body.append(tile);
      await new Promise(requestAnimationFrame);
      // Counts the animations of the tile and of everything inside it. A loading tile may run one
      // in all, and a spinner that is not being shown none.
      const animations = tile.getAnimations({ subtree: true });
      return animations.filter(({ playState }) => playState === 'running').length;
    };
    return [await running('tile-loading'), await running('tile-spinner')];
  });
  assert.deepEqual(moving, [1, 0]);
});

test('with reduced motion the finished logo stands still', async () => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const state = await page.evaluate(() => {
    const loader = document.querySelector('#app-loading .ring')!;
    const shown = [...loader.children].filter(part => getComputedStyle(part).display !== 'none');
    return {
      moving: loader.getAnimations({ subtree: true }).length,
      shown: shown.map(part => part.className),
    };
  });
  assert.deepEqual(state, { moving: 0, shown: ['vzl-motion-assembly'] });
});
