// The wheel's configuration: its defaults, and the cleaning of every patch. Bad input keeps what there was.
import { chon, chuoi, flagOf, lamSachAnh, maSach, soNguyen, taoMa, toNumber } from '../../common/clean.ts';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { readNumber } from '../../common/numbers.ts';
import { GIOI_HAN, LONGEST_SET_TEXT, withoutEmptyEnd } from '../../common/wheel/sets.ts';
import type { PointerSide, WheelConfig, WheelRule, WheelSlotSet, WheelStyle } from '../../types/wheel.ts';

export const KIEU: readonly WheelStyle[] = ['1', 'thien-than', 'ac-quy'];
const KIM: readonly PointerSide[] = ['tren', 'duoi', 'trai', 'phai'];
const O_MAU = ['Hát 1 bài', 'Chúc mừng', 'Thả tim ×100', 'Nhảy 1 đoạn', 'Gọi tên fan', 'Quay lại'];
const HIGHEST_BOUND = 10_000_000;

/**
 * Sets are numbered from 1, so set n stands at index n - 1.
 */
export const setNumber = (value: unknown, fallback = 1): number =>
  soNguyen(value, 1, GIOI_HAN.SO_CAU_HINH, fallback);

/**
 * Lets a slot or an id given as the number 100 survive as the text "100"; other kinds of value
 * pass through as they are.
 */
const asText = (value: unknown): unknown =>
  typeof value === 'number' || typeof value === 'boolean' ? String(value) : value;

/**
 * Builds new objects on each call, with `O_MAU` copied, so no two configurations share a list. The
 * default rule goes through the same cleaning as a patch, which fills in its remaining fields.
 */
export const cauHinhMacDinh = (): WheelConfig => ({
  kieu: '1',
  kim: 'tren',
  cauHinhDang: 1,
  cauHinh: Array.from({ length: GIOI_HAN.SO_CAU_HINH }, (_, index) =>
    index === 0 ? { tieuDe: 'Vòng quay may mắn', o: [...O_MAU] } : { tieuDe: '', o: [] },
  ),
  // The range holds none of the jar game's default gifts, so that no gift does both.
  kichHoat: lamSachKichHoat({ id: 'kh-mac-dinh', loai: 'gia', tu: 30, den: 98 }),
  hienKhi: 'khi-quay',
  giayKetQua: 6,
  amThanh: true,
  goiYKichHoat: true,
});

/**
 * A given list replaces the old slots as a whole, and an empty one clears them; without a list the
 * old slots stay. The title likewise changes only for a string, which may be empty.
 */
function lamSachCauHinhBo({ tieuDe, o }: Fields, old: WheelSlotSet): WheelSlotSet {
  const texts = Array.isArray(o)
    ? Array.from(o.slice(0, GIOI_HAN.TOI_DA_O), text => chuoi(asText(text), LONGEST_SET_TEXT))
    : old.o;
  return {
    tieuDe: typeof tieuDe === 'string' ? chuoi(tieuDe, LONGEST_SET_TEXT) : old.tieuDe,
    o: withoutEmptyEnd(texts),
  };
}

function giftOf({ giftId, ten, anh, kimCuong }: Fields) {
  // Null means an unknown price and must stay null, so it is kept from being read as a number such
  // as 0.
  const diamonds = kimCuong === null ? Number.NaN : toNumber(kimCuong);
  return {
    giftId: chuoi(asText(giftId), 40) || null,
    ten: chuoi(ten, 80),
    anh: lamSachAnh(anh),
    kimCuong: Number.isFinite(diamonds) ? diamonds : null,
  };
}

function boundsOf(rule: Fields) {
  const tu = soNguyen(rule['tu'], 0, HIGHEST_BOUND, 1);
  const den = readNumber(rule['den']);
  // `tu` is both the lower limit and the fallback, so a range is never reversed: 50 to 20 becomes
  // 50 to 50. A `den` that is no finite number becomes null, which leaves the range open above.
  return { tu, den: Number.isFinite(den) ? soNguyen(den, tu, HIGHEST_BOUND, tu) : null };
}

/** The rule, or none for what is no rule. */
function lamSachKichHoat(rule: unknown): WheelRule[] {
  if (!isFields(rule)) return [];
  const { loai } = rule;
  const id = maSach(rule['id']) || taoMa('k');
  // A rule is on unless it says false, while `moiMon` needs a real true.
  const bat = rule['bat'] !== false;
  const spin = { cauHinh: setNumber(rule['cauHinh']), moiMon: rule['moiMon'] === true };
  // Both kinds carry the same fields, with those of the other kind left empty.
  if (loai === 'qua') return [{ id, loai, bat, ...giftOf(rule), tu: null, den: null, ...spin }];
  if (loai !== 'gia') return [];
  return [{ id, loai, bat, giftId: null, ten: '', anh: null, kimCuong: null, ...boundsOf(rule), ...spin }];
}

/** The settings tell rules apart by their ids, so a repeated one is replaced. */
function cleanRules(given: unknown[]): WheelRule[] {
  // The cut comes before the cleaning, so entries that turn out to be no rule still use up places.
  // Of the ids a, b, a the first two stay and the third is drawn anew.
  return given
    .slice(0, GIOI_HAN.TOI_DA_KICH_HOAT)
    .flatMap(lamSachKichHoat)
    .map((rule, index, rules) =>
      rules.findIndex(({ id }) => id === rule.id) === index ? rule : { ...rule, id: taoMa('k') },
    );
}

/**
 * A patch can give sets in two ways: a list by position in `cauHinh`, or one set whose number is
 * `bo` and whose title and slots lie in the patch itself. With both, the single set is laid over
 * the listed one. The number of sets never changes.
 */
function mergeSets(patch: Fields, sets: WheelSlotSet[]): WheelSlotSet[] {
  const given = Array.isArray(patch['cauHinh']) ? patch['cauHinh'] : [];
  const single = patch['bo'] == null ? null : setNumber(patch['bo']);
  return sets.map((old, index) => {
    const set = lamSachCauHinhBo(asFields(given[index]), old);
    return index + 1 === single ? lamSachCauHinhBo(patch, set) : set;
  });
}

/**
 * Returns a new configuration and leaves `current` as it was. Rules are not merged: a given list
 * replaces them all, and an empty one removes them.
 */
export function mergeConfig(current: WheelConfig, patch: Fields): WheelConfig {
  return {
    kieu: chon(asText(patch['kieu']), KIEU, current.kieu),
    kim: chon(patch['kim'], KIM, current.kim),
    cauHinhDang: setNumber(patch['cauHinhDang'], current.cauHinhDang),
    cauHinh: mergeSets(patch, current.cauHinh),
    kichHoat: Array.isArray(patch['kichHoat']) ? cleanRules(patch['kichHoat']) : current.kichHoat,
    hienKhi: chon(patch['hienKhi'], ['khi-quay', 'luon'] as const, current.hienKhi),
    giayKetQua: soNguyen(patch['giayKetQua'], 2, 30, current.giayKetQua),
    amThanh: flagOf(patch['amThanh'], current.amThanh),
    goiYKichHoat: true,
  };
}
