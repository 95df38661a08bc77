// A rule in words, for the rules table.
import type { ListedRule } from '../../../types/rows.ts';
import { giayRaChu, moTaGiay } from '../../shared/lib/seconds.ts';
import { tenVideoLuat } from '../lib/rule-texts.ts';

/** What the rule does, as plain text. */
export function moTaHanhDong(rule: ListedRule): string {
  switch (rule.hanh_dong) {
    case 'am_thanh':
      return `🔊 ${rule.sound_display_name || rule.sound_original_name || '(chưa chọn file)'}${segmentOf(rule)}`;
    case 'obs_canh':
      return `OBS → ${rule.obs_canh || '(chưa chọn cảnh)'} · ${moTaGiay(rule.obs_giay)}`;
    default:
      return tenVideoLuat(rule);
  }
}

function segmentOf({ am_tu_ms, am_den_ms }: ListedRule): string {
  if (am_den_ms !== null) return ` · ${giayRaChu(am_tu_ms)}s → ${giayRaChu(am_den_ms)}s`;
  return am_tu_ms > 0 ? ` · từ ${giayRaChu(am_tu_ms)}s` : '';
}
