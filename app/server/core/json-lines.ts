import { appendFileSync, renameSync, statSync } from 'node:fs';

export interface LineLimit {
  /** A file larger than this takes no more lines … */
  maxBytes: number;
  /** … or is moved to "<file>.1" and begun anew. */
  whenFull: 'stop' | 'roll';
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

/** Appends one JSON object, the time first. A diagnostic file must never stop a show, so nothing is thrown. */
export function appendJsonLine(file: string, fields: object, limit: LineLimit): void {
  try {
    if (sizeOf(file) > limit.maxBytes) {
      if (limit.whenFull === 'stop') return;
      renameSync(file, `${file}.1`);
    }
    const line = JSON.stringify({ luc: new Date().toISOString(), ...fields }, bigIntegersAsText);
    appendFileSync(file, `${line}\n`);
  } catch {
    // The disk is full or the folder is gone: the show goes on without its diary.
  }
}
