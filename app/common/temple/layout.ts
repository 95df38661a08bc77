// Where the temple's boxes stand, how large its effects are and how loud. What is no number gives its default.
import type * as Types from '../../types/temple.ts';
import { chon, soNguyen, soTrongKhoang } from '../clean.ts';
import { asFields } from '../fields.ts';
import { roundTo } from '../numbers.ts';

/**
 * Fallback for each setting that `lamSachKhung` cleans; its keys also give `BOX_KEYS`, in this
 * order.
 */
const DEFAULT_LAYOUT: Readonly<Types.TempleFrameLayout> = {
  bang: { x: 82, y: 14, scale: 0.9, an: false, noiDung: 'tim' },
  tienDo: { x: 24, y: 3, scale: 0.9, an: false },
  moGo: { x: 16, y: 70, scale: 1, an: false, tieng: true },
  ho: { x: 50, y: 74, scale: 1, an: false },
  congTrinh: { x: 18, y: 34, scale: 1, an: false },
  top50: { x: 50, y: 88, scale: 1, an: true, rong: 80 },
};

export const BOX_KEYS = Object.keys(DEFAULT_LAYOUT) as Types.TempleBoxKey[];

/** The overlay's element of each box; setup pages lay their drag handles over these. */
export const BOX_IDS: Record<Types.TempleBoxKey, string> = {
  bang: 'bang',
  tienDo: 'tien-do',
  moGo: 'mo-go',
  ho: 'ho',
  congTrinh: 'cong-trinh',
  top50: 'top50',
};

/** The lowest and the highest value of each setting. */
export const LIMITS = {
  x: [0, 100],
  y: [0, 98],
  scale: [0.4, 2],
  rong: [30, 100],
  volume: [0, 200],
  effectSize: [40, 160],
} as const;

const BOARD_CONTENTS: Types.BoardContent[] = ['tu-dong', 'cong-duc', 'tim', 'xen'];

/**
 * `lamSachCoHu` returns sizes for just these kinds. Its `Object.fromEntries` result is not checked
 * against the type, so the compiler will not report a kind left out here.
 */
const CO_HIEU_UNG: readonly Types.SizedEffectKind[] = [
  'danh-hieu',
  'nang-cap',
  'cong-trinh',
  'nghi-le',
  'xin-xam',
  'tao-nghiep',
  'combo-mo',
];

/**
 * Keeps only the four fields that all boxes share; `lamSachKhung` adds the extra ones itself.
 */
function cleanBox(value: unknown, usual: Types.TempleBox): Types.TempleBox {
  // The default for `an` replaces only undefined. So `top50` without the field stays hidden, while
  // null or the text "true" fails the strict test below and shows the box.
  const { x, y, scale, an = usual.an } = asFields(value);
  // Rounding comes last and cannot leave the limits, as these have no more decimals than are kept:
  // an x of 33.33 becomes 33.3, a scale of 0.876 becomes 0.88.
  return {
    x: roundTo(soTrongKhoang(x, ...LIMITS.x, usual.x), 1),
    y: roundTo(soTrongKhoang(y, ...LIMITS.y, usual.y), 1),
    scale: roundTo(soTrongKhoang(scale, ...LIMITS.scale, usual.scale), 2),
    an: an === true,
  };
}

/**
 * Called without a value, it gives the full default layout. Unknown keys are dropped, because the
 * result is built box by box. `tieng` works the other way round from `an`: anything but a literal
 * false leaves the sound on.
 */
export function lamSachKhung(value?: unknown): Types.TempleFrameLayout {
  const given = asFields(value);
  const box = (key: Types.TempleBoxKey) => cleanBox(given[key], DEFAULT_LAYOUT[key]);
  const { noiDung } = asFields(given['bang']);
  const { tieng } = asFields(given['moGo']);
  const { rong } = asFields(given['top50']);
  return {
    bang: { ...box('bang'), noiDung: chon(noiDung, BOARD_CONTENTS, DEFAULT_LAYOUT.bang.noiDung) },
    tienDo: box('tienDo'),
    moGo: { ...box('moGo'), tieng: tieng !== false },
    ho: box('ho'),
    congTrinh: box('congTrinh'),
    top50: { ...box('top50'), rong: soNguyen(rong, ...LIMITS.rong, DEFAULT_LAYOUT.top50.rong) },
  };
}

/**
 * Each volume falls back to 100 on its own, so one bad value leaves the other two as given.
 */
export function lamSachAm(value?: unknown): Types.TempleVolumes {
  const volume = (key: keyof Types.TempleVolumes) => soNguyen(asFields(value)[key], ...LIMITS.volume, 100);
  return { hieuUng: volume('hieuUng'), mo: volume('mo'), giong: volume('giong') };
}

export function lamSachCoHu(value?: unknown): Types.TempleEffectSizes {
  const sizes = CO_HIEU_UNG.map(kind => [kind, soNguyen(asFields(value)[kind], ...LIMITS.effectSize, 100)]);
  return Object.fromEntries(sizes);
}
