import { execFileSync } from 'node:child_process';

/** What it writes to its standard output, for which the last argument is "-". */
export const ffmpeg = (...args: string[]): Buffer<ArrayBuffer> =>
  execFileSync('ffmpeg', ['-y', '-v', 'error', ...args], { maxBuffer: 2 ** 26 }) as Buffer<ArrayBuffer>;
