// The donation relay on a fake clock, between the stand-in cloud's books and overlay pages without a browser.
import { asFields } from '../../app/common/fields.ts';
import type { PagePlace } from '../../app/server/core/page-standing.ts';
import { Donate } from '../../app/server/donations/donate.ts';
import type { DonateCloud } from '../../app/server/donations/donate-cloud.ts';
import type { DonatePageConfig, DonatePlayback } from '../../app/types/donations.ts';
import { type BookEntry, DonationBook } from '../stand-ins/cloud/donation-book.ts';
import { FakeClock } from './fake-clock.ts';

/** Stands between relay and cloud. `route` is "claim", "ack started", "events" …; `reach` runs the request. */
export type Road = (route: string, reach: () => unknown) => Promise<unknown>;

export const clearRoad: Road = async (_route, reach) => reach();

export class DonationStage {
  readonly clock = new FakeClock();
  private readonly openedAt = this.clock.now();
  /** No change of this machine's date touches the cloud's. */
  readonly cloudNow = () => this.openedAt + this.clock.steady();
  readonly books = { an: new DonationBook(this.cloudNow), binh: new DonationBook(this.cloudNow) };
  readonly stored = new Map<string, string>();
  /** The donor page at the cloud. */
  page: DonatePageConfig = {};
  readonly requests: string[] = [];
  username: 'an' | 'binh' | null = 'an';
  road = clearRoad;
  donate!: Donate;
  private life = { isOver: false, hasHeardCloud: false };

  /** Starts the server, after killing the one that runs: that one hears and writes nothing more. */
  start(): this {
    this.life.isOver = true;
    this.donate?.close();
    this.life = { isOver: false, hasHeardCloud: false };
    const settings = {
      get: (key: string) => this.stored.get(key) ?? null,
      set: this.stored.set.bind(this.stored),
    };
    this.donate = new Donate({ settings, cloud: this.cloudOf(this.life), clock: this.clock, batKhiMo: true });
    return this;
  }

  /** A page that beats until it is told not to, and remembers its packages. */
  openPage(id: string, place: PagePlace = {}) {
    const page = {
      beats: true,
      packages: [] as DonatePlayback[],
      get last() {
        return this.packages.at(-1)!;
      },
      /** Its scene goes off air, or comes back. */
      show: (isShown: boolean) => {
        place.isHidden = !isShown;
        this.donate.sceneChanged(id);
      },
      report: () => {
        const { active, playbackToken } = page.last;
        return this.donate.ended(id, { eventId: active?.id, playbackToken });
      },
    };
    const beat = () => {
      if (page.beats) this.donate.heartbeat(id);
      this.clock.after(4000, beat);
    };
    this.donate.register(id, place, playback => page.packages.push(playback));
    beat();
    return page;
  }

  /** Keeps the cloud's next answer on that route back until the returned function is called. */
  delayAnswer(route: string, failure?: Error): () => void {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.road = async (asked, reach) => {
      if (asked !== route) return reach();
      this.road = clearRoad;
      const answer = failure ? null : reach();
      await promise;
      if (failure) throw failure;
      return answer;
    };
    return resolve;
  }

  history(): string[] {
    return this.donate.state().history.map(({ id, status }) => `${id} ${status}`);
  }

  private cloudOf(life: DonationStage['life']): DonateCloud {
    const request = async (path: string, options?: { body: unknown }) => {
      const book = this.books[this.username!];
      const [, first = '', id = '', action = first] = path.split('?')[0]!.split('/').map(decodeURIComponent);
      const { leaseToken, status } = asFields(options?.body);
      const routes: Record<string, () => unknown> = {
        events: () => book.list(20),
        top: () => book.top(),
        config: () => ({ config: this.page }),
        claim: () => book.claim(id),
        heartbeat: () => book.heartbeat(id, leaseToken),
        ack: () => book.ack(id, leaseToken, status as BookEntry['status']),
      };
      const route = status ? `${action} ${status}` : action;
      this.requests.push(route);
      const answer = this.road(route, () => structuredClone(routes[action]?.() ?? path));
      const [{ status: outcome }] = await Promise.allSettled([answer]);
      if (outcome === 'fulfilled') life.hasHeardCloud = true;
      return life.isOver ? new Promise(() => {}) : answer;
    };
    return {
      status: () => ({ loggedIn: this.username !== null, username: this.username }),
      now: () => (life.hasHeardCloud ? this.cloudNow() : null),
      donate: request,
      donateAmThanh: async path => Buffer.from(String(await request(path))),
    };
  }
}
