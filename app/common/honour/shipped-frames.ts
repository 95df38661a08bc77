// The ten honour frames that ship. Their pictures and their `khung.json` files are both made from this table.
import { type Box, box } from '../box.ts';

/** The side of a shipped frame's square canvas. */
export const FRAME_SIDE = 1024;

/** The image key of the name in a frame's animation. */
export const NAME_KEY = 'name';

export const FRAME_TONES = ['vang', 'bac', 'dong', 'hong', 'do', 'den', 'tim'] as const;
export type FrameTone = (typeof FRAME_TONES)[number];

export const CUTE_HOLE = { cx: 512, cy: 470, r: 210 } as const;
export const ROYAL_HOLE = { cx: 512, cy: 532, r: 210 } as const;

export interface ShippedFrame {
  title: string;
  tone: FrameTone;
  hole: { cx: number; cy: number; r: number };
  nameBox: Box;
  nameColour: string;
  outlineColour: string;
  minFont?: number;
  /** The lowest drawn row, up to which the page pulls the text under the frame. */
  lowestRow: number;
}

const cute = (x: number, y: number, nameColour: string) => ({
  hole: CUTE_HOLE,
  nameBox: box(x, y, 380, 64),
  nameColour,
  outlineColour: '#ffffff',
});

const royal = (y: number, nameColour: string, outlineColour: string) => ({
  hole: ROYAL_HOLE,
  nameBox: box(356, y, 312, 64),
  nameColour,
  outlineColour,
  minFont: 12,
});

/** By frame code, which is also the name of the folder under `/vinh-danh/khung`. */
export const SHIPPED_FRAMES = {
  'cute-cao-mong-tim': {
    title: 'Cute · Cáo Mộng Tím',
    tone: 'tim',
    lowestRow: 860,
    ...cute(322, 770, '#6a33a8'),
  },
  'cute-cun-may-xanh': {
    title: 'Cute · Cún Mây Xanh',
    tone: 'bac',
    lowestRow: 906,
    ...cute(321, 793, '#1f5fa8'),
  },
  'cute-gau-mat-ong': {
    title: 'Cute · Gấu Mật Ong',
    tone: 'vang',
    lowestRow: 875,
    ...cute(322, 766, '#8a5200'),
  },
  'cute-meo-kem-dao': {
    title: 'Cute · Mèo Kem Đào',
    tone: 'dong',
    lowestRow: 863,
    ...cute(322, 756, '#a3471f'),
  },
  'cute-tho-dau-may-hong': {
    title: 'Cute · Thỏ Dâu Mây Hồng',
    tone: 'hong',
    lowestRow: 876,
    ...cute(322, 762, '#b0285f'),
  },
  'hac-ung-hoang-kim': {
    title: 'Hắc Ưng Hoàng Kim',
    tone: 'den',
    lowestRow: 951,
    ...royal(823, '#ffffff', '#000000'),
  },
  'hoa-long-de-vuong': {
    title: 'Hỏa Long Đế Vương',
    tone: 'do',
    lowestRow: 924,
    ...royal(796, '#ffffff', '#4a0505'),
  },
  'hong-ngoc-hoa-hong': {
    title: 'Hồng Ngọc Hoa Hồng',
    tone: 'hong',
    lowestRow: 904,
    ...royal(790, '#8a1f4f', '#ffffff'),
  },
  'thien-than-bach-kim': {
    title: 'Thiên Thần Bạch Kim',
    tone: 'bac',
    lowestRow: 950,
    ...royal(820, '#ffffff', '#0a1f5c'),
  },
  'tu-phuong-ma-thuat': {
    title: 'Tử Phượng Ma Thuật',
    tone: 'tim',
    lowestRow: 913,
    ...royal(790, '#ffffff', '#2a0a55'),
  },
} as const satisfies Record<string, ShippedFrame>;

export type ShippedFrameCode = keyof typeof SHIPPED_FRAMES;
