/*
 * Checks how the gift log merges gifts into rows, which rows it gives up when full, and when a
 * session clears it. The log gets a clock, a channel and a list of busy events that are all plain
 * variables here, so a test moves time by setting now, holds a row by adding its event to busy,
 * and reads from told what the windows would hear. Rows are numbered from 1 in each test.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { EventChannel } from '../../../app/server/core/event-channel.ts';
import { GiftLog } from '../../../app/server/gifts/gift-log.ts';
import type { LiveEventMeta } from '../../../app/types/live.ts';

let now: number;
let busy: Set<number>;
let told: [event: string, payload: object][];
let log: GiftLog;
let eventId: number;

beforeEach(() => {
  now = 0;
  busy = new Set();
  told = [];
  eventId = 0;
  // Both functions look up their variable at each call, so a test may replace told with a new list
  // and still receive the messages.
  const io = { emit: (...message: [string, object]) => told.push(message) } as unknown as EventChannel;
  log = new GiftLog(io, { getBusyEventIds: () => busy }, () => now);
});

/**
 * Every call uses up an event number, also when the gift merges into an older row. Afterwards
 * eventId is the number of the event just logged.
 */
const give = (meta: LiveEventMeta = {}, user = 'Minh', type = 'gift') =>
  log.add({ type, value: 'Rose', user, meta: { giftId: '5655', ...meta }, eventId: ++eventId })!;

test('gifts of one viewer within 12 s share a row, and the window runs from the last one', () => {
  const row = give({ diamonds: 1, repeatCount: 5 });
  // Each gift comes at most 12,000 ms after the one before and gets the same row object back.
  // 35,001 is one millisecond too late after 23,000.
  for (const at of [11_000, 23_000]) {
    now = at;
    assert.equal(give({ diamonds: 9, repeatCount: 3, avatar: 'a' }), row);
  }
  const { count, value, eventIds, avatar } = row;
  assert.deepEqual(
    { count, value, eventIds, avatar },
    { count: 11, value: 11, eventIds: [1, 2, 3], avatar: 'a' },
  );
  now = 35_001;
  assert.notEqual(give(), row);
});

test('only the same gift of the same viewer merges, and nothing but gifts', () => {
  give({ userId: '1' });
  const rows = [give({ userId: '2' }), give({ giftId: '1' }), give({}, 'Lan')];
  // Two likes of one viewer, at the same moment, still take two rows.
  const likes = [give({}, 'Lan', 'like'), give({}, 'Lan', 'like')];
  assert.deepEqual(
    [...rows, ...likes].map(({ id }) => id),
    [2, 3, 4, 5, 6],
  );
  // Rows 1 and 2 both fit the name, and the newer one takes the gift.
  assert.equal(give().id, 2, 'without an id, the name decides');
});

test('an unknown price is no price of 0, and a nameless gift still has a row', () => {
  const unknown = give({ diamonds: null });
  assert.deepEqual([unknown.unit, unknown.value], [null, null]);
  // A price of 0 is known and gives a value of 0, unlike null.
  assert.equal(give({ giftId: '2', diamonds: 0 }).value, 0);
  const nameless = log.add({ type: 'gift', value: null, user: '', meta: {}, eventId: 9 })!;
  assert.deepEqual([nameless.giftName, nameless.giftKey, nameless.user], ['Quà', '', 'Ai đó']);
  assert.equal(
    log.add({ type: 'gift', value: 'Rose', user: 'x', meta: {} }),
    null,
    'an event without a number',
  );
});

test('a row beyond the cap goes only when its effects are done', () => {
  for (let i = 0; i < 400; i++) give({}, `viewer ${i}`);
  // Row 1 holds event 1. While that is busy the log grows to 401 rows instead of giving up row 2
  // in its place.
  busy.add(1);
  give({}, 'more');
  assert.equal(log.getState().entries.length, 401);
  busy.clear();
  told = [];
  const newest = give({}, 'most');
  // The new row is told first, then both surplus rows in one go, the newer before the older.
  assert.deepEqual(told, [
    ['gift-log-entry', newest],
    ['gift-log-remove', { id: 2 }],
    ['gift-log-remove', { id: 1 }],
  ]);
});

test('a full log has room for whatever is new, and below that for gifts first', () => {
  const follow = (user: string) => give({}, user, 'follow');
  const usersAt = (...places: number[]) => places.map(place => log.getState().entries.at(place)?.user);
  give({}, 'generous');
  for (let i = 0; i < 400; i++) follow(`fan ${i}`);
  // Newest first. Of 401 rows the oldest follow, fan 0, had to go, although the gift is older
  // still.
  assert.deepEqual(usersAt(0, 1, -2, -1), ['fan 399', 'fan 398', 'fan 1', 'generous']);
  for (let i = 0; i < 400; i++) give({}, `viewer ${i}`);
  assert.deepEqual(usersAt(0, -1), ['viewer 399', 'viewer 0']);
  const welcomed = follow('new fan');
  assert.deepEqual(told.slice(-2), [
    ['gift-log-entry', welcomed],
    ['gift-log-remove', { id: welcomed.id - 400 }],
  ]);
  // Still the number of the welcomed follow, as nothing has been logged since.
  busy.add(eventId);
  for (let i = 0; i < 100; i++) give({}, `later ${i}`);
  assert.equal(log.get(welcomed.id), welcomed, 'its effect still waits');
  busy.clear();
  give({}, 'last');
  // Once its effect is done, the follow goes before gifts that are older than it.
  assert.equal(log.get(welcomed.id), null);
});

/**
 * Another room counts as a next live unless told otherwise; the third argument allows a next live
 * in the same room.
 */
const room = (username: string, isOther = false, isNextLive = isOther) => ({
  username,
  isOther,
  isNew: true,
  isNextLive,
});

test('a short drop keeps the rows; a new live, another room and a disconnect clear them', () => {
  // Logs a row first, so there is something to clear, then returns the reasons told during the
  // step. An empty list means that nothing was sent at all.
  const cleared = (step: () => void) => {
    give();
    told = [];
    step();
    return told.map(([, payload]) => Object(payload).reason);
  };
  // The steps build on each other: a second start without a finish is a short drop, while a start
  // after finishSession is a new live.
  assert.deepEqual(
    cleared(() => log.startSession(room('a'))),
    [],
    'rows from before the first session stay',
  );
  assert.deepEqual(
    cleared(() => log.startSession(room('a'))),
    [],
  );
  assert.deepEqual(
    cleared(() => log.finishSession()),
    [],
  );
  assert.deepEqual(
    cleared(() => log.startSession(room('a'))),
    ['buổi live mới'],
  );
  assert.deepEqual(
    cleared(() => log.startSession(room('a', false, true))),
    ['buổi live mới'],
    'the PC slept while the room was connected',
  );
  assert.deepEqual(
    cleared(() => log.startSession(room('b', true))),
    ['đổi kênh'],
  );
  assert.deepEqual(
    cleared(() => log.endSession('x')),
    ['x'],
  );
  assert.equal(log.clear(), 0);
  // The one message is still that of endSession above.
  assert.equal(told.length, 1, 'an empty log has nothing to tell');
  assert.equal(give().id > 1, true, 'ids go on');
});

test('a removed row is gone for every window', () => {
  const row = give();
  // The number may come as a string. A second removal finds nothing and returns null.
  assert.equal(log.remove(String(row.id)), row);
  assert.deepEqual(told.at(-1), ['gift-log-remove', { id: row.id }]);
  assert.equal(log.remove(row.id), null);
});
