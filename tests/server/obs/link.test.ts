import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer } from 'node:net';
import { after, afterEach, mock, test } from 'node:test';
import type { EventChannel } from '../../../app/server/core/event-channel.ts';
import {
  datIo,
  doc,
  docCauHinh,
  guiYeuCau,
  khiNoiDuoc,
  luuCauHinh,
  ngat,
} from '../../../app/server/obs/index.ts';
import { settings } from '../../../app/server/store/index.ts';
import type { ObsState } from '../../../app/types/obs.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { listen } from '../../support/ports.ts';
import { realWait, until } from '../../support/until.ts';

const CHUA_NOI = 'Chưa nối được tới OBS. Kiểm tra OBS đã bật WebSocket Server chưa.';

const sent: ObsState[] = [];
// The event name is ignored, so sent collects whatever state the link emits. The double cast is
// needed because this object has nothing of EventChannel but emit.
datIo({ emit: (_event: string, state: ObsState) => sent.push(state) } as unknown as EventChannel);

const fake = await FakeObs.start({ password: 'bí mật' });
after(() => fake.stop());
afterEach(() => {
  ngat();
  mock.timers.reset();
});

/** Connects to the stand-in and waits for the scene list. */
async function connect(): Promise<void> {
  luuCauHinh({ url: fake.url, matKhau: 'bí mật', bat: true });
  // The scene is known later than noi turns true, so waiting for noi would let a test start with
  // canhHienTai still null.
  await until(() => doc().canhHienTai);
}

test('the password opens the link, and each failure has its sentence', async () => {
  luuCauHinh({ url: fake.url, matKhau: '', bat: true });
  await until(() => doc().loi === 'OBS đang bật mật khẩu WebSocket mà ở đây chưa nhập.');
  // Address and bat stay as saved by the call before; the password alone changes. A wrong password
  // gives the general sentence, a missing one its own.
  luuCauHinh({ matKhau: 'sai' });
  await until(() => doc().loi === CHUA_NOI);
  await connect();
  assert.deepEqual(doc(), {
    bat: true,
    noi: true,
    loi: null,
    canhHienTai: 'Chính',
    danhSach: ['Chính', 'Game', 'Nghỉ'],
  });
  assert.match(settings.get('obs_mat_khau') ?? '', /^aes:/);
  // The whole state is searched as text, so the password would be noticed in whichever field it
  // turned up.
  assert.ok(sent.every(state => !JSON.stringify(state).includes('bí mật')));

  fake.crash();
  await until(() => doc().loi === 'Mất kết nối OBS — đang thử nối lại.');
  // A lost connection makes the current scene unknown but keeps the three names of the list.
  // Switching the link off, further down, empties the list too.
  assert.deepEqual([doc().canhHienTai, doc().danhSach.length], [null, 3]);

  luuCauHinh({ bat: false });
  assert.deepEqual(sent.at(-1), { bat: false, noi: false, loi: null, canhHienTai: null, danhSach: [] });
});

test('a password of an earlier release counts, one sealed elsewhere does not', () => {
  settings.set('obs_mat_khau', 'chữ thường: cũ');
  assert.equal(docCauHinh().matKhau, 'chữ thường: cũ');
  // Behind the aes: prefix stand forty bytes that were not sealed with the key in use. Reading
  // them gives an empty password, not an exception.
  settings.set('obs_mat_khau', `aes:${Buffer.alloc(40).toString('base64')}`);
  assert.equal(docCauHinh().matKhau, '');
});

test('retries come after 3, 6 and 12 seconds, then every 30', async () => {
  let attempts = 0;
  const closed = createServer(socket => {
    attempts++;
    socket.destroy();
  });
  const port = await listen(closed);
  mock.timers.enable({ apis: ['setTimeout'] });
  sent.length = 0;
  luuCauHinh({ url: `ws://127.0.0.1:${port}`, bat: true });
  // In round 0 one attempt has failed: 2999 ms later there is still one, and the next millisecond
  // starts the second. After five rounds the sixth attempt is due.
  for (const [tries, seconds] of [3, 6, 12, 30, 30].entries()) {
    // The emitted state shows that the failure was handled. Ticking earlier would move the clock
    // before the retry timer exists.
    await until(() => sent.length === tries + 1);
    mock.timers.tick(seconds * 1000 - 1);
    // Real time, so that an attempt made too early could reach the server and be counted.
    await realWait(5);
    assert.equal(attempts, tries + 1);
    mock.timers.tick(1);
  }
  await until(() => attempts === 6);
  closed.close();
});

test('a server that accepts and stays silent is given up', async () => {
  const silent = createServer();
  const port = await listen(silent);
  mock.timers.enable({ apis: ['setTimeout'] });
  luuCauHinh({ url: `ws://127.0.0.1:${port}`, bat: true });
  // The clock may move only once the TCP connection stands; from then on the server answers
  // nothing, and ten mocked seconds end the wait.
  await until(() => new Promise(resolve => silent.getConnections((_error, count) => resolve(count === 1))));
  mock.timers.tick(10_000);
  await until(() => doc().loi === CHUA_NOI);
  ngat();
  silent.close();
});

test('each answer finds its request, and each failure its sentence', async () => {
  await connect();
  // The first request is answered last, so answers matched by order of arrival would be mixed up.
  // allSettled keeps the order of the requests, whatever order they finish in.
  fake.delaysMs.GetVideoSettings = 50;
  fake.refused.GetInputList = 'Không được';
  const answers = await Promise.allSettled([
    guiYeuCau('GetVideoSettings'),
    guiYeuCau('GetCurrentProgramScene'),
    guiYeuCau('GetInputList', { inputKind: 'browser_source' }),
  ]);
  assert.deepEqual(
    answers.map(answer => (answer.status === 'fulfilled' ? answer.value : answer.reason.message)),
    [fake.canvas, { currentProgramSceneName: 'Chính' }, 'Không được'],
  );

  mock.timers.enable({ apis: ['setTimeout'] });
  // With no answer at all, the request fails by itself after 5000 ms. One that is open when the
  // link is cut fails with another sentence, as does one made without a link.
  fake.delaysMs.GetVideoSettings = Infinity;
  const unanswered = guiYeuCau('GetVideoSettings');
  mock.timers.tick(5000);
  await assert.rejects(unanswered, /^Error: OBS không trả lời$/);
  const cut = guiYeuCau('GetVideoSettings');
  ngat();
  await assert.rejects(cut, /^Error: Mất kết nối OBS$/);
  await assert.rejects(guiYeuCau('GetVideoSettings'), /^Error: Chưa kết nối OBS$/);
});

test('a dropped connection says nothing more', async () => {
  // An address that never answers: dropping it while it connects must not end the process.
  const silent = createServer();
  const port = await listen(silent);
  luuCauHinh({ url: `ws://127.0.0.1:${port}`, bat: true });
  await connect();

  // Events that were on their way when the address changed belong to the old OBS.
  for (let count = 0; count < 50; count++) fake.announce('CurrentProgramSceneChanged', { sceneName: 'Cũ' });
  luuCauHinh({ url: `ws://127.0.0.1:${port}` });
  // Emptied after the change of address, so that states emitted during that call do not count.
  // Anything that arrives from here on would come from the old connection.
  sent.length = 0;
  await until(() => fake.connections === 0);
  assert.deepEqual([sent, doc().noi, doc().canhHienTai], [[], false, null]);
  ngat();
  silent.close();
});

test('odd messages and failing listeners do not disturb the link', async () => {
  const heard: string[] = [];
  // Registered first, so that hearing "next" proves that a throwing listener does not keep later
  // ones from being called.
  khiNoiDuoc(() => {
    throw new Error('thrown on purpose');
  });
  khiNoiDuoc(() => heard.push('next'));
  const log = mock.method(console, 'error', () => {});
  await connect();
  log.mock.restore();
  assert.deepEqual(heard, ['next']);
  // Values that are no message, an event and an answer without data, and an event type that a
  // plain object would find on its prototype.
  for (const odd of [null, 7, { op: 5 }, { op: 5, d: { eventType: 'constructor' } }, { op: 7, d: null }]) {
    fake.sendToAll(odd);
  }
  // Messages on one connection keep their order, so once this event has cleared the scene, the odd
  // ones before it have been read too.
  fake.announce('CurrentProgramSceneChanged');
  await until(() => doc().canhHienTai === null);
  assert.equal(doc().noi, true);
});
