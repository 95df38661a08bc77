/*
 * Checks how the coin ledger books gifts by week and month, ranks viewers, remembers their
 * profiles and drops old rows. Each test has an empty database in memory. The ledger asks for the
 * time through a function that reads now, so assigning now moves the clock, forwards or back.
 * Reads follow the same clock, which is why several tests set it back to look into an earlier
 * period.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { khoaNguoi, kyCua, SoXu } from '../../../app/server/gifts/coin-ledger.ts';
import { Database } from '../../../app/server/store/database.ts';

const DAY = 86_400_000;
/**
 * Months count from 0, so the 2 is March. The time is local, as the periods are.
 */
const at = (day: number, hour = 12, minute = 0) => new Date(2026, 2, day, hour, minute).getTime();

let now: number;
let ledger: SoXu;

beforeEach(() => {
  now = at(3);
  ledger = new SoXu({ db: new Database(':memory:'), bayGio: () => now });
});

const give = (userId: string, xu: number, more: object = {}) => ledger.cong({ userId, xu, ...more });

/**
 * Moves the clock on in steps of three days with a gift at each, so that the ledger keeps being
 * written to. The end is fixed before the first step; 69 days make 23 gifts.
 */
function letShowsPass(days: number): void {
  for (const end = now + days * DAY; now < end; ) {
    now += 3 * DAY;
    give('regular', 1);
  }
}

test('periods go by the local day of the month', () => {
  // Weeks start on days 1, 8, 15 and 22, and the last one takes in days 29 to 31. One minute
  // before midnight, a reckoning in UTC could land on another day.
  const codes = [1, 7, 8, 21, 22, 31].map(day => kyCua('tuan', new Date(2026, 11, day, 23, 59)).ma);
  assert.deepEqual(
    codes.map(code => code.slice(-2)),
    ['T1', 'T1', 'T2', 'T3', 'T4', 'T4'],
  );
  assert.deepEqual(kyCua('tuan', new Date(2026, 2, 9)), {
    ma: '2026-03-T2',
    nhan: 'Tuần 2 · tháng 3/2026',
    ngan: 'tuần 2',
    tuan: 2,
  });
  assert.deepEqual(kyCua('thang', new Date(2026, 10, 9)), {
    ma: '2026-11',
    nhan: 'Tháng 11/2026',
    ngan: 'tháng 11',
  });
});

test('a gift counts for its week and its month, and only when somebody paid for it', () => {
  let changes = 0;
  ledger.on('doi', () => changes++);
  // The two gifts are a minute apart but in different weeks. 297.9 counts as 297, so the month
  // holds 297 + 3 = 300 and the week only 3.
  now = at(7, 23, 59);
  give('1', 297.9);
  now = at(8, 0, 0);
  give('1', 3);
  // A gift of 0.5 comes to no whole coin and is refused like 0. Refused gifts raise no change
  // event, hence the 2 below.
  for (const xu of [0, -5, 0.5, Number.NaN]) assert.equal(give('1', xu), false);
  assert.equal(ledger.cong({ userId: '0', id: ' @ ', xu: 5 }), false);
  assert.deepEqual([ledger.tong({ userId: '1' }), ledger.tong({ userId: '1' }, 'thang')], [3, 300]);
  assert.equal(changes, 2);
});

test('of equal totals the earlier one ranks higher', () => {
  for (const [viewer, xu] of [
    ['a', 400],
    ['b', 500],
    ['a', 100],
    ['c', 900],
  ] as const) {
    // Every gift gets its own moment: b has 500 at the second gift, a only at the third, so b
    // ranks higher.
    now += 1;
    give(viewer, xu);
  }
  assert.deepEqual(
    ledger.top('tuan', 2).map(({ khoa, xu }) => [khoa, xu]),
    [
      ['c', 900],
      ['b', 500],
    ],
  );
  // A viewer without coins has rank 0.
  const ranks = ['c', 'b', 'a', 'd'].map(userId => ledger.hang({ userId }));
  assert.deepEqual(ranks, [1, 2, 3, 0]);
});

test('a viewer is known by the number, else by the @ID', () => {
  assert.equal(khoaNguoi({ userId: ' 77 ', id: 'lan' }), '77');
  assert.equal(khoaNguoi({ userId: '0', id: '@Lan' }), '@lan');
});

test('what a later gift does not tell stays known, and an @ID finds its latest picture', () => {
  give('1', 1, { id: '@lan', ten: 'Lan', avatar: 'https://x/1' });
  now += 1;
  // An empty name and an address that is not a web address leave the known ones in place.
  give('1', 1, { id: '@lan', ten: '', avatar: 'javascript:1' });
  now = at(9);
  give('1', 1, { id: 'lan', ten: 'Lan Anh', avatar: 'HTTPS://x/2' });
  assert.deepEqual(ledger.timTheoId('@LAN'), { ten: 'Lan Anh', id: 'lan', avatar: 'HTTPS://x/2' });
  now = at(3);
  assert.deepEqual(ledger.top()[0], { khoa: '1', ten: 'Lan', id: 'lan', avatar: 'https://x/1', xu: 2 });
  assert.equal(ledger.timTheoId('@'), null);
});

test('nothing reads the whole ledger, which holds a hundred thousand givers', t => {
  const db = new Database(':memory:');
  const { mock } = t.mock.method(db, 'prepare');
  new SoXu({ db });
  // Copied before stepsOf runs, since stepsOf calls the watched prepare itself.
  const statements = mock.calls.map(call => String(call.arguments[0]));
  const stepsOf = (sql: string) => db.prepare<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`).all();
  // SQLite adds the index name to this line when it walks an index, so only a scan of the bare
  // table matches.
  const whole = statements.filter(sql => stepsOf(sql).some(({ detail }) => detail === 'SCAN xu_nguoi_xem'));
  assert.deepEqual(whole, []);
});

test('rows go 70 days after their last gift', () => {
  give('old', 1);
  now += 2 * DAY;
  give('kept', 1);
  // Both rows belong to the week of this moment, and 69 days on they are 71 and 69 days old. The
  // clock must return here for their totals to be read.
  const then = now;
  letShowsPass(69);
  now = then;
  assert.deepEqual([ledger.tong({ userId: 'old' }), ledger.tong({ userId: 'kept' })], [0, 1]);
});

test('a gift while the date is a year ahead costs nobody their coins, and its own rows go in time', () => {
  give('1', 5);
  // Clearing by this wrong date would take the first viewer's row, which would look a year old.
  now += 365 * DAY;
  give('2', 7);
  now -= 365 * DAY;
  assert.deepEqual([ledger.tong({ userId: '1' }), ledger.tong({ userId: '1' }, 'thang')], [5, 5]);
  letShowsPass(69);
  // Looks into the period in which the stray gift was booked; its row must have gone during the
  // ordinary shows.
  now = at(3) + 365 * DAY;
  assert.equal(ledger.tong({ userId: '2' }), 0);
});
