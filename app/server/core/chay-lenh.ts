import { execFile } from 'node:child_process';

/** Runs a program directly, never through a shell: its trimmed output, or null when it failed or took too long. */
export type CommandRunner = (program: string, args: string[], limitMs?: number) => Promise<string | null>;

export const chayLenh: CommandRunner = (program, args, limitMs = 5000) => {
  const { promise, resolve } = Promise.withResolvers<string | null>();
  execFile(program, args, { timeout: limitMs, windowsHide: true }, (error, output) => {
    resolve(error ? null : output.trim());
  });
  return promise;
};
