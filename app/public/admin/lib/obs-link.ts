import type { ObsState } from '../../../types/obs.ts';

/** The link's state with what only GET /api/obs tells. */
export interface ObsLink extends ObsState {
  /** The stored address, empty until it was read. */
  url: string;
  /** A password is stored; the page never sees it. */
  coMatKhau: boolean;
}

/** What the page knows of the OBS link. Events lack the last two fields, so they are merged in. */
export const obsTrangThai: ObsLink = {
  bat: false,
  noi: false,
  loi: null,
  canhHienTai: null,
  danhSach: [],
  url: '',
  coMatKhau: false,
};

/** Splits an address of obs-websocket; anything else gives OBS's own default. */
export function tachDiaChiObs(address: string | null | undefined): { host: string; cong: number } {
  const parts = /^wss?:\/\/(\[[^\]/]+\]|[^/:]+)(?::(\d+))?/i.exec(address ?? '');
  return { host: parts?.[1] ?? '127.0.0.1', cong: Number(parts?.[2]) || 4455 };
}
