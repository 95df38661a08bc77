// Opening the port. After the app has quit, a small placeholder may hold it so that OBS keeps a waiting
// page instead of an error page; it gives the port up when the real server asks.
import { once } from 'node:events';
import type { Server } from 'node:http';
import { connect } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { Router } from 'express';
import { asFields } from '../../common/fields.ts';

const HANDSHAKE_TIMEOUT_MS = 1500;
const RETRY_PAUSE_MS = 150;
const RETRIES = 41;

const SONG = '/__vzl/song';
const NHUONG = '/__vzl/nhuong';

/** Many resolvers give ::1 first for "localhost", where neither the app's windows nor the handshake look. */
const listenAddress = (host: string): string => (host === 'localhost' ? '127.0.0.1' : host);

/** Tells anyone who asks that the real server is here. */
export function handshakeRoute(): Router {
  return Router().get(SONG, (_req, res) => {
    res.set('Cache-Control', 'no-store').json({ app: 'velmora' });
  });
}

const limit = () => ({ signal: AbortSignal.timeout(HANDSHAKE_TIMEOUT_MS) });

/** "velmora" or "giu-cho"; null when nobody answers in time, or somebody else does. */
export const holderOf = (port: number): Promise<unknown> =>
  fetch(`http://127.0.0.1:${port}${SONG}`, limit())
    .then(async reply => asFields(await reply.json())['app'] ?? null)
    .catch(() => null);

/** Whether anybody on this machine listens, however busy. Costs next to nothing when nobody does. */
export async function isHeld(port: number): Promise<boolean> {
  const socket = connect(port, '127.0.0.1');
  const isOpen = await once(socket, 'connect', limit()).catch(() => null);
  socket.destroy();
  return isOpen !== null;
}

function isPortTaken(error: unknown): boolean {
  return error instanceof Error && 'code' in error && error.code === 'EADDRINUSE';
}

/** No program holds such a port. Windows keeps some for its virtual machines, other systems those below 1024. */
function reservedPort(port: number): Error {
  const message = [
    `Cổng ${port} đang bị hệ điều hành giữ lại.`,
    'Trên Windows, thường là để dành cho máy ảo (giả lập điện thoại, Docker): khởi động lại máy tính thường là dùng lại được. Nếu vẫn không được, đổi PORT trong file .env rồi mở lại app.',
  ];
  return Object.assign(new Error(message.join('\n\n')), { code: 'PORT_RESERVED' });
}

export class PortOpener {
  private readonly server: Server;
  private readonly port: number;
  private readonly host: string;

  constructor(server: Server, port: number, host: string) {
    this.server = server;
    this.port = port;
    this.host = listenAddress(host);
  }

  /**
   * Opens the port, asking a placeholder that holds it to yield. It is asked first: Windows and macOS let a server
   * that listens on all addresses start beside a placeholder on 127.0.0.1, which would go on answering there.
   */
  async moCong(): Promise<void> {
    const isYielding = (await isHeld(this.port)) && (await this.nhuongCong());
    try {
      await this.ngheCong();
    } catch (error) {
      if (!isYielding || !isPortTaken(error)) throw error;
      await this.listenOnceFree();
    }
  }

  private async listenOnceFree(): Promise<void> {
    for (let left = RETRIES; ; left--) {
      await sleep(RETRY_PAUSE_MS);
      try {
        return await this.ngheCong();
      } catch (error) {
        if (left === 1 || !isPortTaken(error)) throw error;
      }
    }
  }

  /** One attempt; it leaves no listener behind. */
  private async ngheCong(): Promise<void> {
    this.server.listen(this.port, this.host);
    await once(this.server, 'listening').catch(error => {
      throw asFields(error)['code'] === 'EACCES' ? reservedPort(this.port) : error;
    });
  }

  /** True when the port's holder was the placeholder and has been asked to give it up. */
  private async nhuongCong(): Promise<boolean> {
    if ((await holderOf(this.port)) !== 'giu-cho') return false;
    const asking = fetch(`http://127.0.0.1:${this.port}${NHUONG}`, { method: 'POST', ...limit() });
    return asking.then(
      () => true,
      () => false,
    );
  }
}
