import type { PaintedSkin } from '../../../../common/jar/artwork.ts';
import {
  DAY_THANH,
  GLASS_MEASURES,
  type GlassMeasures,
  HALLOWEEN_WALL,
  JAR_SIDE,
} from '../../../../common/jar/geometry.ts';
import type { JarSkin } from '../../../../types/jar.ts';
import type { Point } from './frame.ts';

/** The classic jar needs no picture, and stands in until a skin's has come. */
export type DrawnSkin = JarSkin | 'classic';

export interface JarGeometry {
  w: number;
  h: number;
  /** The wall's centre line, from the left rim round the bottom to the right rim. */
  thanh: readonly Point[];
  /** The centre and half width of the zone in which beads are dropped. */
  giua: number;
  nuaMieng: number;
  /** A bead below this line has entered the jar. */
  yCo: number;
  /** Beads above this line still crowd the drop zone. */
  yMieng: number;
  /** Of a measured artwork: the centre and the width that the donor row has. */
  giuaTop?: number;
  longTop?: number;
}

const CLASSIC_LEFT: Point[] = [
  [60, 8],
  [60, 46],
  [18, 106],
  [18, 480],
  [26, 518],
  [50, 544],
  [86, 552],
];

const THANH = [...CLASSIC_LEFT, ...CLASSIC_LEFT.map(([x, y]): Point => [JAR_SIDE - x, y]).reverse()];

/** The wall runs just outside the glass, so that its inner face is the edge that the picture shows. */
function taoHinh({ vanh, co, vai, mieng, than, day, bo }: GlassMeasures): JarGeometry {
  const side = (neck: number, body: number, outward: number): Point[] => [
    [neck + outward * DAY_THANH, vanh],
    [neck + outward * DAY_THANH, co],
    [body + outward * DAY_THANH, vai],
    ...[0, 1, 2, 3, 4].map((step): Point => {
      const angle = (step * Math.PI) / 8;
      const reach = bo + DAY_THANH;
      return [body + outward * (reach * Math.cos(angle) - bo), day - bo + reach * Math.sin(angle)];
    }),
  ];
  return {
    w: JAR_SIDE,
    h: JAR_SIDE,
    thanh: [...side(mieng[0], than[0], -1), ...side(mieng[1], than[1], 1).reverse()],
    giua: (mieng[0] + mieng[1]) / 2,
    nuaMieng: (mieng[1] - mieng[0]) / 2 - 5,
    yCo: co + 8,
    yMieng: vanh + 8,
  };
}

export const OUTLINES: Record<PaintedSkin | 'classic', JarGeometry> = {
  classic: { w: JAR_SIDE, h: 560, thanh: THANH, giua: 220, nuaMieng: 146, yCo: 60, yMieng: 40 },
  cute: taoHinh(GLASS_MEASURES.cute),
  luxury: taoHinh(GLASS_MEASURES.luxury),
  mystical: taoHinh(GLASS_MEASURES.mystical),
  minimal: taoHinh(GLASS_MEASURES.minimal),
  halloween: {
    w: JAR_SIDE,
    h: JAR_SIDE,
    thanh: HALLOWEEN_WALL,
    giua: 220,
    nuaMieng: 64,
    yCo: 150,
    yMieng: 78,
  },
};

/** The box round a wall's points. */
export function extentOf(points: readonly Point[]) {
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)];
  return { left: Math.min(...xs), right: Math.max(...xs), top: Math.min(...ys), bottom: Math.max(...ys) };
}
