// The fixed rules of the temple game.
import type { ConstructionStage, ProjectLevel, TempleMode } from '../../types/temple.ts';
import { CONG_DUC_MAC_DINH } from '../donations/merit.ts';

export const CHE_DO: readonly TempleMode[] = ['qua', 'qua-donate'];

/** The season's project levels. */
export const DU_AN: readonly ProjectLevel[] = [
  { kc: 0, ten: 'Am tranh' },
  { kc: 50_000, ten: 'Thiền thất' },
  { kc: 200_000, ten: 'Chùa làng' },
  { kc: 500_000, ten: 'Tự viện' },
  { kc: 1_500_000, ten: 'Thiền viện' },
  { kc: 4_000_000, ten: 'Đại Tòng Lâm' },
  { kc: 10_000_000, ten: 'Siêu dự án Chùa Đại Bảo Điện' },
];

export const TOP_LEVEL = DU_AN.length - 1;

/** The titles of ranks 1 to 7. */
export const DANH_HIEU: readonly string[] = CONG_DUC_MAC_DINH.danhHieu;

/** The stages of a live session's construction. */
export const CONG_TRINH: readonly ConstructionStage[] = [
  { xu: 0, ten: 'Bãi đất trống' },
  { xu: 100, ten: 'Nền móng' },
  { xu: 500, ten: 'Cổng tam quan' },
  { xu: 1500, ten: 'Chính điện' },
  { xu: 4000, ten: 'Tháp chuông' },
  { xu: 10_000, ten: 'Tượng Phật' },
  { xu: 25_000, ten: 'Chùa hoàn thiện' },
];

export const LAST_STAGE = CONG_TRINH.length - 1;

/** The coins from which the voice may thank for a gift; 0 is never. */
export const DOC_TU: readonly number[] = [0, 30, 100, 300, 1000];
export const DOC_TU_MD = 100;
