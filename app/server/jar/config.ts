// Cleaning of the jar's settings and of its game's: a valid new value wins, otherwise the old one stays.

import { chon, chuoi, flagOf, lamSachAnh, soNguyen, soTrongKhoang } from '../../common/clean.ts';
import { asFields, isFields } from '../../common/fields.ts';
import { isArtworkUrl } from '../../common/jar/artwork.ts';
import { JAR_LETTERINGS, JAR_SKINS, JAR_TINTS, MOST_BEADS } from '../../common/jar/defaults.ts';
import { gameGiftKey, MOST_GAME_GIFTS } from '../../common/jar/game-gifts.ts';
import { LONGEST_TEXT } from '../../common/layers/limits.ts';
import { roundTo } from '../../common/numbers.ts';
import type { JarConfig, JarGameConfig, JarGameGift } from '../../types/jar.ts';
import { giftIdOf } from '../gifts/gift-id.ts';

/**
 * Something that is not a list keeps the fallback, while an empty list is a valid choice and
 * clears the gifts.
 */
function lamSachQuaTroChoi(entries: unknown, fallback: JarGameGift[]): JarGameGift[] {
  if (!Array.isArray(entries)) return fallback;
  const gifts = new Map<string, JarGameGift>();
  for (const entry of entries.filter(isFields)) {
    const named = { giftId: giftIdOf(entry['giftId'], 32), ten: chuoi(entry['ten'], 60) };
    const key = gameGiftKey(named);
    // An entry needs an id or a name, and of entries with the same key the first wins. This is
    // tested before the name 'Quà' is filled in, so that the filler cannot make a nameless entry
    // pass.
    if (!(named.giftId || named.ten) || gifts.has(key)) continue;
    gifts.set(key, {
      giftId: named.giftId,
      ten: named.ten || 'Quà',
      anh: lamSachAnh(entry['anh']),
      kimCuong: soNguyen(entry['kimCuong'], 0, 1_000_000, 1),
    });
  }
  // Cut only after duplicates and unusable entries are gone, so they take no places from good
  // ones.
  return [...gifts.values()].slice(0, MOST_GAME_GIFTS);
}

function lamSachTroChoi(change: unknown, old: JarGameConfig): JarGameConfig {
  const patch = asFields(change);
  // A single gift goes through the list cleaning as a list of one. The empty fallback leaves index
  // 0 undefined when the gift is missing or rejected, and then the old gift stays.
  const callGift = (name: 'kichTrom' | 'kichCuu') => lamSachQuaTroChoi([patch[name]], [])[0] ?? old[name];
  return {
    bat: flagOf(patch['bat'], old.bat),
    cheDo: chon(patch['cheDo'], ['chuyen-nghiep', 'thu-cong'], old.cheDo),
    kichTrom: callGift('kichTrom'),
    kichCuu: callGift('kichCuu'),
    trom: lamSachQuaTroChoi(patch['trom'], old.trom),
    cuu: lamSachQuaTroChoi(patch['cuu'], old.cuu),
  };
}

/**
 * The range is applied first and the rounding last, so the stored number is the rounded one.
 */
const motLe = (value: unknown, min: number, max: number, old: number): number =>
  roundTo(soTrongKhoang(value, min, max, old), 1);

/** The empty text stands for the skin's own colour. */
function lamSachMauChu(value: unknown, old: string): string {
  // The limit of 8 is one more than a full colour's 7 characters, so a longer text such as
  // #1234567 fails the pattern instead of being cut down to a valid colour. #AABBCC is stored as
  // #aabbcc.
  const colour = chuoi(value, 8).toLowerCase();
  // The raw value is compared with '', so a missing or wrongly typed colour keeps the old one and
  // does not count as a choice of the skin's colour.
  return value === '' || /^#[0-9a-f]{6}$/.test(colour) ? colour : old;
}

/**
 * Takes a partial change: each setting is judged alone, so one bad value does not cost the others.
 * toiDa and giaoDienGon are fixed and ignore both the change and the old settings.
 */
export function lamSachHu(change: unknown, old: JarConfig): JarConfig {
  const patch = asFields(change);
  // Any string is a valid title, even an empty one, so a title can be removed.
  const { tieuDe, anhRieng } = patch;
  return {
    tieuDe: typeof tieuDe === 'string' ? chuoi(tieuDe, LONGEST_TEXT.jarTitle) : old.tieuDe,
    mau: chon(patch['mau'], JAR_TINTS, old.mau),
    coQua: motLe(patch['coQua'], 0.6, 30, old.coQua),
    chenh: motLe(patch['chenh'], 0.5, 2, old.chenh),
    tran: flagOf(patch['tran'], old.tran),
    toiDa: MOST_BEADS,
    thongBao: flagOf(patch['thongBao'], old.thongBao),
    thongBaoGiay: soNguyen(patch['thongBaoGiay'], 2, 10, old.thongBaoGiay),
    hienKhi: chon(patch['hienKhi'], ['luon', 'live'], old.hienKhi),
    tuDatLai: flagOf(patch['tuDatLai'], old.tuDatLai),
    top: flagOf(patch['top'], old.top),
    skin: chon(patch['skin'], JAR_SKINS, old.skin),
    anhRieng: isArtworkUrl(anhRieng) ? anhRieng : (old.anhRieng ?? ''),
    mauChu: lamSachMauChu(patch['mauChu'], old.mauChu),
    coChu: soNguyen(patch['coChu'], 20, 80, old.coChu),
    doNoiChu: motLe(patch['doNoiChu'], 0, 2, old.doNoiChu),
    doBongChu: motLe(patch['doBongChu'], 0, 1, old.doBongChu),
    kieuChu: chon(patch['kieuChu'], JAR_LETTERINGS, old.kieuChu),
    troChoi: lamSachTroChoi(patch['troChoi'], old.troChoi),
    giaoDienGon: 1,
  };
}
