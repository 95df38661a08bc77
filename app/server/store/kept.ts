// What every live event asks for is kept in memory, since reading it takes longer than all else that a gift
// sets off. The database itself tells of every change, whichever code makes it.
import { db } from './db.ts';

/** One for each kept value; the triggers call it by its place. */
const forgetters: (() => void)[] = [];

db.define('forget_kept', place => forgetters[Number(place)]?.());

/** Changes when another process has written to the file. */
const otherWritersQuery = db.prepare<{ data_version: number }>('PRAGMA data_version');
let otherWriters = otherWritersQuery.get()?.data_version;

/** Nobody else should write to the file during a show; a second is soon enough for those who do. */
const HEED_MS = 1000;

function heedOtherWriters(): void {
  const version = otherWritersQuery.get()?.data_version;
  if (version !== otherWriters) for (const forget of forgetters) forget();
  otherWriters = version;
}
setInterval(heedOtherWriters, HEED_MS).unref();

/** Whatever happens to the rows of a table. */
export const everyChangeOf = (table: string): string[] =>
  ['INSERT', 'UPDATE', 'DELETE'].map(change => `${change} ON main.${table}`);

/** Copies, for rows that are read again and again: the fields of the database's own rows are slow to read. */
export const copiesOf = <Row extends object>(rows: readonly Row[]): Row[] => rows.map(row => ({ ...row }));

/** Reads once, and again only after one of the changes, named as a trigger names them ("UPDATE ON main.sounds"). */
export function kept<Value extends object>(changes: readonly string[], read: () => Value): () => Value {
  let value: Value | null = null;
  const place = forgetters.length;
  forgetters.push(() => {
    value = null;
  });
  for (const [index, change] of changes.entries()) {
    db.exec(`CREATE TEMP TRIGGER kept_${place}_${index} AFTER ${change}
      BEGIN SELECT forget_kept(${place}); END`);
  }
  return () => {
    const current = value ?? read();
    value = db.inTransaction ? null : current; // a transaction may yet be rolled back
    return current;
  };
}
