/*
 * Connects four pages through a real socket channel and checks which of them `watchEffects` calls
 * busy after an effect is broadcast. The fake clock decides when an effect is over, so nothing
 * waits in real time.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer } from 'node:http';
import { after, test } from 'node:test';
import { io as connect } from 'socket.io-client';
import { createEventChannel } from '../../../app/server/core/event-channel.ts';
import { watchEffects } from '../../../app/server/wiring/effect-pages.ts';
import type { DonatePlayback } from '../../../app/types/donations.ts';
import type { WheelSpin } from '../../../app/types/wheel.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { listen } from '../../support/ports.ts';

const server = createServer();
const io = createEventChannel(server);
const url = `http://127.0.0.1:${await listen(server)}`;
after(() => io.close());

test('a page is spared while an effect may run on it, and only by what it shows itself', async () => {
  const clock = new FakeClock();
  const isBusy = watchEffects(io, clock);
  const paths = ['lopphu', 'vongquay', 'vinhdanh', 'donate'].map(name => `/morvantine/${name}`);
  const busy = () => paths.filter(isBusy).map(path => path.split('/').at(-1));
  for (const path of paths) {
    // The referer tells the channel which page is connecting. `forceNew` gives each page its own
    // connection; otherwise the client would share one among them.
    const page = connect(url, { extraHeaders: { referer: `${url}${path}.live` }, forceNew: true });
    after(() => page.close());
    await new Promise<void>(resolve => page.on('connect', resolve));
  }
  io.emit('donate-playback', { active: null } as DonatePlayback);
  // A playback with nothing active keeps no page busy.
  assert.deepEqual(busy(), []);
  io.emit('vong-quay-quay', {} as WheelSpin);
  assert.deepEqual(busy(), ['lopphu', 'vongquay']);
  clock.tick(2 * 60_000);
  io.emit('donate-playback', { active: {} } as DonatePlayback);
  // Two minutes have ended the wheel's hold on its two pages, and the playback concerns `donate`
  // alone.
  assert.deepEqual(busy(), ['donate']);
});
