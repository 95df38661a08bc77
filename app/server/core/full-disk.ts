// OBS records to the same disk as the app, and may fill it in mid-show.
import type { RequestHandler } from 'express';
import { asFields } from '../../common/fields.ts';
import { UNSTORED_MARK } from '../../common/unstored-mark.ts';

/** SQLITE_FULL, and SQLITE_IOERR: to SQLite a quota, or no room for the index of its log, is only an I/O error. */
const SQLITE_FAILURES = [13, 10];

/** Whether something could not be written. An extended code of SQLite carries the plain one in its last byte. */
export function isDiskFailure(error: unknown): boolean {
  const { code, errcode } = asFields(error);
  return code === 'ENOSPC' || SQLITE_FAILURES.includes(Number(errcode) & 0xff);
}

/** Marks the good answers to whatever is sent while `isUnstored`: the change is in force, and a restart would lose it. */
export const markUnstored =
  (isUnstored: () => boolean): RequestHandler =>
  (req, res, next) => {
    const { writeHead } = res;
    res.writeHead = ((...head: Parameters<typeof writeHead>) => {
      if (req.method !== 'GET' && res.statusCode < 400 && isUnstored()) res.setHeader(UNSTORED_MARK, '1');
      return writeHead.apply(res, head);
    }) as typeof writeHead;
    next();
  };
