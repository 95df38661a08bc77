// The routes by which pages reach the desktop shell.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { dangKy } from '../../../app/server/cap-nhat.ts';
import { cloudError } from '../../../app/server/cloud/cloud-error.ts';
import { WindowBridge } from '../../../app/server/cua-so.ts';
import { createUpdatesRouter } from '../../../app/server/routes/updates.ts';
import { createWindowsRouter } from '../../../app/server/routes/windows.ts';
import manifest from '../../../package.json' with { type: 'json' };
import { openApi } from '../../support/api-bench.ts';

let ticket: unknown;
const cloud = {
  xinVeStudio: async () => (ticket instanceof Error ? Promise.reject(ticket) : (ticket as never)),
};
/**
 * One bridge serves the whole file and handlers are added as the tests go on, so the test without
 * a shell has to run first.
 */
const bridge = new WindowBridge({ studioTrongApp: true });
const { app, url, call } = await openApi({
  '/cap-nhat': createUpdatesRouter(),
  '/cua-so': createWindowsRouter(cloud, bridge),
});
// Makes Express take the client's address from X-Forwarded-For, which lets a request pose as
// coming from another machine.
app.set('trust proxy', 1);

const ACTIONS = [
  ...['tai', 'de-sau', 'kiem-tra'].map(name => `/cap-nhat/${name}`),
  ...['bang-dieu-khien', 'thiet-lap', 'studio'].map(name => `/cua-so/${name}`),
];
/**
 * Promise.all keeps the order of ACTIONS, so the nth status belongs to the nth path whichever
 * reply comes first.
 */
const statusesFrom = (address: string) =>
  Promise.all(
    ACTIONS.map(
      async path =>
        (await fetch(url + path, { method: 'POST', headers: { 'x-forwarded-for': address } })).status,
    ),
  );

test('without a shell pages are told to help themselves, and another machine is refused first', async () => {
  assert.deepEqual(await statusesFrom('::ffff:127.0.0.1'), [200, 200, 501, 501, 501, 501]);
  // All six give 403, including those that answer 501 locally: the address is checked before the
  // shell is looked for. The IPv4-mapped loopback address above counts as local.
  assert.deepEqual(await statusesFrom('192.0.2.7'), Array(6).fill(403));
  const { giaiDoan, phienBanApp, kenh } = (await call('GET /cap-nhat')).data;
  assert.deepEqual([giaiDoan, phienBanApp, kenh], ['im', manifest.version, undefined]);
  assert.deepEqual((await call('GET /cua-so/kha-nang')).data, { studio: false });
});

test("a shell's failure costs only its own answer", async t => {
  t.mock.method(console, 'error', () => {});
  // The rejected download still answers 200, while thietLap, which throws, turns into 501 without
  // disturbing the others. Studio has no handler yet, so it stays at 501.
  dangKy({ tai: () => Promise.reject(new Error('late')), kiemTra() {} });
  bridge.dangKy({ bangDieuKhien: () => true, thietLap: () => assert.fail() });
  assert.deepEqual(await statusesFrom('::1'), [200, 200, 200, 200, 501, 501]);
});

test("the Studio opens on the cloud's ticket, and each refusal has its answer", async () => {
  let isOpen = false;
  // moStudio both records and returns whether the window opened, and duaStudioLen reports that
  // same state.
  bridge.dangKy({ duaStudioLen: () => isOpen, moStudio: address => (isOpen = address.endsWith('good')) });
  const cases: [unknown, number, object][] = [
    [cloudError('khoá', { status: 403, needLogin: true }), 403, { error: 'khoá' }],
    [cloudError('hết', { status: 401, needLogin: true }), 401, { error: 'hết', needLogin: true }],
    [cloudError('?', { status: 404 }), 502, { error: 'Máy chủ chưa có VZL Studio. Thử lại sau.' }],
    [cloudError('hỏng', { status: 500 }), 502, { error: 'hỏng' }],
    [cloudError(''), 503, { error: 'Không kết nối được máy chủ.', matMang: true }],
    [{ url: 'file:///good' }, 502, { error: 'Máy chủ trả vé vào không hợp lệ.' }],
    [{ url: 'https://bad' }, 500, { error: 'Không mở được cửa sổ VZL Studio.' }],
    [{ url: 'HTTPS://good' }, 200, { ok: true }],
    [cloudError('not asked'), 200, { ok: true, daMo: true }],
  ];
  for (const [given, ...wanted] of cases) {
    ticket = given;
    const { status, data } = await call('POST /cua-so/studio');
    assert.deepEqual([status, data], wanted);
  }
});
