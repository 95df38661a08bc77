/*
 * Closes a browser with a page open and starts it again on the same profile, so that it restores
 * the page by itself. Before closing, the test leaves an old answer in the browser's cache and
 * typed text in the field. Each time the page is shown it reports its field and the news to the
 * bench, and the second report must hold neither leftover.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { openEverydayBrowser } from '../../support/everyday-browser.ts';
import { openBench } from '../../support/page-bench.ts';
import { temporaryFolder } from '../../support/temporary-folder.ts';
import { until } from '../../support/until.ts';

const bench = await openBench();
after(() => bench.close());

test('a page that comes back with its browser shows what is true now, not what it was left with', async t => {
  const script = await bench.script(`
    import { callApi } from './shared/lib/api.ts';
    import { keepOldEntriesOut } from './shared/lib/own-fields.ts';
    keepOldEntriesOut();
    const field = document.querySelector('input');
    field.value = 'its own';
    const answer = callApi('/api/news');
    window.onpageshow = async () => callApi('/shown', { body: [field.value, (await answer).data] });
  `);
  let news = 'old';
  const shown: unknown[] = [];
  bench.app.get(
    '/page',
    (_req, res) => void res.type('html').send(`<input><script src="${script}"></script>`),
  );
  bench.app.get('/api/news', (_req, res) => void res.json(news));
  // The pushed report makes the list longer, and its new length is the answer. The test waits on
  // that length.
  bench.app.post('/shown', (req, res) => void res.json(shown.push(req.body)));

  const profile = temporaryFolder('profile');
  const browser = await openEverydayBrowser([], profile);
  const page = await browser.open(`${bench.url}/page`);
  await until(() => shown.length === 1);
  // The browser keeps this answer, as it did with those of older versions.
  await page.evaluate(`fetch('/api/news').then(answer => answer.text())`);
  // It remembers what is typed after a moment, and at once when the history changes.
  await page.evaluate(`document.querySelector('input').value = 'typed'; history.replaceState(null, '')`);
  await browser.close();
  // Changed while no browser runs, so "new" can only come from a fresh request after the restart.
  news = 'new';
  const again = await openEverydayBrowser(['--restore-last-session'], profile);
  t.after(() => again.close());
  await until(() => shown.length === 2);
  assert.deepEqual(shown[1], ['its own', 'new']);
});
