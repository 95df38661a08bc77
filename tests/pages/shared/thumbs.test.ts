/*
 * Runs Thumbs in a real browser page against a small server that offers one generated clip. The
 * recorder under /uploads fills `asked`, which lets a test tell a still that was captured from one
 * that came out of storage. The tests share the page and its IndexedDB, and a reload clears only
 * what the page holds in memory. A test that needs a fresh capture therefore asks for a point in
 * the clip that no earlier test has used.
 */
import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import express from 'express';
import type { Page } from 'playwright-core';
import type {} from '../../../app/public/shared/thumbs.ts';
import { makeClip } from '../../support/clips.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { openBench, type PageBench } from '../../support/page-bench.ts';
import { setScreen } from '../../support/sleeping-phone.ts';

const CLIP = 'rồng@2x.webm';

let bench: PageBench;
let page: Page;
let asked: string[] = [];

before(async () => {
  makeClip(`${dataRoot}/${CLIP}`);
  bench = await openBench('shared');
  // The recorder has to be mounted before the static files, which would otherwise answer without
  // it. The path arrives percent-encoded and is decoded so that it can be compared with plain file
  // names.
  bench.app.use('/uploads', (req, _res, next) => {
    asked.push(decodeURIComponent(req.path.slice(1)));
    next();
  });
  bench.app.use('/uploads', express.static(dataRoot));
  page = await bench.open('<script src="/shared/thumbs.js"></script>');
});
after(() => bench.close());
beforeEach(async () => {
  // The list is emptied after the reload, so that requests of the page that has just gone are not
  // counted for the next test.
  await page.reload();
  asked = [];
});

test('a still shows the clip at the asked point, keeps its transparency and is captured once', async () => {
  const still = await page.evaluate(async clip => {
    // Both calls start before either has finished. 79.6 and 80 must come to the same still, and so
    // to the very same blob URL.
    const [url, same] = await Promise.all([Thumbs!.get(clip, 79.6), Thumbs!.get(clip, 80)]);
    const image = new Image();
    image.src = url ?? '';
    await image.decode();
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d')!;
    context.drawImage(image, 0, 0);
    const at = (x: number) => [...context.getImageData(x, 50, 1, 1).data];
    return { same: url === same, width: image.width, height: image.height, ground: at(10)[3], bar: at(180) };
  }, CLIP);
  assert.deepEqual([still.same, still.width, still.height, still.ground], [true, 360, 640, 0]);
  const [red = 0, green = 0, , opaque] = still.bar;
  assert.ok(red > 200 && green < 60 && opaque === 255, `bar is ${still.bar}`);

  // Blob URLs end with their page. A new one without any request under /uploads can only come from
  // the still that was stored before the reload.
  await page.reload();
  asked = [];
  assert.match((await page.evaluate(clip => Thumbs!.get(clip, 80), CLIP)) ?? '', /^blob:/);
  assert.deepEqual(asked, []);
});

test('a clip that gives no still is asked for once', async () => {
  const results = await page.evaluate(async () => [
    await Thumbs!.get('gone.webm', 80),
    await Thumbs!.get('gone.webm', 80),
    await Thumbs!.get('', 80),
  ]);
  assert.deepEqual([results, asked], [[null, null, null], ['gone.webm']]);
});

test('a still that is wanted while the app restarts comes when it is back', async () => {
  await page.context().setOffline(true);
  const still = page.evaluate(clip => Thumbs!.get(clip, 30), CLIP);
  // Waiting for the failed HEAD request proves that the still was really tried offline. Nothing
  // asks again afterwards, so the first promise has to survive the failure.
  await page.waitForEvent('requestfailed', request => request.method() === 'HEAD');
  await page.context().setOffline(false);
  assert.match((await still) ?? '', /^blob:/);
});

test('a still that is wanted in a hidden page, which may load no clip, comes once the page is seen', async () => {
  await setScreen(page, false);
  const still = page.evaluate(clip => Thumbs!.get(clip, 60), CLIP);
  await page.waitForTimeout(300);
  assert.deepEqual(asked, []);
  await setScreen(page, true);
  assert.match((await still) ?? '', /^blob:/);
});

test('clean-up drops the stills of vanished clips, then the least needed ones above the cap', async () => {
  const left = await page.evaluate(async clip => {
    // Opening the database by name alone would create one without the `frames` store if none
    // existed yet. Asking for a still first makes sure that Thumbs has set it up.
    await Thumbs!.get(clip, 10);
    const database = await new Promise<IDBDatabase>(resolve => {
      const request = indexedDB.open('vzl-thumbs-360');
      request.onsuccess = () => resolve(request.result);
    });
    const run = <Type>(mode: IDBTransactionMode, act: (frames: IDBObjectStore) => IDBRequest<Type>) =>
      new Promise<Type>(resolve => {
        const request = act(database.transaction('frames', mode).objectStore('frames'));
        request.onsuccess = () => resolve(request.result);
      });
    const leftOf = async (clips: number) => {
      const files = Array.from({ length: clips }, (_, index) => `clip-${1000 + index}`);
      for (const file of files) await run('readwrite', frames => frames.put(new Blob(), `${file}@80`));
      for (const file of files.slice(0, 100))
        await run('readwrite', frames => frames.put(new Blob(), `${file}@40`));
      await Thumbs!.keepOnly(files);
      const keys = (await run('readonly', frames => frames.getAllKeys())).map(String);
      const others = keys.filter(key => !key.endsWith('@80'));
      return [keys.length, others.length, others[0]];
    };
    return [await leftOf(350), await leftOf(500)];
  }, CLIP);
  // With 350 clips, 350 stills at 80 and 100 at 40 make 450, of which 400 stay; with 500 clips,
  // 550 of 600 stay. Both times all stills at 80 survive and the first 50 written at 40 go, so
  // clip-1050 leads the rest.
  assert.deepEqual(left, [
    [400, 50, 'clip-1050@40'],
    [550, 50, 'clip-1050@40'],
  ]);
});

test('a still that comes out blank is captured again', async () => {
  const alpha = await page.evaluate(async clip => {
    const { prototype } = CanvasRenderingContext2D;
    const { drawImage } = prototype;
    // The first draw paints nothing and puts the real method back, so one capture is blank and the
    // next one works. The check below also needs the real method.
    prototype.drawImage = () => {
      prototype.drawImage = drawImage;
    };
    const image = new Image();
    image.src = (await Thumbs!.get(clip, 77)) ?? '';
    await image.decode();
    const context = document.createElement('canvas').getContext('2d')!;
    context.drawImage(image, 0, 0);
    return context.getImageData(180, 50, 1, 1).data[3];
  }, CLIP);
  assert.equal(alpha, 255);
});
