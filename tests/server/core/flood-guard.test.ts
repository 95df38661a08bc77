/*
 * Drives a real socket.io server with raw WebSocket clients to see whom guardFromFloods
 * disconnects. The guard gets a fake clock while the messages travel for real, so each test waits
 * for a sign that they have arrived before it moves the clock.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { createServer } from 'node:http';
import { after, beforeEach, mock, test } from 'node:test';
import { Server } from 'socket.io';
import { WebSocket } from 'ws';
import { guardFromFloods } from '../../../app/server/core/flood-guard.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { listen } from '../../support/ports.ts';
import { until } from '../../support/until.ts';

const clock = new FakeClock();
const server = createServer();
const channel = new Server(server);
guardFromFloods(channel.engine, clock);
const address = `ws://127.0.0.1:${await listen(server)}/socket.io/?EIO=4&transport=websocket`;
after(() => channel.close());
mock.method(console, 'warn', () => {});

// The server is shared and its clients are counted, so pages of the previous test must be gone
// first.
beforeEach(() => until(() => channel.engine.clientsCount === 0));

async function openPage(t: { after(run: () => void): void }): Promise<WebSocket> {
  const page = new WebSocket(address);
  t.after(() => page.terminate());
  // First comes the engine.io greeting; '40' then joins the default namespace, and the second
  // message confirms it.
  await once(page, 'message');
  page.send('40');
  await once(page, 'message');
  return page;
}

test('a connection that sends hundreds of messages a second is closed; one that sends as many in ten is not', async t => {
  const page = await openPage(t);
  for (let second = 0; second < 10; second++) {
    for (let message = 0; message < 60; message++) page.send('42["playback-ended",{}]');
    // Messages of one connection arrive in order, so the pong shows that the 60 before it came in
    // before the clock moves on.
    page.ping();
    await once(page, 'pong');
    clock.tick(1001);
  }
  assert.equal(page.readyState, WebSocket.OPEN);
  // As many as the 10 rounds of 60 above, now without a tick between them.
  for (let message = 0; message < 600; message++) page.send('42["xin-trang-thai"]');
  await once(page, 'close');
});

test('a connection that leaves megabytes unread is closed; one that reads them is not', async t => {
  const [reader, idler] = [await openPage(t), await openPage(t)];
  idler.pause();
  let received = 0;
  reader.on('message', () => received++);
  for (let burst = 1; burst <= 2; burst++) {
    for (let message = 0; message < 20; message++) channel.emit('state', 'x'.repeat(1_000_000));
    await until(() => received === burst * 20);
    // The first 20 MB leave both connected. The idler is gone by the time the second burst has
    // arrived, 11 simulated seconds later.
    assert.equal(channel.engine.clientsCount, burst === 1 ? 2 : 1);
    clock.tick(11_000);
  }
  assert.equal(reader.readyState, WebSocket.OPEN);
});
