/*
 * Checks the route that fetches outside pictures on behalf of a page: which addresses it accepts,
 * how each upstream failure is reported, and how long a picture is kept. Downloads go to a table
 * of canned answers and time comes from a fake clock, while the list of hosts asked shows which
 * requests really went out.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createAnhNgoaiRouter } from '../../../app/server/routes/outside-image.ts';
import { openApi } from '../../support/api-bench.ts';
import { FakeClock } from '../../support/fake-clock.ts';

const CDN = 'https://P16.tiktokcdn-us.com';

/**
 * The size limit is inclusive: 2,000,000 bytes pass and one more gives 413. '/bare' has no content
 * type and is served as image/jpeg; the string body of '/page' is typed as plain text and gives
 * 415.
 */
const ANSWERS: Record<string, () => Response> = {
  '/bare': () => new Response(new Uint8Array(2_000_000)),
  '/huge': () => new Response(new Uint8Array(2_000_001)),
  '/gone': () => new Response(null, { status: 404 }),
  '/page': () => new Response('<html>'),
  '/moved': () => Response.redirect(`${CDN}/bare`),
  '/away': () => Response.redirect('https://localhost/bare'),
  '/broken': () => new Response(new ReadableStream({ pull: stream => stream.error(new Error('reset')) })),
};

const asked: string[] = [];
const clock = new FakeClock();
const request = (async (url: URL) => {
  asked.push(url.hostname);
  return ANSWERS[url.pathname]?.() ?? new Response('x', { headers: { 'content-type': 'Image/WebP' } });
}) as typeof fetch;
const { url } = await openApi({ '/anh-ngoai': createAnhNgoaiRouter({ request, now: clock.now }) });

async function get(address: string) {
  // The address goes in unencoded, so one containing '&u=' yields two u parameters, which is
  // refused with 400.
  const answer = await fetch(`${url}/anh-ngoai?u=${address}`);
  return [answer.status, answer.headers.get('content-type'), (await answer.arrayBuffer()).byteLength];
}

test('only pictures of TikTok’s image servers are passed on, hop by hop', async () => {
  const refused = {
    '/relative': 400,
    [`${CDN}/a&u=${CDN}/b`]: 400,
    'http://p16.tiktokcdn.com/a': 403,
    'https://tiktokcdn.com.evil.com/a': 403,
    'https://tiktokcdn-evil.com/a': 403,
    [`${CDN}/huge`]: 413,
    [`${CDN}/page`]: 415,
    [`${CDN}/gone`]: 502,
    [`${CDN}/away`]: 502,
    [`${CDN}/broken`]: 504,
  };
  for (const [address, status] of Object.entries(refused))
    assert.deepEqual(await get(address), [status, null, 0], address);
  assert.deepEqual(await get(`${CDN}/moved`), [200, 'image/jpeg', 2_000_000]);
  // Neither the lookalike hosts nor the redirect target on localhost were contacted. The capital P
  // of the address is lowered by URL parsing.
  assert.deepEqual([...new Set(asked)], ['p16.tiktokcdn-us.com']);
});

test('a picture is kept for half an hour', async () => {
  asked.length = 0;
  const downloads = [];
  // Steps, not times: the requests fall at minutes 0, 29 and 30. At exactly 30 the copy has
  // expired and a second download follows.
  for (const minutes of [0, 29, 1]) {
    clock.tick(minutes * 60_000);
    assert.deepEqual(await get(`${CDN}/a`), [200, 'Image/WebP', 1]);
    downloads.push(asked.length);
  }
  assert.deepEqual(downloads, [1, 1, 2]);
});
