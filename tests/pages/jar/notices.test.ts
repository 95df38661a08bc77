/*
 * Runs the jar's NoticeQueue on a fake clock against a view that only records what it is told to
 * show, so that order, added counts and display times can be compared as plain text.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { NoticeQueue } from '../../../app/public/likeboard/jar/view/notice-queue.ts';
import { FakeClock } from '../../support/fake-clock.ts';

function openBar() {
  const clock = new FakeClock();
  const shown: string[] = [];
  const queue = new NoticeQueue(clock, {
    show: ({ nguoi, soLuong }, ms) => shown.push(`${nguoi}×${soLuong} ${ms}`),
    hide() {},
  });
  queue.configure(true, 3);
  const gift = (nguoi: string) =>
    queue.thongBao({ nguoi, ten: 'Rose', soLuong: 1, anh: null, avatar: null, hang: null });
  return { clock, shown, gift };
}

test('of a flood the newest eight wait, and hurry until few are left', () => {
  const { clock, shown, gift } = openBar();
  for (const name of 'abcdefghij') gift(name);
  clock.tick(60_000);
  // While a shows, nine wait and b is dropped. From c to g at least three still wait behind, which
  // halves the time; behind h only two do.
  assert.equal(
    shown.join(),
    'a×1 3000,c×1 1500,d×1 1500,e×1 1500,f×1 1500,g×1 1500,h×1 3000,i×1 3000,j×1 3000',
  );
});

test('a repeat adds up while its notice shows, and queues in the gap after it', () => {
  const { clock, shown, gift } = openBar();
  for (const pause of [2900, 2900, 3100, 200]) {
    gift('a');
    clock.tick(pause);
  }
  assert.equal(shown.length, 3);
  clock.tick(30);
  // The third notice ends at 8800 ms; the gift at 8900 is shown between 9100 and 9130, counting
  // from one again.
  assert.deepEqual(shown, ['a×1 3000', 'a×2 3000', 'a×3 3000', 'a×1 3000']);
});
