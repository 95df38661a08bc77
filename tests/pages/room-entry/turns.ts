/*
 * Builds complete turns for the room-entry tests from a name, with plain defaults that the given
 * fields override.
 */
import type { LevelUpPayload, RoomEntryPayload } from '../../../app/types/room-entry.ts';

export const LONG_NAME = 'Nguyễn Thị Phương Thảo Hường Yêu Đời Mãi Mãi 🌸🌸';

const turn = { id: 'v1', luat: 'Luật', avatar: null, video: null };

export const entry = (nguoi: string, fields: Partial<RoomEntryPayload> = {}): RoomEntryPayload => ({
  ...turn,
  nguoi,
  uuTien: 1000,
  loiChao: 'Vừa vào phòng',
  khung: '15_canh_hong',
  khungTop: 0,
  kieuTop: null,
  capTang: 0,
  capTimDoi: 0,
  xu: null,
  hangTop: 0,
  timDoi: null,
  hoVe: null,
  superFan: null,
  ...fields,
});

/**
 * The priority starts at a million, far above the 1000 of a plain entry. For capMoi 5 it is
 * 1,000,005 with capCu 4; giaNhap is true only for level 1.
 */
export const levelUp = (
  nguoi: string,
  capMoi: number,
  fields: Partial<LevelUpPayload> = {},
): LevelUpPayload => ({
  ...turn,
  nguoi,
  loai: 'len-cap',
  uuTien: 1_000_000 + capMoi,
  capCu: capMoi - 1,
  capMoi,
  bac: 1,
  diemTimDoi: null,
  tenDoi: 'Tim Đội',
  amThanh: true,
  chuPhong: null,
  giaNhap: capMoi === 1,
  avatarChuPhong: null,
  tenChuPhong: '',
  ...fields,
});
