/*
 * Plays one name frame in a loop for the parent window and reports whether it is shown. Each
 * request, a pause too, outdates the one before, so a play that was overtaken reports nothing. A
 * pause leaves the frame on stage, while the other actions clear the stage first.
 */
import { Generations } from '../../../common/waiting.ts';
import type { FromEntryPreview, ToEntryPreview } from '../../../types/room-entry-preview.ts';
import { linkToParent } from '../../shared/lib/frame-link.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { luotXemTruoc } from '../frames/choice.ts';
import type { Stage } from '../stage/stage.ts';

/** One looping name frame with its plates, as the parent window asks for it. */
export function startReview(stage: Stage): void {
  const parent = linkToParent<ToEntryPreview, FromEntryPreview>();
  const { classList } = document.documentElement;
  const requests = new Generations();
  classList.add('vp-xem-danh-hieu');

  parent.on('vzl-vp-review', request =>
    guarded('review', async () => {
      const isCurrent = requests.next();
      classList.toggle('vp-review-paused', request.action !== 'play');
      if (request.action === 'pause') return stage.nameFrame.pause();
      stage.donLuot();
      if (request.action !== 'play') return;
      try {
        await stage.nameFrame.loop(luotXemTruoc(request), isCurrent);
      } finally {
        if (isCurrent()) parent.post('vzl-vp-review-result', { ok: stage.nameFrame.isShown });
      }
    }),
  );
  // Posted last, when the listener is in place, so that the first request isn't missed.
  parent.post('vzl-vp-review-ready', {});
}
