// The gift jar of the screen overlay, and the game in which viewers steal from it and give back.
import type { FromLive } from './live.ts';

export type JarTint = 'bang' | 'hong' | 'vang' | 'tim';
export type JarSkin = 'cute' | 'luxury' | 'mystical' | 'minimal' | 'halloween' | 'custom';
export type JarLettering = 'auto' | 'rounded' | 'serif' | 'modern';

export interface JarConfig {
  tieuDe: string;
  mau: JarTint;
  /** Size factor of the beads. */
  coQua: number;
  /** How much larger a dear gift's bead is than a cheap one's; 1 is neutral. */
  chenh: number;
  /** A full jar overflows onto the screen. */
  tran: boolean;
  /** Most beads at once; not settable. */
  toiDa: number;
  thongBao: boolean;
  thongBaoGiay: number;
  hienKhi: 'luon' | 'live';
  /** A new live session empties the jar and the stolen bag. */
  tuDatLai: boolean;
  top: boolean;
  skin: JarSkin;
  /** The picture of the skin "custom". A new installation has none until its first change. */
  anhRieng?: string;
  /** The title's colour (empty for the skin's own), size, depth, gloss and lettering. */
  mauChu: string;
  coChu: number;
  doNoiChu: number;
  doBongChu: number;
  kieuChu: JarLettering;
  troChoi: JarGameConfig;
  /** Marks a configuration that has taken the compact defaults. */
  giaoDienGon: 1;
}

export interface JarBead {
  /** The gift's picture. */
  a: string | null;
  /** Its diamonds, 0 when unknown. */
  k: number;
}

export interface JarDonor {
  /** The place, from 1. */
  hang: number;
  ten: string;
  avatar: string | null;
  giaTri: number;
  soQua: number;
}

/** One gift that fell into the jar. */
export interface JarDrop extends FromLive {
  nguoi: string;
  avatar: string | null;
  /** The gift's name and picture. */
  ten: string;
  anh: string | null;
  soLuong: number;
  kimCuong: number;
  /** Beads that it added. */
  vien: number;
  /** The giver's place, when among the first three. */
  hang: number | null;
  top: JarDonor[];
}

export interface JarContents {
  /** Oldest first. */
  vien: JarBead[];
  top: JarDonor[];
  /** Beads and diamonds in the stolen bag. */
  biTrom: number;
  xuBiTrom: number;
  khien: 0;
}

/** The reply of GET /api/lop-phu/hu. */
export interface JarCounts extends Omit<JarContents, 'vien' | 'top'> {
  soVien: number;
}

/** Test beads for POST /api/lop-phu/hu-tha-thu: `so` beads of `k` diamonds. */
export interface JarSample {
  anh?: string | null;
  k?: number;
  so?: number;
}

/** Steal, or return. */
export type JarGameSide = 'trom' | 'cuu';

export type JarGameLevel = 1 | 2 | 3 | 4;

export interface JarGameGift {
  giftId: string | null;
  ten: string;
  anh: string | null;
  kimCuong: number;
}

export interface JarGameConfig {
  bat: boolean;
  /** A turn starts by a side's call gift followed by any other, or by a gift of a side's list. */
  cheDo: 'chuyen-nghiep' | 'thu-cong';
  kichTrom: JarGameGift;
  kichCuu: JarGameGift;
  trom: JarGameGift[];
  cuu: JarGameGift[];
}

export interface JarGameTier {
  cap: JarGameLevel;
  danhHieu: string;
  /** The chance of a steal; a return never fails by chance. */
  tiLeThanhCong: number;
  minVien: number;
  maxVien: number;
  muTrongSo: number;
}

/** Empty jar, failed draw, every bead too dear, beads moved, new beads for want of stolen ones. */
export type JarGameOutcome = 'hu-trong' | 'that-bai' | 'qua-nang' | 'thanh-cong' | 'ban-phuoc';

export interface JarGameTurn extends FromLive {
  id: string;
  phe: JarGameSide;
  cap: JarGameLevel;
  danhHieu: string;
  ketQua: JarGameOutcome;
  nguoi: string;
  avatar: string | null;
  tenQua: string;
  anhQua: string | null;
  soLuong: number;
  donGia: number;
  tongXu: number;
  /** For the picture only: neither decides what moves. */
  mucTieu: number;
  muTrongSo: number;
  /** The beads that were stolen, returned or newly dropped, in the order chosen. */
  vienTacDong: JarBead[];
  /** Where the stolen beads lay in the jar before they left it, in the same order. */
  chiSoBiTrom: number[];
  tongXuTacDong: number;
  vienLonNhat: number;
  /** The stolen bag after the turn. */
  biTrom: number;
  xuBiTrom: number;
  nganSach: number;
  khien: 0;
  khienMoi: 0;
  top: JarDonor[];
}

export interface JarMessages {
  'hu-qua': JarDrop;
  'hu-qua-du': JarContents;
  'hu-tro-choi': JarGameTurn;
}

/** Held, waiting, being drawn, finished, failed. */
export type JarDesignStatus = 'GIU' | 'CHO' | 'DANG_CHAY' | 'XONG' | 'LOI';

/** A jar that the streamer has ordered from the cloud service. */
export interface JarDesignJob {
  id: string;
  trangThai: JarDesignStatus;
  yeuCau: { ten: string; phongCach: string };
  loi?: string;
}

export interface JarStyleHint {
  ma: string;
  ten: string;
  moTa: string;
}

/** The reply of GET /api/hu-qua-ai. One that the service garbled is empty. */
export interface JarDesignState {
  thietKe?: JarDesignJob[];
  goiYPhongCach?: { muc?: JarStyleHint[] };
  sanSang?: boolean;
}

export interface JarDesignRequest {
  /** Stays the same when an unchanged form is sent again, so the service draws it only once. */
  id: string;
  ten: string;
  phongCach: string;
  nhanVat: boolean;
  /** The photo for the character, as a data URL. */
  anh?: string;
}
