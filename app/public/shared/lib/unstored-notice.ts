import { UNSTORED_MARK } from '../../../common/unstored-mark.ts';
import { thongBao } from './layers/toast.ts';

const NOTICE =
  'Ổ đĩa đã đầy: thay đổi đang có hiệu lực nhưng chưa lưu được. Hãy giải phóng dung lượng, ứng dụng sẽ tự lưu lại.';
/** A dragged slider saves many times. */
const EVERY_MS = 10_000;

let noticedAt = Number.NEGATIVE_INFINITY;

export function noticeUnstored({ headers }: Response): void {
  if (!headers.has(UNSTORED_MARK) || performance.now() - noticedAt < EVERY_MS) return;
  noticedAt = performance.now();
  thongBao(NOTICE, 'loi');
}
