/*
 * Puts a donor's name, amount and message into one spoken Vietnamese text, in a plain or a temple
 * wording, once runs of asterisks and spare spaces are out of the donor's words.
 */
import { PLAIN_TITLE } from '../../../common/donations/merit.ts';
import type { DonationItem } from '../../../types/donations.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { soTienCua } from '../play/playback.ts';

/** The cloud masks blocked words with asterisks. */
const speakable = (text: string | null) =>
  (text ?? '')
    .replace(/\*{2,}/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

/** What the browser's own voice reads when the cloud's recording cannot be had. */
export function loiTrinhDuyet(item: DonationItem, laChua: boolean): string {
  const amount = `${formatNumber(soTienCua(item))} đồng`;
  const name = speakable(item.donorName) || 'Ẩn danh';
  // Closes the message with a full stop unless it already ends in a closing mark: "Chào idol"
  // becomes "Chào idol." An empty message matches nothing and stays empty, which selects the
  // endings without a message below.
  const message = speakable(item.message).replace(/[^.!?…]$/u, '$&.');
  if (!laChua)
    return `${name} vừa ủng hộ ${amount}${message ? `, với lời nhắn: ${message}` : '. Cảm ơn bạn đã đồng hành!'}`;
  const title = speakable(item.chucVu);
  // The title is spoken only if something is left after cleaning and it differs from the plain
  // one.
  const lead = `Thí chủ ${name}${title && title !== PLAIN_TITLE ? `, ${title} của chùa,` : ''}`;
  const ending = message ? `, kèm lời nguyện: ${message}` : '. Công đức vô lượng, thiện tai thiện tai!';
  return `${lead} vừa cúng dường ${amount}${ending}`;
}
