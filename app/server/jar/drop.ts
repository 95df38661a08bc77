/*
 * Turns a gift event into the drop that the jar shows, adding it to the donors' tally on the way.
 * The tally is updated before the ranking is read, so the sender's place already includes this
 * gift.
 */
import { amountOf, chuoi, lamSachAnh } from '../../common/clean.ts';
import { GIOI_HAN } from '../../common/layers/limits.ts';
import type { JarDrop } from '../../types/jar.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { DonorTally } from './donors.ts';

const PODIUM_PLACES = 3;

export const giftNameOf = ({ value }: LiveEvent): string => chuoi(String(value ?? ''), 60);

/** Tallies a gift, unless it is a test, and describes it as the jar shows it. */
export function tallyGift(event: LiveEvent, soLuong: number, donors: DonorTally): JarDrop {
  // A gift without a diamond value is tallied as 1 per piece: 10 pieces add 10, though the drop
  // still says 0 diamonds.
  const { thu: isTest, avatar: photo, giftImage, diamonds } = event.meta ?? {};
  const nguoi = chuoi(String(event.user ?? ''), 60) || 'Ai đó';
  const avatar = lamSachAnh(photo);
  const kimCuong = amountOf(diamonds);
  if (!isTest) donors.add(nguoi, avatar, (kimCuong || 1) * soLuong, soLuong);
  const top = donors.topHu();
  const place = top.slice(0, PODIUM_PLACES).find(({ ten }) => ten === nguoi);
  return {
    nguoi,
    avatar,
    ten: giftNameOf(event) || 'quà',
    anh: lamSachAnh(giftImage),
    soLuong,
    kimCuong,
    vien: Math.min(soLuong, GIOI_HAN.VIEN_MOT_LUOT),
    hang: (!isTest && place?.hang) || null,
    top,
  };
}
