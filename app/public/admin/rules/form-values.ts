// What stands in the rule editor's fields, as the server takes it. The server alone judges it.
import { clampVolume } from '../../../common/numbers.ts';
import type { TriggerRule } from '../../../types/rows.ts';
import { docGiay } from '../../shared/lib/seconds.ts';
import { formatRangeValue, VALUE_FIELD } from '../lib/rule-texts.ts';
import { chosenAction, chosenChannel, fieldValue } from './fields.ts';
import { docNguoiChoi } from './player-fields.ts';
import { docCacFade, docDoanAm } from './sound-action.ts';

/** The body of a save. Left out, `enabled` stays as the rule has it. */
export type RuleEditorPayload = Omit<TriggerRule, 'id' | 'created_at' | 'last_triggered_at' | 'enabled'> & {
  enabled?: 1;
};

/** The value that the chosen event type asks for; null for a type without one. */
export function docGiaTri(): string | null {
  const input = VALUE_FIELD[fieldValue('rule-event-type')]?.input;
  if (input === 'range') return formatRangeValue(fieldValue('rule-range-min'), fieldValue('rule-range-max'));
  return (input && fieldValue('rule-event-value')) || null;
}

const NO_SOUND = { sound_id: null, am_tu_ms: 0, am_den_ms: null };

export function docLuat(): RuleEditorPayload {
  const action = chosenAction();
  const isScene = action === 'obs_canh';
  return {
    name: fieldValue('rule-name').trim(),
    event_type: fieldValue('rule-event-type'),
    event_value: docGiaTri(),
    hanh_dong: action,
    obs_canh: isScene ? fieldValue('rule-obs-canh') : null,
    obs_giay: isScene ? docGiay(fieldValue('rule-obs-giay')) : 0,
    ...(action === 'am_thanh' ? docDoanAm() : NO_SOUND),
    ...docCacFade(),
    video_id: Number(fieldValue('rule-video-id')),
    channel_id: chosenChannel(),
    repeat_combo: fieldValue('rule-repeat-combo') === '1' ? 1 : 0,
    nguoi_choi: docNguoiChoi(),
    volume: clampVolume(fieldValue('rule-volume')),
    cooldown_seconds: 0,
  };
}
