// The player filter of the rule editor: who in the room may fire the rule.
import { tachId, USER_PREFIX } from '../../../common/player-filter.ts';
import { byId } from '../../shared/lib/dom.ts';
import { fieldValue } from './fields.ts';

const HINTS: Record<string, string> = {
  '': 'Ai cũng kích hoạt được luật này.',
  user: 'Chỉ các @ID này kích hoạt được luật (không phân biệt hoa thường). Nút Test luôn chạy.',
  'tim-doi': 'Chỉ người có huy hiệu tim đội (cấp 1 trở lên). Nút Test luôn chạy.',
  'super-fan': 'Chỉ Super Fan của kênh. Nút Test luôn chạy.',
};
const LIKE_HINT = 'Luật thả tim tính theo tổng tim của CẢ PHÒNG nên không lọc theo người chơi.';

const select = () => byId<HTMLSelectElement>('rule-nguoi-choi');
const idBox = () => byId<HTMLTextAreaElement>('rule-nguoi-choi-id');

/** "@a" and "@b" for the stored "user:a,b"; none for any other filter. */
export function danhSachNguoiChoi(filter: string): string[] {
  if (!filter.startsWith(USER_PREFIX)) return [];
  return tachId(filter.slice(USER_PREFIX.length)).map(id => `@${id}`);
}

/** Shows a stored filter; one that nobody knows counts as none. */
export function datNguoiChoi(filter: string | null | undefined): void {
  const stored = filter ?? '';
  const kind = stored.startsWith(USER_PREFIX) ? 'user' : stored;
  select().value = kind in HINTS ? kind : '';
  idBox().value = danhSachNguoiChoi(stored).join(', ');
  capNhatNguoiChoiUI();
}

/** The filter as a rule stores it. */
export const docNguoiChoi = (): string =>
  select().value === 'user' ? USER_PREFIX + tachId(idBox().value).join(',') : select().value;

export function capNhatNguoiChoiUI(): void {
  const filter = select().value;
  const isIgnored = filter !== '' && fieldValue('rule-event-type') === 'like';
  idBox().hidden = filter !== 'user';
  byId('rule-nguoi-choi-goi-y').textContent = isIgnored ? LIKE_HINT : (HINTS[filter] ?? '');
}
