import { asFields } from '../../common/fields.ts';
import { areDifferent } from '../../common/player-filter.ts';
import type { EnabledRule } from '../../types/rows.ts';
import { docJson, remember } from '../store/index.ts';

const KEY = 'moc_tim_da_qua';

/** A room without a like for so long may be in its next LIVE. */
const NEW_LIVE_AFTER_MS = 15 * 60_000;

const milestoneOf = (rule: EnabledRule): number => Number(rule.event_value);

/**
 * The like totals that set off rules. Each is passed once in one LIVE, however often the connection is lost, the
 * rules are imported or the server is started in it.
 */
export class LikeMilestones {
  private readonly passed: Set<number>;
  private username: string | null;
  private highest = 0;
  private lastLikeAt = 0;

  constructor() {
    const { username, passed } = asFields(docJson(KEY));
    this.username = typeof username === 'string' ? username : null;
    this.passed = new Set(Array.isArray(passed) ? passed.map(Number) : []);
  }

  enterRoom(username: string | null): void {
    if (areDifferent(this.username, username)) this.passed.clear();
    this.username = username;
  }

  /**
   * Milestones above the room's total are still to come. Some rooms tell two totals in turn, such as 2 and 3
   * million; that of a new LIVE begins near zero.
   */
  followTotal(total: number, now: number): void {
    const isNewLive = total < this.highest / 2 || now - this.lastLikeAt > NEW_LIVE_AFTER_MS;
    this.highest = isNewLive ? total : Math.max(this.highest, total);
    this.lastLikeAt = now;
    for (const milestone of this.passed) if (milestone > this.highest) this.passed.delete(milestone);
  }

  isReached(rule: EnabledRule, total: number): boolean {
    const milestone = milestoneOf(rule);
    return milestone > 0 && total >= milestone && !this.passed.has(milestone);
  }

  pass(rules: readonly EnabledRule[]): void {
    if (rules.length === 0) return;
    for (const rule of rules) this.passed.add(milestoneOf(rule));
    const { username, passed } = this;
    process.nextTick(remember, KEY, JSON.stringify({ username, passed: [...passed] })); // the effect goes first
  }
}
