// What the rule editor may save. Each check answers with the sentence that the user reads, or nothing.
import type { Fields } from '../../common/fields.ts';
import { GIAY_OBS_TOI_DA, readId, readNumber } from '../../common/numbers.ts';
import { loiNguoiChoi } from '../../common/player-filter.ts';
import { parseRange } from '../../common/range.ts';
import type { RuleAction } from '../../types/rows.ts';
import { HANH_DONG, overlayChannels, sounds, triggerRules, videos } from '../store/index.ts';

const EVENT_TYPES = ['gift', 'gift_range', 'follow', 'share', 'like', 'subscribe'];
const TEN_TOI_DA = 60;

/**
 * Any falsy value lets the body pass, so a check can be written as `isBad && sentence` without
 * turning the result into null first.
 */
type Refusal = string | false | null | undefined;
type Check = (body: Fields, ownId: number | null) => Refusal;

/**
 * Both ends are included. NaN fails both comparisons, so a value that reads as no number counts as
 * out of range.
 */
const isWithin = (value: unknown, min: number, max: number): boolean => {
  const number = readNumber(value);
  return number >= min && number <= max;
};

/** Letter case is folded here and not in SQL, which knows only ASCII: "Đèn" and "đèn" are one name. */
function tenBiTrung(name: string, boQuaId: number | null): boolean {
  const wanted = name.trim().toLowerCase();
  // Several rules may go without a name: a blank one never counts as taken.
  if (wanted === '') return false;
  // The rule being edited skips its own row, or saving it under its unchanged name would be
  // refused. For a new rule `boQuaId` is null, which equals no row's id, so every rule is
  // compared.
  return triggerRules.list().some(rule => rule.id !== boQuaId && rule.name?.trim().toLowerCase() === wanted);
}

function checkName({ name }: Fields, ownId: number | null): Refusal {
  const text = String(name ?? '').trim();
  // The length is taken after trimming and in UTF-16 units, so an emoji may use up two or more of
  // the 60.
  if (text.length > TEN_TOI_DA) return `Tên hiệu ứng dài quá ${TEN_TOI_DA} ký tự`;
  return tenBiTrung(text, ownId) && 'Tên hiệu ứng này đã dùng cho luật khác. Đặt tên khác đi.';
}

function checkScene({ obs_canh, obs_giay }: Fields): Refusal {
  if (!String(obs_canh ?? '').trim()) return 'Chưa chọn cảnh OBS để chuyển sang';
  // A missing duration counts as 0, which is within the range.
  const isInRange = isWithin(obs_giay ?? 0, 0, GIAY_OBS_TOI_DA);
  return !isInRange && `Thời lượng phải từ 0 đến ${GIAY_OBS_TOI_DA} giây`;
}

function checkSound({ sound_id, am_tu_ms, am_den_ms }: Fields): Refusal {
  if (!sounds.get(readId(sound_id))) return 'Chưa chọn file âm thanh trong thư viện';
  const start = readNumber(am_tu_ms ?? 0);
  if (!(Number.isFinite(start) && start >= 0)) return 'Điểm bắt đầu phát không hợp lệ';
  const end = readNumber(am_den_ms ?? '');
  // Whether the end is open is judged by the posted value itself and not by what `readNumber`
  // makes of an empty one.
  const isOpen = am_den_ms === undefined || am_den_ms === null || am_den_ms === '';
  // A cut of no length is refused: with a start of 2000, an end of 2000 fails and 2001 passes.
  const isAfterStart = Number.isFinite(end) && end > start;
  return !isOpen && !isAfterStart && 'Điểm kết thúc phải sau điểm bắt đầu (để trống = phát tới hết file)';
}

/**
 * Keyed by `RuleAction`, so a new action does not compile until it has a check here.
 */
const ACTION_CHECKS: Record<RuleAction, Check> = {
  video: ({ video_id }) => !videos.get(readId(video_id)) && 'video_id không hợp lệ',
  obs_canh: checkScene,
  am_thanh: checkSound,
};

function checkAction(body: Fields, ownId: number | null): Refusal {
  const wanted = body['hanh_dong'] ?? 'video';
  // The posted value is looked up among the known actions before it serves as a key, so an
  // arbitrary word never reaches the table.
  const action = HANH_DONG.find(known => known === wanted);
  return action ? ACTION_CHECKS[action](body, ownId) : 'Hành động không hợp lệ';
}

/**
 * Only `like` and `gift_range` have their value checked here; for the other event types it passes
 * unread.
 */
function checkValue({ event_type, event_value }: Fields): Refusal {
  if (event_type === 'like') return !readId(event_value) && 'Cần nhập ngưỡng số like (số nguyên dương)';
  const isBadRange = event_type === 'gift_range' && !parseRange(event_value);
  return isBadRange && 'Khoảng giá trị không hợp lệ — điểm cuối phải lớn hơn hoặc bằng điểm đầu';
}

function checkChannel({ channel_id }: Fields): Refusal {
  // No channel is a valid choice; only a channel that is named must exist and be of the effect
  // kind.
  if (channel_id === undefined || channel_id === null) return null;
  const channel = overlayChannels.get(readId(channel_id));
  if (!channel) return 'Overlay không hợp lệ';
  return channel.kind !== 'effect' && 'Luật tự động phải phát trên overlay hiệu ứng';
}

/**
 * The order decides which sentence the user gets when several fields are wrong: a bad event type
 * is reported before a name that is taken.
 */
const CHECKS: Check[] = [
  ({ event_type }) => !EVENT_TYPES.some(type => type === event_type) && 'event_type không hợp lệ',
  checkName,
  checkAction,
  checkValue,
  ({ volume }) => !isWithin(volume ?? 100, 0, 100) && 'Âm lượng phải từ 0 đến 100',
  ({ repeat_combo = 0 }) =>
    ![0, 1, true, false, null].some(flag => flag === repeat_combo) && 'repeat_combo phải là 0 hoặc 1',
  ({ nguoi_choi }) => loiNguoiChoi(nguoi_choi),
  checkChannel,
];

/** The sentence of the first check that fails, or null; `boQuaId` is the rule that is being edited. */
export function validatePayload(body: Fields, boQuaId: number | null): string | null {
  for (const check of CHECKS) {
    const refusal = check(body, boQuaId);
    if (refusal) return refusal;
  }
  return null;
}
