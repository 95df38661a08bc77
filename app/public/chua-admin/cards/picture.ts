// The streamer's picture on the temple.
import type { PictureSource, TempleAdminState } from '../../../types/temple.ts';
import { byId } from '../../shared/lib/dom.ts';
import { showPicture } from '../../shared/lib/picture.ts';
import { choiceRow, field, noticeFailure, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { squarePicture } from '../../shared/lib/square-picture.ts';
import type { TempleState } from '../frame/temple-state.ts';

/**
 * Lets the streamer choose which picture stands on the temple: none, the automatic one or one of
 * their own. Pressing a source saves it straight away, except that an own picture may first need a
 * file; then picture and source are saved together. The marked choice, the preview and the caption
 * follow the temple's state.
 */
const LONGEST_PICTURE = 240_000;

function captionOf({ anhNguon, coAnhRieng, anh }: TempleAdminState): string {
  if (anhNguon === 'tat') return 'Không gắn ảnh lên chùa.';
  if (anhNguon === 'rieng')
    return coAnhRieng
      ? 'Đang dùng ảnh riêng. Bấm "Ảnh riêng" lần nữa để chọn ảnh khác.'
      : 'Chưa có ảnh riêng — chọn ảnh.';
  return anh
    ? 'Đang dùng ảnh đại diện trang Donate (không có thì ảnh TikTok lúc kết nối live).'
    : 'Chưa có ảnh: đặt ảnh đại diện ở Trang Donate hoặc kết nối live TikTok một lần — hoặc chọn "Ảnh riêng".';
}

async function upload(temple: TempleState, file: File): Promise<void> {
  const anhRieng = await squarePicture(file, LONGEST_PICTURE, 'Ảnh quá lớn, hãy chọn ảnh khác.');
  await temple.save({ anhRieng, anhNguon: 'rieng' }, 'Đã gắn ảnh riêng lên chùa.');
}

export function startPicture(temple: TempleState): void {
  const chooser = field('anh-tep');
  chooser.onchange = () => {
    const file = chooser.files?.[0];
    // The file is already in hand; emptying the chooser lets the same file be picked again and
    // still raise a change.
    chooser.value = '';
    if (file) upload(temple, file).catch(noticeFailure);
  };
  const mark = choiceRow('anh-nguon', source => {
    const { anhNguon = 'tu-dong', coAnhRieng = false } = temple.state ?? {};
    // Pressing 'rieng' while it is in use asks for another picture. With one stored and another
    // source in use, the press just switches back to it.
    const needsFile = source === 'rieng' && (anhNguon === 'rieng' || !coAnhRieng);
    if (!needsFile) return void temple.save({ anhNguon: source as PictureSource });
    // Puts the mark back on the saved source, since the file dialog may be cancelled.
    mark(anhNguon);
    chooser.click();
  });
  temple.onState(state => {
    mark(state.anhNguon);
    showPicture(byId('anh-xem'), state.anh, { fallback: '🏯' });
    setTextOf('anh-chu', captionOf(state));
  });
}
