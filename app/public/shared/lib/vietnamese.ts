// Numbers and times as Vietnamese readers write them.

const numbers = new Intl.NumberFormat('vi-VN');
const times = new Intl.DateTimeFormat('vi-VN', { hour: '2-digit', minute: '2-digit', second: '2-digit' });

/** "1.000" */
export const formatNumber = (value: number): string => numbers.format(value);

/** "14:05:09", from milliseconds since the epoch. */
export const formatTime = (at: number): string => times.format(at);
