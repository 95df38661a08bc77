/*
 * Drives the sidebar in a real browser against a small API whose answers each test sets by method
 * and path. The sidebar builds itself into a plain page served under several addresses, asks the
 * API and listens to the bench's socket. Tests change the answers, emit events or hold requests
 * back, then compare the visible texts. Answers and recorded posts are emptied before each test,
 * while the bench is shared.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { openBench, type PageBench } from '../../support/page-bench.ts';

/**
 * The style sheet is linked with a version in its address, and the sidebar must still recognise it
 * as present and not add a second one.
 */
const PAGE = `<!doctype html><title>Velmora</title><link rel="stylesheet" href="/shared/theme.css?v=1">
  <script src="/socket.io/socket.io.js"></script><script src="/shared/hop-thoai.js"></script>
  <body class="old"><h1>Một</h1><p>Hai</p><script src="/shared/sidebar.js"></script></body>`;

/** What the stand-in server answers, by path; a missing one is a 500. */
let replies: Record<string, unknown>;
/**
 * One entry per post, path and JSON body joined by a space; the path lacks the /api prefix under
 * which the handler is mounted.
 */
let posts: string[];
let bench: PageBench;

before(async () => {
  bench = await openBench('shared');
  bench.app.use('/api', (req, res) => {
    if (req.method === 'POST') posts.push(`${req.path} ${JSON.stringify(req.body)}`);
    // Looked up on every request, so a test can change an answer while its page is open.
    const reply = replies[`${req.method} ${req.path}`];
    if (reply) res.json(reply);
    else res.status(500).json({ error: 'Máy chủ bận' });
  });
  // The same page stands at each address, so differences in the sidebar come from the address
  // alone.
  for (const path of ['/likeboard-admin/', '/chua-admin/', '/admin/', '/deck/pad.html']) {
    bench.app.get(path, (_req, res) => void res.type('html').send(PAGE));
  }
});
after(() => bench.close());
beforeEach(() => {
  posts = [];
  replies = {};
});

const texts = (page: Page, selector: string) => page.locator(selector).allInnerTexts();

test('the page moves beside the rail in its order, with no second style sheet', async () => {
  const page = await bench.open('/admin/');
  const layout = await page.evaluate(() => ({
    body: [...document.body.children].map(child => child.className),
    content: [...document.querySelector('.app-content')!.children].map(child => child.tagName),
    sheets: document.querySelectorAll('link[rel="stylesheet"]').length,
    inserts: document.querySelectorAll('script[src^="/shared/chen-obs.js"]').length,
  }));
  assert.deepEqual(layout, {
    body: ['nav-rail', 'app-content'],
    content: ['H1', 'P', 'SCRIPT'],
    sheets: 1,
    inserts: 1,
  });
});

test('sub-rows follow the page and its section', async () => {
  // Lists the active sub-rows; comparing the whole list also proves that no second one is lit.
  const lit = (page: Page) => texts(page, '.nav-con .is-active .nav-chu');
  const temple = await bench.open('/chua-admin/');
  assert.deepEqual(await lit(temple), ['Trò chơi nâng cấp']);
  const page = await bench.open('/likeboard-admin/');
  assert.deepEqual(await lit(page), ['BXH thả tim']);
  // replaceState fires no hashchange, so the page announces its new section with an event of its
  // own.
  await page.evaluate(() => {
    history.replaceState(null, '', '#hu');
    dispatchEvent(new Event('vzl-muc-con'));
  });
  assert.deepEqual(await lit(page), ['Hủ quà']);
  await page.getByText('User & Tim đội').click();
  await page.locator('[data-muc="vaophong"].is-active').waitFor();
  // For a section that has no row, nothing may stay lit from the one before.
  await page.evaluate(() => {
    location.hash = 'khong-co';
  });
  await page.locator('.nav-con .is-active').waitFor({ state: 'detached' });
});

test('the menu stays where it is when the cloud account is known', async () => {
  replies['GET /cloud/status'] = { loggedIn: true, username: 'lan' };
  const known = Promise.withResolvers<void>();
  const page = await bench.browser.newPage();
  // Holds the account answer back so that the menu can be measured once without and once with the
  // account name. Equal boxes mean that nothing moved or changed its size.
  await page.route('**/api/cloud/status', route => known.promise.then(() => route.continue()));
  await page.goto(`${bench.url}/admin/`);
  const menu = page.locator('.nav-hang');
  const before = await menu.boundingBox();
  known.resolve();
  await page.getByText('lan', { exact: true }).waitFor();
  assert.deepEqual(await menu.boundingBox(), before);
});

test('the effects switch turns at once, turns back when refused, and follows the other windows', async () => {
  const page = await bench.open('/admin/');
  const pill = page.locator('.nav-fx-nut');
  // An event emitted before the socket is connected would never reach the page.
  await page.waitForFunction('__navSocket.connected');
  // No answer is set for this post, so it gets the 500 and the switch has to return to BẬT. The
  // recorded body shows that it did ask to turn the effects off.
  await page.locator('#nav-effects').click();
  await pill.filter({ hasText: 'BẬT' }).waitFor();
  assert.deepEqual(posts, ['/controls/effects {"enabled":false}']);
  // Stands for a change made in another window, which reaches this one only through the socket.
  bench.io.emit('effects-state', { enabled: false });
  await pill.filter({ hasText: 'TẮT' }).waitFor();
});

test('a server that came back is asked again; its slow answer does not undo newer news', async () => {
  const controls = { effectsEnabled: true, account: { running: true, loggedIn: true, username: 'mai' } };
  replies = { 'POST /controls/effects': {}, 'GET /controls': controls };
  const page = await bench.open('/admin/');
  await page.getByText('@mai').waitFor();
  // The new answer differs in two ways: it has no account, and it allows logging out of the app.
  // That button is the visible sign that the late answer was processed.
  replies['GET /controls'] = { ...controls, account: null, authEnabled: true };
  const held = Promise.withResolvers<void>();
  await page.route('**/api/controls', route => held.promise.then(() => route.continue()));
  // The wait has to begin before the connections are cut, or the request could slip past it.
  const asked = page.waitForRequest('**/api/controls');
  // Closing the transport looks like a lost connection, after which the client reconnects by
  // itself. After a regular disconnect by the server it would stay away.
  for (const socket of bench.io.sockets.sockets.values()) socket.conn.close();
  await asked;
  // While the answer is held, the switch is turned off and another account is announced, so both
  // are newer than what the answer says.
  await page.locator('#nav-effects').click();
  await page.waitForFunction('__navSocket.connected');
  bench.io.emit('account-state', { running: true, loggedIn: true, username: 'lan' });
  await page.getByText('@lan').waitFor();
  held.resolve();
  await page.getByText('Đăng xuất app').waitFor();
  // The late answer says effects on and no account. Both must lose to the newer state, although
  // the rest of the same answer is used.
  assert.deepEqual(await texts(page, '.nav-fx-nut, #nav-acct'), ['TẮT', '@lan']);
});

test('a refused TikTok logout says why and shows the account that the answer carries', async () => {
  replies['GET /controls'] = {
    effectsEnabled: true,
    authEnabled: true,
    account: { running: true, loggedIn: true, username: 'linh' },
  };
  const page = await bench.open('/admin/');
  await page.getByText('@linh').click();
  // The logout has no answer set, so it fails with the 500. Its error text appears as the notice,
  // and as it carries no account, the button ends disabled with the text for a Chrome that is not
  // running.
  await page.locator('.dialog').getByText('Đăng xuất', { exact: true }).click();
  await page.locator('#kho-thong-bao').getByText('Máy chủ bận').waitFor();
  assert.equal(await page.locator('#nav-acct').innerText(), 'Chrome chưa chạy');
  assert.equal(await page.locator('#nav-acct').isDisabled(), true);
  // The refusal concerns TikTok only, so the logout of the app must still be offered.
  assert.equal(await page.getByText('Đăng xuất app').count(), 1);
});

test('a partner without payout details is reminded once a day', async () => {
  replies['GET /cloud/status'] = { loggedIn: true, username: 'lan', role: 'partner', maPartner: 'VZ9' };
  replies['GET /cloud/partner'] = { canNhanTien: true, nhanTien: null, chiTra: {} };
  replies['GET /cloud/partner-cai'] = { ketQua: { luc: 7, ok: true, partner: { ten: 'Minh' } } };
  const page = await bench.open('/admin/');
  await page.getByText('Cập nhật thông tin nhận hoa hồng').waitFor();
  await page.getByText('đã được gắn vào Partner Minh').waitFor();
  // Closes the reminder, after which the account rows can be read.
  await page.keyboard.press('Escape');
  assert.deepEqual(await texts(page, '#nav-tk, #nav-partner'), ['lan\nPARTNER · VZ9', 'Trung tâm Partner']);
  // Waiting for this answer keeps the final count honest: right after the reload there would be no
  // dialog yet in any case. It has to be set up before the reload.
  const settled = page.waitForResponse(/partner-cai/);
  await page.reload();
  await settled;
  await page.locator('#nav-tk').waitFor();
  // Neither the reminder nor the notice about the partner may come back on the same day.
  assert.equal(await page.locator('.dialog, #kho-thong-bao > *').count(), 0);
});

test('outside the app the tab itself becomes the control panel and knows the way back', async () => {
  const page = await bench.open('/likeboard-admin/#hu');
  await page.locator('#nav-control-panel').click();
  // The address changes in the same tab, so sessionStorage, which belongs to one tab, still holds
  // the page to return to, including its section.
  await page.waitForURL('**/deck/pad.html?cheDo=app');
  const back = await page.evaluate(() => sessionStorage.getItem('vzl-trang-thiet-lap'));
  assert.equal(back, `${bench.url}/likeboard-admin/#hu`);
});

test('a version on offer', async () => {
  // The running version and the offered one are separate fields, and the page has to show each in
  // its own place.
  replies['GET /cap-nhat'] = { phienBanApp: '1.2.0', giaiDoan: 'dang-tai', phienBan: '1.3.0' };
  const page = await bench.open('/admin/');
  await page.getByText('Có bản 1.3.0').waitFor();
  assert.equal(await page.locator('#nav-ban-so').innerText(), 'v1.2.0');
});

test('on a narrow window the rows stand below the page', async () => {
  const page = await bench.open('/admin/', { width: 420, height: 800 });
  const rail = (await page.locator('.nav-rail').boundingBox())!;
  // The lower edge of the rail must meet the window height of 800; rounding absorbs fractions of a
  // pixel.
  assert.equal(Math.round(rail.y + rail.height), 800);
  assert.equal(await page.locator('#nav-control-panel').isVisible(), false);
});
