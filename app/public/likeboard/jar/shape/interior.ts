// Finds the hollow of a designed jar in its picture's transparency.
import { JAR_SIDE } from '../../../../common/jar/geometry.ts';
import type { Point } from './frame.ts';
import type { JarGeometry } from './outlines.ts';

/** Cells along each side of the sample. */
export const GRID = 100;

const UNIT = JAR_SIDE / GRID;
const CLEAR_BELOW_ALPHA = 100;
/** A walk that gets this far has left the jar. */
const [LEFT_EDGE, RIGHT_EDGE] = [5, 95];
const PROBES = [50, 45, 55, 40, 60, 35];
const MOST_BRIDGED_ROWS = 3;
const FEWEST_ROWS = 8;

type IsClear = (column: number, row: number) => boolean;

/** A clear stretch of a row, by the opaque cells at its ends. */
interface Span {
  row: number;
  left: number;
  right: number;
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)];

function walk(isClear: IsClear, from: number, row: number, way: -1 | 1): number {
  let column = from;
  while (column > LEFT_EDGE && column < RIGHT_EDGE && isClear(column, row)) column += way;
  return column;
}

const spanOf = (isClear: IsClear, row: number): Span | undefined =>
  PROBES.map(probe => ({
    row,
    left: walk(isClear, probe, row, -1),
    right: walk(isClear, probe, row, 1),
  })).find(({ left, right }) => left > LEFT_EDGE && right < RIGHT_EDGE && right - left >= 15);

/** A thin rim drawn across the mouth does not cut it off. */
function longestRun(isClear: IsClear): Span[] {
  let longest: Span[] = [];
  let run: Span[] = [];
  for (let row = 15; row <= 91; row++) {
    const span = spanOf(isClear, row);
    if (!span) continue;
    if (row - (run.at(-1)?.row ?? row) > MOST_BRIDGED_ROWS + 1) run = [];
    run.push(span);
    if (run.length > longest.length) longest = run;
  }
  return longest;
}

function wallOf(run: Span[]): Point[] {
  const rows = run.filter((_, index) => index % 2 === 0 || index === run.length - 1);
  const last = run.at(-1)!;
  rows.push({ ...last, row: last.row + 2 });
  return [
    ...rows.map(({ left, row }): Point => [(left - 2) * UNIT, row * UNIT]),
    ...rows.map(({ right, row }): Point => [(right + 2) * UNIT, row * UNIT]).reverse(),
  ];
}

/** By the jar's outside: an ornament in the mouth can cut the first rows of the hollow off-centre. */
function centreOf(isClear: IsClear, first: Span): number {
  const columns = Array.from({ length: GRID }, (_, column) => column);
  const middles: number[] = [];
  for (let row = first.row; row < Math.min(GRID, first.row + 9); row++) {
    const opaque = columns.filter(column => !isClear(column, row));
    if (opaque.length > 1) middles.push((opaque[0]! + opaque.at(-1)!) / 2);
  }
  return median(middles) ?? (first.left + first.right) / 2;
}

/** Towards the left: a character beside the jar usually covers its right edge. */
function halfWidthOf(isClear: IsClear, run: Span[], centre: number): number | undefined {
  const column = Math.round(centre);
  const open = run.filter(({ row }) => isClear(column, row));
  return median(open.map(({ row }) => centre - walk(isClear, column, row, -1)));
}

/** Null for a picture without a closed hollow. */
export function measureInterior(alphaAt: (column: number, row: number) => number): JarGeometry | null {
  const isClear: IsClear = (column, row) => alphaAt(column, row) < CLEAR_BELOW_ALPHA;
  const run = longestRun(isClear);
  if (run.length < FEWEST_ROWS) return null;
  const first = run[0]!;
  const halfMouth = (first.right - first.left) / 2;
  const centre = centreOf(isClear, first);
  return {
    w: JAR_SIDE,
    h: JAR_SIDE,
    thanh: wallOf(run),
    giua: (first.left + halfMouth) * UNIT,
    nuaMieng: Math.max(15, halfMouth * UNIT - 7),
    yMieng: first.row * UNIT + 4,
    yCo: first.row * UNIT + 12,
    giuaTop: (centre + 0.5) * UNIT,
    longTop: 2 * (halfWidthOf(isClear, run, centre) ?? halfMouth) * UNIT,
  };
}
