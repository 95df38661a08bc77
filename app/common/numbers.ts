// Reading numbers that come from outside, and the limits of the numbers that several features share.

const DECIMAL = /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i;

/** A number as it is, a text by its decimal reading; anything else, the empty text included, is NaN. */
export function readNumber(value: unknown): number {
  if (typeof value === 'number') return value;
  return typeof value === 'string' && DECIMAL.test(value) ? Number(value) : Number.NaN;
}

/** The nearest number within the limits; the lower one wins when they cross. */
export const clamp = (value: number, min: number, max: number): number => Math.max(min, Math.min(max, value));

/** Rounds to so many decimals. */
export const roundTo = (value: number, decimals: number): number => {
  const unit = 10 ** decimals;
  return Math.round(value * unit) / unit;
};

/** The nearest whole number within the limits, or the fallback for what does not read as a number. */
export function clampWhole(value: unknown, min: number, max: number, fallback: number): number {
  const whole = Math.round(readNumber(value));
  return Number.isFinite(whole) ? clamp(whole, min, max) : fallback;
}

export const clampVolume = (value: unknown) => clampWhole(value, 0, 100, 100);

export const clampCooldown = (value: unknown) => clampWhole(value, 0, Number.MAX_SAFE_INTEGER, 0);

export const GIAY_OBS_TOI_DA = 600;

/** Seconds for which a rule holds an OBS scene, in steps of 0.1; 0 leaves it to the OBS link. */
export function clampGiayObs(value: unknown): number {
  const seconds = readNumber(value);
  if (!Number.isFinite(seconds) || seconds <= 0) return 0;
  return Math.min(GIAY_OBS_TOI_DA, Math.round(seconds * 10) / 10);
}

/** Start of a sound's play window in milliseconds. */
export const msAm = (value: unknown) => clampWhole(value, 0, Number.MAX_SAFE_INTEGER, 0);

/** End of a sound's play window; null plays to the end of the file, and so does an end not after the start. */
export function denMsAm(end: unknown, start: unknown): number | null {
  const endMs = msAm(end);
  return endMs > msAm(start) ? endMs : null;
}

export const FADE_MAX_MS = 5000;

export const msFadeAm = (value: unknown) => clampWhole(value, 0, FADE_MAX_MS, 100);

/** The id that a request names, whatever its JSON type; 0, which no row has, for anything that is none. */
export function readId(value: unknown): number {
  const id = readNumber(value);
  return Number.isSafeInteger(id) && id > 0 ? id : 0;
}

export const randomBetween = (low: number, high: number): number => low + Math.random() * (high - low);
