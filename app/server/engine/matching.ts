// Which rules an event of the live room sets off. The caller draws from the groups and acts.
import { databaseTimeMs } from '../../common/database-time.ts';
import { oncePer } from '../../common/once-per.ts';
import { khopNguoiChoi } from '../../common/player-filter.ts';
import { inRange } from '../../common/range.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { EnabledRule } from '../../types/rows.ts';
import { chuanTen, quaCuaSuKien, tenCuaQua } from '../gifts/gift-lookup.ts';
import type { LiveSession } from '../live/live-session.ts';
import { khoangCuaLuat, nhomLuatKhop, type TieGroup } from './tie-groups.ts';

export const MAX_COMBO_REPEAT = 20;

/** What the sender has spent, in diamonds, `counted` gifts of the same streak included; null without a known price. */
function giftValue(evt: LiveEvent, counted = 0): number | null {
  const price = quaCuaSuKien(evt)?.diamond_count ?? null;
  const count = Number(evt.meta?.repeatCount);
  return price === null ? null : price * (counted + (count > 0 ? count : 1));
}

/** The rules by what they wait for, sorted once for each list: an edit makes a new list. */
const indexOf = oncePer((rules: readonly EnabledRule[]) => {
  const byType = Map.groupBy(rules, rule => rule.event_type);
  return {
    byType,
    /** Rules for any gift stand under the empty name. */
    byGiftName: Map.groupBy(byType.get('gift') ?? [], rule => chuanTen(rule.event_value)),
    ranges: (byType.get('gift_range') ?? []).flatMap(rule => {
      const range = khoangCuaLuat(rule);
      return range ? { rule, ...range } : [];
    }),
  };
});

const milestoneOf = (rule: EnabledRule): number => Number(rule.event_value);

/** A milestone is reached once in one LIVE; a test may play it again. */
function isReached(rule: EnabledRule, { value, meta }: LiveEvent, live: MatchState['live']): boolean {
  const milestone = milestoneOf(rule);
  return milestone > 0 && Number(value) >= milestone && (meta?.thu || !live.passed.has(milestone));
}

/** The rules whose event and value fit, in rising id order. */
function rulesWaitingFor(rules: readonly EnabledRule[], evt: LiveEvent, state: MatchState): EnabledRule[] {
  const { byType, byGiftName, ranges } = indexOf(rules);
  const reachedRanges = () => {
    const value = state.streakStep ? null : giftValue(evt, state.counted);
    return value === null ? [] : ranges.filter(range => inRange(value, range)).map(({ rule }) => rule);
  };
  switch (evt.type) {
    case 'gift': {
      const named = ['', ...tenCuaQua(evt)].flatMap(name => byGiftName.get(name) ?? []);
      return [...named, ...reachedRanges()].sort((a, b) => a.id - b.id);
    }
    case 'gift_range': // only a test fire has this type
      return reachedRanges();
    case 'like':
      return (byType.get('like') ?? []).filter(rule => isReached(rule, evt, state.live));
    default:
      return byType.get(evt.type) ?? [];
  }
}

export function isOnCooldown(rule: EnabledRule, now: number): boolean {
  if (!rule.cooldown_seconds || !rule.last_triggered_at) return false;
  // Either way: a clock that was set back would make the rule rest for hours.
  return Math.abs(now - databaseTimeMs(rule.last_triggered_at)) < rule.cooldown_seconds * 1000;
}

/** How many times the rule's action runs for this event, together with `counted` gifts of the same streak. */
export function repeatCountFor(rule: EnabledRule, evt: LiveEvent, counted = 0): number {
  if (!rule.repeat_combo || evt.type !== 'gift') return 1;
  const count = counted + Math.round(Number(evt.meta?.repeatCount));
  return count >= 1 && Number.isFinite(count) ? Math.min(count, MAX_COMBO_REPEAT) : 1;
}

export interface MatchState {
  live: Pick<LiveSession, 'passed' | 'pass'>;
  now: number;
  /** A running streak: its total is not final, so value ranges wait for the last message. */
  streakStep?: boolean;
  /** Gifts of this streak that earlier events have told of. */
  counted?: number | undefined;
  /** Rules that already fired in this streak; their own rest does not hold them up. */
  firedInStreak?: ReadonlySet<number>;
}

/** The tie groups that an event sets off, out of the enabled rules in rising id order. */
export function matchRules(rules: readonly EnabledRule[], evt: LiveEvent, state: MatchState): TieGroup[] {
  const waiting = rulesWaitingFor(rules, evt, state);
  // A rule that rests or loses the draw has used its milestone too.
  if (evt.type === 'like' && !evt.meta?.thu) state.live.pass(waiting.map(milestoneOf));
  const matching = waiting.filter(
    rule => khopNguoiChoi(rule, evt) && (state.firedInStreak?.has(rule.id) || !isOnCooldown(rule, state.now)),
  );
  return nhomLuatKhop(matching);
}
