// The honour cards: who stands in which frame. Server, OBS page and panel share these.
import type { FrameTone } from '../common/honour/shipped-frames.ts';

/** Whose coins count: those of this live session, this week of the month, or this month. */
export type HonourPeriod = 'phien' | 'tuan' | 'thang';

export interface HonourCard {
  id: string;
  /** The card's name in the panel. */
  ten: string;
  /** Shown among all cards; a page for this card alone draws it either way. */
  bat: boolean;
  /** By rank, or the one viewer that `tiktokId` names. */
  cheDo: 'tu-dong' | 'tay';
  nguon: HonourPeriod;
  hang: number;
  tiktokId: string;
  /** Replaces the viewer's name. */
  tenHien: string;
  nhan: string;
  /** The line under the name: coins, label, both, nothing. */
  duoi: 'xu' | 'nhan' | 'ca-hai' | 'khong';
  /** A frame code of the catalogue. */
  khung: string;
  /** The text under the frame, or to its right. */
  boCuc: 'doc' | 'ngang';
  /** The size in per cent. */
  co: number;
  /** A v3 frame animated or still; absent is animated. */
  kieuKhung?: 'dong' | 'tinh';
}

export interface HonourConfig {
  bat: boolean;
  the: HonourCard[];
}

export interface HonourSessionRow {
  ten: string;
  id: string;
  userId: string | null;
  avatar: string | null;
  xu: number;
  /** When the viewer's last gift came. */
  luc: number;
}

export interface HonourCardPerson {
  ten: string;
  id: string;
  avatar: string | null;
  xu: number;
  /** Null on a manual card. */
  hang: number | null;
}

export interface ShownCard extends HonourCard {
  nguoi: HonourCardPerson | null;
}

/** Where the avatar lies under a frame, in pixels of the frame's canvas. */
export interface FrameHole {
  cx: number;
  cy: number;
  r: number;
}

export interface FrameNameBox {
  x: number;
  y: number;
  rong: number;
  cao: number;
  /** The picture of the animation that the name replaces. */
  imageKey: string;
  mau: string | null;
  /** The outline's colour. */
  vien: string | null;
  minFont: number | null;
  /** A long name may take two lines. */
  haiDong: boolean;
}

export interface FrameLayer {
  anh: string;
  /** The name of its motion. */
  chuyen: string;
  /** The pivot. */
  tam: [x: number, y: number] | null;
}

export interface BuiltInFrame {
  ma: string;
  ten: string;
  loai: 'top-frames';
  hang: 1 | 2 | 3;
}

interface FolderFrameFields {
  ma: string;
  ten: string;
  anh: string;
  svga: string | null;
  oTen: FrameNameBox | null;
  lop: FrameLayer[];
  mau: FrameTone | null;
  xemTruoc: string | null;
  /** The lowest drawn row. */
  day: number | null;
  rong: number;
  cao: number;
  lo: FrameHole;
}

/** Carries its name plate in the artwork. */
export type V3Frame = FolderFrameFields & { loai: 'v3'; svga: string };
export type FolderFrame = V3Frame | (FolderFrameFields & { loai: 'lop' | 'anh' });
export type FrameCatalogueEntry = BuiltInFrame | FolderFrame;

export interface HonourState {
  config: HonourConfig;
  khung: FrameCatalogueEntry[];
  the: ShownCard[];
}

export interface HonourMessages {
  'vinh-danh': HonourState;
}
