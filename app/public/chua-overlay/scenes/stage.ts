/*
 * Puts a big effect on the page and gives the queue a card to steer it by. The kind of effect
 * picks the scene, whose layers go into a zoomed card between what lies behind and in front.
 * Whatever the stage held before is replaced.
 */
import type { TempleEffect } from '../../../types/temple.ts';
import { byId, frameSize } from '../../shared/lib/dom.ts';
import { div } from '../page/parts.ts';
import type { PageState } from '../page/state.ts';
import type { Scene } from './anatomy.ts';
import { veDaiLe, veNangCap, veXongHua, veXongPhan } from './celebrations.ts';
import { veXinXam } from './fortune.ts';
import { vePhaLon } from './karma.ts';
import { veDanhHieu } from './promotion.ts';
import type { BigEffect, Card } from './queue.ts';

const BOTTOM_MARGIN = 48;

function sceneOf(effect: BigEffect, state: PageState): Scene {
  switch (effect.loai) {
    case 'nang-cap':
      return veNangCap(effect, state);
    case 'nghi-le':
      return veDaiLe(effect);
    case 'cong-trinh':
      return veXongPhan(effect, state);
    case 'xong-hua':
      return veXongHua(effect);
    case 'tao-nghiep':
      return vePhaLon(effect, state.clock);
    case 'xin-xam':
      return veXinXam(effect);
    default:
      // A kind that only a newer server knows plays as a promotion too.
      return veDanhHieu(effect satisfies TempleEffect<'danh-hieu'>);
  }
}

/** On a low frame, long words or an enlarged card would hang below the picture's edge. */
function liftIntoFrame(body: HTMLElement, zoom: number): void {
  // One of these three must be in every scene: the next line reads its position without a check.
  const words = body.querySelector<HTMLElement>('.plaque, .scroll, .stick-card')!;
  // With a body 600 high and words 150 high at 400, the lower edge lies 400 + 150 + 48 − 300 = 298
  // below the middle. A frame of 540 at zoom 1 has room for 270, so the body moves up by 28.
  // Dividing by the zoom puts the frame into the card's own pixels.
  const belowMiddle = words.offsetTop + words.offsetHeight + BOTTOM_MARGIN - body.offsetHeight / 2;
  const overhang = belowMiddle - frameSize().height / 2 / zoom;
  if (overhang > 0) body.style.inset = `${-overhang}px 0 ${overhang}px`;
}

export function showScene(effect: BigEffect, state: PageState): Card {
  const scene = sceneOf(effect, state);
  const body = div('card-body', ...scene.layers);
  const card = div('card', body);
  const zoom = state.coHu(effect.loai);
  card.style.setProperty('zoom', `${zoom}`);
  const element = div(`scene ${scene.className ?? ''}`, scene.behind, card, scene.inFront);
  // Must come before the lift, since elements outside the document have no size or position to
  // measure.
  byId('san-khau').replaceChildren(element);
  liftIntoFrame(body, zoom);
  return {
    close: () => element.classList.add('closing'),
    merge: strike => scene.merge?.(strike),
    remove() {
      // Ends the scene's timers before its elements leave the page.
      scene.stop?.();
      element.remove();
    },
  };
}
