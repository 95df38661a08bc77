/*
 * Spaces out the release of lanterns, at most one per DEN_CACH_MS and eight afloat at a time. Both
 * add and a single retry timer lead to thaTiep, which releases the oldest waiting lantern if it
 * may and otherwise sets the next try.
 */
import type { Clock } from '../../../common/clock.ts';

const DEN_TOI_DA = 8;
const DEN_CHO_TOI_DA = 20;
const DEN_MS = 22_000;
const DEN_CACH_MS = 2500;
const LAN = 3;
const RETRY_MS = 500;
const LINGER_MS = 500;

/** Puts a lantern on the water, and gives the way to take it off. */
export type Float<Lantern> = (lantern: Lantern, lane: number) => () => void;

/** Releases lanterns one by one, so that none covers another. */
export class Lanterns<Lantern> {
  private readonly clock: Clock;
  private readonly float: Float<Lantern>;
  private choDen: Lantern[] = [];
  private lanDen = 0;
  private thaLuc = Number.NEGATIVE_INFINITY;
  private afloat = 0;
  private cancelTry: (() => void) | undefined;

  constructor(clock: Clock, float: Float<Lantern>) {
    this.clock = clock;
    this.float = float;
  }

  add(lantern: Lantern): void {
    // A full queue gives up its oldest lantern for the new one.
    if (this.choDen.length >= DEN_CHO_TOI_DA) this.choDen.shift();
    this.choDen.push(lantern);
    this.thaTiep();
  }

  /** Lanterns that are not afloat yet. */
  drop(isDropped: (lantern: Lantern) => boolean): void {
    this.choDen = this.choDen.filter(lantern => !isDropped(lantern));
  }

  private thaTiep(): void {
    // Keeps a single try pending, however many lanterns are added in between.
    this.cancelTry?.();
    if (this.choDen.length === 0) return;
    const waitMs = this.thaLuc + DEN_CACH_MS - this.clock.steady();
    const isFree = waitMs <= 0 && this.afloat < DEN_TOI_DA;
    if (isFree) this.release(this.choDen.shift()!);
    if (this.choDen.length === 0) return;
    // With the last release at 10,000 ms and now at 11,000, the next try comes in 1500. When all
    // eight places are taken the wait may be zero or less, so RETRY_MS keeps the tries apart.
    this.cancelTry = this.clock.after(isFree ? DEN_CACH_MS : Math.max(waitMs, RETRY_MS), () =>
      this.thaTiep(),
    );
  }

  private release(lantern: Lantern): void {
    this.thaLuc = this.clock.steady();
    // The lanes go round as 0, 1, 2, 0, so neighbours in time never share one.
    const remove = this.float(lantern, this.lanDen++ % LAN);
    this.afloat++;
    this.clock.after(DEN_MS + LINGER_MS, () => {
      this.afloat--;
      remove();
    });
  }
}
