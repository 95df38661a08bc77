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
  private readonly isPlaying: (id: string) => boolean;

  /** What has begun stays where it is: an output that `isPlaying` is not replaced while it lives. */
  constructor(now: () => number, isPlaying: (id: string) => boolean = () => false) {
    this.now = now;
    this.isPlaying = isPlaying;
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
    const [sources, highest] = [this.sources(), this.highest()];
    const { outputId } = this;
    const stays =
      highest.includes(outputId ?? '') || (outputId && sources.has(outputId) && this.isPlaying(outputId));
    if (!stays) this.outputId = highest[0] ?? null;
    return this.outputId;
  }

  /** Whether what begins now would be seen. */
  isOnAir(): boolean {
    this.alive();
    const page = this.viewers.get(this.highest()[0] ?? '');
    return page !== undefined && !page.place.isHidden;
  }

  /** Whether what plays on the output goes on out of sight, while another page is on air. */
  isCutOff(): boolean {
    return this.isOnAir() && this.sources().get(this.outputId ?? '')?.isHidden === true;
  }

  has(id: string): boolean {
    return this.viewers.has(id) || this.silent.has(id);
  }

  /** A page whose scene is off air hardly beats, and keeps its place all the same. */
  private sources(): Map<string, PagePlace> {
    const offAir = [...this.silent].filter(([, { place }]) => place.isHidden);
    const pages = [...this.viewers, ...offAir].map(([id, { place }]) => [id, place] as const);
    return new Map(pages.filter(([, { xemTruoc }]) => !xemTruoc));
  }

  private highest(): string[] {
    const standings = [...this.sources()].map(([id, place]) => ({ id, standing: standingOf(place) }));
    const top = Math.max(...standings.map(({ standing }) => standing));
    return standings.filter(({ standing }) => standing === top).map(({ id }) => id);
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
