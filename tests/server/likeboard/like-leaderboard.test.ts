/*
 * Runs the like leaderboard with a real LiveSession on a fake clock and a settings store in
 * memory. Each like goes first to the session and then to the board, which keeps the ranking, the
 * total, the pace and the goal, and emits updates and cards that the room helper records. Sessions
 * end by a new streamer, by silence or by a fallen room total, and the tests check what is cleared
 * each time. Time moves only through the clock, so the moments of cards and updates are exact.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { LikeLeaderboard } from '../../../app/server/likeboard/like-leaderboard.ts';
import { niceStep, projectGoal, projectStreak } from '../../../app/server/likeboard/pace.ts';
import { LiveSession } from '../../../app/server/live/live-session.ts';
import type { LikeBoardState, LikeCard } from '../../../app/types/likeboard.ts';
import { FakeClock } from '../../support/fake-clock.ts';

const MINUTE = 60_000;

/**
 * Builds a board whose listeners are attached after the first setConfig, so updates holds nothing
 * from the setup. The Map outlives the board, which is what lets restarted read the same session
 * again.
 */
function room(config: object = {}) {
  const clock = new FakeClock();
  const store = new Map<string, string>();
  const settings = {
    get: (key: string) => store.get(key) ?? null,
    set: (key: string, text: unknown) => void store.set(key, String(text)),
  };
  const live = new LiveSession({ settings, clock });
  const board = new LikeLeaderboard({ live, clock });
  board.setConfig(config);
  const start = clock.now();
  const updates: LikeBoardState[] = [];
  const cards: (LikeCard & { second: number })[] = [];
  board.on('update', state => updates.push(state));
  board.on('card', card => cards.push({ ...card, second: (clock.now() - start) / 1000 }));
  // likeCount is the viewer's batch, while value is the total of the whole room. With value left
  // at 0, the board adds up the batches itself.
  const like = (user: string, likeCount: number, value = 0) => {
    const event = { type: 'like', user, value, meta: { likeCount } };
    live.hear(event);
    board.handleLike(event);
  };
  return {
    board,
    enterRoom: (username: string) => board.enterRoom(live.start(username)),
    /** The board that the server has after a restart. */
    restarted: () => {
      // The session must be flushed to the store before a second LiveSession reads from it.
      live.flush();
      return new LikeLeaderboard({ live: new LiveSession({ settings, clock }), clock });
    },
    clock,
    updates,
    cards,
    like,
    ranking: () => board.getState().top.map(({ name, likes }) => `${name} ${likes}`),
    /** Each of the viewers sends a batch after every pause. */
    tap(viewers: string, { batch = 10, pauseSeconds = 1, seconds = 60 }) {
      // Time passes before the likes, so the first batch comes one pause after the start. Each
      // letter of viewers is a viewer of its own.
      for (let passed = 0; passed < seconds; passed += pauseSeconds) {
        clock.tick(pauseSeconds * 1000);
        for (const viewer of viewers) like(viewer, batch);
      }
    },
  };
}

test('goals and streaks are round figures', () => {
  // The expected steps all fit a fifth of the figure, raised to the next 1, 2 or 5 times a power
  // of ten: 2400 gives 480 and so 500, and 21,787 gives about 4357 and so 5000.
  assert.deepEqual([50, 100, 200, 500, 1000, 2400, 21_787].map(niceStep), [10, 20, 50, 100, 200, 500, 5000]);
  assert.deepEqual([projectGoal(0, 0), projectGoal(100, 1), projectGoal(2e6, 200)], [50, 350, 2_050_000]);
  // These fit twenty times the argument with a floor of 50; 5.5 would give 110 and is raised to
  // 120.
  assert.deepEqual([0, 2.5, 5, 5.5, 10, 50].map(projectStreak), [50, 50, 100, 120, 200, 1000]);
});

test('viewers are ranked by their likes, equal ones by who came first, under their latest name', () => {
  const { board, like, ranking } = room();
  board.handleLike({
    type: 'like',
    user: '',
    value: 0,
    meta: { userId: '7', likeCount: 2, avatar: '/a.png' },
  });
  like('Minh', 5);
  like('Hoa', 9);
  // A batch of 0 gives no rank, and its room total of 900 is not taken either: the total stays 2 +
  // 5 + 9 + 3 = 19.
  like('Ghost', 0, 900);
  // The same userId joins this batch to the first one. That makes 2 + 3 = 5, level with Minh but
  // ahead of him by arrival, and the avatar of the earlier message is kept.
  board.handleLike({ type: 'like', user: 'Lan', value: 0, meta: { userId: '7', likeCount: 3 } });
  assert.deepEqual(ranking(), ['Hoa 9', 'Lan 5', 'Minh 5']);
  assert.deepEqual([board.getState().top[1]?.avatar, board.getState().totalLikes], ['/a.png', 19]);
});

test('only a room total below half begins a new board, with that one batch', () => {
  const { board, like, ranking } = room();
  like('Lan', 30, 10_000);
  // 5000 is exactly half of 10,000, so the board stays and keeps the higher total. The 4999 below
  // falls under half and leaves only Minh's 4.
  like('Minh', 20, 5000);
  assert.deepEqual([board.getState().totalLikes, ranking()], [10_000, ['Lan 30', 'Minh 20']]);
  like('Minh', 4, 4999);
  assert.deepEqual([board.getState().totalLikes, ranking()], [4999, ['Minh 4']]);
});

test('a board follows its streamer through a reconnect, and nobody else', () => {
  const { board, like, ranking, enterRoom } = room();
  enterRoom('lan');
  like('An', 5, 100);
  enterRoom('@Lan');
  assert.deepEqual(ranking(), ['An 5']);
  enterRoom('minh');
  assert.deepEqual([ranking(), board.getState().totalLikes], [[], 0]);
});

test('an emptied board is known to have had a ranking, until another LIVE is entered', () => {
  const { board, clock, like, enterRoom, restarted, updates } = room();
  const told = ({ top, hadRanking } = board.getState()) => [top.length, hadRanking];
  enterRoom('lan');
  assert.deepEqual(told(), [0, false]);
  like('An', 5);
  board.reset();
  // Entering the same streamer again keeps hadRanking, and so does a restart, so the flag has to
  // be stored with the session.
  enterRoom('lan');
  for (const state of [board, restarted()].map(board => board.getState()))
    assert.deepEqual(told(state), [0, true]);
  enterRoom('minh');
  assert.deepEqual(told(), [0, false]);
  like('An', 5);
  board.reset();
  // After a day, the same streamer counts as another LIVE. The ranking is empty before and after,
  // so only hadRanking changes, and that alone must cause an update.
  clock.tick(24 * 60 * MINUTE);
  enterRoom('minh');
  assert.deepEqual(told(updates.at(-1)), [0, false], 'the pages are told');
});

test('a room whose total jumps between two series keeps its board and reaches each goal once', () => {
  const { clock, like, updates, ranking } = room();
  for (let second = 1; second <= 1200; second++) {
    clock.tick(1000);
    // The lower series stays at about 63 % of the higher one, above the half that would begin a
    // new board. 1200 batches of 100 make the 120,000.
    like('Lan', 100, (second % 2 ? 3_000_000 : 1_900_000) + second * 100);
  }
  const goals = updates.map(({ goal }) => goal);
  assert.deepEqual(ranking(), ['Lan 120000']);
  assert.deepEqual(
    goals,
    goals.toSorted((a, b) => a - b),
  );
  assert.ok(new Set(goals).size <= 7, `${[...new Set(goals)]}`);
});

test('the pace of a young session is divided by its age, but by 15 s at least', () => {
  const { board, clock, like } = room();
  like('Lan', 90);
  // Ninety likes at age 0 are divided by 15 s, which gives 360 a minute; at 45 s they give 120 and
  // at 90 s they give 60. One second later they have left the measured window, and the pace is 0.
  const paces = [0, 45, 45, 1].map(seconds => {
    clock.tick(seconds * 1000);
    return board.getState().likesPerMinute;
  });
  assert.deepEqual(paces, [360, 120, 60, 0]);
});

test('a goal that has become hopeless is lowered, and its bar jumps forward', () => {
  const { board, clock, like } = room();
  clock.tick(5 * MINUTE);
  board.setConfig({});
  assert.equal(board.getState().goal, 100);
  like('Lan', 1500, 1000);
  // The bar starts at the total at which the goal was set, here 1000, so progress begins at 0.
  assert.deepEqual([board.getState().goal, board.getState().progress], [5000, 0]);
  clock.tick(2 * MINUTE);
  like('Lan', 90, 1100);
  // The start of the bar stays at 1000 when the goal falls: (1100 − 1000) / (1350 − 1000). With
  // the goal still at 5000 it would show 100 / 4000.
  assert.deepEqual([board.getState().goal, board.getState().progress], [1350, 100 / 350]);
});

test('a manual goal is the next rung above the total, also after a reset', () => {
  const { board, clock, like, updates } = room({ goalMode: 'manual' });
  clock.tick(700);
  like('Lan', 1, 1000);
  like('Lan', 1, 1500);
  board.setConfig({});
  board.reset();
  // A total of exactly 1000 already aims at 2000, and progress counts from the rung below, so 1500
  // is halfway. The second like falls into the update pause; setConfig tells it at once, and reset
  // sends the third update.
  assert.deepEqual(
    updates.map(({ goal, progress }) => [goal, progress]),
    [
      [2000, 0],
      [2000, 0.5],
      [1000, 0],
    ],
  );
});

test('cards wait for the warm-up, grow rarer, and tell the streak of their moment', () => {
  const { tap, cards } = room({ burstMode: 'manual' });
  tap('ab', { seconds: 640 });
  // Each viewer has 10 likes for every second passed, and the multiplier is the burst in whole
  // hundreds: 2250 gives 22. The gaps of 75, 105, 135 and 165 s grow by 30 s, so a sixth card
  // would come after the 640 s.
  assert.deepEqual(
    cards.map(({ second, name, burst, multiplier }) => [second, name, burst, multiplier]),
    [
      [45, 'a', 450, 4],
      [120, 'b', 1200, 12],
      [225, 'a', 2250, 22],
      [360, 'a', 3600, 36],
      [525, 'a', 5250, 52],
    ],
  );
});

test('a card needs an unbroken streak, and the next one a further whole threshold', () => {
  // A pause of 9 s breaks the streak and one of 8 s does not. At 5 likes every 8 s, a threshold of
  // 100 takes 20 batches, or 160 s, and the next hundred is full at 320 s.
  for (const [pauseSeconds, seconds] of [
    [9, []],
    [8, [160, 320]],
  ] as const) {
    const { tap, cards } = room({ burstMode: 'manual' });
    tap('a', { batch: 5, pauseSeconds, seconds: 400 });
    assert.deepEqual(
      cards.map(({ second }) => second),
      seconds,
    );
  }
});

test('a flood of likes gives one update at once and one after 700 ms', () => {
  const { clock, like, updates } = room();
  clock.tick(700);
  for (let sent = 0; sent < 10; sent++) like('Lan', 1);
  clock.tick(699);
  assert.equal(updates.length, 1);
  // The nine held-back likes come out as one update with total 10, and the rest of the minute adds
  // none.
  clock.tick(MINUTE);
  assert.deepEqual(
    updates.map(({ totalLikes }) => totalLikes),
    [1, 10],
  );
});

test('after 20 minutes a viewer leaves the board, and a silent room ends its session', () => {
  const { board, clock, like, updates } = room();
  like('Lan', 200);
  clock.tick(10 * MINUTE);
  like('Minh', 5);
  updates.length = 0;
  // Of thirty sweeps only two send an update. Lan leaves after 20 silent minutes, though her 200
  // likes stay in the total of 205. Ten minutes later the room itself has been silent for 20, and
  // everything is cleared.
  for (let minute = 0; minute < 30; minute++) {
    clock.tick(MINUTE);
    board.sweep();
  }
  like('Hoa', 7);
  // No sweep runs here, so the like itself must notice the silence and start over at 1 instead of
  // adding to the 7.
  clock.tick(21 * MINUTE);
  like('Hoa', 1);
  assert.deepEqual(
    updates.map(({ top, totalLikes }) => [top.length, totalLikes]),
    [
      [1, 205],
      [0, 0],
      [1, 7],
      [1, 1],
    ],
  );
});

test('bad settings keep their values, and an empty amount is the smallest', () => {
  const { board } = room({ theme: 'hong', goalManual: 500.5 });
  // 500.5 was rounded to 501 at the start. Unknown choices and text that is no number leave the
  // value before them in place, and the unknown key y is not taken over.
  assert.deepEqual(
    board.setConfig({ theme: 'xanh', goalManual: 'abc', burstManual: '', goalMode: 'x', y: 1 }),
    {
      goalMode: 'auto',
      goalManual: 501,
      burstMode: 'auto',
      burstManual: 10,
      theme: 'hong',
    },
  );
});
