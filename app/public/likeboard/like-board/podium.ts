/*
 * Fills the podium places with the best viewers. The slots are built once and laid out in podium
 * order, and each finds its viewer by its own rank, so the order on screen does not depend on the
 * order of the data. Drawing again reuses the same elements.
 */
import { PODIUM_ORDER, type PodiumRank, rankMark } from '../../../common/likeboard/podium.ts';
import type { RankedViewer } from '../../../types/likeboard.ts';
import { el } from '../../shared/lib/dom.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { type PreviousRanks, ViewerFields } from './viewer-fields.ts';

const CLIMB_MS = 750;

function buildSlot(rank: PodiumRank) {
  const fields = new ViewerFields('podium');
  const medal = el('span', { className: 'podium-medal' }, rankMark(rank));
  const portrait = el('div', { className: 'podium-portrait' }, fields.photo, medal);
  const element = el(
    'div',
    { className: `podium-slot rank-${rank} empty` },
    portrait,
    fields.name,
    fields.likes,
  );
  return { rank, fields, element };
}

export class Podium {
  private readonly slots = PODIUM_ORDER.map(buildSlot);

  constructor(container: HTMLElement) {
    container.append(...this.slots.map(({ element }) => element));
  }

  draw(top: RankedViewer[], previous: PreviousRanks): void {
    for (const { rank, fields, element } of this.slots) {
      // Relies on the list being sorted by rank without gaps: rank 1 is read at index 0.
      const viewer = top[rank - 1];
      element.classList.toggle('empty', !viewer);
      if (!viewer) {
        fields.clear();
        continue;
      }
      fields.show(viewer);
      // A viewer without an earlier rank counts as Infinity, so entering the podium is a climb
      // too. From 2 to 1 animates, from 1 to 2 does not.
      if (previous && rank < (previous.get(viewer.id) ?? Infinity))
        restartAnimation(element, 'level-up', CLIMB_MS);
    }
  }
}
