// What several cards say about events, clips and rules.
import { formatRange, splitRange } from '../../../common/range.ts';
import { esc } from '../../shared/lib/dom.ts';

export { EVENT_LABELS, tenVideoLuat } from '../../shared/lib/rule-names.ts';

/** How the rule form asks for an event's value. */
export const VALUE_FIELD: Record<string, { label: string; input: 'text' | 'number' | 'range' | null }> = {
  gift: { label: 'Tên quà (để trống = bất kỳ quà nào)', input: 'text' },
  gift_range: { label: 'Khoảng giá trị quà (kim cương)', input: 'range' },
  follow: { label: '', input: null },
  share: { label: '', input: null },
  like: { label: 'Ngưỡng số like (vd 100)', input: 'number' },
  subscribe: { label: '', input: null },
};

/** The bounds of a range as texts for two fields; both empty when the value is no range. */
export const parseRangeValue = (value: unknown): { min: string; max: string } =>
  splitRange(value) ?? { min: '', max: '' };

/** "20-500", or "20-" without an upper limit. */
export const formatRangeValue = formatRange;

/** A range as markup for the rules table. */
export function describeRange(value: unknown): string {
  const range = splitRange(value);
  if (!range) return esc(value || '—');
  const diamond = '<i class="diamond"></i>';
  return range.max ? `${range.min} – ${range.max} ${diamond}` : `từ ${range.min} ${diamond} trở lên`;
}
