// What the update window says at each stage.
import type { UpdateState } from '../../../types/desktop.ts';

/**
 * Not text to show: the window compares the badge with this value and draws a spinner in its
 * place.
 */
export const LOADER = 'loader';

/**
 * What the window draws for one stage. A button whose entry is absent is hidden. The action 'tai'
 * asks for the download, while 'dong' sends the same request as the secondary button.
 */
export interface StageLook {
  /** An emoji or the loader; without one the badge stays as it is. */
  badge?: string;
  title: string;
  subtitle: string;
  primary?: { label: string; action: 'tai' | 'dong' };
  secondary?: string;
}

/**
 * An unknown current version is worded as an older one, so the sentence stays whole.
 */
function offerLook({ phienBan, phienBanHienTai, kenh, nenTang }: UpdateState): StageLook {
  const how =
    nenTang === 'darwin'
      ? 'App tải bản mới ở nền, xong thì tự tắt và mở lại (đang live thì chờ live xong).'
      : 'Cập nhật mất khoảng một phút.';
  return {
    badge: '⬆️',
    title: `Có bản mới: Velmora ${phienBan}${kenh === 'ban-som' ? ' (bản sớm Partner)' : ''}`,
    subtitle: `Bạn đang dùng ${phienBanHienTai || 'bản cũ hơn'}. ${how}`,
    primary: { label: 'Cập nhật ngay', action: 'tai' },
    secondary: 'Để sau',
  };
}

export function lookOf(state: UpdateState): StageLook {
  switch (state.giaiDoan) {
    case 'co-ban-moi':
      return offerLook(state);
    case 'dang-tai':
      return {
        badge: LOADER,
        title: `Đang tải Velmora ${state.phienBan}`,
        subtitle: 'Cứ dùng app bình thường. Tải xong app sẽ tự khởi động lại.',
        secondary: 'Ẩn cửa sổ',
      };
    case 'xong':
      return { badge: '✅', title: 'Đã tải xong', subtitle: 'App đang khởi động lại để cài bản mới…' };
    case 'moi-nhat':
      return {
        badge: '👍',
        title: 'Bạn đang dùng bản mới nhất',
        subtitle: `Velmora ${state.phienBanHienTai ?? ''}`,
        primary: { label: 'Đóng', action: 'dong' },
      };
    // Retrying is offered just when a version is known. Spreading an empty or undefined phienBan
    // adds no key, so the primary button then stays hidden.
    case 'loi':
      return {
        badge: '⚠️',
        title: 'Không cập nhật được',
        subtitle: 'Chưa kết nối được tới máy chủ phát hành.',
        ...(state.phienBan && { primary: { label: 'Thử lại', action: 'tai' } }),
        secondary: 'Đóng',
      };
    default:
      // Checked at compile time: a stage added to the type without its own case above stops this
      // line from compiling.
      state.giaiDoan satisfies 'im';
      return { title: 'Đang kiểm tra bản cập nhật…', subtitle: '', secondary: 'Đóng' };
  }
}

/**
 * Counts 1024 × 1024 bytes to the megabyte and writes a decimal comma: 1572864 becomes "1,5 MB".
 */
const size = (bytes: number): string => `${(bytes / 1024 / 1024).toFixed(1).replace('.', ',')} MB`;

/** No width: the bar waits for its first figures. */
export function progressOf({ giaiDoan, phanTram, daTai, tong, tocDo }: UpdateState) {
  // Tested first, so a finished download shows a full bar whatever the counters say.
  if (giaiDoan === 'xong') return { width: '100%', amount: '100%', speed: '' };
  const speed = tocDo > 0 ? `${size(tocDo)}/giây` : '';
  // Written as a negation so that an undefined or NaN total also lands here, not just zero, and
  // never reaches the figures below.
  if (!(tong > 0)) return { width: '', amount: 'Đang chuẩn bị tải…', speed };
  // The bar is kept between 2 and 100 percent so that a start is visible. The text keeps the real
  // figure: at 0.4 the bar is 2% wide and the amount reads 0%.
  const width = `${Math.min(100, Math.max(2, phanTram))}%`;
  return { width, amount: `${Math.round(phanTram)}% · ${size(daTai)} / ${size(tong)}`, speed };
}
