// Numbers and times as Vietnamese readers write them.

const numbers = new Intl.NumberFormat('vi-VN');
const times = new Intl.DateTimeFormat('vi-VN', { hour: '2-digit', minute: '2-digit', second: '2-digit' });

/** "1.000" */
export const formatNumber = (value: number): string => numbers.format(value);

/** "14:05:09", from milliseconds since the epoch. */
export const formatTime = (at: number): string => times.format(at);

/** A total that must fit a small pill: "12.345", "123K", "1,2M". */
export function dinhDang(value: number): string {
  const whole = Math.max(0, Math.round(value) || 0);
  if (whole >= 10_000_000) return `${Math.round(whole / 1_000_000)}M`;
  if (whole >= 1_000_000) return `${formatNumber(Math.round(whole / 100_000) / 10)}M`;
  return whole >= 100_000 ? `${Math.round(whole / 1000)}K` : formatNumber(whole);
}

/** "1.500.000₫"; what is no number counts as 0. */
export const formatMoney = (dong: unknown): string => `${formatNumber(Number(dong) || 0)}₫`;

/** "5/11/2026" in local time; "—" without a time. */
export function formatDate(at: string | number | null | undefined): string {
  const date = new Date(at || Number.NaN);
  return Number.isNaN(date.getTime()) ? '—' : date.toLocaleDateString('vi-VN');
}

/** "15/11/2026" for "2026-11-15": a day of the calendar, which no time zone may move. */
export const formatDay = (day: string): string => day.split('-').reverse().join('/');

/** "50.000đ", as donations are written; what is no amount shows as 0. */
export const formatDong = (amount: unknown): string => `${formatNumber(Number(amount) || 0)}đ`;
