/*
 * Fills the stage for one turn and hands back the rise that was read from it. Texts go in by
 * element id, and pictures go through ganAnh, which leaves one that is already in place alone. The
 * stage is reused, so what an earlier turn set must be undone here.
 */
import { ANH_CHU_MAC_DINH, SAMPLE_AVATAR, SAMPLE_SENDER } from '../../../common/room-entry/artwork.ts';
import type { LevelUpBannerTurn } from '../../../types/room-entry-preview.ts';
import { byId } from '../../shared/lib/dom.ts';
import { rankLayer } from './pictures.ts';
import { anhTimBac, bannerTexts, joinPictures, type Rise, readRise } from './turn.ts';

/** Pictures from TikTok expire: each assignment may fall back once. */
export function ganAnh(id: string, url: string, fallback?: string): void {
  const image = byId<HTMLImageElement>(id);
  // The attribute holds the URL as it was written, whereas the src property would give it resolved
  // to an absolute one.
  if (image.getAttribute('src') === url) return;
  image.onerror = () => {
    // Cleared before the fallback is tried, or a fallback that also fails would call this without
    // end.
    image.onerror = null;
    if (fallback) image.src = fallback;
  };
  // or the viewer before would show until the new picture has come
  image.removeAttribute('src');
  image.src = url;
}

/** Writes every text and picture of a turn onto the stage. */
export function datNoiDung(stage: HTMLElement, turn: LevelUpBannerTurn): Rise {
  const rise = readRise(turn);
  for (const [id, text] of Object.entries(bannerTexts(turn, rise))) byId(id).textContent = text;
  ganAnh('tc-avt-anh', turn.avatar || SAMPLE_AVATAR, SAMPLE_AVATAR);
  ganAnh('tc-avt-vong', rankLayer(rise.look.khungTop, 'ring'));
  ganAnh('tc-avt-de', rankLayer(rise.look.khungTop, 'crest'));
  ganAnh('tc-icon-cu', anhTimBac(rise.oldTier));
  ganAnh('tc-icon-moi', anhTimBac(rise.newTier));
  byId('tc-avt-chu').hidden = !turn.chuPhong;
  if (turn.chuPhong) ganAnh('tc-avt-chu', turn.chuPhong, ANH_CHU_MAC_DINH);

  // Otherwise a rise that follows a join would keep the join's mode.
  delete stage.dataset['cheDo'];
  if (!rise.isJoin) return rise;
  stage.dataset['cheDo'] = 'gia-nhap';
  const { sender, host } = joinPictures(turn);
  for (const id of ['tc-bay-anh-trai', 'tc-bay-loe-trai', 'tc-gn-avt']) ganAnh(id, sender, SAMPLE_SENDER);
  for (const id of ['tc-bay-anh-phai', 'tc-bay-loe-phai', 'tc-gn-avt-chu'])
    ganAnh(id, host, ANH_CHU_MAC_DINH);
  return rise;
}
