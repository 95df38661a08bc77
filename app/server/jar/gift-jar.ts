// What the jar holds, what was stolen from it, and who filled it. The pages let the beads fall.
import { amountOf, lamSachAnh } from '../../common/clean.ts';
import { asFields, isFields } from '../../common/fields.ts';
import { MOST_BEADS, MOST_STOLEN_BEADS } from '../../common/jar/defaults.ts';
import { KNOWN_GIFTS } from '../../common/jar/game-gifts.ts';
import { clamp, readNumber } from '../../common/numbers.ts';
import type { JarBead, JarContents, JarSample } from '../../types/jar.ts';
import { DonorTally } from './donors.ts';

/**
 * Keeps two piles of beads, those inside and those stolen, with the donor tally beside them. Gifts
 * and samples enter the inner pile, and a turn can move beads from one pile to the other. The
 * whole state goes out through `stored()` and comes back through `restore()`, which may bring only
 * a part of it.
 */
const { gg, paperCrane, corgi, swan } = KNOWN_GIFTS;

const DEFAULT_SAMPLES: JarSample[] = [gg, paperCrane, corgi, swan].map(({ anh, kimCuong }) => ({
  anh,
  k: kimCuong,
}));

/** Beads, oldest first; beyond its limit the oldest leave. */
export class BeadPile {
  private list: JarBead[] = [];
  private readonly limit: number;

  constructor(limit: number) {
    this.limit = limit;
  }

  get beads(): readonly JarBead[] {
    return this.list;
  }

  add(beads: JarBead[]): void {
    this.list.push(...beads);
    // With limit 3, a pile of A, B, C that gets D and E loses its first two and keeps C, D, E.
    if (this.list.length > this.limit) this.list.splice(0, this.list.length - this.limit);
  }

  remove(positions: number[]): void {
    // Positions count in the pile as it stands before the call. A single pass over a set keeps
    // them valid: taking 0 and 2 out of A, B, C, D leaves B, D.
    const leaving = new Set(positions);
    this.list = this.list.filter((_, position) => !leaving.has(position));
  }

  /** Entries come from the store and are cleaned. */
  replace(entries: unknown[]): void {
    this.list = entries
      .filter(isFields)
      .slice(-this.limit)
      .map(({ a, k }) => ({ a: lamSachAnh(a), k: amountOf(k) }));
  }
}

/**
 * A fraction rounds up, so 2.5 gives three. The copies are one shared object, so a bead must not
 * be changed in place.
 */
export const copiesOf = (bead: JarBead, count: number): JarBead[] =>
  Array.from({ length: Math.ceil(count) }, () => bead);

type StoredJar = Record<'beads' | 'stolen' | 'donors', unknown>;

export class GiftJar {
  readonly inside = new BeadPile(MOST_BEADS);
  readonly stolen = new BeadPile(MOST_STOLEN_BEADS);
  readonly donors = new DonorTally();

  contents(): JarContents {
    return {
      vien: [...this.inside.beads],
      top: this.donors.topHu(),
      biTrom: this.stolen.beads.length,
      xuBiTrom: this.tongXuBiTrom(),
      khien: 0,
    };
  }

  tongXuBiTrom(): number {
    return this.stolen.beads.reduce((sum, { k }) => sum + k, 0);
  }

  add(bead: JarBead, count: number): void {
    this.inside.add(copiesOf(bead, count));
  }

  addSamples(samples: unknown): void {
    for (const sample of Array.isArray(samples) && samples.length > 0 ? samples : DEFAULT_SAMPLES) {
      const { anh, k, so } = asFields(sample);
      this.add({ a: lamSachAnh(anh), k: Math.max(1, amountOf(k)) }, clamp(readNumber(so) || 2, 1, 10));
    }
  }

  /** Empties jar and stolen bag; whether either held anything. */
  empty(): boolean {
    const piles = [this.inside, this.stolen];
    const hadBeads = piles.some(pile => pile.beads.length > 0);
    for (const pile of piles) pile.replace([]);
    return hadBeads;
  }

  /**
   * The bead arrays are the live ones, not copies, so they must be turned into text before the
   * next change.
   */
  stored(): StoredJar {
    return {
      beads: this.inside.beads,
      stolen: { biTrom: this.stolen.beads, khien: 0 },
      donors: this.donors.stored(),
    };
  }

  restore({ beads, stolen, donors }: Partial<StoredJar>): void {
    const { biTrom } = asFields(stolen);
    // A document that is left out or is no array leaves the state in memory as it is, while an
    // empty `beads` array empties the pile.
    if (Array.isArray(beads)) this.inside.replace(beads);
    if (Array.isArray(biTrom)) this.stolen.replace(biTrom);
    if (Array.isArray(donors)) this.donors.restore(donors);
  }
}
