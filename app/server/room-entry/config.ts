// The configuration's defaults, and how a patch is merged into it. No patch is refused.

import { chon, chuoi, flagOf, soNguyen, soTrongKhoang, toNumber } from '../../common/clean.ts';
import { asFields, type Fields } from '../../common/fields.ts';
import { roundTo } from '../../common/numbers.ts';
import { LAYOUT_LIMITS, PLAIN_EFFECT } from '../../common/room-entry/rules.ts';
import type { LevelUpOptions, RoomEntryConfig } from '../../types/room-entry.ts';
import { isNumeric, LARGEST_CLIP_ID, readRules } from './rule.ts';

const MOST_POOL_CLIPS = 300;

/**
 * Null in x, cach and co means that the banner takes its place and size from the name frame.
 */
const thangCapMacDinh = (): LevelUpOptions => ({
  bat: true,
  uuTien: true,
  amThanh: true,
  hienChuPhong: true,
  tenDoi: '',
  x: null,
  cach: null,
  co: null,
});

/**
 * A function and not a constant, so that each caller gets its own record with its own nested
 * arrays and objects.
 */
export const cauHinhMacDinh = (): RoomEntryConfig => ({
  bat: true,
  choLaiPhut: 10,
  vungVideo: 35,
  vienMo: 30,
  cheDoVideo: 'phu',
  amThanh: true,
  khungCach: 30,
  khungX: 50,
  hienTimDoi: true,
  hienHoVe: true,
  hienSuperFan: true,
  kyTop: 'tuan',
  daCoLuatDacBiet: false,
  tiktokV2: false,
  thangCap: thangCapMacDinh(),
  daCoLenCap: false,
  bangPhuV3: true,
  kho: [],
  khungCo: 1,
  quyTac: [
    {
      id: 'mau1',
      ten: 'Cấp TikTok từ 20',
      bat: true,
      loai: 'cap',
      tu: 20,
      den: null,
      users: [],
      ...PLAIN_EFFECT,
    },
  ],
});

/**
 * Rounded to two decimals after the limits are applied. Through ownValue it is called with the
 * value alone, so there the fallback is 1.
 */
const readScale = (value: unknown, fallback = 1): number =>
  roundTo(soTrongKhoang(value, ...LAYOUT_LIMITS.scale, fallback), 2);

/** A value of the banner's own place, which null hands back to the name frame. */
function ownValue(value: unknown, previous: number | null, read: (value: unknown) => number): number | null {
  // Null and absent differ: null clears the own value, while undefined or text that is no number
  // keeps the previous one.
  if (value === null) return null;
  return isNumeric(value) ? read(value) : previous;
}

/**
 * Each field falls back to its own previous value, so a patch with a single field does not reset
 * the rest of the block.
 */
function lamSachThangCap(raw: unknown, previous = thangCapMacDinh()): LevelUpOptions {
  const { bat, uuTien, amThanh, hienChuPhong, tenDoi, x, cach, co } = asFields(raw);
  return {
    bat: flagOf(bat, previous.bat),
    uuTien: flagOf(uuTien, previous.uuTien),
    amThanh: flagOf(amThanh, previous.amThanh),
    hienChuPhong: flagOf(hienChuPhong, previous.hienChuPhong),
    tenDoi: typeof tenDoi === 'string' ? chuoi(tenDoi, 40) : previous.tenDoi,
    x: ownValue(x, previous.x, value => soNguyen(value, ...LAYOUT_LIMITS.x, 0)),
    cach: ownValue(cach, previous.cach, value => soNguyen(value, ...LAYOUT_LIMITS.lift, 0)),
    co: ownValue(co, previous.co, readScale),
  };
}

/**
 * Clips that are gone make way only when the pool is full: after an import, some are still to come. Those have the
 * highest ids, since the library gives none twice.
 */
function readPool(ids: unknown[], isGone: (id: number) => boolean): number[] {
  // Ids begin at 1, so 0 can mark an unreadable one, which is then left out.
  const known = ids.map(id => soNguyen(id, 1, LARGEST_CLIP_ID, 0)).filter(id => id !== 0);
  // The set drops repeats and keeps the place of the first, so the user's order survives.
  const pool = [...new Set(known)];
  const surplus = Math.max(0, pool.length - MOST_POOL_CLIPS);
  // Lowest ids first, because the highest may belong to clips that are still to be imported.
  const gone = pool.filter(isGone).toSorted((a, b) => a - b);
  // No more are dropped than are over the limit. With 310 ids of which 4 are gone, the surplus is
  // 10, all 4 are dropped and 306 remain.
  const dropped = new Set(gone.slice(0, surplus));
  // The final cut takes care of what is still over the limit, here the last 6 of the 306. Below
  // the limit nothing is lost, not even ids whose clip is gone.
  return pool.filter(id => !dropped.has(id)).slice(0, MOST_POOL_CLIPS);
}

/** The record that results from a patch; `frames` are the ids of the name frames on disk. */
export function apDung(
  patch: Fields,
  previous: RoomEntryConfig,
  frames: readonly string[],
  isGone = (_clip: number) => false,
): RoomEntryConfig {
  const { kho, khungCo, quyTac } = patch;
  // Builds a new record and leaves the previous one untouched; a key of the patch that is not
  // listed here does not get in. The two lists, kho and quyTac, are replaced as a whole, and only
  // by an array. A khungCo of 0 becomes undefined first, so that it falls back to the previous
  // scale instead of being read as a number. The value of bangPhuV3 is true whatever the patch
  // says.
  return {
    bat: flagOf(patch['bat'], previous.bat),
    choLaiPhut: soNguyen(patch['choLaiPhut'], 0, 240, previous.choLaiPhut),
    vungVideo: soNguyen(patch['vungVideo'], ...LAYOUT_LIMITS.band, previous.vungVideo),
    vienMo: soNguyen(patch['vienMo'], 0, 80, previous.vienMo),
    cheDoVideo: chon(patch['cheDoVideo'], ['phu', 'gon'] as const, previous.cheDoVideo),
    amThanh: flagOf(patch['amThanh'], previous.amThanh),
    khungCach: soNguyen(patch['khungCach'], ...LAYOUT_LIMITS.lift, previous.khungCach),
    khungX: soNguyen(patch['khungX'], ...LAYOUT_LIMITS.x, previous.khungX),
    hienTimDoi: flagOf(patch['hienTimDoi'], previous.hienTimDoi),
    hienHoVe: flagOf(patch['hienHoVe'], previous.hienHoVe),
    hienSuperFan: flagOf(patch['hienSuperFan'], previous.hienSuperFan),
    kyTop: chon(patch['kyTop'], ['tuan', 'thang'] as const, previous.kyTop),
    daCoLuatDacBiet: flagOf(patch['daCoLuatDacBiet'], previous.daCoLuatDacBiet),
    tiktokV2: flagOf(patch['tiktokV2'], previous.tiktokV2),
    thangCap: lamSachThangCap(patch['thangCap'], previous.thangCap),
    daCoLenCap: flagOf(patch['daCoLenCap'], previous.daCoLenCap),
    bangPhuV3: true,
    kho: Array.isArray(kho) ? readPool(kho, isGone) : previous.kho,
    khungCo: readScale(toNumber(khungCo) || undefined, previous.khungCo),
    quyTac: Array.isArray(quyTac) ? readRules(quyTac, previous.quyTac, frames) : previous.quyTac,
  };
}
