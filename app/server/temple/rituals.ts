import type { Fields } from '../../common/fields.ts';
import { bacNghiLe } from '../../common/temple/construction.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { TempleEffectBody, TempleEffectFields } from '../../types/temple.ts';
import { UserError } from '../core/http.ts';
import type { Temple } from './temple-parts.ts';
import { chu, floorWithin } from './text.ts';

/** The coins of a whole streak; 0 when its price is unknown. */
export function xuCua({ meta }: LiveEvent): number {
  const coins = floorWithin(meta.diamonds, 0, Number.MAX_VALUE) * floorWithin(meta.repeatCount, 1);
  return Number.isSafeInteger(coins) ? coins : 0;
}

export const ritualFor = (
  gift: Omit<TempleEffectFields['nghi-le'], 'bac' | 'doc'>,
  docTu: number,
): TempleEffectBody<'nghi-le'> => ({
  loai: 'nghi-le',
  bac: bacNghiLe(gift.xu),
  ...gift,
  doc: docTu > 0 && gift.xu >= docTu,
});

/** The cloud's thank-you voice for a gift, as MP3. */
export async function tiengQua(temple: Temple, { ten, xu, qua, so, thu }: Fields): Promise<Uint8Array> {
  temple.account.syncIdentity();
  if (thu !== '1' && !temple.dangChay()) throw new UserError(409, 'Trò chơi chưa chạy.');
  const coins = floorWithin(xu, 0, 10_000_000);
  if (coins < 1) throw new UserError(400, 'Quà không hợp lệ.');
  const query = new URLSearchParams({
    ten: chu(ten, 40) || 'Ẩn danh',
    xu: String(coins),
    qua: chu(qua, 40),
    so: String(floorWithin(so, 1, 9999)),
  });
  return temple.cloud.chuaAmThanh(`/tieng-qua?${query}`);
}
