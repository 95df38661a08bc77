import { byId } from '../../shared/lib/dom.ts';
import type { Stage } from '../stage/stage.ts';

/** Lays the outlines over what they stand for: the band, and either the frame or the banner. */
export function placeOutlines(stage: Stage, areShown: boolean, isBannerUp: boolean): void {
  byId('vp-gioi-video').hidden = !areShown;

  const frameOutline = byId('vp-gioi-khung');
  const { box } = stage.topFrame.isShown ? stage.topFrame : stage.nameFrame;
  frameOutline.hidden = !areShown || isBannerUp;
  Object.assign(frameOutline.style, sizeOf(box));

  const bannerOutline = byId('vp-gioi-tc');
  const cluster = areShown && isBannerUp ? stage.banner.khungChinh() : null;
  bannerOutline.hidden = !cluster;
  if (cluster) Object.assign(bannerOutline.style, sizeOf(cluster), { top: `${cluster.offsetTop}px` });
}

/** The box at rest, whatever its entrance is doing to it. */
const sizeOf = ({ offsetLeft, offsetWidth, offsetHeight }: HTMLElement) => ({
  left: `${offsetLeft}px`,
  width: `${offsetWidth}px`,
  height: `${offsetHeight}px`,
});
