// A rule in words, for the rules table.
import type { ListedRule } from '../../../types/rows.ts';
import { effectName } from '../../shared/lib/rule-names.ts';
import { giayRaChu, moTaGiay } from '../../shared/lib/seconds.ts';

/** What the rule does, as plain text. */
export function moTaHanhDong(rule: ListedRule): string {
  switch (rule.hanh_dong) {
    case 'am_thanh':
      return effectName(rule) + segmentOf(rule);
    case 'obs_canh':
      return `${effectName(rule)} · ${moTaGiay(rule.obs_giay)}`;
    default:
      return effectName(rule);
  }
}

function segmentOf({ am_tu_ms, am_den_ms }: ListedRule): string {
  if (am_den_ms !== null) return ` · ${giayRaChu(am_tu_ms)}s → ${giayRaChu(am_den_ms)}s`;
  return am_tu_ms > 0 ? ` · từ ${giayRaChu(am_tu_ms)}s` : '';
}
