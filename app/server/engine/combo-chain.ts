import type { TieGroup } from './tie-groups.ts';

/** What one gift streak has set off so far. */
export class ComboChain {
  /** Every message carries this number, up to the event that counts the gifts. */
  eventId: number | undefined;
  /** Rules that fired in this streak; their own rest does not hold them up in it. */
  readonly luatDaChay = new Set<number>();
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
