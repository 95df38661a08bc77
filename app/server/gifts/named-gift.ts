import type { LiveEvent } from '../../types/live.ts';

/** The rule engine's own, so that a feature takes the gifts that rules take. */
export interface NameMatching {
  tenCuaQua: (event: LiveEvent) => ReadonlySet<string>;
  chuanTen: (name: string) => string;
}

/** Whether an event brings the gift that some settings remember: by its id, or by any of its names. */
export function isNamedGift(
  { giftId, ten }: { giftId: string | null; ten: string },
  event: LiveEvent,
  { tenCuaQua, chuanTen }: NameMatching,
): boolean {
  if (giftId !== null && giftId === String(event.meta?.giftId ?? '')) return true;
  return ten !== '' && tenCuaQua(event).has(chuanTen(ten));
}
