import assert from 'node:assert/strict';
import { join } from 'node:path';
import { type TestContext, test } from 'node:test';
import { checkBlockedWords, checkSlug } from '../../../app/public/donate-admin/design/rules.ts';
import { previewOriginOf } from '../../../app/public/shared/lib/donor-preview.ts';
import { PARTNER, PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import type { Fault } from '../../stand-ins/cloud/faults.ts';
import { openDonationApp } from '../../support/donation-app.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { until } from '../../support/until.ts';

const BANK = { bankCode: 'MB', accountNumber: '0123456789', accountName: 'LE AN' };

async function openApp(t: TestContext) {
  const app = await openDonationApp(t);
  const { page, server, cloud, account } = app;
  account.page = {
    slug: 'idol.an',
    displayName: 'An',
    enabled: true,
    bank: BANK,
    appearance: { theme: 'tet' },
  };
  return {
    ...app,
    // Counts the saves that arrived at the cloud, including those it answered with an error; a
    // save turned down earlier does not count.
    saves: () => cloud.seen('POST /donate/config').length,
    shows: (selector: string, hasText: string) => page.locator(selector, { hasText }).waitFor(),
    async open(hash = '') {
      await page.goto(`${server.url}/donate-admin/${hash}`);
      // The slug is empty until the stored settings are painted into the form. Text typed before
      // that moment would be painted over.
      await until(() => page.inputValue('#slug'));
    },
  };
}

test('a form that was never filled is not saved, and the first answer is painted over it', async t => {
  const { page, server, cloud, saves, shows } = await openApp(t);
  await server.call('POST /api/cloud/logout', {});
  await server.call('GET /api/donate');
  // In place before the new login, so the page cannot load its settings even once. The infinite
  // count keeps the fault up until end() is called.
  const end = cloud.faults.add('GET /donate/config', { status: 503 }, Number.POSITIVE_INFINITY);
  await server.call('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  await page.goto(`${server.url}/donate-admin/`);
  await shows('#notice.error', '503');
  await page.fill('#slug', 'someone');
  await shows('#autosave', 'Chưa tự lưu: Chưa tải xong thiết lập từ máy chủ — chưa lưu.');
  await page.click('#save-config');
  await shows('#notice.error', 'Chưa tải xong');
  end();
  await page.click('#recheck');
  await shows('#notice', 'Đã kiểm tra kết nối Donate.');
  assert.deepEqual(
    [await page.inputValue('#slug'), await page.inputValue('#account-name'), saves()],
    ['idol.an', 'LE AN', 0],
  );
});

test('what is typed during a check or a save is kept, and saved after it', async t => {
  const { page, cloud, account, open, saves, shows } = await openApp(t);
  // Installed before the page opens, so that its timers run on the fake clock and a wait for the
  // automatic save costs no real time.
  await page.clock.install();
  await open();
  const answerCheck = cloud.faults.hold('GET /donate/config');
  const answerSave = cloud.faults.hold('POST /donate/config');
  await page.click('#check-webhook');
  await page.fill('#display-name', 'An Nhiên');
  await page.clock.runFor(2000);
  // Two seconds are enough for an automatic save, as the later steps show, but the check still
  // waits for its answer and holds the save back.
  assert.equal(saves(), 0);
  answerCheck();
  await until(() => saves() === 1);
  await page.fill('#display-name', 'An Nhiên Live ');
  await page.clock.runFor(2000);
  answerSave();
  await shows('#autosave', '✓ Đã tự lưu lúc');
  // Two saves in all: the first carries the name typed during the check, the second the one typed
  // during the first save. The cloud gets the name without its trailing blank, while the field
  // keeps the blank, so nothing changes under the typist's hands.
  assert.deepEqual([account.page.displayName, account.page.bank, saves()], ['An Nhiên Live', BANK, 2]);
  assert.equal(await page.inputValue('#display-name'), 'An Nhiên Live ');
  // Another window may have changed the bank account meanwhile. What the cloud never had is shown at its default.
  const sent = Object.keys(cloud.seen('POST /donate/config')[0]!.body as object).sort();
  assert.deepEqual(sent, ['blockedWords', 'displayName', 'enabledGames', 'ttsEnabled']);
});

test('after a failed save, a later one brings no former account number back', async t => {
  const { page, server, cloud, account, open, shows } = await openApp(t);
  await open();
  const recover = cloud.faults.add('POST /donate/config', { status: 503 }, Number.POSITIVE_INFINITY);
  await page.fill('#account-name', 'LE THI AN');
  await shows('#autosave', 'Chưa tự lưu');
  recover();
  // Changes the number alone, behind the page's back. The next save has to carry the holder's name
  // that failed before, but not the number this page still shows, so the stored account ends up
  // with one value from each window.
  await server.call('POST /api/donate/config', { bank: { accountNumber: '0987654321' } }); // another window
  await page.fill('#display-name', 'An Nhiên');
  await until(() => account.page.displayName === 'An Nhiên');
  assert.deepEqual(account.page.bank, { ...BANK, accountNumber: '0987654321', accountName: 'LE THI AN' });
});

test('a save is repeated by itself unless the cloud has refused it', async t => {
  const { page, cloud, open, saves, shows } = await openApp(t);
  await page.clock.install();
  await open();
  // The fault itself serves as the new name, so that each round really changes the form. The first
  // 1500 ms bring the automatic save that fails; the next 5000 leave time for the page to repeat
  // it.
  const failTo = async (fault: Fault) => {
    cloud.faults.add('POST /donate/config', fault);
    await page.fill('#display-name', JSON.stringify(fault));
    await page.clock.runFor(1500);
    await shows('#autosave', 'Chưa tự lưu');
    await page.clock.runFor(5000);
  };
  for (const fault of [{ status: 503 }, { page: 403 }, 'drop', 'html'] as const) {
    await failTo(fault);
    await shows('#autosave', '✓ Đã tự lưu lúc');
  }
  await failTo({ status: 422 });
  await page.click('#check-webhook');
  await shows('#notice', 'Chưa nhận được “Gửi thử”');
  // Four faults that pass, each with a failed save and a repeated one, make 8. The 422 adds a
  // single save: neither the wait nor the check of the webhook sends refused settings again.
  assert.equal(saves(), 9);
});

test('what was typed after the login had ended is saved after the next one', async t => {
  const { page, server, cloud, account, open, shows } = await openApp(t);
  await page.clock.install();
  await open();
  cloud.faults.add('POST /donate/config', { status: 401 });
  await page.fill('#display-name', 'An Nhiên');
  await page.clock.runFor(1500);
  await shows('#autosave', 'Máy này đã bị đăng xuất');
  // During this wait the page turns from reporting the logout to asking for a login, and keeps the
  // typed name. The login then comes through the server, not through this page, which has to
  // notice it by itself.
  await page.clock.runFor(5000);
  await shows('#autosave', 'Đăng nhập tài khoản VZL');
  await server.call('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  await page.clock.runFor(5000);
  await shows('#autosave', '✓ Đã tự lưu lúc');
  assert.equal(account.page.displayName, 'An Nhiên');
});

test('what is typed last is saved when the page is left at once, also during another save', async t => {
  const { page, cloud, account, open, saves } = await openApp(t);
  await open();
  // Keeps the answer to the first save back until the very end, so the last number has to reach
  // the cloud while that save is still open and the page is already gone.
  const answerSave = cloud.faults.delayAnswer('POST /donate/config');
  await page.fill('#account-number', '0987');
  await until(() => saves() === 1);
  await page.fill('#account-number', '0987654321');
  await page.goto('about:blank');
  await until(() => account.page.bank?.accountNumber === '0987654321');
  answerSave();
});

test("after a change of account, the old account's bank details are not saved to the new one", async t => {
  const { page, server, cloud, open, saves, shows } = await openApp(t);
  const otherBank = { bankCode: 'ACB', accountNumber: '9876543210', accountName: 'TRAN BINH' };
  const other = cloud.donations.of(PARTNER);
  other.page = { slug: 'idol.binh', displayName: 'Bình', enabled: true, bank: otherBank };
  await open();
  await page.click('#make-key');
  await page.locator('#step-key.xong').waitFor();

  // The page has not heard of the change when it saves.
  const reads = /\/api\/donate(\/config)?$/;
  // Aborts the reads and lets the saves through, so the page still believes in the old account
  // while the server is already logged in to the new one.
  await page.route(reads, route => (route.request().method() === 'GET' ? route.abort() : route.continue()));
  await server.call('POST /api/cloud/login', { username: PARTNER, password: PASSWORD });
  await page.fill('#display-name', 'An Nhiên');
  await shows('#autosave', 'Chưa tự lưu: Tài khoản đã thay đổi.');
  // The save was turned down before it reached the cloud; otherwise the old bank details could
  // have replaced those of the new account.
  assert.equal(saves(), 0);

  await page.unroute(reads);
  await shows('#notice', 'Tài khoản VZL đã đổi');
  const shown = ['#display-name', '#account-number', '#webhook-key'].map(id => page.inputValue(id));
  assert.deepEqual(await Promise.all(shown), ['Bình', otherBank.accountNumber, '']);
  await page.fill('#display-name', 'Bình An');
  await shows('#autosave', '✓ Đã tự lưu lúc');
  assert.deepEqual([other.page.displayName, other.page.bank], ['Bình An', otherBank]);
});

test('while the donor page does not answer, the controls of the show can be reached', async t => {
  const { page, server, cloud } = await openApp(t);
  // A handler that does nothing leaves requests to the cloud open for good. The load event cannot
  // come then, so goto below waits just for the commit, and readyState proves that the page was
  // still loading when its controls were used.
  await page.route(
    url => url.origin === new URL(cloud.url).origin,
    () => {},
  );
  await page.goto(`${server.url}/donate-admin/`, { waitUntil: 'commit' });
  await page.locator('#app-loading').waitFor({ state: 'detached' });
  assert.notEqual(await page.evaluate('document.readyState'), 'complete');
  await page.click('#pause');
  await page.locator('#readiness', { hasText: 'Đang tạm dừng' }).waitFor();
});

test("the designer's draft reaches the cloud's preview and is saved", async t => {
  const { page, account, open, shows } = await openApp(t);
  // Open fills in two changes that the page then saves by itself: the slug becomes the connected
  // user name without its @ and in small letters, and the hash picks the theme.
  account.page.slug = 'vzl-a1b2c3';
  await page.route('**/api/connection', route => route.fulfill({ json: { savedUsername: '@Idol.An' } }));
  await open('#chon-bo-chua');
  await until(() => account.page.slug === 'idol.an' && account.page.appearance?.theme === 'chua');
  await page.getByText('Tuỳ chỉnh thêm').click();
  await page.setInputFiles('#avatar-file', join(import.meta.dirname, 'bank-qr-named.png'));
  // Words are split at commas and line ends, then trimmed; the repeated word and the empty rest
  // are dropped, which leaves two.
  await page.fill('#blocked-words', 'xấu, dở\nxấu\n');
  await page.uncheck('#games [value=quiz]');
  // Blanks and leading @ signs are forgiven, but the dot at the end is not, so the slug stays a
  // draft. The next value differs in having no such dot and is stored as idol_an.
  await page.fill('#slug', ' @@Idol.An. ');
  await shows('#autosave', 'Chưa tự lưu: ID TikTok chỉ gồm');
  assert.ok(await page.isVisible('#draft-badge'));
  await page.fill('#slug', ' @@Idol_An ');
  await page.click('#save-config');
  await shows('#notice', 'Đã lưu.');
  const { slug, enabledGames, blockedWords, appearance } = account.page;
  assert.deepEqual([slug, enabledGames, blockedWords], ['idol_an', ['thanks', 'voice'], ['xấu', 'dở']]);
  assert.match(appearance!.avatar!, /^data:image\/webp/);

  const preview = page.frameLocator('#page-preview');
  await preview.locator('#draft', { hasText: '"tiktok": "idol_an"' }).waitFor();
  // The link works both ways: a press inside the preview changes the tab, and a tab changes the
  // screen in the preview.
  await preview.locator('#pay').click();
  await shows('#screen-tabs .is-active', 'QR');
  await page.locator('#screen-tabs').getByText('Cảm ơn').click();
  await preview.locator('#screen', { hasText: 'done' }).waitFor();
});

test('a browser that writes PNG in place of WebP takes a photo too', async t => {
  const { page, open } = await openApp(t);
  await open();
  await page.evaluate(() => {
    const canvas = HTMLCanvasElement.prototype;
    const write = canvas.toDataURL;
    // An ordinary function and not an arrow, because write needs the canvas as its this. Browsers
    // that cannot encode a type write PNG instead; the page has to notice that and turn to JPEG,
    // since noise hardly shrinks as PNG.
    canvas.toDataURL = function (type, quality) {
      return write.call(this, type === 'image/webp' ? 'image/png' : type, quality);
    };
  });
  const noise = '-f lavfi -i color=gray:s=256x256,noise=alls=100 -frames:v 1 -c:v png -f image2pipe -';
  const photo = { name: 'photo.png', mimeType: 'image/png', buffer: ffmpeg(...noise.split(' ')) };
  await page.setInputFiles('#avatar-file', photo);
  await page.locator('#avatar-thumb > img[src^="data:image/jpeg"]').waitFor({ state: 'attached' });
});

test('a key is shown once, and replaced only after a question', async t => {
  const { page, server, cloud, account, open, shows } = await openApp(t);
  await open();
  await page.click('#make-key');
  await page.locator('#step-key.xong').waitFor();
  const { secret } = account;
  assert.equal(await page.inputValue('#webhook-key'), secret);
  await page.click('#make-key');
  await page.getByRole('button', { name: 'Huỷ' }).click();
  cloud.donations.verify();
  await page.click('#check-webhook');
  await shows('#notice', 'SePay đã kết nối.');
  assert.deepEqual([account.secret, await page.locator('.steps .xong').count()], [secret, 4]);
  assert.ok(!server.output.includes(secret!));
});

test('a donation is followed from waiting to the history, where its words are text', async t => {
  const { page, server, cloud, open, shows } = await openApp(t);
  await open();
  await page.locator('#obs-warning').waitFor();
  cloud.donations.pay('quiz', { donorName: '<i>Lan</i>', message: '<u>hi</u>', durationMs: 60_000 });
  const overlay = server.connect();
  // Registers as an overlay again and again, so that the server goes on seeing one. Nothing
  // reports the donation as played, so it stays on until it is skipped.
  const stayRegistered = setInterval(() => overlay.emit('donate-register', { preview: false }), 500);
  t.after(() => clearInterval(stayRegistered));
  await shows('#playing-title', '<i>Lan</i> · 50.000đ');
  await page.click('#pause');
  await shows('#readiness', '◷ Đang tạm dừng');
  await page.click('#skip');
  await shows('#history', 'Đã bỏ qua');
  // The one element of these kinds comes from another entry. Had the donor's name or message been
  // inserted as markup, its i or u would be listed too.
  assert.deepEqual(await page.locator('#history :is(b, i, u)').allTextContents(), ['A. Hồng ✓']);
});

test("the streamer's view shows drafts and saves what is dragged or slid", async t => {
  const { page, server, open } = await openApp(t);
  const state = async () => (await server.call('GET /api/donate')).data;
  await open();
  await page.getByText('🎥 Idol thấy', { exact: true }).click();
  const overlay = page.frameLocator('#idol-stage iframe[src^="/donate-overlay"]');
  await page.getByRole('radio', { name: 'Noel' }).click();
  await page.locator('#sample-types').getByText('Đố vui Idol').click();
  await overlay.locator('.tk-noel .scene-quiz').waitFor();

  await page.locator('.idol-handle:visible .ticker-resize').hover();
  await page.mouse.down();
  await page.mouse.move(1499, 500);
  // Read before the button is released: the field follows the drag, while the stored width is
  // checked after it.
  await until(async () => (await page.inputValue('#ticker-width')) === '100');
  await page.mouse.up();
  await until(async () => (await state()).ticker.width === 100);
  await page.getByRole('group', { name: 'Khung cảm ơn' }).press('Shift+ArrowUp');
  await until(async () => (await state()).card.y === 45);
  // The field holds a percentage and the store a factor, so 120 becomes 1.2; the volume below is
  // stored as typed.
  await page.fill('#card-scale', '120');
  await page.fill('#volume-chuong', '150');
  await page.uncheck('#ticker-enabled');
  await overlay.locator('#ticker').waitFor({ state: 'hidden' });
  await until(async () => {
    const { card, amLuong, ticker } = await state();
    return card.scale === 1.2 && amLuong.chuong === 150 && !ticker.enabled;
  });
  // The overlay inside the preview has been drawing all along, yet it must not count as the one
  // that shows donations.
  assert.equal((await state()).rendererReady, false);
});

test('the poster tells of the temple, and an address can be copied by hand without a clipboard', async t => {
  const { page, open, shows } = await openApp(t);
  const temple = { boDonate: 'tet', batTro: true, trangThai: { duAn: { ten: 'Am tranh', kc: 12_500 } } };
  await page.route('**/api/chua', route => route.fulfill({ json: temple }));
  // Takes away both ways of copying by script before the page loads, so what remains is to select
  // the address for the user, which the last check reads back.
  await page.addInitScript('delete Navigator.prototype.clipboard; document.execCommand = () => false');
  await open();
  await shows('#poster-chips', '🏯 Am tranh💎 12.500 KC mùa này⚠ Donate chưa dùng bộ Chùa');
  await page.getByRole('button', { name: 'Sao chép URL' }).click();
  await shows('#notice', 'Thông tin đã được chọn.');
  assert.match(await page.evaluate('String(getSelection())'), /\/morvantine\/donate\.live$/);
});

test('limits of the designer', () => {
  assert.equal(checkSlug('ab'), 'ab');
  // In order: too short; 48 characters, which is not too long, but with a dot at the end; 49
  // characters; and letters with accents plus a blank. The words below break the limits by one,
  // with 101 words and with 41 letters.
  for (const slug of ['a', `${'a'.repeat(47)}.`, 'a'.repeat(49), 'có dấu'])
    assert.throws(() => checkSlug(slug));
  for (const words of [Array.from({ length: 101 }, (_, index) => index).join(), 'a'.repeat(41)])
    assert.throws(() => checkBlockedWords(words));
  // An https address gives its origin whatever the host, plain http is accepted for localhost, and
  // the rest gives null.
  assert.deepEqual(
    ['https://a.example/u/b', 'http://localhost:1/u', 'http://a.example/u/b', ''].map(previewOriginOf),
    ['https://a.example', 'http://localhost:1', null, null],
  );
});
