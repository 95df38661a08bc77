export interface ObsState {
  /** The link is switched on. */
  bat: boolean;
  /** The handshake with OBS is complete. */
  noi: boolean;
  loi: string | null;
  canhHienTai: string | null;
  /** Scene names in the order of OBS's scene panel. */
  danhSach: string[];
}

/** What "Chèn vào OBS" did. */
export interface InsertedSource {
  canh: string;
  ten: string;
  /** The source's own size … */
  rong: number;
  cao: number;
  /** … and that of the canvas which it covers. */
  manRong: number;
  manCao: number;
  /** A source of that name was there already. */
  capNhat: boolean;
}

export interface InsertFailure {
  error: string;
  /** The user must set OBS up first. */
  canCaiDat: boolean;
  coMatKhau: boolean;
}
