/*
 * Relays each connection to a local server through a pair of sockets, so clients can be cut off
 * while that server runs on. Opening again asks for the port of the last time, which `url` needs
 * to stay valid.
 */
import { once } from 'node:events';
import { connect, createServer, type Socket } from 'node:net';
import { listen } from '../../tests/support/ports.ts';

/** A port in front of a server's own that opens and shuts at a stroke. */
export class Gate {
  private readonly sockets = new Set<Socket>();
  private readonly server;
  private port = 0;

  constructor(serverPort: number) {
    this.server = createServer(outside => {
      const inside = connect(serverPort, '127.0.0.1');
      outside.pipe(inside).pipe(outside);
      for (const [socket, other] of [
        [outside, inside],
        [inside, outside],
      ] as const) {
        this.sockets.add(socket);
        socket.on('error', () => other.destroy());
        socket.on('close', () => {
          this.sockets.delete(socket);
          other.destroy();
        });
      }
    });
  }

  get url(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  async open(): Promise<void> {
    this.port = await listen(this.server, this.port);
  }

  async shut(): Promise<void> {
    const closed = once(this.server, 'close');
    this.server.close();
    // The server emits `close` only once its last connection has ended, so one long-lived socket
    // left open would keep the wait below from finishing.
    for (const socket of this.sockets) socket.destroy();
    await closed;
  }
}
