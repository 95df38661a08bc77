const CEILING = 60;
/** Up to this size factor the curve changes its shape; beyond it every bead grows alike. */
const STEEPEST_SCALE = 1.6;
const DEAREST_COINS = 30_000;
/** The gift whose size the spread leaves alone. */
const MIDDLE_COINS = 100;

/** The share of the mouth that the largest bead may fill. */
export const MOUTH_SHARE = 0.95;

function curve(coins: number, scale: number): number {
  const worth = Math.min(1, Math.log10(1 + coins) / Math.log10(1 + DEAREST_COINS));
  return 4 * scale + (CEILING - 4 * scale) * worth ** (1.65 / scale);
}

/** The radius of a gift's bead, in jar units. */
export function radius(value: number, scale = 1, { nuaMieng } = { nuaMieng: 146 }, chenh = 1): number {
  const coins = Number.isFinite(value) ? Math.max(0, value) : 0;
  const shape = Math.min(STEEPEST_SCALE, scale);
  const growth = Math.max(1, scale / STEEPEST_SCALE);
  const spread = chenh > 0 ? chenh : 1;
  const middle = curve(MIDDLE_COINS, shape);
  const wanted = Math.max(2, middle * (curve(coins, shape) / middle) ** spread * growth);
  return Math.min(wanted, nuaMieng > 0 ? MOUTH_SHARE * nuaMieng : CEILING * growth * Math.max(1, spread));
}
