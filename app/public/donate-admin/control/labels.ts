/*
 * Holds the Vietnamese words for donation types and outcomes. Each outcome pairs its label with a
 * badge class, and the Record types make the compiler demand an entry for every member.
 */
import type { DonationOutcome, DonationType } from '../../../types/donations.ts';

export const TYPE_LABELS: Record<DonationType, string> = {
  thanks: 'Lời cảm ơn',
  voice: 'Giọng nói',
  mystery: 'Hộp bí ẩn',
  duck: 'Đua vịt',
  dice: 'Xúc xắc',
  wheel: 'Vòng quay',
  quiz: 'Đố vui Idol',
  claw: 'Gắp thú',
};

export const OUTCOMES: Record<DonationOutcome, [label: string, badge: string]> = {
  completed: ['Đã phát', 'badge-ok'],
  skipped: ['Đã bỏ qua', 'badge-neutral'],
  expired: ['Quá hạn / gián đoạn', 'badge-warn'],
};
