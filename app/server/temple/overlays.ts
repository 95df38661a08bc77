import { randomUUID } from 'node:crypto';
import type * as Types from '../../types/temple.ts';
import { OverlayRegistry } from '../core/overlay-registry.ts';
import { type PagePlace, standingOf } from '../core/page-standing.ts';

export interface TempleOverlayViewer {
  place: PagePlace;
  send(state: Types.TempleOverlayPackage): void;
  sendHieuUng(effect: Types.TempleEffect): void;
  sendGoMo(stroke: Types.TempleStroke): void;
}

/** The open temple overlays. All of them draw everything; only the output sounds. */
export class TempleOverlays extends OverlayRegistry<TempleOverlayViewer> {
  private readonly onShown: (effect: Types.TempleEffectBody) => void;

  constructor(now: () => number, onShown: (effect: Types.TempleEffectBody) => void) {
    super(now);
    this.onShown = onShown;
  }

  isOpen(): boolean {
    this.alive();
    return this.viewers.size > 0;
  }

  hasPreview(): boolean {
    return this.viewers.values().some(({ place }) => place.xemTruoc);
  }

  /** Whether a page of another overlay is on air where the temple is: in OBS, and not in a browser tab beside it. */
  isSeenBeside(place: PagePlace): boolean {
    const output = this.viewers.get(this.alive() ?? '');
    return !place.isHidden && (!output || standingOf(place) >= standingOf(output.place));
  }

  phat(effect: Types.TempleEffectBody, { chiXemTruoc = false } = {}): void {
    const id = `hu-${randomUUID()}`;
    const outputId = this.alive();
    this.sendEach((page, pageId) => {
      if (page.place.xemTruoc || !chiXemTruoc)
        page.sendHieuUng({ ...effect, id, amThanh: pageId === outputId });
    });
    this.onShown(effect); // it is written down only once the pages have been sent the effect
  }

  goMo(stroke: Omit<Types.TempleStroke, 'amThanh'>, isAudible: boolean): void {
    const outputId = this.alive();
    this.sendEach((page, pageId) => page.sendGoMo({ ...stroke, amThanh: isAudible && pageId === outputId }));
  }
}
