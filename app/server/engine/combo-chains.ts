import type { LiveEvent, LiveEventMeta } from '../../types/live.ts';
import type { TieGroup } from './tie-groups.ts';

/** A streak without a step for so long is over, also when the connection was away. */
const LONGEST_SILENCE_MS = 5 * 60_000;

/** One running gift streak and what it has set off so far. */
export class ComboChain {
  /** Every message carries this number, up to the event that counts the gifts. */
  eventId: number | undefined;
  /** Gifts that were counted when the streak fell silent; those of the next event come on top. */
  counted = 0;
  /** Rules that fired in this streak; their own rest does not hold them up in it. */
  readonly luatDaChay = new Set<number>();
  lastStepAt = 0;
  /**
   * Repetitions by rule, not by tie group: when the streamer switches one of two tied rules off, the other
   * must not begin the streak again. By its name, since an import deals new ids.
   */
  private readonly daXep = new Map<string | number, number>();

  /** How many repetitions the total adds to what this group has already had. */
  take(group: TieGroup, total: number): number {
    const done = Math.max(...group.map(rule => this.daXep.get(rule.name ?? rule.id) ?? 0));
    if (total > done) for (const rule of group) this.daXep.set(rule.name ?? rule.id, total);
    return total - done;
  }
}

/** The gift streaks that run now, by streak key. */
export class ComboChains {
  /** The longest silent first. */
  private readonly chains = new Map<string, ComboChain>();

  get(key: string | undefined): ComboChain | undefined {
    return key === undefined ? undefined : this.chains.get(key);
  }

  /** The streak of a step that has just come. A total that began anew is a new streak. */
  step(key: string, { eventId, meta }: LiveEvent, now: number): ComboChain {
    for (const [other, { lastStepAt }] of this.chains) {
      if (now - lastStepAt <= LONGEST_SILENCE_MS) break;
      this.chains.delete(other);
    }
    const known = this.chains.get(key);
    const chain = known && (meta.repeatCount ?? 1) > known.counted ? known : new ComboChain();
    chain.eventId ??= eventId;
    chain.lastStepAt = now;
    this.chains.delete(key);
    this.chains.set(key, chain);
    return chain;
  }

  /** The gifts of a streak have been counted, and it ends here unless it only fell silent. */
  finish({ chuoi, mayRunOn, repeatCount = 1 }: LiveEventMeta): void {
    const chain = this.get(chuoi);
    if (!chain) return;
    if (!mayRunOn) this.chains.delete(chuoi!);
    chain.counted += repeatCount;
    chain.eventId = undefined;
  }

  clear(): void {
    this.chains.clear();
  }
}
