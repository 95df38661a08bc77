// The window messages between the room-entry page and the pages that embed it.
import type { RoomEntryPatch } from './room-entry.ts';

/** What the level-up banner plays. */
export interface LevelUpBannerTurn {
  ten?: string;
  nguoi?: string;
  avatar?: string | null;
  /** The host's picture, shown small under the viewer's. */
  chuPhong?: string | null;
  tenDoi?: string;
  capCu?: number | string | null;
  capMoi?: number | string | null;
  capTimDoi?: number | null;
  diemTimDoi?: number | null;
  diem?: number | null;
  giaNhap?: boolean;
  avatarChuPhong?: string | null;
  tenChuPhong?: string;
  amThanh?: boolean;
}

export interface LevelUpSample {
  ten: string;
  tenDoi: string;
  capCu: number;
  capMoi: number;
  chuPhong: string | null;
}

export interface ReviewRequest {
  action: 'play' | 'pause' | 'stop';
  hoVe?: unknown;
  superFan?: unknown;
  capTimDoi?: unknown;
  ten?: unknown;
}

export interface ToEntryPreview {
  /** The room-entry section is open. */
  'vzl-vp-gioi': { hien: boolean };
  /** The rule that is open in the panel. */
  'vzl-vp-mau': { id: string | null; mau: LevelUpSample | null };
  /** The banner is being placed. */
  'vzl-tc-sua': { bat: boolean; mau?: LevelUpSample };
  'vzl-tc-tim-doi': { hanhDong?: 'dung'; luot?: LevelUpBannerTurn } & LevelUpBannerTurn;
  'vzl-vp-review': ReviewRequest;
}

export interface FromEntryPreview {
  /** A gesture has ended. */
  'vzl-vp-sua': { thay: RoomEntryPatch };
  'vzl-vp-review-ready': object;
  'vzl-vp-review-result': { ok: boolean };
}
