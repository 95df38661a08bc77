/*
 * Draws one notice at a time: show fills in the sender, gift, count and rank, reveals the bar and
 * runs its countdown strip for the given time. The countdown does not hide the bar; that takes a
 * call of hide.
 */
import { byId } from '../../../shared/lib/dom.ts';
import { setImage } from '../../../shared/lib/picture.ts';
import { formatNumber } from '../../../shared/lib/vietnamese.ts';
import { datAnh } from './faces.ts';
import type { Notice, NoticeView } from './notice-queue.ts';

const SAMPLE: Notice = {
  nguoi: 'Fan Morvantine',
  ten: 'Hoa hồng',
  soLuong: 5,
  avatar: null,
  anh: null,
  hang: 1,
};

/** Characters beyond which the gift's line is set smaller, in two rows. */
const LONG_LINE = 24;

export class NoticeBar implements NoticeView {
  readonly element = byId('hu-thong-bao');
  private countdown: Animation | undefined;

  constructor(editing: boolean) {
    // Fills in the sample without adding the 'hien' class that show uses.
    if (editing) this.tbVe(SAMPLE);
  }

  show(notice: Notice, durationMs: number, isRepeat: boolean): void {
    this.tbVe(notice);
    this.element.classList.add('hien');
    if (isRepeat) byId('hu-tb-so').animate({ transform: ['scale(1)', 'scale(1.35)', 'scale(1)'] }, 450);
    // A new notice restarts the strip, and the old animation must not go on beside it.
    this.countdown?.cancel();
    this.countdown = this.element
      .querySelector('.hu-tb-vach')!
      .animate({ transform: ['scaleX(1)', 'scaleX(0)'] }, durationMs);
  }

  hide(): void {
    // The text stays in place, so the bar does not go blank as it leaves.
    this.element.classList.remove('hien');
  }

  private tbVe({ nguoi, avatar, ten, anh, soLuong, hang }: Notice): void {
    const name = nguoi || 'Ai đó';
    // Ranks 1 to 3 are shown; 4, 0 or a missing rank gives an empty text.
    const rank = hang && hang <= 3 ? String(hang) : '';
    const frame = byId('hu-tb-ava-khung');
    frame.dataset['hang'] = rank;
    datAnh(frame, avatar, name);
    byId('hu-tb-hang').textContent = rank;
    byId('hu-tb-ten').textContent = name;
    setImage(byId<HTMLImageElement>('hu-tb-anh'), anh);
    byId('hu-tb-qua').textContent = ten || 'quà';
    this.element.classList.toggle('dai', ten.length > LONG_LINE);
    // A count of 0 or none is shown as ×1.
    byId('hu-tb-so').textContent = `×${formatNumber(soLuong || 1)}`;
  }
}
