/*
 * Drives the account, backup and partner routes through call() and compares the status and body of
 * the replies, and in places what the service received. openRoutes(t, null) begins signed out;
 * without a name it begins signed in. Faults make the service refuse, hold back or garble an
 * answer, which is how the tests arrange failures and late replies. The data folder import stands
 * first because imports are evaluated in order, so it has run before the store modules load.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { writeFileSync } from 'node:fs';
import { test } from 'node:test';
import { TEP } from '../../../app/server/cloud/partner-cai.ts';
import { triggerRules } from '../../../app/server/store/index.ts';
import { OWNER, PARTNER, PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { until } from '../../support/until.ts';
import { openRoutes } from './bench.ts';

const TYPED = { username: STREAMER, password: PASSWORD };

test("the account's own name is remembered, and ghiNho says remember, forget or leave alone", async t => {
  const { call, service } = await openRoutes(t, null);
  // Object.values flattens the reply to the name and the password flag, in that order.
  const remembered = async () => Object.values((await call('GET /remembered')).data);
  // The typed name has spaces and a mail domain, but the reply and the memory hold the bare
  // account name, so what was typed is not what is kept.
  const first = await call('POST /login', {
    username: ` ${STREAMER}@mail.example `,
    password: PASSWORD,
    ghiNho: true,
  });
  assert.deepEqual([first.status, first.data.status.username, first.data.partnerGan], [200, STREAMER, null]);
  assert.deepEqual(await remembered(), [STREAMER, true]);

  // Without ghiNho the memory is left alone, so the sign-in after this one still returns to the
  // streamer although the partner was signed in last.
  await call('POST /login', { username: PARTNER, password: PASSWORD });
  assert.deepEqual(await remembered(), [STREAMER, true]);
  const again = await call('POST /login', { dungMatKhauDaNho: true });
  assert.equal(again.data.status.username, STREAMER);

  await call('GET /backups');
  // The list of backups made the app call the service with its token, which is read from that
  // request to prove that the sign-in reply did not contain it. The default covers the case of no
  // request, so that the assertion fails instead of the destructuring.
  const [{ token } = { token: null }] = service.seen('GET /config');
  assert.ok(token && !JSON.stringify(again.data).includes(token));

  await call('POST /login', { ...TYPED, ghiNho: false });
  assert.deepEqual(await remembered(), [null, false]);
});

test('the remembered password serves one name, and goes with a failure or a sign-out', async t => {
  const { call, service } = await openRoutes(t, null);
  await call('POST /login', { ...TYPED, ghiNho: true });
  // The saved password belongs to another name, so it is not tried for this one: the reply asks
  // for a password, and the saved one stays.
  const other = await call('POST /login', { username: PARTNER, dungMatKhauDaNho: true });
  assert.deepEqual([other.status, other.data.needMatKhau], [400, true]);
  assert.equal((await call('GET /remembered')).data.coMatKhau, true);

  service.faults.add('*', { status: 401, body: { error: 'Sai mật khẩu.' } });
  assert.deepEqual(await call('POST /login', { dungMatKhauDaNho: true }), {
    status: 502,
    data: { error: 'Sai mật khẩu.', needLogin: false },
  });
  // The 401 above made the app drop the saved password, so the same request now fails for want of
  // one.
  assert.deepEqual((await call('POST /login', { dungMatKhauDaNho: true })).data, {
    error: 'Không đọc được mật khẩu đã lưu trên máy này. Nhập lại mật khẩu.',
    needMatKhau: true,
  });

  await call('POST /login', { ...TYPED, ghiNho: true });
  // With the service gone, signing out still works on this machine: the password is forgotten,
  // while the name stays to fill in the form.
  await service.stop();
  assert.equal((await call('POST /logout')).data.status.loggedIn, false);
  assert.deepEqual((await call('GET /remembered')).data, { username: STREAMER, coMatKhau: false });
});

test('a sign-out does not wait for the service, whose late answer leaves a later sign-in alone', async t => {
  const { call, service } = await openRoutes(t);
  const letIn = service.faults.hold('POST /auth/logout');
  assert.equal((await call('POST /logout')).data.status.loggedIn, false);
  // The sign-out must have reached the service before the next sign-in starts; otherwise its late
  // answer would not overlap the new session.
  await until(() => service.seen('POST /auth/logout').length);
  await call('POST /login', { ...TYPED, username: PARTNER, ghiNho: true });
  letIn();
  assert.equal((await call('GET /status')).data.username, PARTNER);
  assert.equal((await call('GET /remembered')).data.coMatKhau, true);
});

test('what ends late changes no newer choice about the remembered password', async t => {
  const { call, service, clock } = await openRoutes(t, null);
  const isRemembered = async () => (await call('GET /remembered')).data.coMatKhau;
  const reached = (route: string, times: number) => until(() => service.seen(route).length === times);
  await call('POST /login', { ...TYPED, ghiNho: true });
  // This hold is not released. It catches the next sign-in, which ends by the timeout when the
  // clock is moved on 15 s, while the sign-in after it passes through.
  service.faults.hold('POST /auth/device/login');
  const failing = call('POST /login', { dungMatKhauDaNho: true });
  // The count is 2 because the sign-in before the hold was the first request on this route.
  await reached('POST /auth/device/login', 2);
  await call('POST /login', { ...TYPED, username: PARTNER, ghiNho: true });
  clock.tick(15_000);
  // A failed sign-in with the saved password would normally drop it, but the partner's password
  // has been saved since, and that newer choice must survive.
  assert.deepEqual([(await failing).status, await isRemembered()], [502, true]);

  // A ticket in this file makes the next sign-in attach to a partner. That gives a point to hold
  // it at after the service has accepted the password.
  writeFileSync(TEP, JSON.stringify(service.partners.issueTicket()));
  const letIn = service.faults.hold('POST /partner/gan');
  const attaching = call('POST /login', { ...TYPED, ghiNho: true });
  await reached('POST /partner/gan', 1);
  // The sign-out comes while the sign-in is still attaching, so the sign-in must not save the
  // password when it resumes.
  await call('POST /logout');
  letIn();
  await attaching;
  assert.equal(await isRemembered(), false);
});

test('what sign-in and registration answer', async t => {
  const { call, cloud } = await openRoutes(t, null);
  const fresh = { phone: ' 0911 ', password: 'x', email: 'a@mail.example' };
  // Order matters in the last two rows: the phone is registered as ' 0911 ' and then refused as
  // '0911', which shows that the spaces were trimmed. The 400 rows lack something in the body, and
  // the 502 is the service's own refusal.
  const cases = [
    ['POST /login', undefined, 400, 'Nhập tên đăng nhập và mật khẩu.'],
    ['POST /register', { password: 'x' }, 400, 'Nhập số điện thoại và mật khẩu.'],
    ['POST /register', { ...fresh, email: ' ' }, 400, 'Nhập email để sau này lấy lại mật khẩu.'],
    ['POST /register', fresh, 201, undefined],
    ['POST /register', { ...fresh, phone: '0911' }, 502, 'Số điện thoại này đã có tài khoản.'],
  ] as const;
  for (const [route, body, ...expected] of cases) {
    const { status, data } = await call(route, body);
    assert.deepEqual([status, data.error], expected);
  }
  assert.equal(cloud.isLoggedIn(), false);
});

test('a backup holds the named parts, is previewed without a change, and is restored', async t => {
  const { call, service } = await openRoutes(t);
  const names = () => triggerRules.list().map(({ name }) => name);
  const addRule = (name: string) =>
    triggerRules.create({ name, event_type: 'gift', hanh_dong: 'obs_canh', obs_canh: 'Quà' });
  addRule('Cũ');
  // The unknown part is dropped, so this backup holds just the deck. The next one names no parts
  // and gets all four.
  await call('POST /backup', { parts: ['deck', 'khác'] });
  const { data } = await call('POST /backup');
  assert.equal(data.status.lastBackupAt, '2026-12-02T00:00:00.000Z');
  assert.deepEqual(
    service.backups.all.map(({ config }) => config.parts),
    [['triggers', 'deck', 'likeboard', 'settings'], ['deck']],
  );

  addRule('Mới');
  // Backup 2 was made with one rule and the library has two by now, so a total of 1 comes from the
  // backup.
  assert.deepEqual((await call('GET /backups/2')).data.preview.triggerRules, { tong: 1, dungDuoc: 1 });
  // The newest backup comes first in the list, so index 1 is backup 1. With another app named in
  // it, preview and restore must both refuse it.
  Object.assign(service.backups.all[1]!.config, { app: 'Khác' });
  for (const route of ['GET /backups/1', 'POST /backups/1/restore'])
    assert.deepEqual(await call(route), {
      status: 400,
      data: { error: 'File này không phải cài đặt của Velmora.' },
    });
  assert.equal(names().length, 2);
  assert.equal((await call('POST /backups/2/restore')).data.luat, 1);
  // The restore replaces the rules: the one added after the backup is gone.
  assert.deepEqual(names(), ['Cũ']);

  service.faults.add('DELETE /config/1', 'html');
  assert.equal((await call('DELETE /backups/1')).status, 502);
  service.accounts.revokeAll();
  const lost = await call('GET /backups');
  assert.deepEqual([lost.status, lost.data.needLogin], [401, true]);
});

test("what the service's refusals become on the partner routes", async t => {
  const { call, cloud } = await openRoutes(t, null);
  const signedOut = 'Chưa đăng nhập tài khoản đám mây.';
  // The rows with null have to come first, since no row signs out. The same refusal reads
  // differently by route: being no partner is a normal 200 when reading, but a 502 when saving.
  const cases = [
    [null, 'GET /partner', 401, { error: signedOut, needLogin: true }],
    [null, 'POST /chu-partner/chi-tra', 502, { error: signedOut }],
    [STREAMER, 'GET /partner', 200, { khongPhaiPartner: true }],
    [STREAMER, 'GET /partner/nhan-tien', 200, { khongPhaiPartner: true }],
    [STREAMER, 'POST /partner/nhan-tien', 502, { error: 'Không tìm thấy.' }],
    [PARTNER, 'GET /chu-partner', 200, { khongPhaiChu: true }],
    [PARTNER, 'POST /partner/nhan-tien', 400, { error: 'Số tài khoản không hợp lệ.' }],
    [OWNER, 'GET /chu-partner/nhan-tien/a%26b', 400, { error: 'Không có partner này.' }],
  ] as const;
  for (const [account, route, status, data] of cases) {
    if (account) await cloud.login(account, PASSWORD);
    assert.deepEqual(await call(route), { status, data }, route);
  }
});

test('bodies reach the service in its own shape', async t => {
  const { call, service } = await openRoutes(t, OWNER);
  await call('POST /chu-partner/vai-tro', { so: 912, ten: '', lam: 0 });
  await call('POST /chu-partner/vai-tro', { lam: false });
  await call('POST /chu-partner/chi-tra', { partnerId: 7 });
  await call('POST /partner/nhan-tien', { nganHang: 'MB', anhQr: '', role: 'owner' });
  // Numbers become strings, so 912 arrives as '912', and empty or absent text becomes null. A lam
  // of 0 is sent as true, while false stays false. The empty anhQr and the role, which the route
  // does not pass on, are left out.
  assert.deepEqual(
    service.requests.map(({ body }) => body),
    [
      { so: '912', lam: true, ten: null },
      { so: '', lam: false, ten: null },
      { partnerId: '7', ghiChu: null },
      { nganHang: 'MB' },
    ],
  );
});
