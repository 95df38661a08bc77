/*
 * Drives the donation routes of the app against a test cloud whose answers can be spoiled, delayed
 * or held back. The open helper joins one cloud, one Donate and one router, so a request sent
 * through call and a look into service show both ends of the same change. Donate runs without
 * timers here, so a test that needs polling calls donate.cycle() itself. The last test starts a
 * whole server with a password instead.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { type TestContext, test } from 'node:test';
import { Donate } from '../../../app/server/donations/donate.ts';
import { createDonateRouter } from '../../../app/server/routes/donate.ts';
import { db, settings } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';
import { openCloud } from '../../support/cloud-bench.ts';
import { RunningServer } from '../../support/running-server.ts';
import { until } from '../../support/until.ts';

async function open(t: TestContext) {
  const { service, cloud, clock } = await openCloud(t);
  const donate = new Donate({ settings, cloud, clock, timers: false });
  return { service, cloud, clock, donate, ...(await openApi({ '/api/donate': createDonateRouter(donate) })) };
}

test('controls are merged and cleaned, and one invalid field changes nothing', async t => {
  const { call } = await open(t);
  const send = (patch: object) => call('POST /api/donate/controls', patch);
  // Numbers are rounded and pulled into their range: x '12.34' becomes 12.3, y 99 becomes 95,
  // scale 2 becomes 1.6 and giong 250 becomes 200.
  await send({ ticker: { y: 99, x: '12.34' }, card: { scale: 2 }, amLuong: { giong: 250, chuong: 30 } });
  // Unreadable values do not keep what was stored: chuong was 30 and ends at 100. The 1 in enabled
  // does not count as true.
  await send({ ticker: { enabled: 1, width: null }, amLuong: { chuong: 'to' } });
  // The bad enabled refuses the whole patch, so card.x must still be 50 below although its own
  // value came along in the same request.
  assert.deepEqual(await send({ card: { x: 1 }, enabled: 'true' }), {
    status: 400,
    data: { error: 'Trạng thái Donate không hợp lệ.' },
  });
  const { ticker, card, amLuong } = (await call('GET /api/donate')).data;
  assert.deepEqual(ticker, { enabled: false, x: 12.3, y: 95, width: 20, scale: 1 });
  assert.deepEqual(
    [card, amLuong],
    [
      { x: 50, y: 50, scale: 1.6 },
      { giong: 200, chuong: 100 },
    ],
  );
});

test('writes must be JSON from the app itself, and nothing is cached', async t => {
  const { url } = await open(t);
  const json = { 'content-type': 'application/json' };
  for (const [headers, status] of [
    [{ 'content-type': 'application/x-www-form-urlencoded' }, 415],
    [{ ...json, origin: 'https://other.example' }, 403],
    [{ ...json, origin: url }, 200],
  ] as const) {
    const answer = await fetch(`${url}/api/donate/skip`, { method: 'POST', headers, body: '{}' });
    assert.deepEqual([answer.status, answer.headers.get('cache-control')], [status, 'no-store']);
  }
});

test('an answer that is no configuration or no key fails and changes nothing', async t => {
  const { call, service } = await open(t);
  await call('POST /api/donate/config', { appearance: { theme: 'tet' } });
  const before = (await call('GET /api/donate')).data;
  assert.equal(before.profile.appearance.theme, 'tet');
  // These paths are the cloud's; the app serves the same ones under /api, which the replace below
  // puts in after the method.
  for (const route of ['GET /donate/config', 'POST /donate/config', 'POST /donate/webhook-secret']) {
    service.faults.add(route, 'html');
    const answer = await call(route.replace(' ', ' /api'), route.startsWith('POST') ? {} : undefined);
    assert.match(answer.data.error, /không đọc được/, route);
  }
  assert.deepEqual((await call('GET /api/donate')).data, before);
});

test('a Wi-Fi login page in place of an answer starts no donation, and takes no report', async t => {
  const { donate, service } = await open(t);
  // Taken before the payment and read again after each stage, so the list must be the one that the
  // service goes on changing.
  const { entries } = service.donations.of().book;
  service.donations.pay('thanks', { id: 'a' });
  let shown: string | undefined;
  donate.register('obs', {}, ({ active }) => {
    shown = active?.id;
  });
  donate.controls({ enabled: true });
  async function askedAgainThroughLoginPage(route: string) {
    const end = service.faults.add(route, 'html', Number.POSITIVE_INFINITY);
    // Two more requests than before show that the app asked again after a spoiled answer, not
    // merely that it asked once.
    const enough = service.seen(route).length + 2;
    await until(() => donate.cycle().then(() => service.seen(route).length >= enough));
    end();
  }
  const ack = 'POST /donate/events/a/ack';
  // The second round lets the events through and spoils the ack. The donation still may not be
  // shown, so its start has to be accepted by the cloud first.
  for (const route of ['GET /donate/events', ack]) {
    await askedAgainThroughLoginPage(route);
    assert.deepEqual([shown, donate.state().connected], [undefined, false]);
  }
  await donate.cycle();
  assert.deepEqual([shown, entries[0]!.status], ['a', 'started']);
  // An async function runs up to its first await at once, so the login page is already in place
  // when the skip below wants to report.
  const reported = askedAgainThroughLoginPage(ack);
  donate.skip();
  await reported;
  await donate.cycle();
  // The skip outlived the spoiled answers: it was kept as pending and delivered by the next cycle.
  assert.deepEqual([donate.state().pendingAcks, entries[0]!.status], [0, 'skipped']);
});

test('a save of one field of the bank account leaves the others as another window has saved them', async t => {
  const { call, service } = await open(t);
  await call('POST /api/donate/config', { bank: { accountNumber: '111' } });
  assert.deepEqual(service.donations.of().page.bank, { bankCode: '', accountNumber: '111', accountName: '' });
  await call('POST /api/donate/config', { bank: { bankCode: 'MB' } });
  // The app last saved 111 itself. Sending that back along with the new name would undo the change
  // made elsewhere.
  service.donations.of().page.bank!.accountNumber = '222'; // on another machine
  await call('POST /api/donate/config', { bank: { accountName: 'LE AN' }, displayName: 'An' });
  assert.deepEqual(service.donations.of().page.bank, {
    bankCode: 'MB',
    accountNumber: '222',
    accountName: 'LE AN',
  });
});

test('a skip names its donation, and leaves the one that has followed alone', async t => {
  const { call, donate, service } = await open(t);
  donate.register('obs', {}, () => {});
  donate.controls({ enabled: true });
  service.donations.pay('thanks', { id: 'seen' });
  await until(() => donate.cycle().then(() => donate.state().active));
  // The id guards against a press that was meant for a donation already gone: a mismatch gives 409
  // and the active one stays.
  assert.equal((await call('POST /api/donate/skip', { id: 'earlier' })).status, 409);
  assert.equal(donate.state().active?.id, 'seen');
  assert.equal((await call('POST /api/donate/skip', { id: 'seen' })).data.history[0].status, 'skipped');
});

test('a slow reading from before a save brings no former bank account back', async t => {
  const { call, service } = await open(t);
  const bank = { bankCode: 'MB', accountNumber: '111', accountName: 'LE AN' };
  await call('POST /api/donate/config', { bank });
  const answer = service.faults.delayAnswer('GET /donate/config');
  const reading = call('GET /api/donate/config');
  // The reading must have reached the cloud before the second save is sent, or it would not be an
  // old one.
  await until(() => service.seen('GET /donate/config').length === 1);
  await call('POST /api/donate/config', { bank: { ...bank, accountNumber: '222' } });
  answer();
  // Both the late answer itself and the state kept by the app have to show 222, the number saved
  // meanwhile.
  const told = [(await reading).data.config, (await call('GET /api/donate')).data.profile];
  assert.deepEqual(
    told.map(page => page.bank.accountNumber),
    ['222', '222'],
  );
});

test('two saves of the donor page reach the cloud in their order', async t => {
  const { call, service } = await open(t);
  const letIn = service.faults.hold('POST /donate/config');
  const save = (accountNumber: string) => call('POST /api/donate/config', { bank: { accountNumber } });
  const first = save('111');
  await until(() => service.seen('POST /donate/config').length === 1);
  const second = save('222');
  // A round trip to the app gives the second save time to arrive while the first is still held.
  // Without it the two might never overlap.
  await call('GET /api/donate');
  letIn();
  await Promise.all([first, second]);
  assert.equal(service.donations.of().page.bank?.accountNumber, '222');
});

test('the webhook key is handed on once and kept nowhere', async t => {
  const { call, cloud } = await open(t);
  const { secret } = (await call('POST /api/donate/webhook-secret', {})).data;
  const state = (await call('GET /api/donate')).data;
  assert.equal(state.setup.hasWebhookSecret, true);
  // The page learns that a key exists, but the key itself is neither in the state nor in the
  // settings table.
  assert.ok(!JSON.stringify([state, db.prepare('SELECT * FROM settings').all()]).includes(secret));
  await cloud.logout();
  assert.deepEqual(await call('GET /api/donate/config'), {
    status: 400,
    data: { error: 'Đăng nhập tài khoản VZL để thiết lập Donate.', matMang: true },
  });
});

test('with a password, only the voice is open', async t => {
  const server = await RunningServer.start({ ADMIN_PASSWORD: 'mat-khau-dai-1' });
  t.after(() => server.stop());
  assert.equal((await server.call('GET /api/donate')).status, 401);
  // A 404 with the route's own message, not a 401, shows that the request for a voice got past the
  // password.
  assert.deepEqual(await server.call('GET /api/donate/tieng/a'), {
    status: 404,
    data: { error: 'Lượt này không có giọng đọc.' },
  });
});
