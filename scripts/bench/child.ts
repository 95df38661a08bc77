// A process of its own that answers questions: `answer` inside it, `Child` from outside.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { endProcess } from '../../tests/support/end-process.ts';
import { freePort } from '../../tests/support/ports.ts';

// biome-ignore lint/suspicious/noExplicitAny: each question has parameters and an answer of its own
export type Questions = Record<string, (...parameters: any[]) => unknown>;

interface Question {
  id: number;
  name: string;
  parameters: unknown[];
}

/** Milliseconds on a clock that all processes of the machine share. */
export const clock = (): number => Number(process.hrtime.bigint()) / 1e6;

export function answer(questions: Questions): void {
  process.on('message', async ({ id, name, parameters }: Question) => {
    process.send?.({ id, value: await questions[name]?.(...parameters) });
  });
  process.on('disconnect', () => process.exit());
  process.send?.('ready');
}

export class Child<Known extends Questions> {
  readonly port: number;
  readonly url: string;
  readonly root = mkdtempSync(join(tmpdir(), 'velmora-bench-'));
  private readonly script: string;
  private readonly environment: NodeJS.ProcessEnv;
  private readonly waiting = new Map<number, (value: unknown) => void>();
  private process: ChildProcess | undefined;
  private lastId = 0;

  private constructor(script: string, port: number, environment: NodeJS.ProcessEnv) {
    this.environment = environment;
    this.script = resolve(import.meta.dirname, script);
    this.port = port;
    this.url = `http://127.0.0.1:${port}`;
  }

  /** A script beside this file, not started yet. */
  static async of<Known extends Questions>(
    script: string,
    environment: NodeJS.ProcessEnv = {},
  ): Promise<Child<Known>> {
    return new Child(script, await freePort(), environment);
  }

  static async start<Known extends Questions>(
    script: string,
    environment: NodeJS.ProcessEnv = {},
  ): Promise<Child<Known>> {
    const child = await Child.of<Known>(script, environment);
    await child.ready();
    return child;
  }

  /** Starts the process, also again after a kill, on the same data; its messages come here. */
  spawn(): ChildProcess {
    const own = { PORT: String(this.port), HOST: '127.0.0.1', ADMIN_PASSWORD: '', CDP_PORT: '1' };
    this.process = spawn(process.execPath, ['--expose-gc', this.script], {
      stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
      env: {
        ...process.env,
        NODE_NO_WARNINGS: '1',
        VZL_USER_DATA: this.root,
        ...own,
        ...this.environment,
      },
    });
    return this.process;
  }

  /** Starts the process and waits until it answers questions. */
  async ready(): Promise<void> {
    const child = this.spawn();
    const ended = once(child, 'exit').then(([code]) => Promise.reject(new Error(`Ended with ${code}`)));
    await Promise.race([once(child, 'message'), ended]);
    child.on('message', ({ id, value }: { id: number; value: unknown }) => {
      this.waiting.get(id)?.(value);
      this.waiting.delete(id);
    });
  }

  async ask<Name extends keyof Known & string>(
    name: Name,
    ...parameters: Parameters<Known[Name]>
  ): Promise<Awaited<ReturnType<Known[Name]>>> {
    const { promise, resolve: onAnswer } = Promise.withResolvers<unknown>();
    this.lastId += 1;
    this.waiting.set(this.lastId, onAnswer);
    this.process?.send({ id: this.lastId, name, parameters });
    return (await promise) as Awaited<ReturnType<Known[Name]>>;
  }

  async kill(): Promise<void> {
    await endProcess(this.process, 'SIGKILL');
  }

  /** As when the user quits: the process writes what waits. */
  async end(): Promise<void> {
    await endProcess(this.process, 'SIGTERM');
  }

  async stop(): Promise<void> {
    await this.kill();
    rmSync(this.root, { recursive: true, force: true, maxRetries: 5 });
  }
}
