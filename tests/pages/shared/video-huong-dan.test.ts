/*
 * Loads the guide link script into a bare page with two anchors, one of which follows the section
 * in the address and one of which sits inside a summary. The script is included twice on purpose,
 * and there must still be one link for each anchor.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { openBench } from '../../support/page-bench.ts';

test('each anchor gets one link; the one by section follows the section; a click stays with the link', async t => {
  const bench = await openBench('shared');
  t.after(() => bench.close());
  const page = await bench.open(`<h1 data-video-huong-dan="theo-muc">Tính năng</h1>
    <details><summary>SePay <span data-video-huong-dan="sepay" data-video-cho="trong"></span></summary></details>
    <script src="/shared/video-huong-dan.js"></script><script src="/shared/video-huong-dan.js"></script>`);
  const buttons = page.locator('.nut-video-hd');
  assert.deepEqual(await buttons.allInnerTexts(), [
    'Video hướng dẫn Bảng xếp hạng thả tim',
    'Video hướng dẫn Kết nối SePay',
  ]);

  const goTo = (section: string) =>
    page.evaluate(hash => {
      // replaceState changes the hash without firing hashchange, so the event that the script
      // listens for is sent by hand.
      history.replaceState(null, '', hash);
      dispatchEvent(new Event('vzl-muc-con'));
    }, section);
  await goTo('#hu');
  assert.equal(await buttons.first().innerText(), 'Video hướng dẫn Hủ quà');
  await goTo('#khac');
  assert.equal(await buttons.first().isVisible(), false);

  // Without a network the new window shows an error page; what counts is that it opens.
  await Promise.all([page.waitForEvent('popup'), buttons.last().click()]);
  assert.match((await buttons.last().getAttribute('href')) ?? '', /^https:\/\/www\.youtube\.com\//);
  // A click inside a summary normally opens its details element. It has to stay closed here,
  // because the click belongs to the link.
  assert.equal(await page.locator('details[open]').count(), 0);
});
