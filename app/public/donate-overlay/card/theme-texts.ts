// The card's texts that depend on the theme, by the id of their element.
import { mucCua } from '../../../common/donations/merit.ts';
import type { DonationItem, DonationType } from '../../../types/donations.ts';
import { formatDong } from '../../shared/lib/vietnamese.ts';
import type { Look } from '../play/look.ts';
import { soTienCua } from '../play/playback.ts';

const NAMES: Record<DonationType, string> = {
  thanks: 'Lời cảm ơn',
  voice: 'Giọng nói yêu thương',
  mystery: 'Hộp quà bí mật',
  duck: 'Đường đua vịt',
  dice: 'Xúc xắc may mắn',
  wheel: 'Vòng quay bất ngờ',
  quiz: 'Đố vui cùng idol',
  claw: 'Gắp thú yêu thương',
};

/**
 * The temple theme renames only these three types; the spread comes first so that they win and the
 * other five keep their usual names.
 */
const NAMES_CHUA = { ...NAMES, thanks: 'Thư cầu an', voice: 'Tụng lời nhắn', quiz: 'Vấn đáp thiền' };

/**
 * The tier number from mucCua picks a row here and in merit.muc alike, so the order counts and
 * each tier needs its row. The seven rows cover tiers 0 to 6; a higher number would throw where
 * the row is taken apart.
 */
const CAU_VUI = [
  ['🪵', 'Mõ vừa kêu "cốc" một tiếng'],
  ['🪷', 'Kiếp sau đẹp hơn kiếp này một xíu'],
  ['🙏', 'Nghiệp tan bớt ba tầng, crush sắp rep'],
  ['✨', 'Thiện tai, thiện tai!'],
  ['🌟', 'Tên được khắc lên bia công đức'],
  ['🏯', 'Phước lành lan tới tận ba đời'],
  ['☸️', 'Tây Phương mở làn ưu tiên, khỏi xếp hàng'],
] as const;

export function loiBo(item: DonationItem, { laChua, merit }: Pick<Look, 'laChua' | 'merit'>) {
  // The larger of amount and paidAmount, or 0 if neither is a number; the tier and the sum shown
  // both rest on it.
  const amount = soTienCua(item);
  const tier = mucCua(merit, amount);
  const [icon, line] = CAU_VUI[tier]!;
  const { ten } = merit.muc[tier]!;
  // Off the temple theme, without a title or with one of spaces only, this is falsy and the
  // caption becomes an empty text.
  const title = laChua && item.chucVu?.trim();
  // The row's icon goes before the tier's name only if that name has no pictograph of its own, so
  // that two never stand side by side.
  return {
    'donor-caption': laChua ? 'vừa cúng dường hòm công đức 🙏' : 'vừa gửi một chút yêu thương',
    'donor-chuc-vu': title ? `🏅 ${title}` : '',
    'effect-label': (laChua ? NAMES_CHUA : NAMES)[item.type] ?? 'Donate yêu thương',
    'cd-so': `+${formatDong(amount)}`,
    'cd-ten': /\p{Extended_Pictographic}/u.test(ten) ? ten : `${icon} ${ten}`,
    'cd-cau': line,
  };
}
