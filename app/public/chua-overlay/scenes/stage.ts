import type { TempleEffect } from '../../../types/temple.ts';
import { byId } from '../../shared/lib/dom.ts';
import { div } from '../page/parts.ts';
import type { PageState } from '../page/state.ts';
import type { Scene } from './anatomy.ts';
import { veDaiLe, veNangCap, veXongHua, veXongPhan } from './celebrations.ts';
import { veXinXam } from './fortune.ts';
import { vePhaLon } from './karma.ts';
import { veDanhHieu } from './promotion.ts';
import type { BigEffect, Card } from './queue.ts';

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

export function showScene(effect: BigEffect, state: PageState): Card {
  const scene = sceneOf(effect, state);
  const card = div('card', div('card-body', ...scene.layers));
  card.style.setProperty('zoom', `${state.coHu(effect.loai)}`);
  const element = div(`scene ${scene.className ?? ''}`, scene.behind, card, scene.inFront);
  byId('san-khau').replaceChildren(element);
  return {
    close: () => element.classList.add('closing'),
    merge: strike => scene.merge?.(strike),
    remove() {
      scene.stop?.();
      element.remove();
    },
  };
}
