/*
 * Runs `reloadDeadPages` against a fake OBS and a real socket channel, and checks that a source
 * without a living page is reloaded, though not before OBS answers and the running effect is over.
 * The checks are repeated on a fake clock, so the waiting loops push it on by ten seconds a round.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer } from 'node:http';
import { after, test } from 'node:test';
import { io as connect } from 'socket.io-client';
import { config } from '../../../app/server/core/config.ts';
import { createEventChannel } from '../../../app/server/core/event-channel.ts';
import * as obs from '../../../app/server/obs/index.ts';
import { reloadDeadPages } from '../../../app/server/wiring/obs-reload.ts';
import type { WheelSpin } from '../../../app/types/wheel.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { listen } from '../../support/ports.ts';
import { until } from '../../support/until.ts';

const server = createServer();
const io = createEventChannel(server);
const address = `http://127.0.0.1:${await listen(server)}`;
const fake = await FakeObs.start();
after(async () => {
  obs.ngat();
  await io.close();
  await fake.stop();
});

test('a dead source is loaded anew once OBS is ready and no effect needs to be spared any more', async () => {
  const clock = new FakeClock();
  reloadDeadPages(io, { kenhDangBan: () => false }, clock);
  const url = `http://127.0.0.1:${config.PORT}/morvantine/lopphu.live`;
  // Two sources show the same address, but just one page connects below, so one of them must be
  // dead.
  for (const name of ['alive', 'dead']) fake.inputs.set(name, { url });
  const headers = { referer: url, 'user-agent': 'Chrome/103.0 OBS/30.1' };
  const page = connect(address, { extraHeaders: headers, forceNew: true });
  after(() => page.close());
  await new Promise<void>(resolve => page.on('connect', resolve));
  // Starts the effect before OBS is connected, while the fake clock has not yet moved.
  io.emit('vong-quay-quay', {} as WheelSpin);

  obs.luuCauHinh({ url: fake.url, bat: true });
  await until(() => obs.doc().noi);
  const asked = (type: string) => fake.requests.filter(request => request.type === type).length;
  // The first look at OBS is refused; a later round has to ask again.
  fake.refused.GetInputList = 'OBS is not ready to perform the request.';
  clock.tick(10_000);
  await until(() => asked('GetInputList') === 1);
  delete fake.refused.GetInputList;
  await until(() => {
    clock.tick(10_000);
    return asked('GetInputSettings') === 2;
  });
  // Both sources have been read, yet none is reloaded while the effect may still run.
  assert.equal(asked('PressInputPropertiesButton'), 0);
  await until(() => {
    clock.tick(10_000);
    return asked('PressInputPropertiesButton') === 2;
  });
  // The reload came no earlier than two minutes after the effect began.
  assert.ok(clock.steady() >= 120_000);
});
