/*
 * Checks the order, the waiting limits and the timing of room entries without real time passing.
 * The queue is tested alone by filling and emptying it. The runner gets a made-up player whose
 * callbacks write a line with the milliseconds since the start. Tests hand turns to the runner,
 * move the fake clock on and compare the lines, so each expected number is a sum of playing times
 * and gaps.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type IsCurrent, wait } from '../../../app/common/waiting.ts';
import { EntryQueue } from '../../../app/public/vao-phong/stage/queue.ts';
import { Runner } from '../../../app/public/vao-phong/stage/runner.ts';
import type { RoomEntryTurn } from '../../../app/types/room-entry.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { entry, levelUp } from './turns.ts';

/** Entries take five seconds, unless their name says otherwise. */
function stage() {
  const clock = new FakeClock();
  const start = clock.now();
  const log: string[] = [];
  // Keeps the question each turn was given, so a test can ask later whether that turn still owns
  // the stage.
  const owners = new Map<string, IsCurrent>();
  const note = (what: string) => void log.push(`${clock.now() - start} ${what}`);
  const runner = new Runner(clock, {
    begin: () => {},
    play({ nguoi }, isCurrent) {
      note(nguoi);
      owners.set(nguoi, isCurrent);
      // Two promises stand for two players of one entry: the first fails at once, the second goes
      // on for a second.
      if (nguoi === 'fails') return [Promise.reject(new Error('broken')), wait(1000, clock)];
      return [nguoi === 'hangs' ? new Promise(() => {}) : wait(5000, clock)];
    },
    clear: () => note('clear'),
    announceLevelUp: isOn => note(`banner ${isOn}`),
    rest: () => note('rest'),
  });
  return { clock, runner, log, owners };
}

/**
 * The index of a turn serves as its arrival time in milliseconds. The queue is asked once for each
 * turn put in, and empty answers vanish, so turns that were dropped or have expired are simply
 * missing from the result.
 */
function drained(turns: RoomEntryTurn[], waitedMs = 0): string[] {
  const queue = new EntryQueue();
  for (const [arrival, turn] of turns.entries()) queue.xepHang(turn, arrival);
  return turns.flatMap(() => queue.next(waitedMs)?.nguoi ?? []);
}

test('the important go first, equals as they came, and four of the crowd wait at most', () => {
  // Five of the crowd come in and four may wait, so a, the earliest, is given up. The level-up
  // goes first with its far higher priority, and x and y keep their order.
  const crowd = [...'abcde'].map(name => entry(name));
  const special = [entry('x', { uuTien: 2000 }), entry('y', { uuTien: 2000 }), levelUp('z', 5)];
  assert.deepEqual(drained([...crowd, ...special]), [...'zxybcde']);
});

test('a full queue gives up its last entry', () => {
  const names = Array.from({ length: 20 }, (_, index) => String(index));
  const full = names.map(name => entry(name, { uuTien: 3000 }));
  // All 20 places are taken. A lower newcomer ranks last and is itself given up; a higher one goes
  // to the front and pushes out "19".
  assert.deepEqual(drained([...full, entry('low', { uuTien: 2000 })]), names);
  assert.deepEqual(drained([...full, entry('high', { uuTien: 4000 })]), ['high', ...names.slice(0, 19)]);
});

test('each kind waits only so long', () => {
  const turns = [entry('crowd'), entry('special', { uuTien: 2000 }), levelUp('banner', 5)];
  const left = [20_000, 21_000, 91_000, 181_000].map(ms => drained(turns, ms));
  assert.deepEqual(left, [['banner', 'special', 'crowd'], ['banner', 'special'], ['banner'], []]);
});

test('an entry that hangs is cleared at its cap, and a failed player leaves the other one playing', async t => {
  t.mock.method(console, 'error', () => {});
  const { clock, runner, log, owners } = stage();
  runner.take(levelUp('hangs', 5));
  runner.take(entry('fails', { uuTien: 2000 }));
  runner.take(entry('expires'));
  // The hanging entry is cut at 25000 and a gap of 250 follows. The failing one starts at 25250,
  // its other player ends at 26250, and after another gap the stage rests at 26500. By then the
  // crowd entry has waited too long.
  await clock.pass(60_000);
  assert.deepEqual(log, [
    '0 banner true',
    '0 hangs',
    '25000 banner false',
    '25000 clear',
    '25250 fails',
    '26500 rest',
  ]);
  assert.equal(owners.get('hangs')?.(), false);
});

test('a test cuts the entry on stage at once, but not the gap, and only the latest test waits', async () => {
  const { clock, runner, log, owners } = stage();
  runner.take(levelUp('real', 5));
  await clock.pass(1000);
  runner.take(entry('first', { thu: true }));
  assert.equal(owners.get('real')?.(), false);
  // The first test ends at 6000, so at 6100 the stage is in its gap. The third replaces the
  // second, starts at 6250, and 5000 plus 250 later comes the rest.
  await clock.pass(5100);
  runner.take(entry('second', { thu: true }));
  runner.take(entry('third', { thu: true }));
  await clock.pass(10_000);
  assert.deepEqual(log.slice(2), [
    '1000 clear',
    '1000 banner false',
    '1000 first',
    '6250 third',
    '11500 rest',
  ]);
});

test('what an earlier LIVE has left goes, also from the stage', async () => {
  const { clock, runner, log } = stage();
  for (const [name, session] of [
    ['old', 1],
    ['older', 1],
    ['new', 2],
  ] as const)
    runner.take(levelUp(name, 5, { session }));
  await clock.pass(1000);
  // One turn of session 1 is on stage and one is waiting, and both go. The new one starts at the
  // same moment, without a gap.
  runner.drop(({ session }) => session === 1);
  await clock.pass(10_000);
  assert.deepEqual(log, [
    '0 banner true',
    '0 old',
    '1000 clear',
    '1000 banner false',
    '1000 banner true',
    '1000 new',
    '6000 banner false',
    '6250 rest',
  ]);
});

test('in a rush of 500 a minute every important viewer is greeted, and the stage comes to rest', async () => {
  const { clock, runner, log } = stage();
  // A thousand entries 120 ms apart make two minutes. Each hundredth is important, which gives the
  // ten greetings expected below.
  for (let count = 1; count <= 1000; count++) {
    runner.take(count % 100 === 0 ? entry('vip', { uuTien: 6000 }) : entry('crowd'));
    await clock.pass(120);
  }
  await clock.pass(30_000);
  assert.equal(log.filter(line => line.endsWith('vip')).length, 10);
  assert.match(log.at(-1)!, /rest/);
});
