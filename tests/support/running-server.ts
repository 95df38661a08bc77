// The real server as a process of its own, with a data folder and a port that nobody else uses.
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { io, type Socket } from 'socket.io-client';
import type { PageHandlers, ServerHandlers } from '../../app/types/channel.ts';
import { endProcess } from './end-process.ts';
import { freePort } from './ports.ts';
import { type Call, callerOf } from './requests.ts';

const ENTRY = resolve(import.meta.dirname, '../../app/server/index.ts');

/**
 * Construction makes the data folder and fixes the port; start() spawns the process. Both outlive
 * kill(), so start() can bring the server back at the same address with the same data. After
 * stop() the folder is gone.
 */
export class RunningServer {
  readonly root = mkdtempSync(join(tmpdir(), 'velmora-server-'));
  readonly port: number;
  readonly url: string;
  readonly call: Call;
  output = '';
  private readonly environment: NodeJS.ProcessEnv;
  private process: ChildProcess | undefined;
  private readonly sockets: Socket[] = [];

  private constructor(port: number, environment: NodeJS.ProcessEnv) {
    this.port = port;
    this.url = `http://127.0.0.1:${port}`;
    this.call = callerOf(this.url);
    this.environment = environment;
  }

  static async start(environment: NodeJS.ProcessEnv = {}): Promise<RunningServer> {
    const server = new RunningServer(await freePort(), {
      HOST: '127.0.0.1',
      ADMIN_PASSWORD: '',
      CDP_PORT: String(await freePort()),
      ...environment,
    });
    await server.start();
    return server;
  }

  get pid(): number | undefined {
    return this.process?.pid;
  }

  /** Starts the process, also again after a kill, on the same data. */
  async start(): Promise<void> {
    // Later entries win: what the test passed replaces inherited variables, and the last two come
    // after both, so the process agrees with url and root.
    const environment = {
      ...process.env,
      ...this.environment,
      PORT: String(this.port),
      VZL_USER_DATA: this.root,
    };
    const child = spawn(process.execPath, [ENTRY], { env: environment, stdio: ['ignore', 'pipe', 'pipe'] });
    this.process = child;
    // Settled by whichever comes first, the announcement or the exit. An exit after that changes
    // nothing, since a promise settles once, so kill() has no listener to remove.
    const { promise: listening, resolve: onListening, reject } = Promise.withResolvers<void>();
    const read = (chunk: Buffer) => {
      // Gathered whole before the search, because the announcement may be spread over several
      // chunks.
      this.output += chunk;
      if (this.output.includes('Velmora đang chạy')) onListening();
    };
    child.stdout.on('data', read);
    child.stderr.on('data', read);
    child.on('exit', code => reject(new Error(`the server ended with ${code}:\n${this.output}`)));
    await listening;
  }

  async kill(signal: NodeJS.Signals = 'SIGKILL'): Promise<void> {
    await endProcess(this.process, signal);
    // start() looks for the announcement in all of the output; the old process's text would let it
    // return before the new one listens.
    this.output = '';
  }

  /** The answer as it comes, a redirect included. */
  request(path: string, body?: unknown): Promise<Response> {
    const post = {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    };
    return fetch(this.url + path, { redirect: 'manual', ...(body !== undefined && post) });
  }

  /** A page on the event channel, as far as the server can tell. */
  connect(headers: Record<string, string> = {}): Socket<ServerHandlers, PageHandlers> {
    // Each call gets a connection of its own, so pages can differ in their headers.
    const socket = io(this.url, { extraHeaders: headers, forceNew: true });
    this.sockets.push(socket);
    return socket;
  }

  async stop(): Promise<void> {
    // Before the kill, because a client whose server vanishes tries to connect again by itself.
    for (const socket of this.sockets) socket.disconnect();
    await this.kill('SIGTERM');
    rmSync(this.root, { recursive: true, force: true, maxRetries: 5 });
  }
}
