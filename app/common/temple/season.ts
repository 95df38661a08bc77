// A season of merit lasts from one Tết to the next.

const VND_PER_POINT = 304;
const DAY_MS = 86_400_000;

/** The merit points of a donation. */
export const pointsOf = (amountVnd: number): number => Math.floor(amountVnd / VND_PER_POINT);

/** Null while the season's end is not known. */
export const daysToTet = (seasonEnd: number | null, now: number): number | null =>
  seasonEnd ? Math.max(0, Math.ceil((seasonEnd - now) / DAY_MS)) : null;
