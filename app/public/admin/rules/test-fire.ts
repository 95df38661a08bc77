// Test fires of a rule. They name the rule's own clip, scene or sound: a bare event could fall to another rule.
import type { TestFireRequest } from '../../../types/live.ts';
import type { ListedRule, RuleAction } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { notePress } from '../../shared/lib/media/unreadable-sound.ts';
import { chosenAction } from './fields.ts';
import { docLuat, numberRefusal } from './form-values.ts';
import { xemLuat } from './preview.ts';

/** The preview must be there before the clip is. */
async function fire(action: RuleAction, channelId: number | null, body: TestFireRequest): Promise<void> {
  await xemLuat(action, channelId);
  const fallback = 'Không bắn thử được. Xem lại kết nối tới app.';
  const reply = await callApi('/api/connection/test', { body, fallback });
  if (!reply.ok) thongBao(reply.error, 'loi');
}

const eventValue = (type: string, value: string | null) => (type === 'like' ? Number(value) : value);

/** Works on switched-off rules too. */
export function banThuLuat(rule: ListedRule): Promise<void> {
  const { event_type, event_value, video_id, channel_id, volume, hanh_dong, obs_canh, obs_giay } = rule;
  if (hanh_dong === 'am_thanh')
    notePress(-rule.id, rule.sound_display_name || rule.sound_original_name || '');
  return fire(hanh_dong, channel_id, {
    event_type,
    event_value: eventValue(event_type, event_value),
    video_id,
    channel_id,
    volume,
    obs_canh: hanh_dong === 'obs_canh' ? obs_canh : null,
    obs_giay,
    rule_id: hanh_dong === 'am_thanh' ? rule.id : null,
  });
}

/** Fires the rule in the editor with its present values. A sound is heard in this window instead. */
export async function banThuForm(): Promise<void> {
  const refusal = numberRefusal();
  if (refusal) return thongBao(refusal, 'loi');
  const action = chosenAction();
  if (action === 'am_thanh') return byId('rule-am-nghe').click();
  const { event_type, event_value, channel_id, volume, obs_canh, obs_giay, video_id } = docLuat();
  const body = { event_type, event_value: eventValue(event_type, event_value), channel_id, volume };
  if (action === 'obs_canh') {
    if (!obs_canh) return thongBao('Chưa chọn cảnh OBS', 'loi');
    return fire(action, channel_id, { ...body, obs_canh, obs_giay });
  }
  if (!video_id) return thongBao('Chưa chọn video để phát', 'loi');
  return fire(action, channel_id, { ...body, video_id });
}
