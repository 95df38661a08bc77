import type { ReaderStatus, TikTokAccountState } from '../../../types/live.ts';
import { statusLineText } from '../../shared/lib/reader-status.ts';

/** Two lines over the connect box: how the reading goes, and with which TikTok account. */
export class ConnectionTooltip {
  private readonly box: HTMLElement;
  /** What a page in a foreign window must add to be understood. */
  private readonly lead: string;
  private ttCuoi: ReaderStatus | null = null;
  private tenTaiKhoan: string | null = null;

  constructor(box: HTMLElement, appMode: boolean) {
    this.box = box;
    this.lead = appMode ? '' : 'Trạng thái đọc dữ liệu buổi LIVE. ';
    this.draw();
  }

  readonly hear = (status: ReaderStatus): void => {
    this.ttCuoi = status;
    this.draw();
  };

  readonly ghiNhoTaiKhoan = ({ loggedIn, username }: TikTokAccountState): void => {
    this.tenTaiKhoan = loggedIn ? username || 'đã đăng nhập' : null;
    this.draw();
  };

  private draw(): void {
    const account = this.tenTaiKhoan
      ? `Đang mượn tài khoản @${this.tenTaiKhoan} để đọc.`
      : 'Chưa đăng nhập TikTok — vào trang Phát Video Tự Động.';
    this.box.title = `${statusLineText(this.ttCuoi ?? {})}\n${this.lead}${account}`;
  }
}
