// Ranges of gift value as rules store them: "10-200", or "10-" without an upper limit.

export interface ValueRange {
  min: number;
  /** Infinity when the range has no upper limit. */
  max: number;
}

/** The two numbers of a range text as they were written, the second one perhaps empty. */
export function splitRange(value: unknown): { min: string; max: string } | null {
  const parts = typeof value === 'string' ? /^(\d+)\s*-\s*(\d*)$/.exec(value.trim()) : null;
  return parts && { min: parts[1]!, max: parts[2]! };
}

export function parseRange(value: unknown): ValueRange | null {
  const parts = splitRange(value);
  if (!parts) return null;
  const min = Number(parts.min);
  const max = parts.max === '' ? Number.POSITIVE_INFINITY : Number(parts.max);
  const isValid = Number.isFinite(min) && (parts.max === '' || Number.isFinite(max)) && max >= min;
  return isValid ? { min, max } : null;
}

export const inRange = (total: number, range: ValueRange | null): boolean =>
  range !== null && total >= range.min && total <= range.max;

/** Takes numbers or the texts of two input fields; a maximum of 0 means no upper limit. */
export function formatRange(min: unknown, max?: unknown): string {
  const [low, high] = [Number(min), Number(max)];
  return `${Number.isFinite(low) ? low : 0}-${Number.isFinite(high) && high > 0 ? high : ''}`;
}
