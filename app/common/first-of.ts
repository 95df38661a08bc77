/**
 * The first value that is there: outside data names one thing differently from version to version.
 * 0 and false are values; null and the empty text are none.
 */
export function firstOf(record: Readonly<Record<string, unknown>>, keys: readonly string[]): unknown {
  for (const key of keys) {
    const value = record[key];
    if (value !== undefined && value !== null && value !== '') return value;
  }
  return undefined;
}
