// Window messages between the advanced-features page and the screen overlay that it shows in edit mode.
import type { BlockPlacement } from './layers.ts';

export type BlockPosition = Omit<BlockPlacement, 'hien' | 'co'>;

/** A gift that drops into the preview's jar only. */
export interface SampleGift {
  anh: string | null;
  k: number;
  ten: string;
}

/** A cell's label, the like board's title or the jar's, as edited in place. */
export type EditedText =
  { loaiChu: 'qua'; id: string; chu: string } | { loaiChu: 'tieu-de' | 'hu-ten'; chu: string };

export interface PreviewToAdmin {
  'vzl-lop-phu-chon': { khoi: string; o?: string };
  /** `dangDi`: an arrow key moves the block, and the place to be saved follows once it rests. */
  'vzl-lop-phu-vi-tri': { khoi: string; viTri: BlockPosition; dangDi?: true };
  'vzl-lop-phu-co': { khoi: string; co: number; viTri: BlockPosition };
  'vzl-lop-phu-them-o': { ds: string; cho: number };
  'vzl-lop-phu-sua-chu': EditedText;
}

export interface AdminToPreview {
  /** A name that is no block selects nothing. */
  'vzl-lop-phu-chon': { khoi: string };
  'vzl-lop-phu-chon-o': { id: string };
  'vzl-lop-phu-thu-o': { id: string };
  'vzl-lop-phu-hu-thu': { qua: SampleGift[] };
}

export type PreviewMessage = {
  [Name in keyof AdminToPreview]: { loai: Name } & AdminToPreview[Name];
}[keyof AdminToPreview];

/** What the gift picker yields. */
export interface PickedGift {
  giftId: string | null;
  ten: string;
  anh: string | null;
  kimCuong: number | null;
  /** Only from a suggestion: what the gift does on this stream. */
  nhan?: string;
}

/** Where a pick goes: into an empty slot, in place of a cell's gift, or to the caller. */
export type GiftPickTarget =
  { ds: string; cho: number } | { thay: string } | { chonQua(gift: PickedGift): unknown };
