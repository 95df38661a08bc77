import assert from 'node:assert/strict';
import { test } from 'node:test';
import { FakeObs } from '../stand-ins/obs.ts';
import { RunningServer } from '../support/running-server.ts';
import { until } from '../support/until.ts';

test('an app that is killed during the scene of a gift takes OBS back after its next start', async t => {
  const obs = await FakeObs.start();
  const server = await RunningServer.start();
  t.after(async () => {
    await server.stop();
    await obs.stop();
  });
  await server.call('PUT /api/obs', { url: obs.url, bat: true });
  await until(async () => (await server.call('GET /api/obs')).data.noi);
  const { status } = await server.call('POST /api/obs/thu-chuyen-canh', { canh: 'Game', giay: 60 });
  assert.deepEqual([status, obs.onAir], [200, 'Game']);
  await server.kill();
  await server.start();
  await until(() => obs.onAir === 'Chính');
});
