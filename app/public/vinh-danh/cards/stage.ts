// Fills the stage with the honour cards, on their own page and in their block of the screen overlay.
import type { HonourState } from '../../../types/honour.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { AvatarFrameV3 } from '../ghep-khung/index.ts';
import { HonourCardView } from './card-view.ts';
import { type CardLook, looksOf, modeOf } from './looks.ts';

function cardList(): ListView<CardLook> {
  const daVe = new WeakMap<HTMLElement, HonourCardView>();
  return {
    cells: new Map(),
    create() {
      const view = new HonourCardView();
      daVe.set(view.element, view);
      return view.element;
    },
    update: (cell, look) => guarded('vinh-danh', () => daVe.get(cell)?.draw(look)),
    removed: cell => daVe.get(cell)?.stop(),
  };
}

export function startHonourCards(socket: Channel): void {
  const stage = byId('vd-san');
  const block = stage.closest<HTMLElement>('.khoi');
  const mode = modeOf(new URLSearchParams(location.search));
  const list = cardList();
  let state: HonourState | undefined;

  function ve(): void {
    // a hidden block holds no cards, so that no animation runs unseen
    const looks = state && !block?.hidden ? looksOf(state, mode) : [];
    patchList(stage, looks, list);
    stage.classList.toggle(
      'buc',
      looks.some(look => look.podiumRank !== null),
    );
  }

  stage.classList.toggle('mot-the', mode.onlyCard !== null);
  socket.on('vinh-danh', next => {
    state = next;
    ve();
  });
  if (block) {
    // the host writes the attribute with each of its own states, changed or not
    const onHiding = ([first]: MutationRecord[]) => (first?.oldValue !== null) !== block.hidden && ve();
    new MutationObserver(onHiding).observe(block, { attributeFilter: ['hidden'], attributeOldValue: true });
  }
  Object.assign(globalThis, { AvatarFrameV3 });
}
