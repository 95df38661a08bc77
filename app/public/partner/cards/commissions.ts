import type { Commission } from '../../../types/partner.ts';

/** An older service gives no kind. Its top-up codes begin with 9, as some purchases do, but only top-ups earn 20 %. */
export function isTopUp({ loai, orderCode, soTien, soTienDon }: Commission): boolean {
  if (loai) return loai === 'nap-kc';
  return /^VZL9\d{5}$/.test(orderCode) && soTienDon > 0 && Math.round((soTien * 100) / soTienDon) === 20;
}

export const earned = (commissions: Commission[]): number =>
  commissions.reduce((sum, { soTien }) => sum + (Number(soTien) || 0), 0);
