// One row of the gift log. Viewer, picture and name are drawn once; the rest only when it changes.

import type { GiftLogEntry } from '../../../types/live.ts';
import { el } from '../../shared/lib/dom.ts';
import { eventIcon } from '../../shared/lib/event-icon.ts';
import { UNPLAYABLE } from '../../shared/lib/media/unplayable.ts';
import { initialOf } from '../../shared/lib/picture.ts';
import { formatNumber, formatTime } from '../../shared/lib/vietnamese.ts';

const EVENT_NAMES: Record<string, string> = {
  gift: 'Quà',
  like: 'Like',
  follow: 'Follow',
  share: 'Chia sẻ',
  subscribe: 'Subscribe',
};

/** Colours by the row's worth in diamonds, the highest first. */
const TIERS = [
  [10_000, 'tier-3'],
  [1000, 'tier-2'],
  [100, 'tier-1'],
] as const;

export const nameOf = ({ giftName, type }: GiftLogEntry): string => giftName || EVENT_NAMES[type] || type;

export const tierOf = (value: number | null): string =>
  TIERS.find(([from]) => value !== null && value >= from)?.[1] ?? '';

/** A picture from TikTok, or the sign that stands for it when there is none or it does not load. */
function pictureOr(address: string | null, sign: string): Node | string {
  if (!address) return sign;
  const picture = el('img', { loading: 'lazy', referrerPolicy: 'no-referrer', alt: '' });
  picture.onerror = () => picture.replaceWith(sign);
  picture.src = address;
  return picture;
}

export class LogRow {
  readonly element: HTMLElement;
  private readonly gift: HTMLElement;
  private readonly count = el('span', { className: 'log-sl' });
  private readonly time = el('time', { className: 'log-gio' });
  private readonly remove: HTMLButtonElement;
  private signature = '';

  constructor({ id, type, user, avatar, giftImage }: GiftLogEntry, removeEntry: (id: number) => void) {
    const picture = pictureOr(type === 'gift' ? giftImage : null, eventIcon(type));
    this.gift = el('span', { className: 'log-qua' }, picture);
    this.remove = el('button', { type: 'button', className: 'log-xoa', onclick: () => removeEntry(id) }, '×');
    this.element = el(
      'li',
      {},
      el('span', { className: 'log-anh' }, pictureOr(avatar, initialOf(user))),
      el('span', { className: 'log-ten truncate', title: user }, user),
      this.gift,
      this.count,
      this.time,
      this.remove,
    );
  }

  paintRow(entry: GiftLogEntry, isLit: boolean, hasFailed: boolean): void {
    const { count, lastAt, value } = entry;
    const signature = [count, lastAt, value, isLit, hasFailed].join('|');
    if (signature === this.signature) return;
    this.signature = signature;
    this.element.className = `${tierOf(value)} ${isLit ? 'dang-phat' : ''}`;
    const times = count > 1 ? `×${count}` : '';
    this.count.textContent = times;
    this.time.textContent = hasFailed ? 'Không phát được' : formatTime(lastAt);
    this.time.title = hasFailed ? UNPLAYABLE : '';
    this.time.classList.toggle('error-text', hasFailed);
    const total = value === null ? '' : ` — tổng ${formatNumber(value)} kim cương`;
    this.gift.title = `${nameOf(entry)}${times && ` ${times}`}${total}`;
    this.remove.title = isLit ? 'Cắt hiệu ứng này và xoá dòng' : 'Xoá dòng này';
    this.remove.setAttribute('aria-label', this.remove.title);
  }
}
