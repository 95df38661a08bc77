/*
 * Drives a running server over HTTP and sockets against a fake cloud, and checks what the temple
 * routes answer, what the overlays receive and what the cloud is sent. Every test calls `open`,
 * which starts its own pair of cloud and server, so nothing passes from one test to the next. Room
 * events go in through the simulation route and come back over sockets as effects and state
 * packages. Their arrival is asynchronous, so the listeners only store what they get and `until`
 * waits for the expected condition.
 */
import assert from 'node:assert/strict';
import { type TestContext, test } from 'node:test';
import type { DonatePlayback } from '../../../app/types/donations.ts';
import type { TempleEffect, TempleOverlayPackage } from '../../../app/types/temple.ts';
import { PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { FakeCloud } from '../../stand-ins/cloud/index.ts';
import { RunningServer } from '../../support/running-server.ts';
import { gift } from '../../support/temple-stage.ts';
import { until } from '../../support/until.ts';

async function open(t: TestContext, environment = {}) {
  const cloud = await FakeCloud.start();
  // The cloud has to run first, because its URL goes into the server's environment. `environment`
  // is spread last, so a test can add to these settings or replace them.
  const server = await RunningServer.start({ CLOUD_URL: cloud.url, VZL_GIA_LAP: '1', ...environment });
  // Registered before the login, so that both are stopped even when that call fails.
  t.after(() => Promise.all([server.stop(), cloud.stop()]));
  await server.call('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  return { cloud, server, call: server.call };
}

test('the room reaches the overlays and the cloud, through a Wi-Fi login page, a lost reply and a restart', async t => {
  const { cloud, server, call } = await open(t);
  await call('POST /api/donate/config', { appearance: { theme: 'chua' } });
  const inject = (event: object) => call('POST /api/gia-lap/su-kien', event);
  const page = server.connect();
  const effects: TempleEffect[] = [];
  let temple: TempleOverlayPackage | undefined;
  page.on('chua-hieu-ung', effect => effects.push(effect));
  page.on('chua-trang-thai', state => (temple = state));
  // Sent once both listeners are attached. Waiting for the first state afterwards makes sure the
  // page is registered before any event is injected.
  page.emit('chua-register', { preview: false });
  await until(() => temple?.trangThai);
  // The server meets an HTML page and a lost reply on the same route. After a lost reply it cannot
  // know whether the cloud kept the gift, so it has to send again, and the cloud must still end up
  // with a single row.
  cloud.faults.add('POST /chua/qua', 'html');
  cloud.faults.add('POST /chua/qua', 'lose-reply');
  await inject(gift(120));
  await inject(gift(7, 'Test', { thu: true }));
  await inject({ type: 'follow', user: 'Bình', meta: {} });
  await inject({ type: 'like', user: 'Bình', meta: { userId: '2', likeCount: 6 } });
  await inject({ kenh: 'binh-luan', text: 'xin xăm', ten: 'Bình' });
  await until(() => effects.length === 5 && temple?.bangTim.tong === 6);
  // Sorted, because the order in which the five effects arrive is not part of the check.
  assert.deepEqual(effects.map(({ loai }) => loai).sort(), [
    'combo-mo',
    'cong-trinh',
    'den',
    'nghi-le',
    'xin-xam',
  ]);
  // Each round asks for a sync, so the retries don't depend on the server's own timing. Two gifts
  // went in but one row is expected: the gift marked `thu` is not delivered.
  await until(async () => (await call('POST /api/chua/sync', {})) && cloud.temples.of().rows.size === 1);
  // No gift is injected after the restart, so the sent count of 1 and the donor with 120 must come
  // from what outlived the process.
  await server.kill('SIGTERM');
  await server.start();

  const ticker = server.connect();
  let donations: DonatePlayback | undefined;
  ticker.on('donate-playback', playback => (donations = playback));
  ticker.emit('donate-register', { preview: false });
  await until(async () => (await call('POST /api/chua/sync', {})).data.daGui === 1 && donations?.top.length);
  assert.deepEqual(donations!.top, [{ name: 'Lan', kc: 120, chucVu: 'Phật tổ', tiktok: true }]);
});

test('theme, picture and mode of the donor page reach the temple without a setup page', async t => {
  const { cloud, server, call } = await open(t);
  const overlay = server.connect();
  let temple: TempleOverlayPackage | undefined;
  overlay.on('chua-trang-thai', state => (temple = state));
  overlay.emit('chua-register', { preview: false });
  await until(() => temple);
  await call('POST /api/cloud/logout', {});
  const avatar = 'https://pictures.example/an.webp';
  // Changed in the cloud while the server is signed out, so the new values have to come in with
  // the next login.
  Object.assign(cloud.donations.of().page, {
    appearance: { theme: 'chua', avatar },
    congDuc: { cheDo: 'qua-donate' },
  });
  await call('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  // All three values are awaited together, as they need not arrive in the same package.
  await until(() => temple?.anh === avatar && temple.dangChay && temple.cheDo === 'qua-donate');

  await call('POST /api/donate/cong-duc', { cheDo: 'qua', tenChua: 'Chùa Sen' });
  const { cheDo, trangThai } = (await call('GET /api/chua')).data;
  assert.deepEqual([cheDo, trangThai.tenChua], ['qua', 'Chùa Sen']);
  // With a null mode on the cloud's page, a patch that names only the temple must still get
  // through.
  cloud.donations.of().page.congDuc!['cheDo'] = null;
  await call('POST /api/donate/cong-duc', { tenChua: 'Chùa Mây' });
  assert.equal((await call('GET /api/chua')).data.trangThai.tenChua, 'Chùa Mây');
});

test('the picture and the voice', async t => {
  const { cloud, server, call } = await open(t);
  // A missing picture is a 404 on both routes, but the overlay gets an empty body and the setup
  // page a message.
  assert.deepEqual(await call('GET /chua-overlay/anh'), { status: 404, data: '' });
  assert.deepEqual(await call('GET /api/chua/anh'), { status: 404, data: { error: 'Chưa có ảnh.' } });
  const { data } = await call('POST /api/chua/controls', {
    anhRieng: `data:image/png;base64,${btoa('picture')}`,
  });
  // The address comes from the reply to the upload. The bytes must be the decoded ones, and
  // `no-store` keeps a browser from showing an older picture from its cache.
  const picture = await server.request(data.anh);
  assert.deepEqual(
    [await picture.text(), picture.headers.get('content-type'), picture.headers.get('cache-control')],
    ['picture', 'image/png', 'no-store'],
  );
  const voice = async (query: string) => (await call(`GET /api/chua/tieng-qua?${query}`)).status;
  await call('POST /api/chua/controls', { batTro: false });
  // With `batTro` off, an ordinary request gets 409 while one with `thu=1` still passes; zero
  // coins are refused even then.
  assert.deepEqual(
    [await voice('xu=5'), await voice('xu=0&thu=1'), await voice('xu=5.9&so=0&thu=1')],
    [409, 400, 200],
  );
  // What the cloud is asked for has been tidied: 5.9 coins become 5, a count of 0 becomes 1, and
  // the missing name and gift get their defaults.
  assert.deepEqual(cloud.seen('GET /chua/tieng-qua')[0]!.query, {
    ten: 'Ẩn danh',
    xu: '5',
    qua: '',
    so: '1',
  });
  cloud.faults.add('GET /chua/tieng-qua', 'drop');
  assert.equal(await voice('xu=5&thu=1'), 502);
  assert.equal(
    (await call('POST /api/chua/xac-nhan', { donorId: 'abc' })).data.error,
    'Thí chủ không hợp lệ.',
  );
});

test('strangers hear only the thanks for a ritual that was just shown', async t => {
  const { cloud, server, call } = await open(t);
  const page = server.connect();
  const rituals: TempleEffect<'nghi-le'>[] = [];
  page.on('chua-hieu-ung', effect => rituals.push(effect as TempleEffect<'nghi-le'>));
  page.emit('chua-register', { preview: false });
  await call('POST /api/chua/thu', { loai: 'nghi-le' });
  await until(() => rituals.some(({ doc }) => doc));
  const { ten, xu, qua, so } = rituals.find(({ doc }) => doc)!;
  // `change` is spread last and so replaces single values of the announced ritual. The cast is for
  // the type checker only; `URLSearchParams` turns the numbers into text itself.
  const ask = async (change: object) => {
    const query = new URLSearchParams({ ten, xu, qua, so, thu: 1, ...change } as unknown as Record<
      string,
      string
    >);
    return (await call(`GET /chua-overlay/tieng-qua?${query}`)).status;
  };
  // The announced words may be fetched more than once, but another name in the same query is a
  // 404. The cloud then counts two requests, so the refused one never got there.
  assert.deepEqual([await ask({}), await ask({}), await ask({ ten: 'Mua hàng của tôi' })], [200, 200, 404]);
  assert.equal(cloud.seen('GET /chua/tieng-qua').length, 2);
  // The overlay may still have the ritual waiting.
  await server.kill();
  await server.start();
  // What was announced is still known after the restart, and a different amount is refused as
  // before.
  assert.deepEqual([await ask({}), await ask({ xu: 7 })], [200, 404]);
});

test('with a password, only what OBS fetches is open', async t => {
  const { server } = await open(t, { ADMIN_PASSWORD: 'a long enough password' });
  const paths = [
    '/api/chua',
    '/api/chua/anh',
    '/chua-admin/',
    '/chua-overlay/anh',
    '/chua-overlay/tieng-qua',
  ];
  const answers = await Promise.all(paths.map(path => server.request(path)));
  // The setup routes answer 401 or redirect. The two overlay routes are reached without the
  // password: 404 and 409 are their own answers, for no picture and for no matching ritual.
  assert.deepEqual(
    answers.map(({ status }) => status),
    [401, 401, 302, 404, 409],
  );
});
