// Where the row of the three best donors sits in a painted jar.
import { artworkUrl } from '../../../../common/jar/artwork.ts';
import { clamp } from '../../../../common/numbers.ts';
import { type DrawnSkin, extentOf, type JarGeometry } from './outlines.ts';

export interface RowPlan {
  /** In jar units. */
  top: number;
  /** The row's centre, in percent of the box. */
  left: number;
  scale: number;
  /** Names a fixed arrangement of the style sheet. */
  profile?: string;
}

/** The maker's own branded jars, on whose rim the donors have fixed seats. */
const RIM_ARTWORKS = ['00000000-0000-4000-8000-000000000001', '00000000-0000-4000-8000-000000000002'].map(
  artworkUrl,
);

const ROW_WIDTH = 400;
/** The crowns of the rank frames rise above the row. */
const CROWN_HEIGHT = 36;
const SIDE_MARGINS = 28;

export function plan(geometry: JarGeometry, skin: DrawnSkin, rowHeight = 176, artwork = ''): RowPlan {
  const isCustom = skin === 'custom';
  if (isCustom && RIM_ARTWORKS.includes(artwork))
    return { top: 0, scale: 1, left: 50, profile: 'morvantine-rim' };
  const { thanh, yCo, longTop, giua, giuaTop = giua, w } = geometry;
  const wall = thanh.length > 0 ? extentOf(thanh) : { left: 0, right: 300 + SIDE_MARGINS, bottom: 370 };
  const start = isCustom ? Math.max(100, yCo + 8) : Math.max(145, yCo + 12);
  const height = Math.max(50, Math.min(420, wall.bottom) - 14 - start);
  const width = (longTop ?? wall.right - wall.left) - SIDE_MARGINS;
  const scale = clamp(Math.min(width / ROW_WIDTH, height / (rowHeight + CROWN_HEIGHT + 8)), 0.24, 0.72);
  return { top: start + CROWN_HEIGHT * scale + 2, scale, left: (giuaTop / w) * 100 };
}
