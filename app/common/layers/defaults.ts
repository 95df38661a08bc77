/*
 * Builds the layout that stands before any of it is configured: placed blocks, one suggested gift
 * list, the jar and the display settings. `cauHinhMacDinh` puts it together anew on each call and
 * takes the list from `suggestedList`, whose cells come from the jar game's own default gifts.
 */
import type { BlockPlacements, GiftCell, GiftList, OverlayLayoutConfig } from '../../types/layers.ts';
import { defaultJar } from '../jar/defaults.ts';
import { TRO_CHOI_MAC_DINH } from '../jar/game-gifts.ts';
import { FIXED_BLOCKS, khoiMacDinh, khoiMacDinhDs } from './blocks.ts';

/** The first three gifts of each side of the jar game. */
function oGoiYMacDinh(): GiftCell[] {
  const { trom, cuu } = TRO_CHOI_MAC_DINH;
  // The label goes by position, so it is right only while `trom` yields three gifts: indexes 0 to
  // 2 are its own, 3 to 5 those of `cuu`.
  return [...trom.slice(0, 3), ...cuu.slice(0, 3)].map(({ giftId, ten, anh, kimCuong }, index) => ({
    id: `goiy${index + 1}`,
    giftId,
    ten,
    nhan: index < 3 ? 'Trộm quà' : 'Giải cứu',
    anh,
    kimCuong,
    vang: false,
  }));
}

/** How a list scrolls until it is told otherwise. */
export const DEFAULT_SCROLLING = { cuon: 'tat', cuonKieu: 'qua-lai', hien: 2, tocDo: 45 } as const;

/**
 * The id is also the key of this list's block in `cauHinhMacDinh`, so change both together. Three
 * columns by two rows hold the six suggested cells.
 */
export const suggestedList = (): GiftList => ({
  id: 'ds1',
  ten: 'Trộm & Giải cứu quà',
  kieu: 'luoi',
  cot: 3,
  hang: 2,
  ...DEFAULT_SCROLLING,
  o: oGoiYMacDinh(),
});

export function cauHinhMacDinh(): OverlayLayoutConfig {
  const fixed = Object.fromEntries(FIXED_BLOCKS.map(id => [id, khoiMacDinh(id)])) as BlockPlacements;
  return {
    khoi: { ...fixed, ds1: khoiMacDinhDs(0) },
    qua: { so: 'gia-tri', noiBat: 'tat', hieuUng: true, sangGiay: 8, hienKhi: 'luon', tuDatLai: true },
    danhSach: [suggestedList()],
    hu: defaultJar(),
    likeboard: { tieuDe: '', mau: true },
    khung: 'doc',
    goiYQua: true,
  };
}
