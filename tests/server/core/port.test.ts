/*
 * Checks how PortOpener gets a server onto a port that may be taken. It asks whoever answers there
 * at /__vzl/song; if the answer names the placeholder, a POST tells it to leave, and the server
 * listens in its place. Another program is asked once and left alone.
 */
import assert from 'node:assert/strict';
import dns from 'node:dns';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, test } from 'node:test';
import { PortOpener } from '../../../app/server/core/port.ts';
import { freePort, listen } from '../../support/ports.ts';

const open: Server[] = [];
afterEach(() => {
  // splice(0) empties the list as it hands it over, so no server is carried into the next test.
  for (const server of open.splice(0)) server.close();
});

async function holdPort(port: number, answer: RequestListener): Promise<Server> {
  const holder = createServer(answer);
  open.push(holder);
  await listen(holder, port);
  return holder;
}

function newServer(): Server {
  const server = createServer((_req, res) => res.end('real'));
  open.push(server);
  return server;
}

// Linux lets the second address listen beside the placeholder, as Windows and macOS do with 0.0.0.0.
test('a placeholder on the port yields, and the server takes over, also on another address', async () => {
  // A Mac has only the first.
  for (const host of process.platform === 'darwin' ? ['127.0.0.1'] : ['127.0.0.1', '127.0.0.2']) {
    const port = await freePort();
    const asked: string[] = [];
    const holder = await holdPort(port, (req, res) => {
      asked.push(`${req.method} ${req.url}`);
      // A kept-alive connection could outlast holder.close() and still reach the placeholder.
      res.setHeader('Connection', 'close');
      res.end(JSON.stringify({ app: 'giu-cho' }));
      // The placeholder leaves 100 ms after the request, so the opener cannot count on a free port
      // at once.
      if (req.method === 'POST') setTimeout(() => holder.close(), 100);
    });
    const server = newServer();
    await new PortOpener(server, port, host).moCong();
    assert.deepEqual(asked, ['GET /__vzl/song', 'POST /__vzl/nhuong']);
    assert.equal(await (await fetch(`http://${host}:${port}/`)).text(), 'real');
    // An error listener left behind by the opener would swallow later errors of the server.
    assert.equal(server.listenerCount('error'), 0);
  }
});

test('a port held by another program is an ordinary failure', async () => {
  const port = await freePort();
  const asked: string[] = [];
  await holdPort(port, (req, res) => {
    asked.push(`${req.method} ${req.url}`);
    res.writeHead(404).end('<html>');
  });
  await assert.rejects(new PortOpener(newServer(), port, '127.0.0.1').moCong(), { code: 'EADDRINUSE' });
  assert.deepEqual(asked, ['GET /__vzl/song']);
});

test('"localhost" is opened where the windows of the app look, also when the resolver gives ::1', async t => {
  // Taken before the mock is in place, or the replacement would call itself.
  const { lookup } = dns;
  t.mock.method(dns, 'lookup', (host: string, ...rest: unknown[]) =>
    Reflect.apply(lookup, dns, [host === 'localhost' ? '::1' : host, ...rest]),
  );
  const server = newServer();
  await new PortOpener(server, 0, 'localhost').moCong();
  assert.equal((server.address() as AddressInfo).address, '127.0.0.1');
});
