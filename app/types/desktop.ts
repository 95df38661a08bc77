// What the desktop shell, the server and the pages know of each other.

export interface ServerInfo {
  host: string;
  port: number;
  /** Every window of the app loads this. */
  localUrl: string;
  /** The base of the addresses that the user copies into OBS. */
  publicUrl: string;
}

/** Nothing to say, on offer, downloading, downloaded, nothing newer, failed. */
export type UpdateStage = 'im' | 'co-ban-moi' | 'dang-tai' | 'xong' | 'moi-nhat' | 'loi';

/** The official feed, or the partners' early builds. */
export type UpdateFeed = 'chinh-thuc' | 'ban-som';

export interface UpdateState {
  giaiDoan: UpdateStage;
  /** The version on offer or being downloaded. */
  phienBan: string | null;
  phienBanHienTai: string | null;
  /** The release notes, as plain text. */
  ghiChu: string;
  phanTram: number;
  /** Bytes so far, bytes in all (0 while unknown) and bytes per second. */
  daTai: number;
  tong: number;
  tocDo: number;
  loi: string | null;
  /** The operating system, as Node.js names it. */
  nenTang: string;
  /** Absent before the first check. */
  kenh?: UpdateFeed;
}

export interface UpdateReply extends UpdateState {
  phienBanApp: string;
}
