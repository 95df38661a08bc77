import type { LikeTally } from '../../../types/likeboard.ts';
import { CountUp } from '../../shared/lib/count-up.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { setImage, TRANSPARENT_PIXEL } from '../../shared/lib/picture.ts';

export const COUNTING = { durationMs: 600 };

/** The ranks of the previous paint by viewer id; null before the first, which celebrates nobody. */
export type PreviousRanks = ReadonlyMap<string, number> | null;

/** A viewer's photo, name and likes, on the podium or in a row. */
export class ViewerFields {
  readonly photo: HTMLImageElement;
  readonly name: HTMLElement;
  readonly likes: HTMLElement;
  private readonly count: CountUp;
  private viewerId: string | undefined;

  constructor(place: 'podium' | 'row') {
    this.photo = el('img', { className: `${place}-avatar photo`, alt: '', draggable: false });
    this.name = el('span', { className: `${place}-name` });
    this.likes = el('span', { className: `${place}-likes` });
    this.count = new CountUp(this.likes, COUNTING);
    this.clear();
  }

  /** A new viewer's likes do not count across from those of the one before. */
  show({ id, name, avatar, likes }: LikeTally): void {
    if (id === this.viewerId) this.count.to(likes);
    else this.count.set(likes);
    this.viewerId = id;
    setText(this.name, name);
    setImage(this.photo, avatar, TRANSPARENT_PIXEL);
  }

  clear(): void {
    this.show({ id: '', name: '', avatar: null, likes: 0 });
  }
}
