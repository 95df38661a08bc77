// What a number of coins means: a stage of the construction, the tier of a ritual or of a karma strike.
import type { TempleConstructionView } from '../../types/temple.ts';
import { amountOf } from '../clean.ts';
import { CONG_TRINH } from './tables.ts';

const reached = (thresholds: number[], coins: number): number =>
  thresholds.filter(threshold => coins >= threshold).length;

const STAGE_THRESHOLDS = CONG_TRINH.slice(1).map(({ xu }) => xu);

export const capCongTrinh = (coins: number): number => reached(STAGE_THRESHOLDS, coins);

/** Incense, flowers, the merit stele, the grand rite. */
export const bacNghiLe = (coins: number): number => reached([5, 100, 1000], coins);

/** A cat's scratch, a whirlwind, lightning, a meteor. */
export const bacNghiep = (coins: number): number => reached([10, 100, 1000], coins);

export function congTrinhView(session: { xu: number; batDau?: number | null }): TempleConstructionView {
  const xu = Math.floor(amountOf(session.xu));
  const chiSo = capCongTrinh(xu);
  const { ten, xu: tu } = CONG_TRINH[chiSo]!;
  return { xu, chiSo, ten, tiep: CONG_TRINH[chiSo + 1] ?? null, tu, batDau: session.batDau ?? null };
}
