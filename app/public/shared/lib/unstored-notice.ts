import { UNSTORED_MARK } from '../../../common/unstored-mark.ts';
import { thongBao } from './layers/toast.ts';

const NOTICE =
  'Ổ đĩa đã đầy: thay đổi đang có hiệu lực nhưng chưa lưu được. Hãy giải phóng dung lượng, ứng dụng sẽ tự lưu lại.';

/** A dragged slider saves many times, and so do several scripts of one page. */
const isShown = (): boolean =>
  document.getElementById('kho-thong-bao')?.textContent?.includes(NOTICE) ?? false;

export function noticeUnstored({ headers }: Response): void {
  if (headers.has(UNSTORED_MARK) && !isShown()) thongBao(NOTICE, 'loi');
}
