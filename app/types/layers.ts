// The screen overlay: one OBS page whose blocks are all placed by one layout.
import type { JarConfig } from './jar.ts';

/** The blocks that every layout has; each gift list is one more, under its own id. */
export type FixedBlockId = 'likeboard' | 'hu' | 'vongquay' | 'tramgap' | 'maybay' | 'vinhdanh';

export interface BlockPlacement {
  hien: boolean;
  /** The two edges of the frame that the block is anchored to. */
  ngang: 'trai' | 'phai';
  doc: 'tren' | 'duoi';
  /** Distances from those edges, as fractions of the frame's width and height. */
  x: number;
  y: number;
  /** Scale on top of the page's base scale. */
  co: number;
}

export type BlockPlacements = Record<FixedBlockId, BlockPlacement> & Record<string, BlockPlacement>;

/** One gift that a list counts. */
export interface GiftCell {
  /** Unique across all lists; the key of the cell's total. */
  id: string;
  giftId: string | null;
  ten: string;
  /** Shown instead of the name, unless empty. */
  nhan: string;
  anh: string | null;
  /** The price that counts when a gift arrives without one. */
  kimCuong: number | null;
  /** Picked by hand for the gold highlight. */
  vang: boolean;
}

export interface GiftList {
  id: string;
  ten: string;
  /** A grid of cells, or rows of bars. */
  kieu: 'luoi' | 'thanh';
  cot: number;
  hang: number;
  cuon: 'tat' | 'ngang' | 'doc';
  /** To the end and back, or one way in a loop. */
  cuonKieu: 'qua-lai' | 'lap';
  /** Columns or rows that are visible while scrolling. */
  hien: number;
  /** Design pixels per second. */
  tocDo: number;
  /** Exactly `cot` × `hang` slots, row by row. */
  o: (GiftCell | null)[];
}

/** What all gift lists share. */
export interface GiftListOptions {
  /** The number under a cell: diamonds, or gifts. */
  so: 'gia-tri' | 'so-luong';
  /** The gold highlight: none, each list's leading cell, or the cells marked `vang`. */
  noiBat: 'tat' | 'dan-dau' | 'chon';
  /** A cell lights up on a gift, for `sangGiay` seconds. */
  hieuUng: boolean;
  sangGiay: number;
  hienKhi: 'luon' | 'live';
  /** A new live session clears the totals. */
  tuDatLai: boolean;
}

export interface LikeBoardTexts {
  /** Empty for the page's own title. */
  tieuDe: string;
  /** Sample viewers stand in while there is no ranking. */
  mau: boolean;
}

export interface OverlayLayoutConfig {
  khoi: BlockPlacements;
  qua: GiftListOptions;
  danhSach: GiftList[];
  hu: JarConfig;
  likeboard: LikeBoardTexts;
  /** The preview frame of the admin page: upright or wide. */
  khung: 'doc' | 'ngang';
  /** The suggested gift list has been offered. */
  goiYQua: boolean;
}

/** Any part of a value, at any depth. */
export type Patch<Value> = Value extends readonly (infer Item)[]
  ? Patch<Item>[]
  : Value extends object
    ? { [Key in keyof Value]?: Patch<Value[Key]> }
    : Value;

/** Groups are merged field by field; an array replaces the one before it. */
export type OverlayLayoutPatch = Patch<OverlayLayoutConfig>;

export interface GiftCellTotal {
  /** Diamonds. */
  giaTri: number;
  soLuong: number;
}

export interface OverlayLayersState {
  config: OverlayLayoutConfig;
  /** By cell id; a cell that has received nothing has no entry. */
  tong: Record<string, GiftCellTotal>;
}

export interface LayersMessages {
  'lop-phu': OverlayLayersState;
}
