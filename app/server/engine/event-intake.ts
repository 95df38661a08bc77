import { databaseTime } from '../../common/database-time.ts';
import { messageOf } from '../../common/message-of.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { EnabledRule } from '../../types/rows.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { quaCuaSuKien } from '../gifts/gift-lookup.ts';
import { enabledRules } from '../store/enabled-rules.ts';
import { triggerRules } from '../store/index.ts';
import { ComboChain } from './combo-chain.ts';
import { matchRules, repeatCountFor } from './matching.ts';
import type { RuleActions } from './rule-actions.ts';
import { pickFrom, type TieGroup } from './tie-groups.ts';
import type { EngineTools } from './tools.ts';

const MOST_STREAKS = 5000;

interface Run {
  /** Fired by hand: no switch holds its effects. */
  force?: boolean;
  chain?: ComboChain | undefined;
  streakStep?: boolean;
  /** Gifts of the streak that earlier events have told of. */
  counted?: number | undefined;
}

/** Picture and price of one gift, for the pages and the gift log. */
function decorateGift(evt: LiveEvent): void {
  const { meta } = evt;
  if (meta.giftImage !== undefined && meta.diamonds !== undefined) return;
  const gift = quaCuaSuKien(evt);
  if (meta.giftImage === undefined) meta.giftImage = gift?.image_url ?? null;
  if (meta.diamonds === undefined) meta.diamonds = gift?.diamond_count ?? null;
}

/** Takes the events of the live room and sets off the rules that they match. */
export class EventIntake {
  private readonly tools: EngineTools;
  private readonly actions: RuleActions;
  private readonly random: () => number;
  /** By the streak's number. */
  private readonly combos = new BoundedMap<number | undefined, ComboChain>(MOST_STREAKS);
  private eventSeq = 0;

  constructor(tools: EngineTools, actions: RuleActions, random: () => number) {
    this.tools = tools;
    this.actions = actions;
    this.random = random;
  }

  tagEvent(evt: LiveEvent): LiveEvent {
    evt.meta ??= {};
    evt.eventId ??= this.combos.get(evt.meta.streak)?.eventId ?? ++this.eventSeq;
    if (evt.type === 'gift') decorateGift(evt);
    return evt;
  }

  /** A gift streak shows its effect with its first gift and adds the rest as it grows. */
  buocCombo(evt: LiveEvent): void {
    const { streak } = evt.meta;
    if (!this.tools.controls.effectsEnabled || !streak) return;
    const chain = this.combos.get(streak) ?? new ComboChain();
    chain.eventId ??= evt.eventId;
    this.combos.renew(streak, chain);
    this.run(evt, { chain, streakStep: true });
  }

  /** A finished event; that of a streak makes up what its steps have not set off yet. */
  handleEvent(evt: LiveEvent, force: boolean): void {
    if (!this.tools.controls.effectsEnabled && !force) return;
    const chain = this.combos.get(evt.meta.streak);
    this.run(evt, { force, chain, counted: chain && evt.meta.countedBefore });
    if (chain) chain.eventId = undefined;
  }

  forgetStreaks(): void {
    this.combos.clear();
  }

  private run(evt: LiveEvent, run: Run): void {
    const groups = matchRules(enabledRules(), evt, {
      live: this.tools.live,
      now: this.tools.clock.now(),
      streakStep: run.streakStep ?? false,
      counted: run.counted,
      firedInStreak: run.chain?.luatDaChay ?? new Set(),
    });
    const fired = new Set(groups.flatMap(group => this.runGroup(group, evt, run)));
    for (const rule of fired) this.stamp(rule, run.chain);
  }

  /** Acts for one tie group and gives the rules that were drawn. */
  private runGroup(group: TieGroup, evt: LiveEvent, run: Run): EnabledRule[] {
    const { force = false, chain, counted } = run;
    const first = pickFrom(group, this.random);
    const total = repeatCountFor(first, evt, counted);
    const times = chain ? chain.take(group, total) : total;
    if (times < 1) return [];
    if (first.hanh_dong === 'obs_canh') {
      this.actions.chuyenCanhObs(first, force, { lan: times, noiTiep: times < total });
    } else if (first.hanh_dong === 'am_thanh') {
      this.actions.phatAmThanhLuat(first, force, { lan: times });
    } else {
      const clips = [first, ...Array.from({ length: times - 1 }, () => pickFrom(group, this.random))];
      this.actions.playClips(clips, evt, force);
      return clips;
    }
    return [first];
  }

  /** Starts the rule's rest. It is written down only once the pages have been sent the effect. */
  private stamp(rule: EnabledRule, chain: ComboChain | undefined): void {
    chain?.luatDaChay.add(rule.id);
    rule.last_triggered_at = databaseTime(this.tools.clock.now());
    process.nextTick(storeStamp, rule.id);
  }
}

/** An effect must not fail because the database is busy or the disk is full. */
function storeStamp(ruleId: number): void {
  try {
    triggerRules.markTriggered(ruleId);
  } catch (error) {
    console.error(`[trigger] rule ${ruleId} was not stamped:`, messageOf(error));
  }
}
