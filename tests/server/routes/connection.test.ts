import assert from 'node:assert/strict';
import dns from 'node:dns';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { after, beforeEach, mock, type TestContext, test } from 'node:test';
import { chromium, type Page } from 'playwright-core';
import { readUsername } from '../../../app/common/tiktok-id.ts';
import type { LiveEvent } from '../../../app/types/live.ts';
import { startLiveRoom } from '../../stand-ins/live-room.ts';
import { GIFTS, gift, LAN } from '../../stand-ins/webcast-frames.ts';
import { openApi } from '../../support/api-bench.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { Stage } from '../../support/engine-stage.ts';
import { freePort } from '../../support/ports.ts';
import { until } from '../../support/until.ts';

const room = await startLiveRoom();
// A free port keeps the tests away from any Chrome that already listens on this machine. Both
// variables must be set before the server modules below are loaded.
process.env['CDP_PORT'] = String(await freePort());
process.env['CHROME_PATH'] = room.chromePath;
// What the server itself asks of TikTok must not leave the machine; Chromium is led to the stand-in.
mock.method(dns.promises, 'lookup', () => Promise.reject(new Error('offline')));

/**
 * Static imports would run before the lines above, so these modules are imported dynamically, once
 * the port, the Chrome path and the blocked lookup are in place.
 */
const { ChromeLauncher, chromeLauncher } = await import('../../../app/server/chrome/chrome-launcher.ts');
const { endStrandedChrome } = await import('../../../app/server/chrome/in-chrome.ts');
const { GiftLog } = await import('../../../app/server/gifts/gift-log.ts');
const { LivePage } = await import('../../../app/server/live/live-page.ts');
const { BrowserConnectionManager } = await import('../../../app/server/live/reader.ts');
const { layAnhTiktok } = await import('../../../app/server/live/tiktok-avatar.ts');
const { createAccountRouter } = await import('../../../app/server/routes/account.ts');
const { createConnectionRouter } = await import('../../../app/server/routes/connection.ts');
const { settings } = await import('../../../app/server/store/index.ts');

/** A busy machine may take its time into an open room; a closed one is given up soon. */
const socketWaitMs = () => (room.isLive && !room.refusesEntry && !room.loginExpired ? 20_000 : 2500);

const stage = new Stage();
/**
 * Short delays let the three retries pass quickly, so tests can wait for the real sequence of
 * states.
 */
const reader = new BrowserConnectionManager({
  retryDelaysMs: [50, 50, 50],
  // The wait is worked out whenever a page is made, so it fits the room's flags at that moment;
  // changing a flag later does not alter a page that is already open.
  createPage: listener => new LivePage(listener, { socketWaitMs: socketWaitMs() }),
});
const giftLog = new GiftLog(stage.io, stage.engine);
/**
 * Stands in for both event consumers that the router expects and ignores what it is handed.
 */
const block = { nhanSuKien() {} };
const { call } = await openApi({
  '/api/connection': createConnectionRouter(reader, stage.engine, giftLog, block, block),
  '/account': createAccountRouter(reader, stage.io),
});
// The reader lets go of its page before the room that serves it is stopped.
after(async () => {
  await reader.disconnect();
  await chromeLauncher.answers();
  await room.stop();
});

// The welcome gifts are not reset here, so a test that sets them has to empty them itself.
beforeEach(async () => {
  await reader.disconnect();
  settings.set('auto_watch', '0');
  room.isLive = true;
  room.refusesEntry = room.loginExpired = room.acceptsLogin = false;
});

/**
 * The list is never emptied, so later tests compare against a count that they took themselves.
 */
const gifts: LiveEvent[] = [];
reader.on('event', event => gifts.push(event));
let giftsBeforeSession = 0;
// Notes how many gifts had come when a session began. A gift sent on entry must be counted after
// that, or clearing for the new session would lose it.
reader.on('session-start', () => {
  giftsBeforeSession = gifts.length;
});

test('a real Chrome reads the room, and comes back by itself when the socket breaks', async () => {
  room.welcome = [gift(LAN, GIFTS.heartMe)];
  const { status, data } = await call('POST /api/connection/connect', { username: ' @lan ' });
  assert.deepEqual(
    [status, data.status, data.username, data.browserSource],
    [200, 'connected', 'lan', 'app-chrome'],
  );
  // Emptied before the socket is dropped, because the reconnect would otherwise bring the welcome
  // gift again. The total is then one welcome gift, one rose event and one galaxy.
  room.welcome = [];
  // Three roses in a row arrive as one event with a repeat count of 3.
  room.sendGift(GIFTS.rose, 3);
  await until(() => gifts.length === 2);
  assert.equal(giftsBeforeSession, 0, 'a new session clears what came before it');

  room.dropSocket();
  // Both waits are needed: right after the drop the status may still read "connected", and the
  // second wait alone would pass at once.
  await until(() => reader.getStatus().status === 'reconnecting');
  await until(() => reader.getStatus().status === 'connected');
  room.sendGift(GIFTS.galaxy);
  await until(() => gifts.length === 3);
  assert.deepEqual(
    gifts.map(({ type, user, meta }) => [type, user, meta.giftId, meta.repeatCount]),
    [
      ['gift', 'Lan', '7934', 1],
      ['gift', 'Lan', '5655', 3],
      ['gift', 'Lan', '11046', 1],
    ],
  );

  const state = (await call('GET /api/connection')).data;
  assert.deepEqual(
    [state.savedUsername, state.chrome.owned, state.chrome.autoReconnect],
    ['lan', true, true],
  );
  assert.equal((await call('POST /api/connection/disconnect')).data.status, 'idle');
  // Disconnecting also ends the Chrome that the app started, so nothing answers on the port any
  // more.
  assert.equal(await chromeLauncher.answers(), false);
});

/** A tab of the running Chrome, as another DevTools client sees it. */
async function openTab(t: TestContext, path: string): Promise<Page> {
  const other = await chromium.connectOverCDP(`http://127.0.0.1:${process.env['CDP_PORT']}`);
  // Closing a browser that was reached over DevTools only drops this client's connection; Chrome
  // itself runs on.
  t.after(() => other.close());
  const pages = other.contexts()[0]?.pages() ?? [];
  return pages.find(page => page.url().endsWith(path)) ?? assert.fail(`${path} is not open`);
}

test('a page that reloads is read on, and its next loss is noticed', async t => {
  await call('POST /api/connection/connect', { username: 'lan' });
  const known = gifts.length;
  // Set after the connect, so only the entry made by the reload can deliver this gift.
  room.welcome = [gift(LAN, GIFTS.galaxy)];
  await (await openTab(t, '/live')).reload();
  await until(() => gifts.length > known);
  room.welcome = [];
  assert.equal(reader.getStatus().status, 'connected');
  // The status turns only if the reader follows the socket of the reloaded page and not just the
  // first one.
  room.dropSocket();
  await until(() => reader.getStatus().status === 'reconnecting');
});

test("a page that moves on to another streamer's LIVE is left, and that one's gifts are not ours", async t => {
  await call('POST /api/connection/connect', { username: 'Lan' });
  const tab = await openTab(t, '/live');
  const known = gifts.length;
  // Changes the address without loading a page. A query behind the same streamer's name is no
  // reason to leave.
  await tab.evaluate("history.pushState(null, '', '/@lan/live?from=chat')");
  assert.equal(reader.getStatus().status, 'connected');
  // A slow tab answers only when the reader is on its way back already.
  const left = until(() => reader.getStatus().status === 'reconnecting');
  // Chained before the tab moves on, so the gift goes out as soon as the reader has left, even if
  // the tab is slow to answer. It must not be counted, while the one sent after the return must
  // be.
  const given = left.then(() => room.sendGift(GIFTS.galaxy));
  await tab.evaluate("history.pushState(null, '', '/@minh/live')");
  await given;
  await until(() => reader.getStatus().status === 'connected');
  assert.equal(gifts.length, known);
  room.sendGift(GIFTS.galaxy);
  await until(() => gifts.length === known + 1);
});

test('a room that falls silent while its socket stays open is entered anew', async t => {
  // Only intervals and the date are faked; setTimeout stays real, so the reconnect at the end can
  // still run its delays.
  t.mock.timers.enable({ apis: ['setInterval', 'Date'], now: Date.now() });
  // Ties the monotonic clock to the faked date, so that silence measured with either one grows
  // with the ticks.
  t.mock.method(performance, 'now', () => Date.now());
  await call('POST /api/connection/connect', { username: 'lan' });
  t.mock.timers.tick(90_000);
  assert.equal(reader.getStatus().status, 'connected');
  // 90 seconds of silence were still tolerated; 15 more make the 105 that the message names.
  t.mock.timers.tick(15_000);
  assert.match(reader.getStatus().error ?? '', /^Không nhận được tin TikTok 105 giây/);
  await until(() => reader.getStatus().status === 'connected');
});

test('a crashed tab is replaced', async t => {
  await call('POST /api/connection/connect', { username: 'lan' });
  const tab = await openTab(t, '/live');
  const lines: (string | null)[] = [];
  // Registered after the connect, so the first line collected belongs to the crash.
  reader.on('status', ({ error }) => lines.push(error));
  const session = await tab.context().newCDPSession(tab);
  session.send('Page.crash').catch(() => {}); // nobody is left to answer
  // Without the count this could pass before the crash is noticed, while the status still reads
  // "connected".
  await until(() => lines.length > 2 && reader.getStatus().status === 'connected');
  assert.match(lines[0] ?? '', /^Tab đọc TikTok bị sập/);
});

test('a refused or expired login is told at once, and TikTok is left in peace', async () => {
  // Waiting for the next LIVE is switched on to show that these two errors do not lead into it.
  settings.set('auto_watch', '1');
  for (const [obstacle, message] of [
    ['refusesEntry', /^TikTok từ chối vào phòng LIVE \(403\)/],
    ['loginExpired', /^Phiên đăng nhập TikTok đã hết hạn/],
  ] as const) {
    // Clears the obstacle of the round before, so that each message has one cause.
    room.refusesEntry = room.loginExpired = false;
    room[obstacle] = true;
    const { status, data } = await call('POST /api/connection/connect', { username: 'lan' });
    assert.deepEqual([status, message.test(data.error)], [502, true], data.error);
    const { status: now, watching, retryInSeconds } = reader.getStatus();
    // No watching and no planned retry: the reader stays in the error until somebody connects
    // again.
    assert.deepEqual([now, watching, retryInSeconds], ['error', false, null]);
  }
});

test('the name is taken out of a pasted link, and what can be no name is refused', async () => {
  // The last entry wraps the name in invisible text-direction marks, which can come along when
  // text is copied.
  const names = [
    ' @lan ',
    'https://www.tiktok.com/@lan',
    'Xem @lan nhé tiktok.com/@lan/live?lang=vi',
    '\u2066lan\u2069',
  ];
  assert.deepEqual(names.map(readUsername), Array(names.length).fill('lan'));
  // A saved value that is a whole link is also reduced to the name when it is read.
  settings.set('tiktok_username', 'https://www.tiktok.com/@lan?lang=vi');
  assert.equal((await call('GET /api/connection')).data.savedUsername, 'lan');
  // A path, a short link that holds no name, and a name with a space. The idle status below shows
  // that the reader was not started for them.
  for (const username of ['x/../lan', 'https://vt.tiktok.com/ZSabc/', 'Lan Anh'])
    assert.deepEqual(await call('POST /api/connection/connect', { username }), {
      status: 400,
      data: { error: 'ID TikTok chỉ gồm chữ, số, dấu chấm và gạch dưới.' },
    });
  assert.equal(reader.getStatus().status, 'idle');
});

test('the end of a LIVE leads over the ladder into the wait for the next one', async () => {
  settings.set('auto_watch', '1');
  await call('POST /api/connection/connect', { username: 'lan' });
  room.endLive();
  // The retries against the ended room have to run out before the reader starts to watch.
  await until(() => reader.getStatus().watching);
  assert.match(reader.getStatus().error ?? '', /^Chưa lên sóng — đang chờ/);
  // Turning the setting off also ends a wait that is under way, and the answer carries the other
  // browser settings unchanged.
  const off = await call('POST /api/connection/browser', { auto_watch: false });
  assert.deepEqual(off.data, { chrome_hidden: true, auto_reconnect: true, auto_watch: false });
  assert.equal(reader.getStatus().watching, false);
});

test('the TikTok login: its page, its end, the account, and the logout that leaves nothing behind', async t => {
  assert.deepEqual((await call('GET /account')).data.running, false);
  room.refusesEntry = true;
  await call('POST /api/connection/connect', { username: 'lan' }); // leaves Chrome running with an empty tab
  await call('POST /api/connection/chrome/login');
  const tab = await openTab(t, '/login');
  const session = await tab.context().newCDPSession(tab);
  const { bounds } = await session.send('Browser.getWindowForTarget');
  // The reading window is normally hidden, so for a login it has to be moved to where the user can
  // see it.
  assert.deepEqual([bounds.left, bounds.top], [60, 60], 'the window is on the screen');
  // Joins the route's answer with the launcher's own flag, because both must change together when
  // a login opens, is given up or succeeds.
  const login = async () => {
    const { loggedIn, isOpen } = (await call('GET /api/connection/chrome/login')).data;
    return { loggedIn, isOpen, isWithUser: chromeLauncher.isWithUser };
  };
  assert.deepEqual(await login(), { loggedIn: false, isOpen: true, isWithUser: true });
  // Closing the tab without logging in counts as giving up, and the window no longer belongs to
  // the user.
  await tab.close();
  assert.deepEqual(await login(), { loggedIn: false, isOpen: false, isWithUser: false }, 'given up');
  await call('POST /api/connection/chrome/login');
  assert.equal((await login()).isOpen, true);

  // A spy that still runs the real method, here only to count the calls.
  const hide = mock.method(chromeLauncher, 'applyVisibility');
  room.acceptsLogin = true;
  await until(async () => (await login()).loggedIn);
  assert.equal(chromeLauncher.isWithUser, false);
  await call('POST /api/connection/chrome/login');
  assert.equal((await login()).loggedIn, true);
  // The one call came from the first login. Pressing the button again while logged in must not
  // hide the window from the user.
  assert.equal(hide.mock.callCount(), 1, 'who changes the account keeps the window');
  room.acceptsLogin = false;
  const account = { running: true, loggedIn: true, username: null };
  assert.deepEqual((await call('GET /account')).data, account);
  assert.deepEqual((await until(() => stage.take('account-state').at(-1)))?.payload, account);

  // A substitute for fetch that returns the requested address as the picture, so the body shows
  // which address was asked for.
  const picture = async (address: unknown) =>
    new Response(String(address), { headers: { 'content-type': 'image/png' } });
  const avatar = await layAnhTiktok(' @@Lan.Test', picture as typeof fetch);
  assert.equal(String(avatar.body), 'https://p16-sign.tiktokcdn.com/lan.test.png');

  const { data } = await call('POST /account/logout');
  assert.deepEqual([data.ok, data.liveCleared, data.account.loggedIn], [true, true, false]);
  // Looks at the disk, because a login that stayed in the profile would be back at the next start
  // of Chrome.
  assert.equal(existsSync(join(dataRoot, 'data/chrome-profile/Default/Cookies')), false);
  assert.deepEqual(stage.take('account-state').at(-1)?.payload, data.account);
});

test('a login is waited for, and noticed, also when Chrome was too busy as it was asked for', async t => {
  const login = async () => {
    const { loggedIn, isOpen } = (await call('GET /api/connection/chrome/login')).data;
    return [loggedIn, isOpen];
  };
  // The first round starts Chrome for the login, the second finds it running; in both it seems not
  // to answer.
  for (const chrome of ['newly started', 'running']) {
    const busy = t.mock.method(chromeLauncher, 'answers', async () => false);
    await call('POST /api/connection/chrome/login');
    // Null means that the login state is unknown; the login still counts as open, so waiting goes
    // on.
    assert.deepEqual(await login(), [null, true], chrome);
    busy.mock.restore();
    assert.deepEqual(await login(), [false, true], chrome);
  }
  // Two presses opened two tabs, so closing one does not give up the login.
  await (await openTab(t, '/login')).close();
  assert.deepEqual(await login(), [false, true], 'each press has opened a tab');
  room.acceptsLogin = true;
  await until(async () => (await login())[0]);
});

test('a login whose Chrome was started for it is over once the room is read instead', async () => {
  await call('POST /api/connection/chrome/login');
  const isOpen = async () => (await call('GET /api/connection/chrome/login')).data.isOpen;
  assert.equal(await isOpen(), true);
  // Reading the room takes over the Chrome that the login had started, so the login must no longer
  // be reported as open.
  await call('POST /api/connection/connect', { username: 'lan' });
  assert.equal(await isOpen(), false);
});

test("the user's own Chrome is read but never changed", async () => {
  const port = Number(process.env['CDP_PORT']);
  // The folder name begins like the app's own profile folder, so a comparison by the start of the
  // path would mistake this Chrome for the app's.
  const own = await chromium.launchPersistentContext(join(dataRoot, 'data', 'chrome-profile - Copy'), {
    executablePath: room.chromePath,
    args: [`--remote-debugging-port=${port}`],
  });
  /** A question in one of the user's tabs; gives the way to say yes, which tells what the tab heard. */
  const ask = async () => {
    // A Playwright client without a dialog listener dismisses dialogs by itself. If the app did
    // that to a tab of the user, confirm would return false there even though this test accepts
    // it.
    const tab = await own.newPage();
    const asked = tab.waitForEvent('dialog');
    const heard = tab.evaluate(() => confirm('Xoá?'));
    const dialog = await asked;
    return () => dialog.accept().then(() => heard);
  };
  try {
    // One question is open before the app attaches and another is asked while it is attached,
    // since either could be disturbed.
    const askedBefore = await ask();
    const { data } = await call('POST /api/connection/connect', { username: 'lan' });
    assert.deepEqual(
      [data.status, data.browserSource, data.chromeHidden],
      ['connected', 'user-chrome', false],
    );
    const askedMeanwhile = await ask();
    const loggedOut = await call('POST /account/logout');
    // Null, not true: nothing was cleared in a browser that is not the app's.
    assert.equal(loggedOut.data.liveCleared, null);
    await endStrandedChrome();
    assert.deepEqual([await askedBefore(), await askedMeanwhile()], [true, true]);
  } finally {
    // Frees the port also after a failure, so that the tests below can start their own Chrome on
    // it.
    await own.close();
  }
});

test('the Chrome that a killed server left running is ended', async () => {
  // A second launcher whose Chrome nobody stops plays the part of the killed server. It no longer
  // owns a Chrome once that process is gone.
  const killed = new ChromeLauncher();
  await killed.ensure();
  await endStrandedChrome();
  await until(() => !killed.owns);
});

test('a Chrome that is slow to answer right after its start is read all the same', async t => {
  // The check says no for the whole test, so the connection must not depend on it alone.
  t.mock.method(chromeLauncher, 'answers', async () => false);
  assert.equal((await call('POST /api/connection/connect', { username: 'lan' })).data.status, 'connected');
});
