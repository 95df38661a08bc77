// What pages call a rule's event and its effect.
import type { EnabledRule, RuleTargets } from '../../../types/rows.ts';

/** A type without one shows as it is. */
export const EVENT_LABELS: Record<string, string> = {
  gift: 'Quà tặng',
  gift_range: 'Quà theo giá trị',
  follow: 'Follow',
  share: 'Chia sẻ',
  like: 'Đạt mốc Like',
  subscribe: 'Subscribe',
};

export const tenVideoLuat = (r: RuleTargets): string =>
  r.video_display_name?.trim() || r.video_original_name || '';

/** The sound, scene or clip; empty for a rule that has lost its clip. */
export function effectName(rule: EnabledRule): string {
  switch (rule.hanh_dong) {
    case 'am_thanh':
      return `🔊 ${rule.sound_display_name || rule.sound_original_name || '(chưa chọn file)'}`;
    case 'obs_canh':
      return `OBS → ${rule.obs_canh || '(chưa chọn cảnh)'}`;
    default:
      return tenVideoLuat(rule);
  }
}
