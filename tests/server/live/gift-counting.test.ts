/*
 * Plays short scripts of gift messages into a live room and compares the repeatCount of the events
 * that come out. Messages carry running totals, so the room must work out what is new, hold a
 * streak until it ends or falls quiet, and tell a late message from a new gifting. The tables
 * cover gifts that streak and gifts that do not, and the last two tests follow streak numbers and
 * a gift of unknown kind.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { GIFTS, type Gift, gift, LAN, message, user } from '../../stand-ins/webcast-frames.ts';
import { liveRoom } from '../../support/live-room.ts';

const cap: Gift = { id: 6104, name: 'Cap', diamonds: 99, streaks: false };

const countedIn = (live: ReturnType<typeof liveRoom>): number[] =>
  live.heard().flatMap(([name, event]) => (name === 'event' ? [event.meta.repeatCount ?? 0] : []));

/**
 * Plays a gifting: "3" a press with the running total 3, "end3" its closing message, "+8" eight seconds pass,
 * "stall8" the same without any frame, "drop" the connection is torn down. Gives the counted gifts.
 */
function play(script: string, kind: Gift, groupId?: number): number[] {
  const live = liveRoom();
  // Splits the script into tokens: "end5" gives the word end and the number 5, and a bare "3" has
  // no word and is a press. The pattern can also match nothing at the end of the script, which the
  // next line skips.
  for (const [, token = '', word, number] of script.matchAll(/((end|\+|stall|drop)?(\d*)) ?/g)) {
    if (token === '') continue;
    if (word === '+') live.pass(Number(number));
    else if (word === 'stall') live.clock.tick(Number(number) * 1000);
    else if (word === 'drop') live.room.resetSession();
    else live.send(gift(LAN, kind, { count: Number(number), groupId: groupId ?? 0, end: word === 'end' }));
  }
  return countedIn(live);
}

/**
 * Twelve presses, 6 to 17, lie 6 s apart. They span more than a minute without a pause long enough
 * to close the streak.
 */
const minuteLong = Array.from({ length: 12 }, (_, i) => `${i + 6} +6`).join(' ');

// After a close, only what exceeds the counted total is new: "5 +8 6 7 end9" gives 5 and then 9 −
// 5 = 4. A smaller total starts afresh, so "5 +9 end2" gives 5 and 2. Silence closes a streak only
// while frames still arrive, which is why 35 stalled seconds leave "5 … 9 end13" as one gift of
// 13. A dropped connection discards what was not yet counted, but the next running total still
// includes it.
for (const [what, script, counted] of [
  ['one press', '1 end1', [1]],
  ['a combo', '1 2 3 4 5 end5', [5]],
  ['a combo whose presses got lost on the way', '2 end5', [5]],
  ['a press that comes late counts no less', '1 4 3 +8', [4]],
  ['a lost end message', '1 2 3 4 5 +7 +1', [5]],
  ['the end message after the close', '5 +11 end5', [5]],
  ['an end message after the close that brings more', '5 +11 end7', [5, 2]],
  ['an end message long after the close: a new gifting', '5 +28 end5', [5, 5]],
  ['a smaller end message after the close: a new gifting', '5 +9 end2', [5, 2]],
  ['a new streak after the close', '5 +8 1 2 3 end3', [5, 3]],
  ['a streak that runs on after the close', '5 +8 6 7 end9', [5, 4]],
  ['a streak that runs on and loses its end', '5 +8 6 7 +8', [5, 2]],
  ['a streak that runs on for more than a minute', `5 +8 ${minuteLong} end17`, [5, 12]],
  ['a streak that closes twice before its end', '5 +8 7 +8 end8', [5, 2, 1]],
  ['a streak that ends while the line stalls', '1 2 5 stall30 end5', [5]],
  ['a streak that runs on through a stalled line', '5 stall35 9 end13', [13]],
  ['a line that stalls for longer than a streak waits', '5 stall90 9 end13 +8', [5, 8]],
  ['a late end message behind a stalled line', '5 +8 stall60 end5', [5]],
  ['a streak that still runs when the connection goes', '1 2 drop +60', []],
  ['a streak that is met in the middle after a reconnect', '1 2 drop 3 4 end4', [4]],
] as const) {
  test(`a streak is counted once: ${what}`, () =>
    assert.deepEqual(play(script, GIFTS.rose, 1_767_000_000), counted));
}

// These gifts count as soon as they arrive, without waiting for an end. Under a group, a higher
// total adds the difference, so "1 end3" gives 1 and 2, while a lower one is a new gifting counted
// in full.
for (const [what, script, group, counted] of [
  ['without a group every message is a gift', '1 1 end2', undefined, [1, 1, 2]],
  ['an opening and a closing message', '1 end1', 7, [1]],
  ['a closing message with a higher total', '1 end3', 7, [1, 2]],
  ['a new gifting under the same group', '3 1', 7, [3, 1]],
  ['a closing message after more than a minute', '2 +61 end2', 7, [2, 2]],
] as const) {
  test(`a gift that does not streak: ${what}`, () => {
    assert.deepEqual(play(script, cap, group), counted);
  });
}

test('every event tells its streak and how much of it was counted before', () => {
  const live = liveRoom();
  const press = (count: number, end = false) =>
    live.send(gift(LAN, GIFTS.rose, { count, groupId: 1_767_000_000, end }));
  // Two pauses of 8 s close the streak at 5 and at 7, so the end message with 9 adds 2 on top of 7
  // already counted.
  for (const count of [5, 7]) {
    press(count);
    live.pass(8);
  }
  press(9, true);
  press(2);
  live.pass(8);
  // A total of 1 after 2 cannot belong to the same streak, so it gets number 3.
  press(1);
  press(1, true);
  press(4);
  live.pass(28);
  // After 28 s the repeated total counts in full again, yet it keeps streak number 4 and reports
  // the 4 units from before.
  press(4, true);
  const told = live
    .heard()
    .flatMap(([name, event]) =>
      name === 'event' ? [[event.meta.streak, event.meta.countedBefore, event.meta.repeatCount]] : [],
    );
  assert.deepEqual(told, [
    [1, 0, 5],
    [1, 5, 2],
    [1, 7, 2],
    [2, 0, 2],
    [3, 0, 1],
    [4, 0, 4],
    [4, 4, 4],
  ]);
});

test('a gift that turns out to streak in mid-streak is counted once', () => {
  const live = liveRoom();
  const press = (id: string, count: number, end = false) =>
    message('WebcastGiftMessage', { 2: 990_001, 5: count, 7: user({ id }), 9: end, 11: Number(id) });
  // The first totals 1 and 2 are counted as they come. Viewer 2's rise to 3 adds only 1, and
  // neither closing message adds anything.
  live.send(press('1', 1), press('2', 2), press('1', 1, true), press('2', 3), press('2', 3, true));
  live.clock.tick(8_000);
  assert.deepEqual(countedIn(live), [1, 2, 1]);
});
