/*
 * Covers how an avatar is downloaded, found in a page's JSON and served for a user, and how the
 * account's name is read. Network answers come from a table of addresses, and a request outside it
 * fails, so a refusal without an answer also proves that nothing was asked.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { accountName } from '../../../app/server/live/tiktok-account.ts';
import { downloadAvatar, findAvatar, layAnhTiktok } from '../../../app/server/live/tiktok-avatar.ts';
import { settings } from '../../../app/server/store/index.ts';

const CDN = 'https://p16-sign-va.tiktokcdn.com/a.png';
/**
 * Capitals and a parameter, to show that the type is reduced to a plain 'image/png'.
 */
const PNG = { headers: { 'content-type': 'Image/PNG; charset=x' } };

/** Answers by address; every other address would be a request that must not be made. */
const serving = (answers: Record<string, Response>) =>
  (async (address: URL) => {
    const answer = answers[address.href];
    assert.ok(answer, `asked for ${address}`);
    return answer;
  }) as unknown as typeof fetch;

const redirect = (location: string) => new Response(null, { status: 302, headers: { location } });

test('only small pictures from TikTok’s own image servers are taken, redirects included', async () => {
  // The first redirect is relative and must be resolved against the address it came from.
  const moved = serving({
    [CDN]: redirect('/b.png'),
    [CDN.replace('a.png', 'b.png')]: new Response('x', PNG),
  });
  assert.deepEqual(await downloadAvatar(CDN, moved), { type: 'image/png', body: Buffer.from('x') });

  let sent = 0;
  const endless = new ReadableStream({
    // Counts the chunks of 1 MiB while making them; the stream has no end of its own.
    pull: stream => stream.enqueue(new Uint8Array(++sent && 1024 * 1024)),
  });
  // Null marks an address that is refused before a request. Both foreign hosts contain the
  // permitted name, so neither a bare ending nor a bare beginning is enough. The redirect shows
  // that a new address is checked again.
  const refused: [address: string, answer: Response | null, error: RegExp][] = [
    [CDN.replace('https', 'http'), null, /không hợp lệ/],
    ['https://eviltiktokcdn.com/a.png', null, /máy chủ ảnh/],
    ['https://tiktokcdn.com.evil.com/a.png', null, /máy chủ ảnh/],
    [CDN, redirect('http://127.0.0.1:4000/'), /không hợp lệ/],
    [CDN, new Response('', { status: 403 }), /Thử lại sau/],
    [CDN, new Response('<html>', { headers: { 'content-type': 'text/html' } }), /định dạng/],
    [CDN, new Response(endless, PNG), /quá lớn/],
  ];
  for (const [address, answer, error] of refused) {
    await assert.rejects(downloadAvatar(address, serving(answer ? { [CDN]: answer } : {})), error);
  }
  // Ten chunks would be 10 MiB, so reading stops once the limit is passed.
  assert.ok(sent < 10, 'a large picture is not loaded to its end');
});

test('the picture belongs to the user who was asked for', async () => {
  // Names match regardless of case. The first record lacks an https picture and the nested one has
  // an empty large picture, so its thumbnail is taken, and not minh's.
  const users = [
    { uniqueId: 'Lan.Test', avatarLarger: 'http://plain' },
    { deep: [{ uniqueId: 'lan.test', avatarLarger: '', avatarThumb: CDN }] },
    { uniqueId: 'minh', avatarLarger: 'https://other' },
  ];
  assert.equal(findAvatar(JSON.stringify(users), 'lan.test'), CDN);
  assert.equal(findAvatar('<html>', 'lan.test'), null);
});

test('without Chrome the room owner’s last known picture serves', async () => {
  // The stored id differs in its @ and capitals and still matches. Another user gets 409, a
  // malformed id 400.
  settings.set('chu_phong', JSON.stringify({ id: '@Lan.Test', avatar: CDN }));
  assert.equal(
    (await layAnhTiktok('@lan.test', serving({ [CDN]: new Response('x', PNG) }))).type,
    'image/png',
  );
  await assert.rejects(layAnhTiktok('minh'), { status: 409 });
  for (const id of ['x', 'lan-test', '']) await assert.rejects(layAnhTiktok(id), { status: 400 });
});

test('the account’s name is found in every shape of the answer', () => {
  // The empty username in the first answer must not win over the id beside it.
  const answers = [
    { data: { username: '', unique_id: 'lan' } },
    { screen_name: 'lan' },
    { data: { connects: [{ screen_name: 'lan' }] } },
    { data: {} },
  ];
  assert.deepEqual(answers.map(accountName), ['lan', 'lan', 'lan', null]);
});
