import { execFile, spawnSync } from 'node:child_process';

/** Runs a program directly, never through a shell: its trimmed output, or null when it failed or took too long. */
export type CommandRunner = (program: string, args: string[], limitMs?: number) => Promise<string | null>;

export const chayLenh: CommandRunner = (program, args, limitMs = 5000) => {
  const { promise, resolve } = Promise.withResolvers<string | null>();
  execFile(program, args, { timeout: limitMs, windowsHide: true }, (error, output) => {
    resolve(error ? null : output.trim());
  });
  return promise;
};

/** Blocks until the program is done: for the exit of this process, with which Windows ends what still runs. */
export const chayLenhNgay: CommandRunner = async (program, args, timeout = 5000) => {
  const { status, stdout } = spawnSync(program, args, { timeout, windowsHide: true, encoding: 'utf8' });
  return status === 0 ? stdout.trim() : null;
};
