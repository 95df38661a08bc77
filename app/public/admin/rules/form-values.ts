// What stands in the rule editor's fields, as the server takes it. What is a number is read here; all else
// the server judges.
import { clampVolume } from '../../../common/numbers.ts';
import type { TriggerRule } from '../../../types/rows.ts';
import { ChangedFields } from '../../shared/lib/changed-fields.ts';
import { notWhole, withoutMarks } from '../../shared/lib/counts.ts';
import { docGiay, docGiayAm } from '../../shared/lib/seconds.ts';
import { formatRangeValue, VALUE_FIELD } from '../lib/rule-texts.ts';
import { chosenAction, chosenChannel, fieldValue } from './fields.ts';
import { docNguoiChoi } from './player-fields.ts';
import { docCacFade, docDoanAm } from './sound-action.ts';

/** The body of a save. Left out, `enabled` stays as the rule has it. */
export type RuleEditorPayload = Omit<TriggerRule, 'id' | 'created_at' | 'last_triggered_at' | 'enabled'> & {
  enabled?: 1;
};

const countIn = (id: string): string => withoutMarks(fieldValue(id));

const COUNT_FIELDS = { number: ['rule-event-value'], range: ['rule-range-min', 'rule-range-max'], text: [] };
const SECONDS_FIELDS = { am_thanh: ['rule-am-tu', 'rule-am-den'], obs_canh: ['rule-obs-giay'], video: [] };

/** The sentence for the first shown field that should hold a number and holds something else; "" for none. */
export function numberRefusal(): string {
  const input = VALUE_FIELD[fieldValue('rule-event-type')]?.input ?? 'text';
  const count = COUNT_FIELDS[input].map(countIn).find(text => /\D/.test(text));
  if (count) return notWhole(count);
  const seconds = SECONDS_FIELDS[chosenAction()]
    .map(fieldValue)
    .find(text => text.trim() && docGiayAm(text) === null);
  return seconds ? `“${seconds}” không phải là số giây (vd 5,5 hoặc 0:05)` : '';
}

/** The value that the chosen event type asks for; null for a type without one. */
export function docGiaTri(): string | null {
  const input = VALUE_FIELD[fieldValue('rule-event-type')]?.input;
  if (input === 'range') return formatRangeValue(countIn('rule-range-min'), countIn('rule-range-max'));
  if (input === 'number') return countIn('rule-event-value') || null;
  return (input && fieldValue('rule-event-value')) || null;
}

const NO_SOUND = { sound_id: null, am_tu_ms: 0, am_den_ms: null };

export function docLuat(): RuleEditorPayload {
  const action = chosenAction();
  const [isScene, isVideo] = [action === 'obs_canh', action === 'video'];
  return {
    name: fieldValue('rule-name').trim(),
    event_type: fieldValue('rule-event-type'),
    event_value: docGiaTri(),
    hanh_dong: action,
    obs_canh: isScene ? fieldValue('rule-obs-canh') : null,
    obs_giay: isScene ? docGiay(fieldValue('rule-obs-giay')) : 0,
    ...(action === 'am_thanh' ? docDoanAm() : NO_SOUND),
    ...docCacFade(),
    video_id: isVideo ? Number(fieldValue('rule-video-id')) : null,
    channel_id: isVideo ? chosenChannel() : null,
    repeat_combo: fieldValue('rule-repeat-combo') === '1' ? 1 : 0,
    nguoi_choi: docNguoiChoi(),
    volume: clampVolume(fieldValue('rule-volume')),
    cooldown_seconds: 0,
  };
}

/** What means something only together is saved together. */
const GROUPS: (keyof RuleEditorPayload)[][] = [
  ['event_type', 'event_value'],
  ['hanh_dong', 'video_id'],
  ['hanh_dong', 'obs_canh', 'obs_giay'],
  ['hanh_dong', 'sound_id', 'am_tu_ms', 'am_den_ms'],
];

const opened = new ChangedFields<RuleEditorPayload>();

/** Once the editor shows a stored rule. Its sound may stand in a library that is still being read. */
export const rememberOpened = ({ sound_id }: TriggerRule): void => opened.agree({ ...docLuat(), sound_id });

/** What was changed since then; all else stays as other windows have saved it. */
export function changedFields(): Partial<RuleEditorPayload> {
  const form = docLuat();
  const changes = opened.in(form);
  const names = GROUPS.filter(group => group.some(name => name in changes)).flat();
  return { ...changes, ...Object.fromEntries(names.map(name => [name, form[name]])), cooldown_seconds: 0 };
}
