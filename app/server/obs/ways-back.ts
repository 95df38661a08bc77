// From which scene OBS goes back to which, and when. A way back belongs to its scene collection: in another one the
// same names mean other scenes, and OBS shows the gift's scene again when its collection comes back.
import { type Clock, fromDate, toDate } from '../../common/clock.ts';
import { asFields } from '../../common/fields.ts';
import { docJson, remember } from '../store/index.ts';
import { sceneCollection } from './link.ts';

const STORED_AS = 'obs_duong_ve';

export interface WayBack {
  /** What OBS was last switched to; null as long as that is only what it showed anyway. */
  scene: string | null;
  canhVe: string;
  /** When the return is due, by the steady clock. */
  henVeLuc: number;
  /** Cancels the return that is still to come. */
  henVe?: (() => void) | undefined;
  /** OBS has been told, and reports it at the end of the fade. */
  dangVe?: boolean;
}

/** Kept until OBS is back, also over a restart of the app: nobody else would take them. */
export class WaysBack {
  private readonly clock: Clock;
  private readonly ways = new Map<string | null, WayBack>();

  constructor(clock: Clock) {
    this.clock = clock;
    for (const [collection, stored] of Object.entries(asFields(docJson(STORED_AS)))) {
      const { tu: scene, ve: canhVe, luc } = asFields(stored);
      if (typeof scene === 'string' && typeof canhVe === 'string')
        this.ways.set(collection, { scene, canhVe, henVeLuc: fromDate(clock, Number(luc)) });
    }
  }

  get current(): WayBack | null {
    return this.ways.get(sceneCollection()) ?? null;
  }

  keep(way: WayBack | null): void {
    if (way) this.ways.set(sceneCollection(), way);
    else this.ways.delete(sceneCollection());
    const stored = [...this.ways].map(([collection, { scene, canhVe, henVeLuc }]) => [
      collection,
      { tu: scene, ve: canhVe, luc: toDate(this.clock, henVeLuc) },
    ]);
    remember(STORED_AS, JSON.stringify(Object.fromEntries(stored)));
  }
}
