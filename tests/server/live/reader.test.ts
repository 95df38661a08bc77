/*
 * Drives BrowserConnectionManager through connecting, losses, retries and waiting, with a page
 * that is played by the test and a clock that moves only when told. A test sets `room.outcome` for
 * the next opening, reports losses or frames through `room.page`, lets time go by with `pass`, and
 * then reads the status lines or the gifts that were counted. Two tests near the end use LivePage
 * itself with a stubbed launcher instead.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, mock, test } from 'node:test';
import { setImmediate as settle } from 'node:timers/promises';
import { ChromeLauncher } from '../../../app/server/chrome/chrome-launcher.ts';
import {
  LivePage,
  type LivePageListener,
  NoRoomError,
  PageNotLoadedError,
  SOCKET_LOST,
} from '../../../app/server/live/live-page.ts';
import { BrowserConnectionManager } from '../../../app/server/live/reader.ts';
import { settings } from '../../../app/server/store/index.ts';
import { asDevToolsFrame, frame, GIFTS, gift, heartbeat, LAN } from '../../stand-ins/webcast-frames.ts';

/**
 * The second argument separates the two: with false the reader goes on retrying or waiting for the
 * LIVE, with true it stops in 'error' and makes no further attempt.
 */
const NOT_LIVE = new NoRoomError('không live', false);
const REFUSED = new NoRoomError('từ chối', true);

// The settings store and the mocked timers are shared by the tests, so both are put back before
// each. Timers must be reset first, since enabling them twice throws.
beforeEach(() => {
  settings.set('auto_watch', '0');
  settings.set('auto_reconnect', '1');
  mock.timers.reset();
  mock.timers.enable({ apis: ['setTimeout', 'setInterval', 'Date'], now: 1_000_000 });
  // performance.now is not among the mocked timer APIs. Tying it to the mocked Date keeps the two
  // clocks in step.
  mock.method(performance, 'now', () => Date.now());
});

/** A reader whose LIVE page opens as `outcome` says: null for a running LIVE, or a promise of that. */
function readerOf(outcome: Error | null | Promise<null>) {
  // Mutable on purpose: `outcome` and `closing` are looked up when the page is opened or closed,
  // so a test can change them between two attempts of the same reader.
  const room = {
    outcome,
    opened: [] as string[],
    page: null as LivePageListener | null,
    closing: Promise.resolve(),
  };
  const reader = new BrowserConnectionManager({
    createPage: listener => ({
      source: null,
      async open(username) {
        room.opened.push(username);
        // Set before the outcome is awaited, so the listener is at hand even while an opening
        // hangs.
        room.page = listener;
        const failure = await room.outcome;
        if (failure) throw failure;
      },
      startFrames: () => {},
      settle: async () => {},
      // Left to the test, which can hold this promise open to act while a page is still being
      // cleared away.
      close: () => room.closing,
      dataBlocks: async () => [],
    }),
  });
  const lines: string[] = [];
  reader.on('status', ({ status, error }) => lines.push(error ? `${status}: ${error}` : status));
  // The tick fires due timers at once, but the promises they start run only afterwards, hence the
  // wait for a real setImmediate, which is not mocked. A retry that is planned in such a promise
  // starts counting after the tick, so a ladder needs one call for each step and cannot be climbed
  // with one long tick.
  const pass = async (ms: number) => {
    mock.timers.tick(ms);
    await settle();
  };
  return { reader, room, lines, pass };
}

test('a lost room is retried on the ladder, which then gives up', async () => {
  const { reader, room, lines, pass } = readerOf(null);
  await reader.connect('lan');
  room.outcome = NOT_LIVE;
  room.page?.lost('Chrome đã đóng');
  room.page?.lost('Tab đọc TikTok đã bị đóng'); // the same loss, reported twice
  // The second report must neither start another ladder nor move this one to its next step, which
  // would show 5 here.
  assert.equal(reader.getStatus().retryInSeconds, 3);
  for (const seconds of [3, 5, 10, 20, 30]) await pass(seconds * 1000);
  // Ten more minutes would bring a sixth retry to light if one were still planned.
  await pass(600_000);
  assert.deepEqual(lines, [
    'connecting',
    'connected',
    'reconnecting: Chrome đã đóng — tự kết nối lại sau 3s',
    'connecting',
    'reconnecting: không live — tự kết nối lại sau 5s',
    'connecting',
    'reconnecting: không live — tự kết nối lại sau 10s',
    'connecting',
    'reconnecting: không live — tự kết nối lại sau 20s',
    'connecting',
    'reconnecting: không live — tự kết nối lại sau 30s',
    'connecting',
    'disconnected: không live — đã thử lại 5 lần, tạm dừng.',
  ]);
});

test('while the LIVE page cannot be loaded, the ladder does not end', async () => {
  const { reader, room, lines, pass } = readerOf(null);
  await reader.connect('lan');
  room.outcome = new PageNotLoadedError('net::ERR_INTERNET_DISCONNECTED\nCall log:\n  - navigating');
  room.page?.lost(SOCKET_LOST);
  // The ladder has five steps. A page that does not load stays on the last one, so 30 comes back
  // for the sixth and seventh attempts instead of the end that NOT_LIVE brings.
  for (const seconds of [3, 5, 10, 20, 30, 30, 30]) await pass(seconds * 1000);
  assert.equal(lines.at(-1), 'reconnecting: net::ERR_INTERNET_DISCONNECTED — tự kết nối lại sau 30s');
  room.outcome = NOT_LIVE; // the LIVE itself needs a moment to come back
  await pass(30_000);
  // Now that the page loads, the failure is of another kind and the ladder starts over at 3
  // seconds. Had the earlier failures counted, this attempt would have been one too many and the
  // reader would have given up.
  assert.equal(reader.getStatus().retryInSeconds, 3);
  room.outcome = null;
  await pass(3000);
  assert.equal(lines.at(-1), 'connected');
});

test('a streamer who is not live yet is awaited, one probe a minute', async () => {
  settings.set('auto_watch', '1');
  const { reader, room, lines, pass } = readerOf(NOT_LIVE);
  // The caller still gets the error, although the reader has begun to wait in the background.
  await assert.rejects(reader.connect('lan'), NOT_LIVE);
  await pass(60_000);
  await pass(60_000);
  // `watchSince` is the mocked start time and stays there while the tries count up. It turns to
  // null once the LIVE is found.
  const { watching, watchTries, watchSince } = reader.getStatus();
  assert.deepEqual(
    { watching, watchTries, watchSince },
    { watching: true, watchTries: 2, watchSince: 1_000_000 },
  );
  assert.equal(lines.at(-1), 'waiting: Chưa lên sóng — đang chờ @lan lên sóng, tự dò lại mỗi 1 phút.');
  room.outcome = null;
  await pass(60_000);
  assert.deepEqual([lines.at(-1), reader.getStatus().watchSince], ['connected', null]);

  reader.startWatch('lan', 'Mở app');
  reader.stopWatch();
  assert.equal(lines.at(-1), 'disconnected'); // no more promise of probes
});

test('off the air no attempt takes the window away from a user who is logging in', async t => {
  let isLoggingIn = true;
  // Replaced on the prototype, so that it also holds for a launcher the test has no hand on.
  t.mock.getter(ChromeLauncher.prototype, 'isWithUser', () => isLoggingIn);
  // With '1' the next attempt is a probe of the watch, with '0' a retry of the ladder; both have
  // to leave the window alone.
  for (const auto_watch of ['1', '0']) {
    settings.set('auto_watch', auto_watch);
    isLoggingIn = true;
    const { reader, room, pass } = readerOf(NOT_LIVE);
    await assert.rejects(reader.connect('lan'), NOT_LIVE);
    // From here an attempt would succeed, so one made during the login would show as a second
    // opening.
    room.outcome = null;
    await pass(60_000);
    assert.equal(room.opened.length, 1);
    isLoggingIn = false;
    await pass(60_000);
    assert.equal(reader.getStatus().status, 'connected');
  }
});

test('a refused login stops everything, also while waiting for the next LIVE', async () => {
  settings.set('auto_watch', '1');
  const { reader, room, lines, pass } = readerOf(REFUSED);
  reader.startWatch('lan', 'Mở app');
  // The first probe is refused. The ten minutes after it would hold further probes if the watch
  // went on.
  await pass(60_000);
  await pass(600_000);
  assert.deepEqual([lines.at(-1), room.opened.length], ['error: từ chối', 1]);
});

test('without auto_reconnect a loss only shows', async () => {
  const { reader, room, lines, pass } = readerOf(null);
  for (const reason of [SOCKET_LOST, 'Tab đọc TikTok bị sập']) {
    settings.set('auto_reconnect', '1');
    await reader.connect('lan');
    // Switched off after connecting, which shows that the setting is obeyed as it stands when the
    // loss comes.
    settings.set('auto_reconnect', '0');
    room.page?.lost(reason);
    await pass(600_000);
  }
  // The first two lines belong to the first connect. A lost socket then shows as a plain
  // 'disconnected', while a crashed tab is an error with its reason.
  assert.deepEqual(lines.slice(2), [
    'disconnected',
    'connecting',
    'connected',
    'error: Tab đọc TikTok bị sập',
  ]);
});

test('an attempt that was overtaken changes nothing any more', async () => {
  const { reader, room, lines, pass } = readerOf(null);
  const slow = Promise.withResolvers<null>();
  room.outcome = slow.promise;
  // The expectation is attached at once, so the later rejection is already handled when it comes.
  const first = assert.rejects(reader.connect('lan'));
  // Lets the first attempt reach `open` and take the slow promise. Without this pause it might
  // pick up the null that is set next.
  await settle();
  room.outcome = null;
  await reader.connect('minh');
  // A refusal normally ends in 'error'. Coming from the overtaken attempt, it must not touch the
  // connection to minh.
  slow.reject(REFUSED);
  await first;
  assert.deepEqual([lines.at(-1), reader.getStatus().username], ['connected', 'minh']);

  // The user gives up while the failed attempt is still being cleared away.
  await reader.disconnect();
  const closing = Promise.withResolvers<void>();
  room.closing = closing.promise;
  room.outcome = NOT_LIVE;
  const failing = assert.rejects(reader.connect('lan'));
  // By now the opening has failed and the attempt hangs on `closing`. The disconnect arrives in
  // between, so the failure may no longer plan a retry: three openings in total, and 'idle' at the
  // end.
  await settle();
  const stopped = reader.disconnect();
  closing.resolve();
  await Promise.all([failing, stopped]);
  await pass(600_000);
  assert.deepEqual([lines.at(-1), room.opened.length], ['idle', 3]);
});

test('connecting to somebody else ends the wait for the first', async () => {
  settings.set('auto_watch', '1');
  const { reader, room, pass } = readerOf(NOT_LIVE);
  reader.startWatch('lan', 'Mở app');
  // Ten seconds before the first probe of lan. The 20 seconds that follow cross that moment while
  // minh is still being opened, and lan must not appear among the openings.
  await pass(50_000);
  const slow = Promise.withResolvers<null>();
  room.outcome = slow.promise;
  const connected = reader.connect('minh');
  await pass(20_000);
  slow.resolve(null);
  await connected;
  assert.deepEqual(room.opened, ['minh']);
});

test('what the last room still sends or owes never counts for the next one', async () => {
  const { reader, room, pass } = readerOf(null);
  const counted: string[] = [];
  reader.on('event', ({ user }) => counted.push(user));
  await reader.connect('lan');
  // The listener of the first room is kept because `room.page` is replaced on the next connect.
  const last = room.page;
  last?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.rose, { groupId: 1 })])));
  await reader.connect('minh');
  last?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.galaxy)])));
  // Long enough for the unfinished rose streak to be closed and counted, had it outlived the
  // change of rooms.
  await pass(60_000);
  assert.deepEqual(counted, []);
  // The counter-check: the same gift counts when it comes through the current page.
  room.page?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.galaxy)])));
  assert.deepEqual(counted, ['Lan']);
});

/**
 * `count` is the running total of the streak, not what was added since the last press.
 */
type Press = [count: number, end?: 'end'];

/** Three roses, some silence, a gap in the connection, and what comes after it; the gifts that are counted. */
const GAPS: [what: string, silenceSeconds: number, gapSeconds: number, after: Press[], counted: number[]][] =
  [
    ['ends unheard', 0, 5, [], [3]],
    ['runs on behind a slow page, as one gift', 0, 25, [[9], [9, 'end']], [9]],
    ['was closed before and ends after it', 9, 25, [[3, 'end']], [3]],
    ['is closed while it lasts and ends after it', 0, 90, [[5, 'end']], [3, 2]],
  ];

for (const [what, silenceSeconds, gapSeconds, after, expected] of GAPS) {
  test(`a lost connection neither loses nor doubles a streak that ${what}`, async () => {
    const { reader, room, pass } = readerOf(null);
    const counted: unknown[] = [];
    reader.on('event', ({ meta }) => counted.push(meta.repeatCount));
    const send = ([count, end]: Press) =>
      room.page?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.rose, { groupId: 1, count, end: !!end })])));
    // One second at a time, so that timers and heartbeats alternate as in a real room. Heartbeats
    // stop with the connection, and a silent streak is thus not mistaken for a silent room.
    const passSeconds = async (seconds: number) => {
      for (let second = 0; second < seconds; second++) {
        await pass(1000);
        if (reader.getStatus().status === 'connected') room.page?.frame(asDevToolsFrame(heartbeat()));
      }
    };
    await reader.connect('lan');
    send([3]);
    await passSeconds(silenceSeconds);
    // The reconnect hangs on this promise, so the gap lasts exactly as long as the case says,
    // whatever the retry ladder does.
    const back = Promise.withResolvers<null>();
    room.outcome = back.promise;
    room.page?.lost(SOCKET_LOST);
    await passSeconds(gapSeconds);
    back.resolve(null);
    await settle();
    after.forEach(send);
    // Time for a streak that had no end to be closed, as in the first case.
    await passSeconds(8);
    assert.deepEqual(counted, expected);
  });
}

test("the user's own disconnect drops a running streak", async () => {
  const { reader, room, pass } = readerOf(null);
  const counted: unknown[] = [];
  reader.on('event', event => counted.push(event));
  await reader.connect('lan');
  room.page?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.rose, { groupId: 1 })])));
  await reader.disconnect();
  // A minute is well beyond the silence after which a streak is closed, so the gift is dropped and
  // not just late.
  await pass(60_000);
  assert.deepEqual(counted, []);
});

test('the watch pauses and resumes, also when it is asked for during the pause', async () => {
  settings.set('auto_watch', '1');
  const { reader, room, lines, pass } = readerOf(NOT_LIVE);
  // Pausing comes before there is a watch. The watch that is asked for afterwards has to respect
  // it, and reports the pause instead of probing.
  reader.tamDungDo('Đang mở');
  reader.startWatch('lan', 'Mở app');
  assert.equal(lines.at(-1), 'waiting: Mở app — tạm dừng dò @lan lên sóng, đóng Studio sẽ dò lại.');
  await pass(600_000);
  assert.equal(room.opened.length, 0);
  reader.tiepTucDo('Đã đóng');
  assert.equal(lines.at(-1), 'waiting: Đã đóng — đang chờ @lan lên sóng, tự dò lại mỗi 1 phút.');
  // Resuming starts a full minute; it does not probe at once to make up for the pause.
  await pass(60_000);
  assert.equal(room.opened.length, 1);

  room.outcome = null;
  await pass(60_000);
  // While connected there is no watch to pause, so neither call may change the status line.
  reader.tamDungDo('Đang mở');
  reader.tiepTucDo('Đã đóng');
  assert.equal(lines.at(-1), 'connected');

  reader.startWatch('lan', 'Mở app');
  reader.tamDungDo('Đang mở');
  await reader.connect('lan'); // by hand, so there is nothing left to wait for
  reader.tiepTucDo('Đã đóng');
  assert.equal(lines.at(-1), 'connected');
});

test("the user reads a failure of the browser's without its call log", async () => {
  // Playwright-style errors carry their log after the first line break. Both the status line and
  // the error given to the caller keep the first line alone.
  const { reader, lines } = readerOf(new Error('net::ERR_INTERNET_DISCONNECTED\nCall log:\n  - navigating'));
  await assert.rejects(reader.connect('lan'), { message: 'net::ERR_INTERNET_DISCONNECTED' });
  assert.equal(lines.at(-1), 'reconnecting: net::ERR_INTERNET_DISCONNECTED — tự kết nối lại sau 3s');
});

test('a Chrome that answers and yet opens no tab is ended, so that the retry starts another', async t => {
  const launcher = new ChromeLauncher();
  t.mock.method(launcher, 'answers', async () => true);
  // Stubbed to count the call without ending a process. If `open` failed without it, the retry
  // would meet the same Chrome that answers but opens no tab.
  const stop = t.mock.method(launcher, 'stop', () => {});
  const ignore = () => {};
  const page = new LivePage({ frame: ignore, giftList: ignore, lost: ignore }, { launcher });
  await assert.rejects(page.open('lan'), /^Error: Chrome đã mở nhưng không gắn được phiên gỡ lỗi/);
  assert.equal(stop.mock.callCount(), 1);
});

test('a disconnect during a connect leaves no new Chrome behind', async t => {
  const launcher = new ChromeLauncher();
  t.mock.method(launcher, 'answers', async () => false); // the disconnect has stopped it
  const ensure = t.mock.method(launcher, 'ensure', async () => assert.fail('started'));
  const ignore = () => {};
  const page = new LivePage({ frame: ignore, giftList: ignore, lost: ignore }, { launcher });
  const opening = assert.rejects(page.open('lan'));
  await page.close();
  await opening;
  // Checked apart from the rejection, because `assert.rejects` above would also accept the error
  // thrown by the `ensure` stub.
  assert.equal(ensure.mock.callCount(), 0);
});

test("the decoder's error ends with the next frame that is read, and keeps no drop from being retried", async () => {
  const { reader, room, lines } = readerOf(null);
  await reader.connect('lan');
  const garble = () => {
    // Fifty unreadable frames in a row are what it takes to report the decoder's error.
    for (let count = 0; count < 50; count++)
      room.page?.frame({ opcode: 1, payloadData: '{"no":"protobuf"}' });
  };
  garble();
  room.page?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.heartMe)])));
  garble();
  room.page?.lost(SOCKET_LOST);
  // The gift between the two runs brings 'connected' back. The loss comes while the status is
  // 'error', and still leads to a retry.
  assert.deepEqual(
    lines.slice(2).map(line => line.split(':')[0]),
    ['error', 'connected', 'error', 'reconnecting'],
  );
});

test('a PC that slept while it was connected finds a new LIVE, whatever was left of last night', async () => {
  const { reader, room, lines, pass } = readerOf(null);
  const heard: unknown[] = [];
  reader.on('event', event => {
    reader.live.hear(event);
    heard.push(event.meta.repeatCount);
  });
  reader.on('session-start', ({ isNew }) => heard.push(isNew ? 'new LIVE' : 'connected'));
  const rose = (count: number) =>
    room.page?.frame(asDevToolsFrame(frame([gift(LAN, GIFTS.rose, { count, groupId: 1_767_000_000 })])));
  await reader.connect('lan');
  rose(2);
  // setTime moves the date without firing timers, just as a sleeping PC runs none, whereas a tick
  // would have run those of the past 20 hours.
  mock.timers.setTime(Date.now() + 20 * 60 * 60_000);
  rose(3); // it had come in time, and was read after waking
  assert.match(lines.at(-1)!, /^reconnecting/);
  await pass(3000);
  // The streak is counted once with its last total, so the 2 does not appear, and it comes before
  // the new LIVE begins. Counted later, it would fall into the wrong session.
  assert.deepEqual(heard, ['connected', 3, 'new LIVE']);
});
