// Finds the beads that may touch. A bead is entered in every cell that it covers, so the cells can stay as small
// as the common bead, and one huge gift does not make each small one meet hundreds of others.
import type { JarScreenBead } from './bead.ts';

/** Beads this close count as neighbours: the passes of one step push them about. */
const REACH = 1.2;
const CELL_IN_RADII = 4;
const MOST_CELLS = 16_384;

type Numbers = Int32Array<ArrayBuffer>;

const atLeast = (numbers: Numbers, length: number): Numbers =>
  numbers.length >= length ? numbers : new Int32Array(length * 2);

/** Keeps its tables from step to step, so that a step leaves no garbage. */
export class Neighbours {
  /** Two places in the list of beads for each pair; only the first `length` numbers are of this step. */
  pairs = new Int32Array(1024);
  length = 0;
  /** Of each bead: first column, last column, first row, last row. */
  private covered = new Int32Array(0);
  /** Of each cell the newest entry, of each entry its bead and the entry before it. */
  private newest = new Int32Array(0);
  private entries = new Int32Array(0);

  find(beads: readonly JarScreenBead[]): void {
    this.length = 0;
    if (beads.length < 2) return;
    const columns = this.cover(beads);
    const { covered, newest, entries } = this;
    let entryCount = 0;
    for (let index = 0; index < beads.length; index++) {
      const at = index * 4;
      for (let row = covered[at + 2]!; row <= covered[at + 3]!; row++) {
        for (let column = covered[at]!; column <= covered[at + 1]!; column++) {
          const cell = row * columns + column;
          this.meet(beads, index, newest[cell]!, column, row);
          entries[entryCount] = index;
          entries[entryCount + 1] = newest[cell]!;
          newest[cell] = entryCount;
          entryCount += 2;
        }
      }
    }
  }

  /** Lays an empty grid over the beads and gives its number of columns. */
  private cover(beads: readonly JarScreenBead[]): number {
    let [left, top, right, bottom, squares] = [Infinity, Infinity, -Infinity, -Infinity, 0];
    for (const { x, y, r } of beads) {
      left = Math.min(left, x - r * REACH);
      right = Math.max(right, x + r * REACH);
      top = Math.min(top, y - r * REACH);
      bottom = Math.max(bottom, y + r * REACH);
      squares += r * r;
    }
    const smallestCell = Math.sqrt(((right - left) * (bottom - top)) / (MOST_CELLS + beads.length * 4));
    const perPixel = 1 / Math.max(smallestCell, CELL_IN_RADII * Math.sqrt(squares / beads.length));
    const covered = atLeast(this.covered, beads.length * 4);
    let entryCount = 0;
    for (let at = 0; at < beads.length * 4; at += 4) {
      const { x, y, r } = beads[at / 4]!;
      covered[at] = (x - r * REACH - left) * perPixel;
      covered[at + 1] = (x + r * REACH - left) * perPixel;
      covered[at + 2] = (y - r * REACH - top) * perPixel;
      covered[at + 3] = (y + r * REACH - top) * perPixel;
      entryCount += (covered[at + 1]! - covered[at]! + 1) * (covered[at + 3]! - covered[at + 2]! + 1);
    }
    const columns = Math.floor((right - left) * perPixel) + 1;
    const cells = columns * (Math.floor((bottom - top) * perPixel) + 1);
    this.covered = covered;
    this.entries = atLeast(this.entries, entryCount * 2);
    this.newest = atLeast(this.newest, cells).fill(-1, 0, cells);
    return columns;
  }

  /** Pairs a bead with those already in a cell. Two that share several cells are paired in the first only. */
  private meet(
    beads: readonly JarScreenBead[],
    index: number,
    newest: number,
    column: number,
    row: number,
  ): void {
    const { covered, entries } = this;
    const bead = beads[index]!;
    const isFirstColumn = covered[index * 4] === column;
    const isFirstRow = covered[index * 4 + 2] === row;
    for (let entry = newest; entry >= 0; entry = entries[entry + 1]!) {
      const other = entries[entry]!;
      if (!isFirstColumn && covered[other * 4] !== column) continue;
      if (!isFirstRow && covered[other * 4 + 2] !== row) continue;
      const { x, y, r } = beads[other]!;
      if ((x - bead.x) ** 2 + (y - bead.y) ** 2 < ((r + bead.r) * REACH) ** 2) this.add(other, index);
    }
  }

  private add(first: number, second: number): void {
    if (this.length === this.pairs.length) {
      const full = this.pairs;
      this.pairs = new Int32Array(full.length * 2);
      this.pairs.set(full);
    }
    this.pairs[this.length++] = first;
    this.pairs[this.length++] = second;
  }
}
