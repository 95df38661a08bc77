import { asFields } from '../../common/fields.ts';
import { areDifferent } from '../../common/tiktok-id.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { EnabledRule } from '../../types/rows.ts';
import { docJson, remember } from '../store/index.ts';

const KEY = 'moc_tim_da_qua';

/** A room without a like for so long may be in its next LIVE. */
const NEW_LIVE_AFTER_MS = 15 * 60_000;
/** So many low totals in a row are no stray ones. */
const LOW_TOTALS = 20;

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
  private lowTotals = 0;

  constructor() {
    const { username, passed } = asFields(docJson(KEY));
    this.username = typeof username === 'string' ? username : null;
    this.passed = new Set(Array.isArray(passed) ? passed.map(Number) : []);
  }

  enterRoom(username: string | null): void {
    if (areDifferent(this.username, username)) this.passed.clear();
    this.username = username;
    this.lowTotals = LOW_TOTALS; // after a connect the first one tells
  }

  /**
   * Milestones above the room's total are still to come. That of a new LIVE begins near zero; but some rooms tell
   * two totals in turn, such as 2 and 3 million, and a message may lack it.
   */
  followTotal(total: number, now: number): void {
    if (!(total > 0)) return;
    this.lowTotals = total < this.highest / 2 ? this.lowTotals + 1 : 0;
    const isNewLive = this.lowTotals > LOW_TOTALS || now - this.lastLikeAt > NEW_LIVE_AFTER_MS;
    this.highest = isNewLive ? total : Math.max(this.highest, total);
    this.lastLikeAt = now;
    for (const milestone of this.passed) if (milestone > this.highest) this.passed.delete(milestone);
  }

  /** A test may play a milestone again, and uses none. */
  isReached(rule: EnabledRule, { value, meta }: LiveEvent): boolean {
    const milestone = milestoneOf(rule);
    const isPassed = !meta?.thu && this.passed.has(milestone);
    return milestone > 0 && Number(value) >= milestone && !isPassed;
  }

  pass(rules: readonly EnabledRule[]): void {
    if (rules.length === 0) return;
    for (const rule of rules) this.passed.add(milestoneOf(rule));
    const { username, passed } = this;
    process.nextTick(remember, KEY, JSON.stringify({ username, passed: [...passed] })); // the effect goes first
  }
}
