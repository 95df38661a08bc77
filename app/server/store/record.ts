import type { SqlRecord, SqlValue } from './database.ts';

/** "a = :a, b = :b", for an UPDATE. */
export const assignments = (columns: readonly string[]): string =>
  columns.map(column => `${column} = :${column}`).join(', ');

/** The fields that a record really carries; null is a value. */
export const given = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;

/** Each column from the given fields, or as stored where they do not carry it. */
export function merged(columns: readonly string[], stored: object, fields: object): SqlRecord {
  const next: Record<string, SqlValue> = { ...stored, ...given(fields) };
  return Object.fromEntries(columns.map(column => [column, next[column] ?? null]));
}
