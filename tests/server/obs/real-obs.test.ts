/*
 * Runs the link and the scene switches against a real OBS Studio. The tests depend on their order:
 * the first stores the right password, which the others need, and the last quits the program and
 * starts it again. The link is cut before the installation is removed.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { EventChannel } from '../../../app/server/core/event-channel.ts';
import { chuyenCanh, datIo, doc, guiYeuCau, luuCauHinh, ngat } from '../../../app/server/obs/index.ts';
import type { ObsState } from '../../../app/types/obs.ts';
import { RealObs } from '../../support/real-obs.ts';
import { realWait, until } from '../../support/until.ts';

const TIME_TO_START_MS = 60_000;

const reported: (string | null)[] = [];
datIo({
  emit: (_event: string, { canhHienTai }: ObsState) => {
    // Repeated reports of one scene are dropped, so the list holds changes only.
    if (canhHienTai !== reported.at(-1)) reported.push(canhHienTai);
  },
} as unknown as EventChannel);

/**
 * Asks OBS itself, because doc() follows by events and can lag behind.
 */
const sceneOnAir = async () => (await guiYeuCau('GetCurrentProgramScene')).currentProgramSceneName;

let real: RealObs;

before(async () => {
  real = await RealObs.prepare();
  real.start();
  const url = `ws://127.0.0.1:${real.port}`;
  // Saving again in each round tries at once instead of waiting out the growing retry delays. The
  // sentence about the missing password proves that the WebSocket server is up.
  await until(async () => {
    luuCauHinh({ url, matKhau: '', bat: true });
    await realWait(300);
    return doc().loi === 'OBS đang bật mật khẩu WebSocket mà ở đây chưa nhập.';
  }, TIME_TO_START_MS);
});

after(async () => {
  ngat();
  await real.remove();
});

test('OBS Studio takes the right password only, and lists its scenes', async () => {
  luuCauHinh({ matKhau: 'sai' });
  await until(() => doc().loi?.startsWith('Chưa nối được'));
  luuCauHinh({ matKhau: real.password });
  await until(() => doc().canhHienTai);
  assert.deepEqual(doc().danhSach, ['Chính', 'Game', 'Nghỉ']);
  assert.equal(doc().canhHienTai, 'Chính');
});

test('a chain of switches ends on the scene from before it', async () => {
  await assert.rejects(chuyenCanh('Không có cảnh này', 5), /No source was found/);
  // The refused switch above must leave no trace. The chain then starts on Chính: Game is cut
  // short by Nghỉ, and 1.5 seconds later the way back leads to Chính, not to Game.
  reported.length = 0;
  await chuyenCanh('Game', 5);
  assert.equal(await sceneOnAir(), 'Game');
  await chuyenCanh('Nghỉ', 1.5);
  assert.equal(await sceneOnAir(), 'Nghỉ');
  await until(async () => (await sceneOnAir()) === 'Chính');
  // A gift that comes while OBS is still fading back must not make the effect's scene the way back.
  await chuyenCanh('Game', 0.6);
  await until(async () => (await sceneOnAir()) === 'Chính');
  await until(() => doc().canhHienTai === 'Chính');
  assert.equal(reported.at(-1), 'Chính');
});

test('the link outlives OBS and finds it again', async () => {
  await real.quit();
  await until(() => doc().loi === 'Mất kết nối OBS — đang thử nối lại.');
  await assert.rejects(chuyenCanh('Game'), /Chưa kết nối OBS/);
  real.start();
  // The list alone proves nothing, since it keeps its three names while the connection is lost.
  await until(() => doc().noi && doc().danhSach.length === 3, TIME_TO_START_MS);
  await chuyenCanh('Game', 0.5);
  await until(async () => (await sceneOnAir()) === 'Chính');
});
