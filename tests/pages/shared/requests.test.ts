/*
 * Checks the request helpers, the ordering of late answers and the delayed saves in plain Node.
 * Each test sets its mocks through its own context, which undoes them when the test ends. The
 * globals navigator and window are the exception: they are set directly and stay for the tests
 * that follow.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setImmediate } from 'node:timers/promises';
import { Announced } from '../../../app/public/shared/lib/announced.ts';
import { type ApiError, callApi, callApiOrThrow } from '../../../app/public/shared/lib/api.ts';
import { delayedSaves } from '../../../app/public/shared/lib/delayed-save.ts';

test('a request tells a refusal from no answer, and takes no unreadable success for one', async t => {
  // The Response is built inside the mock because a body can be read only once. Calling reply
  // again replaces the earlier answer.
  const reply = (body: string, status: number) =>
    t.mock.method(globalThis, 'fetch', async () => new Response(body, { status }));
  reply('{"error":"Thiếu tên","coMatKhau":true}', 400);
  await assert.rejects(callApiOrThrow('/x'), (error: ApiError) => {
    assert.deepEqual(
      [error.message, (error.reply.data as { coMatKhau: unknown }).coMatKhau],
      ['Thiếu tên', true],
    );
    return true;
  });
  reply('<html>', 500);
  const broken = await callApi('/x', { fallback: 'Không lưu được' });
  assert.deepEqual([broken.error, broken.data, broken.noAnswer], ['Không lưu được', {}, false]);
  // A 204 has no body by definition, so an empty object is a success here and not an unreadable
  // answer.
  t.mock.method(globalThis, 'fetch', async () => new Response(null, { status: 204 }));
  assert.deepEqual(await callApiOrThrow('/x'), {});
  // JSON that breaks off under a status of 200 is treated like a lost connection: status 0, not ok
  // and noAnswer set. Taking it for a success would hand the caller data that never fully arrived.
  const cutOff = () => reply('{"layout":{"blocks":[', 200);
  const refused = () =>
    t.mock.method(globalThis, 'fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  for (const breakDown of [cutOff, refused]) {
    breakDown();
    const { ok, status, error, noAnswer } = await callApi('/x', { unreachable: 'Mất kết nối' });
    assert.deepEqual([ok, status, error, noAnswer], [false, 0, 'Mất kết nối', true]);
  }
});

test('questions to the cloud go two at a time also where the browser has no locks, and one that waits can be given up', async t => {
  // An empty navigator has no locks, so the limit of two has to be kept without them.
  Object.defineProperty(globalThis, 'navigator', { value: {}, configurable: true });
  const running: (() => void)[] = [];
  t.mock.method(globalThis, 'fetch', async (_path: string, { signal }: RequestInit) => {
    // A real fetch rejects when its signal is already aborted, and the mock has to do the same.
    signal?.throwIfAborted();
    await new Promise<void>(resolve => running.push(resolve));
    return new Response();
  });
  const ask = (options = {}) => callApi('/api/cloud/backups', options);
  const given = new AbortController();
  // The first two take both places and the other two wait. The third is given up before it gets
  // its turn, so it must neither reach the mock nor block the fourth.
  const replies = [ask(), ask(), ask({ signal: given.signal }), ask()];
  given.abort();
  assert.equal((await replies[2]!).noAnswer, true);
  // The list keeps ended requests too. At first it holds 2; ending the first lets the fourth in,
  // which makes 3, and then the second is ended.
  for (const expected of [2, 3]) {
    // Gives the pending promise steps time to run before the count.
    await setImmediate();
    assert.equal(running.length, expected);
    running[expected - 2]!();
  }
  // Resolving a promise twice does nothing, so it is enough to run through the whole list to end
  // the last one.
  for (const end of running) end();
  assert.equal((await Promise.all(replies)).filter(({ ok }) => ok).length, 3);
});

test('whoever asked or heard last is right, in whatever order the answers come', () => {
  const taken: string[] = [];
  const value = new Announced<string>(text => taken.push(text));
  const early = value.ask();
  // News outdates every question asked before it, so the early answer below is dropped.
  value.hear('news');
  const [first, second] = [value.ask(), value.ask()];
  early('older than the news');
  first('first answer');
  second('second answer');
  first('late repeat');
  // The touch delivers nothing but makes this question too old to be answered.
  const beforeTouch = value.ask();
  value.touch();
  beforeTouch('older than the touch');
  assert.deepEqual(taken, ['news', 'first answer', 'second answer']);
});

test('waiting saves go out once with their newest value, or at once when asked', async t => {
  t.mock.timers.enable({ apis: ['setTimeout'] });
  // Node has no window of its own; a bare event target stands in for it.
  Object.assign(globalThis, { window: new EventTarget() });
  const sent: object[] = [];
  const saves = delayedSaves(async (patch: object) => sent.push(patch) > 0);
  saves.schedule({ label: 'a' }, 350);
  saves.schedule({ label: 'ab' }, 350);
  saves.schedule({ volume: 40 }, 250);
  // At 300 ms the volume with its 250 ms is due, while the label, replaced by its newer value,
  // still waits for its 350.
  t.mock.timers.tick(300);
  assert.deepEqual(sent, [{ volume: 40 }]);
  assert.deepEqual(await saves.flush(), [true]);
  // The label was sent by the flush, so its timer must not send it a second time.
  t.mock.timers.tick(1000);
  assert.deepEqual(sent, [{ volume: 40 }, { label: 'ab' }]);
});
