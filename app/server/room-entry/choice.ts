// Which rule greets a viewer, and how urgently.
import type { ViewerInfo } from '../../types/live.ts';
import type {
  LevelUpOptions,
  RankedViewer,
  RoomEntryRule,
  RoomEntryRuleType,
} from '../../types/room-entry.ts';
import { chuanId } from './rule.ts';

/**
 * A type that is absent here ranks as 1 in the score below.
 */
const BAC_LUAT: Partial<Record<RoomEntryRuleType, number>> = {
  user: 10,
  'top-1': 9,
  'top-2': 8,
  'top-3': 7,
  'top-4': 6,
  'tim-doi': 3,
  cap: 2,
};

/**
 * The highest score of an entry is 10 * 1000 + 999 = 10999, far below this.
 */
const ABOVE_EVERY_ENTRY = 1_000_000;

/** Of the rules whose range holds the level, the one that begins highest; of equals the first. */
function byLevel(rules: RoomEntryRule[], loai: RoomEntryRuleType, level: number): RoomEntryRule | undefined {
  // A level of 0 fits no range, not even one that begins at 0.
  const holds = (rule: RoomEntryRule) =>
    rule.loai === loai && level > 0 && level >= (rule.tu ?? 0) && level <= (rule.den ?? Infinity);
  // At level 25 the rules from 10 and from 20 both hold, and the one from 20 wins. The sort works
  // on the filter's new array, so the caller's order stays.
  return rules.filter(holds).sort((a, b) => (b.tu ?? 0) - (a.tu ?? 0))[0];
}

export function timLuat(allRules: readonly RoomEntryRule[], viewer: RankedViewer): RoomEntryRule | null {
  const rules = allRules.filter(rule => rule.bat);
  const id = chuanId(viewer.id);
  // The order of these lines is the precedence: a rule naming the viewer beats a rank, a rank
  // beats any level.
  return (
    rules.find(rule => rule.loai === 'user' && rule.users.includes(id)) ??
    rules.find(rule => rule.loai === `top-${viewer.hangTop}`) ??
    byLevel(rules, 'tim-doi', viewer.capTimDoi) ??
    byLevel(rules, 'cap', viewer.capTang) ??
    rules.find(rule => rule.loai === 'tat-ca') ??
    null
  );
}

/**
 * The cap of 999 keeps a level from reaching the next rank: cap at level 35 gives 2035, tim-doi at
 * level 12 gives 3012.
 */
const priority = (loai: RoomEntryRuleType, level: number): number =>
  (BAC_LUAT[loai] ?? 1) * 1000 + Math.min(999, level);

export function uuTienLuat({ loai }: RoomEntryRule, { capTang, capTimDoi }: ViewerInfo): number {
  if (loai === 'tim-doi') return priority(loai, capTimDoi);
  return priority(loai, loai === 'cap' ? capTang : Math.max(capTang, capTimDoi));
}

/**
 * Level 5 scores 1000005 with uuTien, and 3005 without it, level with a tim-doi entry.
 */
export const uuTienLenCap = ({ uuTien }: LevelUpOptions, level: number): number =>
  uuTien ? ABOVE_EVERY_ENTRY + level : priority('tim-doi', level);
