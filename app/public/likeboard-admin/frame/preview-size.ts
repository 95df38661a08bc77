import type { OverlayLayoutConfig } from '../../../types/layers.ts';

/** The right pane's inner margins and border. */
export const PANE_EDGES_PX = 34;

const RATIO = 16 / 9;

function fittingWidth(khung: OverlayLayoutConfig['khung'], panesWidth: number, room: number): number {
  if (khung === 'doc')
    return Math.min(Math.max(300, room) / RATIO, Math.max(220, panesWidth * 0.45 - PANE_EDGES_PX));
  const width = Math.max(360, Math.min(panesWidth * 0.56 - PANE_EDGES_PX, 1100));
  return room > 150 ? Math.min(width, room * RATIO) : width;
}

/** The preview's box, from the width of both panes and the height of its own area. */
export function coKhung(khung: OverlayLayoutConfig['khung'], panesWidth: number, areaHeight: number) {
  const exact = fittingWidth(khung, panesWidth, areaHeight - 12);
  const width = Math.round(exact);
  return khung === 'doc'
    ? { width, height: Math.round(exact * RATIO), scale: width / 1080 }
    : { width, height: Math.round(exact / RATIO), scale: width / 1920 };
}
