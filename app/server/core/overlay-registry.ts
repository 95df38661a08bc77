/** An overlay page beats every 4 s; one that stays silent this long is taken for gone. */
const RENDERER_TTL = 15_000;

export type Seen<Page> = Page & { seenAt: number };

/**
 * The open pages of one overlay, by connection, and the one among them that is the output: the first that is
 * no preview. It keeps the role while it lives.
 */
export class OverlayRegistry<Page extends { preview: boolean }> {
  /** The pages that are heard from, in the order in which they came. */
  readonly viewers = new Map<string, Seen<Page>>();
  /** Silent pages whose connection is still open: a page out of sight beats only once a minute. */
  private readonly silent = new Map<string, Page>();
  private outputId: string | null = null;
  private readonly now: () => number;

  constructor(now: () => number) {
    this.now = now;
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
    const stays = this.outputId !== null && this.viewers.get(this.outputId)?.preview === false;
    if (!stays) this.outputId = [...this.viewers].find(([, { preview }]) => !preview)?.[0] ?? null;
    return this.outputId;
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
