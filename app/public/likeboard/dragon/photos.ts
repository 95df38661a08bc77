import { atLast } from '../../../common/again.ts';
import type { RankedViewer } from '../../../types/likeboard.ts';
import { loadImage } from '../../shared/lib/picture.ts';

/** The photos of the viewers on the board, each asked for once per address, and of nobody else. */
export class Photos {
  readonly loaded = new Map<string, HTMLImageElement>();
  private readonly requested = new Map<string, string>();
  private readonly onLoaded: () => void;

  constructor(onLoaded: () => void) {
    this.onLoaded = onLoaded;
  }

  follow(viewers: RankedViewer[]): void {
    const wanted = new Map(viewers.map(({ id, avatar }) => [id, avatar]));
    for (const [id, url] of this.requested) {
      if (wanted.get(id) === url) continue;
      this.requested.delete(id);
      this.loaded.delete(id);
    }
    for (const [id, url] of wanted) if (url && !this.requested.has(id)) void this.request(id, url);
  }

  private async request(id: string, url: string): Promise<void> {
    this.requested.set(id, url);
    const isWanted = () => this.requested.get(id) === url;
    const photo = await atLast(() => loadImage(url), isWanted); // until then the initials show
    if (!photo || !isWanted()) return;
    this.loaded.set(id, photo);
    this.onLoaded();
  }
}
