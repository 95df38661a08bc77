import { appendFileSync, renameSync, statSync } from 'node:fs';

export interface LineLimit {
  /** A file larger than this takes no more lines … */
  maxBytes: number;
  /** … or is moved to "<file>.1" and begun anew. */
  whenFull: 'stop' | 'roll';
}

interface Waiting {
  limit: LineLimit;
  lines: object[];
}

/** By file. They wait for the end of the turn: the disk must not hold up the effect of a gift. */
const waiting = new Map<string, Waiting>();

/** Appends one JSON object, the time first. A diagnostic file must never stop a show, so nothing is thrown. */
export function appendJsonLine(file: string, fields: object, limit: LineLimit): void {
  if (waiting.size === 0) setImmediate(flushJsonLines);
  const { lines } = waiting.get(file) ?? { limit, lines: [] };
  waiting.set(file, { limit, lines });
  lines.push({ luc: new Date(), ...fields });
}

export function flushJsonLines(): void {
  for (const [file, { limit, lines }] of waiting) write(file, lines, limit);
  waiting.clear();
}

function sizeOf(file: string): number {
  try {
    return statSync(file).size;
  } catch {
    return 0; // not written yet
  }
}

const bigIntegersAsText = (_key: string, value: unknown) =>
  typeof value === 'bigint' ? String(value) : value;

function write(file: string, lines: object[], limit: LineLimit): void {
  try {
    if (sizeOf(file) > limit.maxBytes) {
      if (limit.whenFull === 'stop') return;
      renameSync(file, `${file}.1`);
    }
    appendFileSync(file, lines.map(line => `${JSON.stringify(line, bigIntegersAsText)}\n`).join(''));
  } catch {
    // The disk is full or the folder is gone: the show goes on without its diary.
  }
}
