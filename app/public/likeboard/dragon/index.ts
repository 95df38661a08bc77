// The dragon board as the page offers it to outsiders.
import {
  DRAGON_BOXES,
  DRAGON_CANVAS,
  DRAGON_ROWS,
  DRAGON_TEXTS,
  PODIUM_SLOTS,
} from '../../../common/likeboard/geometry.ts';
import { clean } from './board-data.ts';
import { draw, drawLayer, load } from './layers.ts';
import { drawData, drawRanks } from './paint-data.ts';
import { FPS, FRAMES, parts, scenes, timeline } from './timeline.ts';
import { type DragonOptions, DragonView } from './view.ts';

/**
 * The freeze covers only this object's own properties; nested ones such as `layout` can still be
 * changed. The drawing functions work on a context that the caller supplies, whereas `create`
 * returns a view that loads the artwork and runs the loop itself.
 */
export const VZLDragonLeaderboard = Object.freeze({
  W: DRAGON_CANVAS.width,
  H: DRAGON_CANVAS.height,
  FPS,
  FRAMES,
  parts,
  layout: { ...DRAGON_BOXES, ...DRAGON_TEXTS, rows: DRAGON_ROWS, slots: PODIUM_SLOTS },
  scenes,
  timeline,
  drawLayer,
  drawData,
  drawRanks,
  draw,
  load,
  create: (canvas: HTMLCanvasElement, options?: DragonOptions) => new DragonView(canvas, options),
  clean,
});
