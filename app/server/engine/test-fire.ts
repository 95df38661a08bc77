// A test fire: an event as if it came from the room, so that effects can be tried before a show. Its `thu`
// mark keeps it out of everything that counts real viewers.
import { messageOf } from '../../common/message-of.ts';
import { clampVolume, clampWhole, readNumber } from '../../common/numbers.ts';
import type { LiveEvent, TestFireRequest } from '../../types/live.ts';
import type { ListedRule } from '../../types/rows.ts';
import { UserError } from '../core/http.ts';
import { chuyenCanh } from '../obs/index.ts';
import { triggerRules, videos } from '../store/index.ts';
import { MAX_COMBO_REPEAT } from './matching.ts';
import type { TriggerEngine } from './trigger-engine.ts';

/** What was posted: the known fields, of any type. */
type Request = { [Field in keyof TestFireRequest]?: unknown };

const MOST_UNITS = 9999;

export function testEvent(request: Request): LiveEvent {
  const { event_type, event_value, gift_id } = request;
  const type = event_type ? String(event_type) : 'test';
  const repeatCount = clampWhole(request.repeat_count, 1, MOST_UNITS, 1);
  return {
    type,
    value: typeof event_value === 'number' ? event_value : event_value ? String(event_value) : null,
    user: 'Test',
    meta: {
      repeatCount,
      ...(gift_id && gift_id !== '0' ? { giftId: String(gift_id) } : {}),
      thu: true,
      ...(type === 'gift' && repeatCount > 1 ? { chuoi: `thu|${Date.now()}` } : {}),
    },
  };
}

function playClip(engine: TriggerEngine, event: LiveEvent, request: Request): void {
  const video = videos.get(readNumber(request.video_id));
  if (!video) throw new UserError(400, 'video_id không hợp lệ');
  engine.enqueueDefault({
    ruleId: null,
    manual: true,
    eventId: event.eventId ?? null,
    videoUrl: `/uploads/${video.filename}`,
    videoName: video.display_name || video.original_name,
    eventType: event.type,
    eventValue: event.value,
    user: event.user,
    channelId: readNumber(request.channel_id) || null,
    volume: clampVolume(request.volume ?? 100),
  });
}

function playSound(engine: TriggerEngine, rule: ListedRule): void {
  const result = engine.phatAmThanhLuat(rule, true);
  if ('error' in result) throw new UserError(400, result.error || 'Luật chưa có file âm thanh');
}

async function switchScene(request: Request, lan: number): Promise<void> {
  const seconds = readNumber(request.obs_giay) || 0;
  await chuyenCanh(String(request.obs_canh), seconds, { lan, tran: MAX_COMBO_REPEAT }).catch(error => {
    throw new UserError(400, messageOf(error));
  });
}

/** Exactly one action: a clip, a rule's sound, a scene, or whatever the rules make of the event. */
export async function runTestAction(
  engine: TriggerEngine,
  event: LiveEvent,
  request: Request,
): Promise<void> {
  if (request.video_id) return playClip(engine, event, request);
  const ruleId = readNumber(request.rule_id);
  // The list, since only its rows carry the sound's file.
  const rule = ruleId ? triggerRules.list().find(({ id }) => id === ruleId) : undefined;
  if (rule?.hanh_dong === 'am_thanh') return playSound(engine, rule);
  if (request.obs_canh) await switchScene(request, rule?.repeat_combo ? (event.meta.repeatCount ?? 1) : 1);
  else engine.handleEvent(event, { force: true });
}
