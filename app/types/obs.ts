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
