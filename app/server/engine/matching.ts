// Which rules an event of the live room sets off. The caller draws from the groups and acts.
import { databaseTimeMs } from '../../common/database-time.ts';
import { oncePer } from '../../common/once-per.ts';
import { khopNguoiChoi } from '../../common/player-filter.ts';
import { inRange } from '../../common/range.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { EnabledRule } from '../../types/rows.ts';
import { chuanTen, quaCuaSuKien, tenCuaQua } from '../gifts/gift-lookup.ts';
import { khoangCuaLuat, nhomLuatKhop, type TieGroup } from './tie-groups.ts';

export const MAX_COMBO_REPEAT = 20;

/** What the sender spent in this event, in diamonds; null when the gift or its price is unknown. */
export function giftValue(evt: LiveEvent): number | null {
  const price = quaCuaSuKien(evt)?.diamond_count ?? null;
  const count = Number(evt.meta?.repeatCount);
  return price === null ? null : price * (count > 0 ? count : 1);
}

type Condition = (evt: LiveEvent, likeFired: Set<string>) => boolean;

function likeCondition(rule: EnabledRule): Condition {
  const threshold = Number(rule.event_value);
  const mark = `${rule.id}:${threshold}`;
  return (evt, likeFired) => {
    if (!threshold || !(Number(evt.value) >= threshold) || likeFired.has(mark)) return false;
    likeFired.add(mark);
    return true;
  };
}

function conditionOf(rule: EnabledRule): Condition {
  switch (rule.event_type) {
    case 'gift_range': {
      const range = khoangCuaLuat(rule);
      return evt => {
        const value = range && giftValue(evt);
        return value !== null && inRange(value, range);
      };
    }
    case 'gift': {
      const name = chuanTen(rule.event_value);
      return evt => !name || tenCuaQua(evt).has(name);
    }
    case 'like':
      return likeCondition(rule);
    default:
      return () => true;
  }
}

interface PreparedRule {
  eventType: string;
  rule: EnabledRule;
  /** A like rule that answers true has used its threshold for the session. */
  holds: Condition;
}

/** A value range judges every gift; by its own name only a test fire calls it. */
function prepare(rule: EnabledRule): PreparedRule[] {
  const eventTypes = rule.event_type === 'gift_range' ? ['gift', 'gift_range'] : [rule.event_type];
  const holds = conditionOf(rule);
  return eventTypes.map(eventType => ({ eventType, rule, holds }));
}

/** The rules of each event type with what their texts say, read once for each list: an edit makes a new list. */
const preparedRules = oncePer((rules: readonly EnabledRule[]) =>
  Map.groupBy(rules.flatMap(prepare), ({ eventType }) => eventType),
);

export function isOnCooldown(rule: EnabledRule, now: number): boolean {
  if (!rule.cooldown_seconds || !rule.last_triggered_at) return false;
  return now - databaseTimeMs(rule.last_triggered_at) < rule.cooldown_seconds * 1000;
}

/** How many times the rule's action runs for this event. */
export function repeatCountFor(rule: EnabledRule, evt: LiveEvent): number {
  if (!rule.repeat_combo || evt.type !== 'gift') return 1;
  const count = Math.round(Number(evt.meta?.repeatCount));
  return count >= 1 && Number.isFinite(count) ? Math.min(count, MAX_COMBO_REPEAT) : 1;
}

export interface MatchState {
  /** Like thresholds used in this session, as "<rule id>:<threshold>". */
  likeFired: Set<string>;
  now: number;
  /** A running streak: its total is not final, so value ranges wait for the last message. */
  streakStep?: boolean;
  /** Rules that already fired in this streak; their own rest does not hold them up. */
  firedInStreak?: ReadonlySet<number>;
}

/** The tie groups that an event sets off, out of the enabled rules in rising id order. */
export function matchRules(rules: readonly EnabledRule[], evt: LiveEvent, state: MatchState): TieGroup[] {
  const matching = (preparedRules(rules).get(evt.type) ?? []).filter(
    ({ rule, holds }) =>
      !(state.streakStep && rule.event_type === 'gift_range') &&
      holds(evt, state.likeFired) &&
      khopNguoiChoi(rule, evt) &&
      (state.firedInStreak?.has(rule.id) || !isOnCooldown(rule, state.now)),
  );
  return nhomLuatKhop(matching.map(({ rule }) => rule));
}
