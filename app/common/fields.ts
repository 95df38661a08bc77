export type Fields = Record<string, unknown>;

/** A plain JSON object. */
export const isFields = (value: unknown): value is Fields =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

/** Anything that is not a plain JSON object counts as an empty one. */
export const asFields = (value: unknown): Fields => (isFields(value) ? value : {});

/** Anything that is not a list counts as an empty one. */
export const asList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** A text, or a number as one; null when it is empty or anything else. */
export const asText = (value: unknown): string | null =>
  (typeof value === 'string' || typeof value === 'number') && value !== '' ? String(value) : null;
