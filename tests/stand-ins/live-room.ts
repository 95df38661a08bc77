// A stand-in for TikTok's web site with one LIVE room, driven by tests or by hand (npm run live-room).
// A real Chromium, started through `chromePath`, finds it under TikTok's own names.
import { execFileSync } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { createServer, type Server } from 'node:https';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { WebSocketServer } from 'ws';
import { findBrowser } from '../../scripts/programs.ts';
import { listen } from '../support/ports.ts';
import { checkPage, livePage, loginPage, profilePage } from './live-room-pages.ts';
import { frame, GIFTS, type Gift, gift, heartbeat, LAN, type RoomMessage, streak } from './webcast-frames.ts';

/** A silent socket counts as lost after a while, so a real room is never quiet for long. */
const HEARTBEAT_MS = 5000;

interface RoomOptions {
  /** Any free one unless given. */
  port?: number;
  isLive?: boolean;
}

const giftList = () => ({
  data: {
    gifts: Object.values<Gift>(GIFTS).map(({ id, name, diamonds, streaks = false }) => ({
      id,
      name,
      diamond_count: diamonds,
      type: streaks ? 1 : 2,
      combo: streaks,
      image: { url_list: [`https://p16-webcast.tiktokcdn.com/${id}.webp`] },
    })),
  },
});

/** For Chromium's eyes only. */
function selfSigned(): { key: Buffer; cert: Buffer } {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-key-'));
  const [key, cert] = [join(folder, 'key.pem'), join(folder, 'cert.pem')];
  const kind = ['-x509', '-newkey', 'ec', '-pkeyopt', 'ec_paramgen_curve:prime256v1', '-nodes'];
  const options = ['-subj', '/CN=tiktok.com', '-days', '2', '-keyout', key, '-out', cert];
  try {
    execFileSync('openssl', ['req', ...kind, ...options], { stdio: 'ignore' });
    return { key: readFileSync(key), cert: readFileSync(cert) };
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** A program to be named in CHROME_PATH. It hands over to Chromium, so that its process id is Chromium's. */
function writeChromeScript(folder: string, port: number): string {
  const path = join(folder, 'chrome');
  const rules = ['tiktok.com', '*.tiktok.com', '*.tiktokcdn.com'].map(
    host => `MAP ${host} 127.0.0.1:${port}`,
  );
  const flags = [
    '--headless=new --no-sandbox --disable-gpu --disable-dev-shm-usage --disable-background-networking',
    `--ignore-certificate-errors "--host-resolver-rules=${rules.join(', ')}"`,
  ];
  writeFileSync(path, `#!/bin/sh\nexec "${findBrowser() ?? 'chromium'}" ${flags.join(' ')} "$@"\n`);
  chmodSync(path, 0o755);
  return path;
}

export class LiveRoom {
  isLive: boolean;
  /** TikTok turns this browser away from the room. */
  refusesEntry = false;
  /** The LIVE page leads to the login page. */
  loginExpired = false;
  /** Lets the login page complete. */
  acceptsLogin = false;
  /** What every fresh socket is sent at once. */
  welcome: RoomMessage[] = [];
  /** Takes a line that was posted to /room and says what it did. */
  onCommand: (line: string) => string = () => '';
  /** Paths of every page and request that Chromium has asked for. */
  readonly requests: string[] = [];
  readonly port: number;
  readonly chromePath: string;
  private readonly server: Server;
  private readonly sockets: WebSocketServer;
  private readonly folder = mkdtempSync(join(tmpdir(), 'velmora-live-room-'));
  private readonly beat: NodeJS.Timeout;
  private lastStreak = Date.now();
  /** What a stalled line has yet to deliver. */
  private held: (() => void)[] | null = null;

  constructor(server: Server, isLive: boolean) {
    this.server = server;
    this.isLive = isLive;
    this.port = (server.address() as AddressInfo).port;
    this.chromePath = writeChromeScript(this.folder, this.port);
    this.sockets = new WebSocketServer({ server });
    this.sockets.on('connection', socket => this.deliver(() => socket.send(frame(this.welcome))));
    this.beat = setInterval(() => this.sendFrame(heartbeat()), HEARTBEAT_MS).unref();
    server.on('request', (req, res) => this.deliver(() => this.answer(req, res)));
  }

  /** How many pages have the room's socket open. */
  get watchers(): number {
    return this.sockets.clients.size;
  }

  sendFrame(bytes: Uint8Array): void {
    for (const socket of this.sockets.clients) this.deliver(() => socket.send(bytes));
  }

  /** The line stalls with its sockets open; the returned function lets everything through that was sent meanwhile. */
  stall(): () => void {
    const held: (() => void)[] = [];
    this.held = held;
    return () => {
      this.held = null;
      for (const deliver of held) deliver();
    };
  }

  /** Nobody can reach the site; the returned function brings it back. */
  async goAway(): Promise<() => Promise<unknown>> {
    this.dropSocket();
    const closed = once(this.server, 'close');
    this.server.close();
    this.server.closeAllConnections();
    await closed;
    return () => listen(this.server, this.port);
  }

  send(...messages: RoomMessage[]): void {
    this.sendFrame(frame(messages, { gzip: true }));
  }

  /** A whole streak, its end included; a gift that does not streak comes `count` times. */
  sendGift(kind: Gift, count = 1, from = LAN): void {
    if (kind.streaks) this.send(...streak(from, kind, count, ++this.lastStreak));
    else for (let i = 0; i < count; i++) this.send(gift(from, kind));
  }

  /** The connection breaks while the LIVE goes on. */
  dropSocket(): void {
    for (const socket of this.sockets.clients) socket.terminate();
  }

  endLive(): void {
    this.isLive = false;
    for (const socket of this.sockets.clients) socket.close();
  }

  async stop(): Promise<void> {
    clearInterval(this.beat);
    this.dropSocket();
    this.server.close();
    this.server.closeAllConnections();
    rmSync(this.folder, { recursive: true, force: true });
  }

  private deliver(send: () => void): void {
    if (this.held) this.held.push(send);
    else send();
  }

  private answer(req: IncomingMessage, res: ServerResponse): void {
    const { pathname } = new URL(req.url ?? '/', 'https://www.tiktok.com');
    this.requests.push(pathname);
    const html = (content: string) => res.setHeader('Content-Type', 'text/html').end(content);
    const json = (value: unknown, status = 200) =>
      res.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(value));
    const username = decodeURIComponent(/^\/@([^/]+)/.exec(pathname)?.[1] ?? '');

    if (pathname === '/room') return void text(req).then(line => res.end(`${this.onCommand(line)}\n`));
    if (pathname === '/webcast/room/enter/')
      return void json({ isLive: this.isLive }, this.refusesEntry ? 403 : 200);
    if (pathname === '/webcast/gift/list/') return void json(giftList());
    if (pathname === '/login') return void html(loginPage());
    if (pathname === '/login/state') return void json({}, this.logIn(res) ? 200 : 401);
    if (pathname === '/passport/web/account/info/') return void json({ data: { username: 'velmora.test' } });
    if (username && pathname.endsWith('/live')) {
      if (this.loginExpired) return void res.writeHead(302, { Location: '/login?redirect_url=live' }).end();
      return void html(livePage(username));
    }
    if (username)
      return void html(req.headers.cookie?.includes('checked') ? profilePage(username) : checkPage());
    res.writeHead(404).end();
  }

  private logIn(res: ServerResponse): boolean {
    if (this.acceptsLogin)
      res.setHeader('Set-Cookie', 'sessionid=stand-in; Domain=tiktok.com; Path=/; Max-Age=86400');
    return this.acceptsLogin;
  }
}

export async function startLiveRoom({ port = 0, isLive = true }: RoomOptions = {}): Promise<LiveRoom> {
  const server = createServer(selfSigned());
  await listen(server, port);
  return new LiveRoom(server, isLive);
}
