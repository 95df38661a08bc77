/*
 * Tests the cloud client directly, without the routes: how it keeps the session, builds addresses,
 * words failures and times out. Each test opens a client with its own service and adds faults to
 * it, then compares the rejection and the remaining session. The thread through the file is which
 * answers may end a session: a refusal of the current token can, while unreadable pages, slow
 * answers and lost connections mostly leave it alone.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { hostname } from 'node:os';
import { test } from 'node:test';
import { settings } from '../../../app/server/store/settings.ts';
import { buildExport } from '../../../app/server/store/settings-file.ts';
import { PARTNER, PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import type { Fault } from '../../stand-ins/cloud/faults.ts';
import { openCloud } from '../../support/cloud-bench.ts';
import { until } from '../../support/until.ts';

const SIGNED_OUT = 'Máy này đã bị đăng xuất khỏi tài khoản đám mây. Hãy đăng nhập lại.';
const UNREADABLE = /không đọc được/;

/**
 * Turns a rejection into a plain object that deepEqual can compare in full. An Error's message is
 * not enumerable, so it is copied by name, and the spread adds fields such as status and
 * needLogin. A call that succeeds makes the returned promise reject, because the second handler
 * does not catch what the first one throws.
 */
const failureOf = (call: Promise<unknown>) =>
  call.then(
    () => assert.fail('it succeeded'),
    error => ({ message: error.message, ...error }),
  );

test('a sign-in keeps the account and a sealed token; a sign-out ends it without the service', async t => {
  const { cloud, service } = await openCloud(t, null);
  const refused = { message: 'Chưa đăng nhập tài khoản đám mây.', needLogin: true };
  // The empty list shows that a signed-out client refuses by itself, without sending a request.
  assert.deepEqual([await failureOf(cloud.donate()), service.requests], [refused, []]);

  await cloud.login(`${PARTNER}@mail.example`, PASSWORD);
  assert.equal((service.requests[0]!.body as { deviceName: string }).deviceName, hostname());
  const { username, role, maPartner } = cloud.status();
  assert.deepEqual([username, role, maPartner], [PARTNER, 'partner', 'P48213']);
  assert.match(settings.get('cloud_token')!, /^aes:/);

  await service.stop();
  assert.deepEqual(await failureOf(cloud.donate()), { message: `Không kết nối được tới ${service.url}.` });
  await cloud.logout();
  // A role left behind in the settings must not show once nobody is signed in.
  settings.set('tai_khoan_vai_tro', 'owner');
  assert.deepEqual([cloud.status().loggedIn, cloud.status().role], [false, null]);
});

test('a plain token of an earlier release is used; a sealed one that does not open signs out', async t => {
  const { cloud, service } = await openCloud(t);
  settings.set('cloud_token', 'plain:token');
  await failureOf(cloud.chua());
  // The stored text is sent as it is, with its prefix.
  assert.equal(service.requests[0]!.token, 'plain:token');
  for (const stored of ['aes:AAAA', 'dpapi:AAAA']) {
    await cloud.login(STREAMER, PASSWORD);
    settings.set('cloud_token', stored);
    // Array elements are evaluated left to right, so status() has met the unusable token before
    // the setting is read. Both are null: the token is deleted and not kept for another try.
    assert.deepEqual([cloud.status().username, settings.get('cloud_token')], [null, null]);
  }
});

test('the stored address wins, without its slashes, and only /api/ paths are mapped', async t => {
  const { cloud, service } = await openCloud(t);
  // donate('/a') gains /app after /api, while request('/b') is appended to the stored address
  // unchanged. Both keep the /other prefix, and its two closing slashes are cut.
  service.open.get(['/other/api/app/donate/a', '/other/b'], (req, res) => res.json({ path: req.path }));
  settings.set('cloud_base_url', `${service.url}/other//`);
  // The settings are shared by the tests of this file, so the address must be taken back.
  t.after(() => settings.set('cloud_base_url', null));
  const replies = [await cloud.donate('/a'), await cloud.request('/b')];
  assert.deepEqual(replies, [{ path: '/other/api/app/donate/a' }, { path: '/other/b' }]);
});

test('what a refusal says, and which one signs the machine out', async t => {
  const { cloud, service } = await openCloud(t);
  const body = { error: 'Không được.' };
  // Each row has the call, the fault, the exact failure and whether the session survives. A 401
  // ends it for donate, but not for a sign-in, where it means a wrong password, nor for
  // chuaAmThanh. A 403 ends it for donate and huQuaAi, but not for chua. An error that is no
  // string, such as 7, is replaced by a message with the status, and a redirect is reported
  // instead of followed.
  const cases: [() => Promise<unknown>, Fault, object, boolean][] = [
    [cloud.donate, { status: 401, body }, { message: SIGNED_OUT, needLogin: true, status: 401 }, false],
    [cloud.huQuaAi, { status: 403, body }, { message: body.error, needLogin: true, status: 403 }, false],
    [
      cloud.donate,
      { status: 403 },
      { message: 'Tài khoản không dùng được nữa.', needLogin: true, status: 403 },
      false,
    ],
    [cloud.chua, { status: 403, body }, { message: body.error, status: 403, data: body }, true],
    [
      () => cloud.login('a', 'b'),
      { status: 401, body },
      { message: body.error, status: 401, data: body },
      true,
    ],
    [
      () => cloud.chuaAmThanh('/1'),
      { status: 401 },
      { message: 'Máy chủ trả lỗi 401.', status: 401, data: {} },
      true,
    ],
    [() => cloud.donateAmThanh('/1'), 'drop', { message: 'Không tải được giọng đọc.' }, true],
    [
      cloud.donate,
      { status: 500, body: { error: 7 } },
      { message: 'Máy chủ trả lỗi 500.', status: 500, data: { error: 7 } },
      true,
    ],
    [
      cloud.donate,
      { status: 301, headers: { location: '/' } },
      { message: 'Máy chủ trả lỗi 301.', status: 301, data: {} },
      true,
    ],
  ];
  for (const [call, fault, failure, staysSignedIn] of cases) {
    // Some rows end the session, so each round signs in again, before the fault is added, which
    // would otherwise hit the sign-in.
    await cloud.login(STREAMER, PASSWORD);
    service.faults.add('*', fault);
    assert.deepEqual([await failureOf(call()), cloud.isLoggedIn()], [failure, staysSignedIn]);
  }
});

test("a proxy's page refuses nothing, unless it says 401", async t => {
  const { cloud, service } = await openCloud(t);
  const calls = [cloud.donate, cloud.chua, () => cloud.donateAmThanh('/1'), () => cloud.login('a', 'b')];
  for (const page of [400, 403, 404, 409, 410, 422]) {
    // Infinity keeps the fault for all four calls until end() removes it.
    const end = service.faults.add('*', { page }, Number.POSITIVE_INFINITY);
    for (const call of calls) {
      const { message, status } = await failureOf(call());
      assert.match(message, UNREADABLE);
      // From the service itself these codes would be refusals with a status. From a page they
      // carry none, so callers cannot take them for a decision about the account.
      assert.equal(status, undefined);
    }
    end();
  }
  service.faults.add('*', { page: 502 });
  assert.deepEqual([(await failureOf(cloud.donate())).status, cloud.isLoggedIn()], [502, true]);
  service.faults.add('*', { page: 401 });
  assert.deepEqual([(await failureOf(cloud.donate())).needLogin, cloud.isLoggedIn()], [true, false]);
});

test('a slow refusal of an earlier token leaves a new sign-in alone', async t => {
  const { cloud, service } = await openCloud(t);
  const letIn = service.faults.hold('GET /donate');
  const slow = failureOf(cloud.donate());
  // The request must have arrived with the old token before the sign-out. That token is no longer
  // valid when the request is let in, hence the 401, which must not touch the partner's session.
  await until(() => service.requests.length);
  await cloud.logout();
  await cloud.login(PARTNER, PASSWORD);
  letIn();
  assert.deepEqual([(await slow).status, cloud.status().username], [401, PARTNER]);
});

test('a silent service has 15 s, and 60 s for a voice', async t => {
  const { cloud, service, clock } = await openCloud(t);
  const voice = Buffer.from('voice');
  service.api.get('/donate/1', (_req, res) => res.send(voice));
  service.faults.add('GET /donate', 'hang');
  const letIn = service.faults.hold('GET /donate/1');
  const [silent, slowVoice] = [failureOf(cloud.donate()), cloud.donateAmThanh('/1')];
  clock.tick(15_000);
  assert.deepEqual(await silent, { message: 'Máy chủ không trả lời. Thử lại sau ít phút.' });
  // Together with the 15,000 ms above this makes 59,999 ms, one short of the limit for a voice, so
  // the voice still arrives.
  clock.tick(44_999);
  letIn();
  assert.deepEqual(await slowVoice, voice);
});

test('a page or half a body with status 200 is no answer, to a read or a write; an empty body is one', async t => {
  const { cloud, service } = await openCloud(t, PARTNER);
  // These handlers answer properly, so the failures in the loop come from the fault alone.
  service.api.all(['/config', '/donate'], (_req, res) => res.json({ ok: true }));
  service.api.get('/donate/tieng', (_req, res) => res.send(Buffer.from('voice')));
  service.api.post('/donate/ack', (_req, res) => res.status(204).end());
  assert.deepEqual(await cloud.donate('/ack', { method: 'POST' }), {});
  const before = cloud.status();
  for (const fault of ['html', 'cut'] as const) {
    const end = service.faults.add('*', fault, Number.POSITIVE_INFINITY);
    await assert.rejects(cloud.donate(), UNREADABLE);
    await assert.rejects(cloud.donate('', { method: 'POST', body: {} }), UNREADABLE);
    await assert.rejects(cloud.donateAmThanh('/tieng'), /giọng đọc/);
    await assert.rejects(cloud.login(STREAMER, PASSWORD), UNREADABLE);
    await assert.rejects(cloud.pushBackup(buildExport(['deck'])), UNREADABLE);
    end();
  }
  // Neither the failed sign-in with another account nor the failed backup may leave a trace.
  assert.deepEqual(cloud.status(), before);
});
