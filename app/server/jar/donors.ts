import { amountOf, chuoi, lamSachAnh } from '../../common/clean.ts';
import { isFields } from '../../common/fields.ts';
import type { JarDonor } from '../../types/jar.ts';

const TOP_PLACES = 10;
const MOST_STORED = 200;

type Tally = Omit<JarDonor, 'hang'>;

const byValue = (a: Tally, b: Tally): number => b.giaTri - a.giaTri;

/** What each display name gave in this session, in the order of their first gifts. */
export class DonorTally {
  private tallies = new Map<string, Tally>();

  add(ten: string, avatar: string | null, diamonds: number, pieces: number): void {
    const old = this.tallies.get(ten);
    this.tallies.set(ten, {
      ten,
      avatar: avatar ?? old?.avatar ?? null,
      giaTri: (old?.giaTri ?? 0) + diamonds,
      soQua: (old?.soQua ?? 0) + pieces,
    });
  }

  /** Of equal donors the one who gave first stands higher. */
  topHu(): JarDonor[] {
    // Asked with every gift: only those who would take a place are sorted.
    let best: Tally[] = [];
    for (const tally of this.tallies.values()) {
      const last = best[TOP_PLACES - 1];
      if (!last || tally.giaTri > last.giaTri) best = [...best, tally].sort(byValue).slice(0, TOP_PLACES);
    }
    return best.map((tally, index) => ({ hang: index + 1, ...tally }));
  }

  /** Whether there was anybody to forget. */
  clear(): boolean {
    const hadDonors = this.tallies.size > 0;
    this.tallies.clear();
    return hadDonors;
  }

  /** The best donors, of equal ones the later, in the tally's own order. */
  stored(): (Tally & { khoa: string })[] {
    const all = [...this.tallies].map(([khoa, tally]) => ({ khoa, ...tally }));
    const best = new Set(all.toReversed().sort(byValue).slice(0, MOST_STORED));
    return all.filter(tally => best.has(tally));
  }

  restore(stored: unknown[]): void {
    const entries = stored.filter(isFields).filter(({ khoa }) => khoa && typeof khoa !== 'object');
    this.tallies = new Map(
      entries.slice(0, MOST_STORED).map(({ khoa, ten, avatar, giaTri, soQua }) => [
        String(khoa),
        {
          ten: chuoi(ten, 60),
          avatar: lamSachAnh(avatar),
          giaTri: amountOf(giaTri),
          soQua: amountOf(soQua),
        },
      ]),
    );
  }
}
