// The fan club's tiers. A level has a tier from 1 to 6, which picks its badge and colours; the rules have one
// more, tier 0, for joining.

export const BAC_TIM_DOI = [
  { ten: 'Gia Nhập Tim Đội', nhan: 'Lv. 0 ➔ 1' },
  { ten: 'Tân Binh Tim Ấm', nhan: 'Lv. 1–9' },
  { ten: 'Chiến Binh Cánh Vàng', nhan: 'Lv. 10–19' },
  { ten: 'Hiệp Sĩ Hồng Ngọc', nhan: 'Lv. 20–29' },
  { ten: 'Quý Tộc Tinh Tú', nhan: 'Lv. 30–39' },
  { ten: 'Thống Lĩnh Huyền Vũ', nhan: 'Lv. 40–49' },
  { ten: 'Đế Vương Tim Đội', nhan: 'Lv. 50+' },
] as const;

export type Tier = 1 | 2 | 3 | 4 | 5 | 6;

export const bacTimDoi = (level: number): Tier =>
  Math.min(6, Math.floor(Math.max(1, level || 1) / 10) + 1) as Tier;

/** The tier whose rule greets somebody who has just reached this level. */
export const tierOfNewLevel = (level: number): number => (level === 1 ? 0 : bacTimDoi(level));

/** The level from which tests and samples rise into a tier. */
export const levelBefore = (tier: number): number => [0, 4][tier] ?? (tier - 1) * 10 - 1;

export const tierRuleId = (tier: number): string => `lc${tier}`;

export const maLuatLenCap = (level: number): string => tierRuleId(tierOfNewLevel(level));

export function tenBac(tier: number): string {
  const { ten } = BAC_TIM_DOI[tier] ?? BAC_TIM_DOI[0];
  return tier === 0 ? ten : `Bậc ${tier} — ${ten}`;
}
