import type { TieGroup } from './tie-groups.ts';

/** A streak without a step for so long has lost its final message. */
const LONGEST_SILENCE_MS = 60_000;

/** One running gift streak and what it has set off so far. */
export class ComboChain {
  /** Every message of the streak carries this number. */
  readonly eventId: number | undefined;
  /** Rules that fired in this streak; their own rest does not hold them up in it. */
  readonly luatDaChay = new Set<number>();
  lastStepAt = 0;
  /**
   * Repetitions by rule, not by tie group: when the streamer switches one of two tied rules off, the other
   * must not begin the streak again.
   */
  private readonly daXep = new Map<number, number>();

  constructor(eventId: number | undefined) {
    this.eventId = eventId;
  }

  /** How many repetitions the total adds to what this group has already had. */
  take(group: TieGroup, total: number): number {
    const done = Math.max(...group.map(rule => this.daXep.get(rule.id) ?? 0));
    if (total > done) for (const rule of group) this.daXep.set(rule.id, total);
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

  /** The streak of a step that has just come. */
  step(key: string, eventId: number | undefined, now: number): ComboChain {
    for (const [other, { lastStepAt }] of this.chains) {
      if (now - lastStepAt <= LONGEST_SILENCE_MS) break;
      this.chains.delete(other);
    }
    const chain = this.chains.get(key) ?? new ComboChain(eventId);
    chain.lastStepAt = now;
    this.chains.delete(key);
    this.chains.set(key, chain);
    return chain;
  }

  /** The streak whose final message has come; it ends here. */
  finish(key: string | undefined): ComboChain | undefined {
    const chain = this.get(key);
    if (key !== undefined) this.chains.delete(key);
    return chain;
  }

  clear(): void {
    this.chains.clear();
  }
}
