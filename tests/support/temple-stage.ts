// The temple module on a clock that stands still, in front of a cloud that answers from memory.
import './data-folder.ts';
import type { Fields } from '../../app/common/fields.ts';
import { cloudError } from '../../app/server/cloud/cloud-error.ts';
import type { PagePlace } from '../../app/server/core/page-standing.ts';
import type { PageLook } from '../../app/server/donations/donor-page.ts';
import { Chua, type ChuaOptions } from '../../app/server/temple/chua.ts';
import type { MeritQueueRow } from '../../app/server/temple/local-state.ts';
import type { LiveEvent, LiveEventMeta } from '../../app/types/live.ts';
import type * as Types from '../../app/types/temple.ts';
import { MeritBook } from '../stand-ins/cloud/merit-book.ts';
import { FakeClock } from './fake-clock.ts';

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;

/**
 * Typed never, so it can stand where a value is expected, as after ?? in build(). Without a status
 * the error gets empty details.
 */
export const refuse = (status?: number): never => {
  throw cloudError(`Lỗi ${status}.`, status ? { status } : {});
};

/**
 * The uniqueId stays 'lan' whatever the user, so a second donor needs another one in meta, which
 * is spread last.
 */
export const gift = (diamonds: number, user = 'Lan', meta: LiveEventMeta = {}): LiveEvent => ({
  type: 'gift',
  value: 'Hoa hồng',
  user,
  meta: { diamonds, repeatCount: 1, giftId: '5655', uniqueId: 'lan', ...meta },
});

type Route = (body: Fields) => Fields | Promise<Fields>;

/**
 * Runs the real Chua on memory: its settings are the stored map, and its cloud calls go through
 * calls and routes. Those outlive restart(), which replaces only the module.
 */
export class TempleStage {
  readonly clock = new FakeClock();
  readonly stored = new Map<string, string>();
  readonly books = { an: new MeritBook(), binh: new MeritBook() };
  readonly calls: { path: string; body: Fields }[] = [];
  /** Tests replace these; any other path is a 404. */
  readonly routes: Record<string, Route> = { '/qua': body => this.book(body) };
  /**
   * Read at each call, so a change signs in, out or over to the other account without a rebuild.
   * Null is signed out, and book() needs an account.
   */
  username: 'an' | 'binh' | null = 'an';
  readonly donorPage = { look: { bo: 'chua', avatar: null, slug: null } as PageLook };
  /** Of the account's state. */
  writes = 0;
  chua: Chua;
  private readonly options: Partial<ChuaOptions>;

  constructor(options: Partial<ChuaOptions> = {}) {
    this.options = options;
    this.chua = this.build();
  }

  book(body: Fields): Fields {
    return this.books[this.username!].book(body['qua'] as MeritQueueRow[]);
  }

  callsOf(path: string): Fields[] {
    return this.calls.filter(call => call.path === path).map(({ body }) => body);
  }

  /** `edit` changes the stored state of the signed-in account while the module is down. */
  restart(edit?: (state: Fields) => unknown): void {
    // Closed before the state is read, so an edit works on what the module left behind.
    this.chua.close();
    const key = this.chua.account.key();
    if (edit) {
      const state = JSON.parse(this.stored.get(key) ?? '{}');
      edit(state);
      this.stored.set(key, JSON.stringify(state));
    }
    this.chua = this.build();
  }

  /** An overlay page that beats until it is told to fall silent. */
  open(id = 'obs', place: PagePlace = {}) {
    const page = {
      packages: [] as Types.TempleOverlayPackage[],
      effects: [] as Types.TempleEffect[],
      strokes: [] as Types.TempleStroke[],
      isBeating: true,
      of: <Kind extends Types.TempleEffectKind>(kind: Kind) =>
        page.effects.filter(({ loai }) => loai === kind) as unknown as Types.TempleEffect<Kind>[],
    };
    this.chua.register(id, {
      place,
      // Copied on arrival, so a package keeps what it held then even if the module goes on
      // changing the same object.
      send: state => page.packages.push(structuredClone(state)),
      sendHieuUng: effect => page.effects.push(effect),
      sendGoMo: stroke => page.strokes.push(stroke),
    });
    // The timer goes on while the page is silent, so setting isBeating back to true resumes the
    // beats. At 4000 ms apart, a MINUTE holds 15.
    const beat = () => {
      if (page.isBeating) this.chua.heartbeat(id);
      this.clock.after(4000, beat);
    };
    beat();
    return page;
  }

  private build(): Chua {
    // Async, so that a route that throws becomes a rejected promise. The call is noted first, so
    // callsOf() also finds the refused ones.
    const ask = async (path: string, body: unknown = {}) => {
      this.calls.push({ path, body: body as Fields });
      return (this.routes[path] ?? refuse(404))(body as Fields);
    };
    // The stage's options are spread last and replace whole entries: a test that passes its own
    // cloud bypasses calls and routes.
    return new Chua({
      live: { mark: effect => effect },
      clock: this.clock,
      donorPage: this.donorPage,
      settings: {
        get: key => this.stored.get(key) ?? null,
        set: (key, value) => {
          // The module may be unset here: the constructor assigns chua only once build() has
          // returned.
          if (key === this.chua?.account.key()) this.writes++;
          this.stored.set(key, value);
        },
      },
      cloud: {
        status: () => ({
          baseUrl: 'https://cloud.example',
          loggedIn: !!this.username,
          username: this.username,
        }),
        chua: (path, options) => ask(path, options?.body),
        chuaAmThanh: async () => refuse(404),
      },
      ...this.options,
    });
  }
}
