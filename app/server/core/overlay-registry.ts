import { type PagePlace, standingOf } from './page-standing.ts';

/** An overlay page beats every 4 s; one that stays silent this long is taken for gone. */
const RENDERER_TTL = 15_000;

export type Seen<Page> = Page & { seenAt: number };

/**
 * The open pages of one overlay, by connection, and the one among them that is the output: whoever stands highest, and
 * no preview. Between equals the first keeps the role while it lives.
 */
export class OverlayRegistry<Page extends { place: PagePlace }> {
  /** The pages that are heard from, in the order in which they came. */
  readonly viewers = new Map<string, Seen<Page>>();
  /** Silent pages whose connection is still open: a page out of sight beats only once a minute. */
  private readonly silent = new Map<string, Page>();
  private outputId: string | null = null;
  private readonly now: () => number;
  private readonly isBusy: () => boolean;

  /** What has begun stays where it is: while it `isBusy`, a living output is not replaced. */
  constructor(now: () => number, isBusy = () => false) {
    this.now = now;
    this.isBusy = isBusy;
  }

  /** A page that registers again keeps its place. */
  register(id: string, page: Page): void {
    this.silent.delete(id);
    this.viewers.set(id, { ...page, seenAt: this.now() });
    this.alive();
  }

  /** True when the beat brought a silent page back, last in the order: it has missed packages. */
  heartbeat(id: string): boolean {
    const returning = this.silent.get(id);
    const page = returning ?? this.viewers.get(id);
    if (page) this.register(id, page);
    return returning !== undefined;
  }

  /** True when the connection had registered. */
  unregister(id: string): boolean {
    const wasKnown = this.viewers.delete(id) || this.silent.delete(id);
    this.alive();
    return wasKnown;
  }

  /** Drops the silent pages and gives the output. */
  alive(): string | null {
    for (const [id, page] of this.viewers) {
      if (this.now() - page.seenAt <= RENDERER_TTL) continue;
      this.viewers.delete(id);
      this.silent.set(id, page);
    }
    const standings = this.standings();
    const own = standings.get(this.outputId ?? '');
    if (own !== undefined && this.isBusy()) return this.outputId;
    const highest = Math.max(...standings.values());
    if (own !== highest)
      this.outputId = [...standings].find(([, standing]) => standing === highest)?.[0] ?? null;
    return this.outputId;
  }

  has(id: string): boolean {
    return this.viewers.has(id) || this.silent.has(id);
  }

  isShown(id: string | null): boolean {
    const page = this.viewers.get(id ?? '');
    return page !== undefined && !page.place.isHidden;
  }

  /** A page whose scene is off air hardly beats, and keeps its place all the same. */
  private standings(): Map<string, number> {
    const offAir = [...this.silent].filter(([, { place }]) => place.isHidden);
    const sources = [...this.viewers, ...offAir].filter(([, { place }]) => !place.xemTruoc);
    return new Map(sources.map(([id, { place }]) => [id, standingOf(place)]));
  }

  sendEach(send: (page: Page, id: string) => void): void {
    for (const [id, page] of [...this.viewers]) {
      try {
        send(page, id);
      } catch {
        // A page that went away must not cost the others their message.
      }
    }
  }

  clear(): void {
    this.viewers.clear();
    this.silent.clear();
    this.outputId = null;
  }
}
