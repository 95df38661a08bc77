/*
 * Checks shared helpers without a browser: reading and writing seconds, drag geometry, API
 * requests, the order of late answers and delayed saves. Requests run against a replaced fetch,
 * and saves against a mocked setTimeout that moves only when a test ticks it. The hooks near the
 * end switch that clock on before a test and undo the mocks after it.
 */
import assert from 'node:assert/strict';
import { afterEach, beforeEach, mock, test } from 'node:test';
import { Announced } from '../../../app/public/shared/lib/announced.ts';
import { type ApiError, goiApi, goiApiHoacNem } from '../../../app/public/shared/lib/api.ts';
import { luuTre } from '../../../app/public/shared/lib/delayed-save.ts';
import {
  movePlace,
  nudgePlace,
  stretch,
  widthAround,
} from '../../../app/public/shared/lib/overlay-preview/drag-placement.ts';
import { docGiay, docGiayAm, giayRaChu, moTaGiay } from '../../../app/public/shared/lib/seconds.ts';

test('seconds are read and written as the fields show them', () => {
  // Comma and point both work, values are rounded to tenths, so 1.25 becomes 1.3 and 0.04 becomes
  // 0, and the result is held between 0 and 600. Unreadable text counts as 0.
  const held = {
    '2,5': 2.5,
    '2.5': 2.5,
    '1.25': 1.3,
    '0,35': 0.4,
    '0.04': 0,
    '-3': 0,
    abc: 0,
    '': 0,
    '700': 600,
  };
  for (const [text, seconds] of Object.entries(held)) assert.equal(docGiay(text), seconds, text);
  // Here empty, negative or malformed text gives null, which keeps "nothing usable" apart from a
  // real 0.
  const points = { '12,5': 12.5, ' 12.5 ': 12.5, '0': 0, '': null, '-1': null, '1,2,3': null };
  for (const [text, seconds] of Object.entries(points)) assert.equal(docGiayAm(text), seconds, text);
  // The input is in milliseconds: 1234 becomes 1.23, and null becomes an empty field.
  assert.deepEqual([1234, 1500, 0, null].map(giayRaChu), ['1.23', '1.5', '0', '']);
  // A zero is described as ten seconds, not as "0s".
  assert.deepEqual([2.5, 0].map(moTaGiay), ['2,5s', '10s']);
});

test('a dragged block stays within its limits and lands on round values', () => {
  const stage = { width: 200, height: 400 };
  const limits = { x: [0, 100], y: [0, 98] } as const;
  // The pointer moves in pixels, the place is in percent of the stage: 33 of 200 is 16.5, so x
  // goes from 10 to 26.5. For y, 900 of 400 would add 225 and is cut to the limit of 98.
  assert.deepEqual(movePlace({ x: 10, y: 50 }, { x: 33, y: 900 }, stage, limits), { x: 26.5, y: 98 });
  // 33.333 on a length of 100 gives 1.33333, rounded to 1.33; the next line would fall below zero
  // and stops at 0.4.
  assert.equal(stretch(1, 100, 33.333, [0.4, 2]), 1.33);
  assert.equal(stretch(1, 100, -500, [0.4, 2]), 0.4);
  // 70 and 130 both lie 30 away from the centre at 100, so either side yields the same width.
  assert.equal(widthAround(100, 70, 200, [20, 100]), widthAround(100, 130, 200, [20, 100]));
  // The step from 98 stops at 100, and y keeps its 3.25 because only the moved axis changes. Other
  // keys give null.
  assert.deepEqual(nudgePlace({ x: 98, y: 3.25 }, 'ArrowRight', true, limits), { x: 100, y: 3.25 });
  assert.equal(nudgePlace({ x: 0, y: 0 }, 'Enter', false, limits), null);
});

test('a request tells a refusal from no answer and survives an unreadable body', async () => {
  const reply = (body: string, status: number) =>
    mock.method(globalThis, 'fetch', async () => new Response(body, { status }));
  reply('{"error":"Thiếu tên","coMatKhau":true}', 400);
  await assert.rejects(goiApiHoacNem('/x'), (error: ApiError) => {
    assert.deepEqual([error.message, error.reply.data.coMatKhau], ['Thiếu tên', true]);
    return true;
  });
  // A body that is not JSON yields the fallback text and empty data, but a status did arrive, so
  // noAnswer stays false.
  reply('<html>', 500);
  const broken = await goiApi('/x', { fallback: 'Không lưu được' });
  assert.deepEqual([broken.error, broken.data, broken.noAnswer], ['Không lưu được', {}, false]);
  // A rejected fetch has no status, which is reported as 0, and the unreachable text wins over the
  // fallback.
  mock.method(globalThis, 'fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  const silent = await goiApi('/x', { fallback: 'Không lưu được', unreachable: 'Mất kết nối' });
  assert.deepEqual(
    [silent.ok, silent.status, silent.error, silent.noAnswer],
    [false, 0, 'Mất kết nối', true],
  );
});

test('whoever asked or heard last is right, in whatever order the answers come', () => {
  const taken: string[] = [];
  const value = new Announced<string>(text => taken.push(text));
  const early = value.ask();
  value.hear('news');
  // Both questions are newer than the news. The first answer counts until the second arrives;
  // after that, a repeat of the first is outdated.
  const [first, second] = [value.ask(), value.ask()];
  early('older than the news');
  first('first answer');
  second('second answer');
  first('late repeat');
  const beforeTouch = value.ask();
  // A touch outdates the open question without delivering a value itself.
  value.touch();
  beforeTouch('older than the touch');
  assert.deepEqual(taken, ['news', 'first answer', 'second answer']);
});

beforeEach(() => mock.timers.enable({ apis: ['setTimeout'] }));
afterEach(() => mock.reset());

test('waiting saves go out once with their newest value, or at once when asked', async () => {
  const sent: object[] = [];
  const saves = luuTre(async (patch: object) => sent.push(patch) > 0);
  saves.hen({ label: 'a' }, 350);
  // The same field replaces its waiting value, while volume waits on its own: after 300 ms only
  // its 250 ms are over.
  saves.hen({ label: 'ab' }, 350);
  saves.hen({ volume: 40 }, 250);
  mock.timers.tick(300);
  assert.deepEqual(sent, [{ volume: 40 }]);
  // The flush sends what still waits and returns one result per save. The long tick afterwards
  // shows that the old timer does not send it again.
  assert.deepEqual(await saves.guiHet(), [true]);
  mock.timers.tick(1000);
  assert.deepEqual(sent, [{ volume: 40 }, { label: 'ab' }]);
});
