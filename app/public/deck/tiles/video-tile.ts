// What a video tile does on every page: it shows its clip, plays it, takes files and changes places.
import type { DeckTile } from '../../../types/rows.ts';
import { acceptFileDrops } from '../../shared/lib/file-drop.ts';
import { onMenuRequest } from '../../shared/lib/layers/tile-menu.ts';
import { Deck } from '../page/shared-deck.ts';

export class VideoTile {
  /** Stands in the grid and carries the marks. */
  readonly element: HTMLElement;
  protected readonly face: HTMLElement;
  private readonly id: number;
  private painted = '';

  /** The face is the button that plays; it may be the tile itself. */
  constructor(id: number, element: HTMLElement, face: HTMLElement = element) {
    this.id = id;
    this.element = element;
    this.face = face;
    face.onclick = () => this.press();
    onMenuRequest(element, (x, y) => this.withTile(slot => DeckMenu?.open(slot, x, y)));
    acceptFileDrops(element, file => void Deck.uploadAndAssign(id, file));
    globalThis.VZLTileSwap?.(element, 'deck', id, Deck.loadSlots);
  }

  update(slot: DeckTile): void {
    const signature = Deck.faceSignature(slot);
    if (signature !== this.painted) Deck.paintFace(this.face, slot);
    this.painted = signature;
    this.element.title = this.tooltipOf(slot);
    this.face.setAttribute('aria-label', Deck.labelFor(slot));
    this.mark();
  }

  mark(): void {
    const { playing, pending } = Deck.state;
    this.element.classList.toggle('is-playing', playing.has(this.id));
    this.element.classList.toggle('is-pending', pending.has(this.id));
    this.face.setAttribute('aria-pressed', String(playing.has(this.id)));
  }

  protected tooltipOf(slot: DeckTile): string {
    return Deck.labelFor(slot);
  }

  /** Acts on the tile as it is now. */
  protected withTile(act: (slot: DeckTile) => void): void {
    const slot = Deck.slotById(this.id);
    if (slot) act(slot);
  }

  private press(): void {
    this.withTile(slot => (slot.video_filename ? void Deck.toggle(slot.id) : ChonVideo?.mo(slot)));
  }
}
