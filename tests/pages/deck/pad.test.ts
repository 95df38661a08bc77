// The control panel against the real server, with a stand-in for TikTok's LIVE room.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { after, afterEach, before, beforeEach, test } from 'node:test';
import type { Browser, Page, Route } from 'playwright-core';
import { tierOf } from '../../../app/public/deck/pad/log-row.ts';
import { tileMeasures } from '../../../app/public/deck/pad/tile-size.ts';
import type { ReaderStatus, ReaderStatusName } from '../../../app/types/live.ts';
import type { PlaybackStopped } from '../../../app/types/playback.ts';
import type { DeckTile, ListedRule, OverlayChannel } from '../../../app/types/rows.ts';
import { type LiveRoom, startLiveRoom } from '../../stand-ins/live-room.ts';
import { clickTwice, launchBrowser } from '../../support/browser.ts';
import { makeClip } from '../../support/clips.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { formOf, surely } from '../../support/requests.ts';
import { RunningServer } from '../../support/running-server.ts';
import { openSilentLine, setScreen } from '../../support/sleeping-phone.ts';
import { until } from '../../support/until.ts';

/**
 * No rule is set up for this gift at the start, so it adds a row to the log without a clip; GALAXY
 * has rules.
 */
const ROSE = { id: '5655', name: 'Hoa hồng' };
const GALAXY = { id: '11046', name: 'Thiên hà' };

/**
 * Filled in before and shared by every test, so what one test changes on the server is still there
 * for the next unless it is reset.
 */
let room: LiveRoom;
let server: RunningServer;
let browser: Browser;
let tileId: number;
/**
 * Handed to the browser launcher and compared with an empty list at the very end, so an error
 * collected during any test fails the run.
 */
const errors: Error[] = [];

/**
 * The arrow looks up server at each call; it has no value yet when this line runs, and the restart
 * test relies on the same variable.
 */
const call = surely((route, body) => server.call(route, body));

// The order matters: the server is started with the path that the room supplies, and the tile and
// the rules need the id of the uploaded clip.
before(async () => {
  room = await startLiveRoom();
  server = await RunningServer.start({ VZL_GIA_LAP: '1', CHROME_PATH: room.chromePath });
  browser = await launchBrowser(errors);
  const bytes = readFileSync(makeClip(`${dataRoot}/clip.webm`, { width: 90, height: 160 }));
  const video = new File([bytes], 'Pháo hoa.webm', { type: 'video/webm' });
  const { id: video_id } = await call<{ id: number }>('POST /api/videos', formOf({ video }));
  ({ id: tileId } = await call<{ id: number }>('POST /api/deck'));
  await call(`PUT /api/deck/${tileId}`, { video_id });
  const { id: channel_id } = await call<OverlayChannel>('POST /api/channels', { name: 'Hai' });
  // Two rules for one gift, one without a channel and one for the new channel, so a single GALAXY
  // asks for two plays.
  for (const channel of [null, channel_id])
    await call('POST /api/triggers', {
      event_type: 'gift',
      event_value: GALAXY.name,
      video_id,
      channel_id: channel,
    });
});
// The error check comes last, so that browser, server and room are shut down even when it fails.
after(async () => {
  await browser.close();
  await server.stop();
  await room.stop();
  assert.deepEqual(errors, []);
});
// Puts back the log, the pause and the effects switch. Volume, playing tiles and the one-by-one
// mode are not reset, so tests that start a tile stop it themselves.
beforeEach(async () => {
  await call('DELETE /api/controls/gift-log');
  await call('POST /api/controls/pause', { paused: false });
  await call('POST /api/controls/effects', { enabled: true });
});

afterEach(async () => {
  // browser.newPage gives each page a context of its own, so closing the contexts closes all
  // pages, also those a failed test left open.
  for (const context of browser.contexts()) await context.close();
});

async function openPanel(
  setUp: (page: Page) => Promise<unknown> = async () => {},
  url = server.url,
): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 460, height: 800 }, locale: 'vi-VN' });
  // Runs before the page is loaded, so that a route set here already catches the first requests.
  await setUp(page);
  await page.goto(`${url}/deck/pad.html`);
  await page.locator('#app-loading').waitFor({ state: 'detached' });
  // The socket must be connected before a test acts, or news sent right afterwards could be
  // missed.
  await page.waitForFunction(() => Deck!.socket.connected && document.querySelector('#pad-grid .deck-tile'));
  return page;
}

/** A gift as the room would report it. */
const sendGift = (user: string, { id, name } = ROSE, repeatCount = 1) =>
  call('POST /api/gia-lap/su-kien', {
    type: 'gift',
    value: name,
    user,
    meta: { giftId: id, repeatCount },
  });

/**
 * The last tile is the newest: a test that adds one presses that one, and has to delete it so that
 * later tests get the shared tile again.
 */
const tileOn = (page: Page) => page.locator('#pad-grid > .deck-tile').last();
/**
 * hasText matches part of a row, so the viewers' names within one test must not contain each
 * other.
 */
const rowOf = (page: Page, user: string) => page.locator('#ctl-log > li', { hasText: user });
/**
 * Resolves to the text 'true' or 'false', hence the comparisons with strings.
 */
const isPaused = (page: Page) => page.locator('#fx-dung').getAttribute('aria-pressed');

/** Answers a request as the server did, but only when told to. */
function holdReply(): { hold: (route: Route) => Promise<void>; asked: Promise<void>; release: () => void } {
  const asked = Promise.withResolvers<void>();
  const released = Promise.withResolvers<void>();
  return {
    async hold(route) {
      // The answer is fetched before asked resolves, so whatever a test changes after awaiting
      // asked is newer than the answer being held.
      const response = await route.fetch();
      asked.resolve();
      await released.promise;
      await route.fulfill({ response });
    },
    asked: asked.promise,
    release: released.resolve,
  };
}

test('the measures of tiles, and the worth of a gift as a colour', () => {
  // Sizes outside the range are pulled to its ends: 20 gives a tile of 44 and 500 one of 150.
  const measures = [20, 55, 60, 76, 500].map(size => Object.values(tileMeasures(size)));
  assert.deepEqual(measures, [
    [44, 9, 4],
    [55, 10, 4],
    [60, 11, 6],
    [76, 14, 6],
    [150, 18, 6],
  ]);
  // Each border belongs to the higher tier: 999 is still tier-1 and 1000 is tier-2. Null and 0
  // have no colour, like 99.
  const tiers = [null, 0, 99, 100, 999, 1000, 9999, 10_000].map(tierOf);
  assert.deepEqual(tiers, ['', '', '', 'tier-1', 'tier-1', 'tier-2', 'tier-2', 'tier-3']);
});

test('every panel shows the same, also after the app restarts under them', async () => {
  const [here, there] = [await openPanel(), await openPanel()];
  await sendGift('Người cũ');
  await rowOf(there, 'Người cũ').waitFor();
  await tileOn(here).click();
  await here.locator('#am-tong-thanh').fill('30');
  await here.locator('#fx-dung').click();
  // Everything was done in the first panel; the second has to learn of it from the server.
  for (const page of [here, there]) {
    await page.locator('#pad-grid > .is-playing').waitFor();
    await page.getByText('30%').waitFor();
    await until(async () => (await isPaused(page)) === 'true');
  }

  // Taken before the connection breaks, to show that the warning pushes no tile aside.
  const place = await tileOn(here).boundingBox();
  await server.kill();
  const warning = here.getByText('Mất kết nối tới app.');
  await warning.waitFor();
  assert.deepEqual(await tileOn(here).boundingBox(), place, 'nothing moves away from the pointer');
  await server.start();
  await warning.waitFor({ state: 'hidden' });
  await sendGift('Người mới'); // the first row of a new log has the number of the old one
  for (const page of [here, there]) {
    await rowOf(page, 'Người mới').waitFor();
    // As numbers start over, a panel that told rows apart by number alone would keep the old
    // viewer here.
    await rowOf(page, 'Người cũ').waitFor({ state: 'detached' });
    await page.locator('#pad-grid > .is-playing').waitFor({ state: 'detached' });
    await until(async () => (await isPaused(page)) === 'false');
  }
  // Pressed in one panel and watched in the other, which shows that both are connected again.
  await tileOn(there).click();
  await here.locator('#pad-grid > .is-playing').waitFor();
  await call(`POST /api/deck/${tileId}/stop`);
});

test('a phone whose connection died while it slept plays at the first press, and once', async t => {
  // The phone reaches the server through this line, which can be cut or slowed while the server
  // itself stays reachable for call.
  const line = await openSilentLine(server.port);
  t.after(() => line.close());
  const phone = await openPanel(undefined, line.url);
  const source = await browser.newPage();
  await source.goto(`${line.url}/morvantine/vongquay`);
  const connecting: string[] = [];
  // Listening begins after the page has loaded, so its first connection is not counted, only later
  // attempts.
  source.on('request', request => request.url().endsWith('/song') && connecting.push(request.url()));
  const tile = phone.locator('#pad-grid .deck-tile').first();
  const connection = () => phone.evaluate(() => Deck!.socket.id);
  await tile.click();
  await phone.locator('.deck-tile.is-playing').waitFor();

  // A new connection would have a new id, so equal ids mean that waking did not reconnect.
  const before = await connection();
  await setScreen(phone, false);
  await setScreen(phone, true);
  await phone.evaluate(() => Deck!.whenTrue());
  assert.equal(await connection(), before, 'a good connection stays');

  const presses: string[] = [];
  phone.on('request', request => {
    if (request.url().includes('/api/') && request.method() === 'POST')
      presses.push(request.url().replace(/.*\//, ''));
  });
  await setScreen(phone, false);
  line.die();
  // Goes to the server past the dead line, so the phone still shows the tile as playing. Its press
  // must act on the true state and start the clip, not stop it.
  await call(`POST /api/deck/${tileId}/stop`);
  await setScreen(source, true);
  await setScreen(phone, true);
  await tile.click();
  // Asks the server and not the phone, whose own view may be out of date.
  const isOnAir = async () => (await call<DeckTile[]>('GET /api/deck'))[0]!.is_playing;
  await until(isOnAir, 5000);
  await phone.locator('.deck-tile.is-playing:not(.is-pending)').waitFor();
  // One entry: the press was neither lost, nor sent twice, nor turned into a stop.
  assert.deepEqual(presses, ['play']);
  assert.deepEqual(connecting, [], 'a source that OBS shows again is left alone');
  await call(`POST /api/deck/${tileId}/stop`);
});

test('a phone that wakes on a slow line keeps its connection, however often it is pressed', async t => {
  const line = await openSilentLine(server.port);
  t.after(() => line.close());
  const phone = await openPanel(undefined, line.url);
  const connection = () => phone.evaluate(() => Deck!.socket.id);
  const before = await connection();
  await setScreen(phone, false);
  // Slowed while the screen is off, so the first thing the phone meets on waking is a line that
  // seems dead but is not.
  line.slowDown(2500);
  await setScreen(phone, true);
  const isOnAir = async () => (await call<DeckTile[]>('GET /api/deck'))[0]!.is_playing;
  // Presses go on about every half second until the server reports the tile on air; a page that
  // gave up its connection at each press would end with another id.
  while (!(await isOnAir())) {
    await phone.locator('#pad-grid .deck-tile').first().click();
    await phone.waitForTimeout(500);
  }
  assert.equal(await connection(), before);
  await call(`POST /api/deck/${tileId}/stop`);
});

test('a switch pressed in the panel outlasts an answer that is older, and a failed press', async () => {
  const { hold, asked, release } = holdReply();
  // The pattern matches the read of all controls but not the longer paths, so the switches pressed
  // meanwhile still get through.
  const page = await openPanel(page => page.route('**/api/controls', hold));
  await asked;
  await page.locator('#fx-dung').click();
  // Waits until the server has the press; otherwise the held answer might not be older than what
  // the panel shows.
  await until(async () => (await call<{ paused: boolean }>('GET /api/controls')).paused);
  await page.locator('#am-tong-thanh').fill('55');
  await until(async () => (await call<{ masterVolume: number }>('GET /api/controls')).masterVolume === 55);
  await call('POST /api/controls/effects', { enabled: false });
  const effects = page.locator('#fx-section');
  await effects.waitFor({ state: 'hidden' });
  // Set up before the release, or the response could slip by.
  const answered = page.waitForResponse('**/api/controls');
  release();
  await (await answered).finished();
  // The held answer says not paused and effects on, as beforeEach left them; the panel must keep
  // all three newer values.
  assert.equal(await isPaused(page), 'true');
  assert.equal(await page.locator('#am-tong-so').textContent(), '55%');
  assert.equal(await effects.isVisible(), false);
  // Switched on again because the pause button is pressed once more below.
  await call('POST /api/controls/effects', { enabled: true });

  // The request dies in the browser, so the server stays paused and the button has to show that
  // again.
  await page.route('**/api/controls/pause', route => route.abort());
  const failed = page.waitForEvent('requestfailed');
  await page.locator('#fx-dung').click();
  await failed;
  assert.equal(await isPaused(page), 'true', 'as before the press');
});

test('another try to enter the room moves nothing in a panel that is scrolled to its end', async () => {
  const page = await openPanel();
  // Small enough for the column to scroll.
  await page.setViewportSize({ width: 320, height: 400 });
  const tell = (status: ReaderStatusName, error: string | null = null) =>
    page.evaluate(
      news => {
        // Calls the page's own listeners directly, so each status comes exactly when the test
        // wants it and the server is not involved.
        for (const hear of Deck!.socket.listeners('connection-status')) hear(news as ReaderStatus);
      },
      { status, error, username: 'lan' },
    );
  await tell('reconnecting', 'Mất mạng — tự kết nối lại sau 3s');
  await page.locator('.pad-cot').evaluate(column => column.scrollTo(0, column.scrollHeight));
  const place = await page.locator('#fx-dung').boundingBox();
  // Without an error the message disappears; if its space went too, the column would get shorter
  // and the button would jump under the pointer.
  await tell('connecting');
  assert.equal(await page.locator('#kn-loi').isVisible(), false);
  assert.deepEqual(await page.locator('#fx-dung').boundingBox(), place);
});

test('the connect box: in, out on the way from any panel, and out of the room only after a question', async () => {
  const [here, there] = [await openPanel(), await openPanel()];
  const reaches = (page: Page, state: string) =>
    page.locator(`#ket-noi[data-trang-thai="${state}"]`).waitFor();
  /** A press counts only when the last one is 900 ms old. */
  const press = async (page: Page) => {
    // Waits a little longer than the 900 ms, so that this press is not swallowed as part of a
    // double one.
    await page.waitForTimeout(950);
    await page.locator('#kn-nut').click();
  };
  // An attempt ended on purpose must show neither an error nor the mark of a refusal.
  const seemsFine = async () => {
    assert.equal(await here.locator('#kn-loi').isVisible(), false);
    assert.doesNotMatch((await here.locator('#ket-noi').getAttribute('class')) ?? '', /bi-tu-choi/);
  };
  // Nothing is left once blanks and the @ are taken off, so this counts as empty. The link tried
  // next has characters that an ID cannot have.
  await here.locator('#kn-id').fill(' @ ');
  await here.locator('#kn-nut').click();
  await here.getByText('Nhập ID TikTok của phòng LIVE trước đã.').waitFor();
  await here.locator('#kn-id').fill('https://vt.tiktok.com/ZSabc/');
  await press(here);
  await here.getByText('ID TikTok chỉ gồm chữ, số, dấu chấm và gạch dưới.').waitFor();

  await here.locator('#kn-id').fill(' @lan ');
  await press(here);
  await reaches(there, 'connecting');
  assert.equal(await there.locator('#kn-id').inputValue(), 'lan');
  // The attempt began in the other panel, so no wait is needed: this button has not been pressed
  // yet.
  await there.locator('#kn-nut').click();
  await reaches(here, 'idle');
  await seemsFine();

  const { hold, asked, release } = holdReply();
  // Only the first connect is held back. It is cancelled and a second one started before its
  // answer arrives, and that late answer must not disturb the new attempt.
  await here.route('**/api/connection/connect', hold, { times: 1 });
  const stoppedHere = here.waitForResponse('**/api/connection/connect');
  await press(here);
  await reaches(there, 'connecting');
  await press(here);
  await reaches(here, 'idle');
  await asked;
  await press(here);
  release();
  await (await stoppedHere).finished();
  await seemsFine();

  await here.getByText('ĐANG LIVE').waitFor();
  const question = here.locator('.deck-dialog', {
    hasText: 'Ngắt kết nối khỏi phòng LIVE @lan? Hiệu ứng theo quà sẽ ngừng chạy cho tới khi kết nối lại.',
  });
  await press(here);
  // Declining keeps the room: the other panel is still connected while the question is asked a
  // second time.
  await question.getByText('Huỷ').click();
  await press(here);
  await reaches(there, 'connected');
  // Exact, because the question itself also contains this word.
  await question.getByText('Ngắt', { exact: true }).click();
  await reaches(there, 'idle');
});

test('a row stays lit while a clip of it is on air, and its × cuts that clip', async () => {
  // Makes clips wait for each other, which the rest of this test builds on. It is not switched
  // back afterwards.
  await call('POST /api/controls/lan-luot', { lanLuot: true });
  // An overlay that never reports an end: what plays on it stays on air until it is cut.
  const overlay = server.connect();
  for (const { id } of await call<OverlayChannel[]>('GET /api/channels'))
    overlay.emit('join-overlay', { channelId: id });
  const page = await openPanel();
  await sendGift('Minh', GALAXY);
  // Both conditions must hold for the same row.
  const lit = rowOf(page, 'Minh').and(page.locator('.dang-phat'));
  await lit.waitFor();
  // one clip plays, the other rule's waits: it is dropped unplayed
  const rules = await call<ListedRule[]>('GET /api/triggers');
  // The only rule bound to a channel is the one whose clip waits.
  const [waiting] = rules.filter(rule => rule.channel_id !== null);
  // Listens before the rule is deleted. The promise is wrapped in an object because a bare one
  // would be awaited at once, and the deletion would never be reached.
  const dropped = await page.evaluateHandle(() => {
    const { promise, resolve } = Promise.withResolvers<PlaybackStopped>();
    Deck!.socket.once('playback-stopped', resolve);
    return { promise };
  });
  await call(`DELETE /api/triggers/${waiting!.id}`);
  // No playId means that nothing on air was stopped, so the row has to stay lit for the clip still
  // playing.
  assert.equal((await dropped.evaluate(({ promise }) => promise)).playId, null);
  assert.ok(await lit.isVisible());

  await lit.getByTitle('Cắt hiệu ứng này và xoá dòng').click();
  await page
    .getByText('Xoá Thiên hà ×1 — 1.000 kim cương của Minh? Hiệu ứng đang phát sẽ bị cắt ngay.')
    .waitFor();
  await page.getByRole('button', { name: 'Xoá' }).last().click();
  await rowOf(page, 'Minh').waitFor({ state: 'detached' });
  const { activeEventIds } = await call<{ activeEventIds: number[] }>('GET /api/controls/gift-log');
  assert.deepEqual(activeEventIds, []);
});

test('a double click means one press, whatever comes under the pointer by then', async () => {
  // The newest stands on top: Bảo, Lan, Minh. Once Bảo's row is gone, Lan's moves to where the
  // pointer is.
  for (const viewer of ['Minh', 'Lan', 'Bảo']) await sendGift(viewer);
  const page = await openPanel();
  await rowOf(page, 'Minh').waitFor();
  await clickTwice(rowOf(page, 'Bảo').locator('.log-xoa'), () =>
    rowOf(page, 'Bảo').waitFor({ state: 'detached' }),
  );
  const played = page.locator('#pad-grid > .is-playing:not(.is-pending)');
  // A second press that counted would stop the clip just started; that it still plays is checked
  // below.
  await clickTwice(tileOn(page), () => played.waitFor());
  const { width } = (await tileOn(page).boundingBox())!;
  // Resizing brings other things under the pointer, and the tile must have grown by more than 8
  // px.
  await clickTwice(page.getByTitle('Ô to lên').first(), async () => {});
  assert.equal((await tileOn(page).boundingBox())!.width > width + 8, true);

  const { entries } = await call<{ entries: { user: string }[] }>('GET /api/controls/gift-log');
  assert.deepEqual(
    entries.map(({ user }) => user),
    ['Lan', 'Minh'],
  );
  assert.ok(await played.isVisible());

  // As on a Mac, where the first click only brings the window to the front.
  await page.evaluate(async () => {
    // The page is made to believe that it lost the focus and has just got it back.
    document.hasFocus = () => false;
    window.dispatchEvent(new Event('blur'));
    // Lets one timer turn pass, so that blur and focus do not come in the same instant.
    await new Promise(resolve => setTimeout(resolve));
    window.dispatchEvent(new Event('focus'));
  });
  await tileOn(page).hover();
  // The page sees a click numbered 2 with no first one before it. It must count as a real press,
  // so the playing tile stops.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await played.waitFor({ state: 'detached' });
  await call(`POST /api/deck/${tileId}/stop`);
});

test('a clip that its overlay cannot show is told to who pressed it, and in the log', async () => {
  // Has the name and type of a clip but no video data, so the upload goes through and only playing
  // fails.
  const video = new File(['no clip at all'], 'Hỏng.webm', { type: 'video/webm' });
  const { id: video_id } = await call<{ id: number }>('POST /api/videos', formOf({ video }));
  const { id } = await call<{ id: number }>('POST /api/deck');
  await call(`PUT /api/deck/${id}`, { video_id });
  await call('POST /api/triggers', { event_type: 'gift', event_value: ROSE.name, video_id });
  const page = await openPanel();
  // One overlay for the tile and one for the gift rule, as each has to report the failure by its
  // own way.
  for (const overlay of ['video1', 'hieuung1']) {
    const source = await browser.newPage();
    await source.goto(`${server.url}/morvantine/${overlay}.live`);
    await source.waitForFunction('taoBoPhatTieng');
  }
  await tileOn(page).click();
  await page.locator('#kho-thong-bao').getByText('“Hỏng.webm”: Không phát được clip này').waitFor();
  await sendGift('Minh');
  await rowOf(page, 'Minh').getByText('Không phát được').waitFor();
  // The bad clip and its tile go again, so that the last tile is once more the shared one.
  await call(`DELETE /api/videos/${video_id}`);
  await call(`DELETE /api/deck/${id}`);
});

test('what happens while the log is being read is not lost, and nothing stays lit', async () => {
  // Sent before the panel opens, so this gift can come only from the held answer, while Lan's
  // arrives live.
  await sendGift('Minh', GALAXY);
  const { hold, asked, release } = holdReply();
  const page = await openPanel(page => page.route('**/api/controls/gift-log', hold));
  await asked;
  await sendGift('Lan');
  await rowOf(page, 'Lan').waitFor();
  // Newer than the held answer, which may still name Minh's gift as running; the late answer must
  // not light that row.
  await call('POST /api/controls/stop-all');
  const answered = page.waitForResponse('**/api/controls/gift-log');
  release();
  await (await answered).finished();
  await rowOf(page, 'Minh').waitFor();
  // Newest first and each viewer once: the answer is merged with the live row, neither replacing
  // nor repeating it.
  assert.deepEqual(await page.locator('.log-ten').allTextContents(), ['Lan', 'Minh']);
  assert.equal(await page.locator('.dang-phat').count(), 0);
});

test('a test gift carries its whole count, and clearing counts the rows that the filter hides', async () => {
  const page = await openPanel();
  await page.locator('#tq-chon').click();
  const chooser = page.getByRole('dialog', { name: 'Chọn quà để bắn thử' });
  // Typed without accents, it must still find “Thiên hà”.
  await chooser.getByLabel('Tìm quà').fill('thien ha');
  await chooser.getByTitle('Thiên hà', { exact: true }).click();
  await page.locator('#tq-sl').selectText();
  await page.keyboard.type('12000');
  // 12000 gifts of 1000 each, grouped with dots as in Vietnamese. What is sent in the end is cut
  // to 9999.
  assert.equal(await page.locator('#tq-tong').textContent(), '12.000.000');
  const button = () => page.locator('#fx-dung').boundingBox();
  const place = await button();
  await page.locator('#tq-sl').press('Enter');
  await page.getByText('Đã bắn Thiên hà ×9999 — luật nào khớp sẽ chạy trên overlay hiệu ứng.').waitFor();
  assert.deepEqual(await button(), place, 'the notice moves no button');
  await rowOf(page, 'Test').getByText('×9999').waitFor();
  // A follow is a row too, though not a gift, so clearing must speak of 2 rows.
  await call('POST /api/gia-lap/su-kien', { type: 'follow', value: null, user: 'Bảo', meta: {} });
  await page.locator('#ctl-log-xoa').click();
  await page.getByText(/^Xoá sạch 2 dòng nhật ký và dừng hẳn hiệu ứng\?/).waitFor();
  await page.getByRole('button', { name: 'Xoá hết', exact: true }).click();
  await page.getByText('Chưa có quà.').waitFor();
  // The chosen gift has to survive a reload.
  await page.reload();
  await page.locator('#tq-ten').getByText('Thiên hà').waitFor();
});

test('the hosts of the panel: a dock, a window of its own, and a setup page that turned into it', async () => {
  const dock = await openPanel();
  // A plain page is treated as a dock and has neither the resize handle nor the way to the setup
  // page.
  for (const id of ['#pad-resize', '#pad-thiet-lap']) assert.equal(await dock.locator(id).isVisible(), false);

  const opened = dock.waitForEvent('popup');
  // The void keeps evaluate from trying to hand the window object back to the test.
  await dock.evaluate(() => void window.open('/deck/pad.html', '', 'width=400,height=600'));
  const own = await opened;
  await own.locator('#pad-resize').waitFor();
  await own.locator('#app-loading').waitFor({ state: 'detached' });
  // Replaces the real moving of the window with a list that stays in the page and is read through
  // the handle.
  const moves = await own.evaluateHandle(() => {
    const all: number[][] = [];
    window.moveBy = (x, y) => void all.push([x, y]);
    return all;
  });
  const { x, y } = (await own.locator('#pad-bar').boundingBox())!;
  await own.mouse.move(x + 2, y + 2);
  await own.mouse.down();
  // From 2, 2 to 32, 12 inside the bar makes a move of 30, 10. The movement after the release must
  // add nothing.
  await own.mouse.move(x + 32, y + 12);
  await own.mouse.up();
  await own.mouse.move(x + 60, y + 2);
  assert.deepEqual(await moves.jsonValue(), [[30, 10]]);

  // The address is kept for this tab with its query, and the button must lead back to exactly that
  // page.
  await dock.evaluate(() => sessionStorage.setItem('vzl-trang-thiet-lap', `${location.origin}/deck/?tu=day`));
  await dock.goto(`${server.url}/deck/pad.html?cheDo=app`);
  await dock.getByText('Chuyển sang Bảng Thiết Lập').click();
  await dock.waitForURL('**/deck/?tu=day');
});

test("in a narrow dock the viewer's name has the room of the log's row", async () => {
  const page = await openPanel();
  await sendGift('Nguyễn Thị Bích Phượng');
  for (const width of [200, 300]) {
    await page.setViewportSize({ width, height: 800 });
    const name = (await rowOf(page, 'Nguyễn').locator('.log-ten').boundingBox())!;
    // More than a third of the width: over 66 px at 200 and over 100 px at 300. The text gives the
    // measured width if it fails.
    assert.ok(name.width > width / 3, `${name.width} px of ${width}`);
  }
});
