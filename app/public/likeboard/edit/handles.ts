/*
 * Creates the resize handles, the size badge and the two guide lines once, hidden in the body, and
 * from then on only moves, shows and hides them. A block at rest gets its handles around it; a
 * drag swaps them for guide lines, and a resize leaves just the handle in use and the badge. The
 * map from handle to direction serves both sides: it places the handles here and tells a resize
 * which way the pressed handle pulls.
 */
import { el } from '../../shared/lib/dom.ts';
import type { Place } from '../../shared/lib/overlay-preview/drag-placement.ts';
import type { Box } from '../host/geometry.ts';
import { type Direction, handlePoint } from './moves.ts';

/** Clockwise from the top left corner. */
const DIRECTIONS: Direction[] = [-1, 0, 1, 1, 1, 0, -1, -1].map((hx, index, all) => ({
  hx,
  hy: all[(index + 6) % 8]!,
}));

/** A shorter side has no room for a handle between its corners. */
const SHORTEST_SIDE_PX = 90;

/**
 * Equal signs mean the top left or bottom right corner, which share one diagonal; the other two
 * corners have opposite signs.
 */
function cursorOf({ hx, hy }: Direction): string {
  if (hx === 0) return 'ns-resize';
  if (hy === 0) return 'ew-resize';
  return hx === hy ? 'nwse-resize' : 'nesw-resize';
}

const handleOf = ({ hx, hy }: Direction): HTMLElement =>
  el('div', {
    className: `tay-co ${hx && hy ? 'goc' : 'canh'}`,
    title: 'Kéo để đổi kích thước',
    hidden: true,
    data: { hx: String(hx), hy: String(hy) },
    css: { cursor: cursorOf({ hx, hy }) },
  });

function showAt(element: HTMLElement, { x, y }: Place): void {
  Object.assign(element.style, { left: `${x}px`, top: `${y}px` });
  element.hidden = false;
}

/** What edit mode draws over the blocks: the resize handles, the size badge and the guide lines. */
export class Handles {
  /**
   * Keyed by element, so that a pressed handle leads straight to its direction.
   */
  readonly directions = new Map(DIRECTIONS.map(direction => [handleOf(direction), direction]));
  private readonly badge = el('div', { className: 'co-hien', hidden: true });
  private readonly upright = el('div', { className: 'duong-giong doc', hidden: true });
  private readonly level = el('div', { className: 'duong-giong ngang', hidden: true });

  constructor() {
    document.body.append(this.upright, this.level, ...this.directions.keys(), this.badge);
  }

  surround(box: Box): void {
    this.hide();
    for (const [handle, direction] of this.directions) {
      // A middle handle needs room along the side it sits on: the width for top and bottom, the
      // height for left and right. Corners pass regardless of size. A box of 200 by 60 shows its
      // corners, top and bottom, but not left and right.
      const side = direction.hx === 0 ? box.width : direction.hy === 0 ? box.height : SHORTEST_SIDE_PX;
      if (side >= SHORTEST_SIDE_PX) showAt(handle, handlePoint(box, direction));
    }
  }

  /** Only the handle in use, with the scale above it. */
  showResize(handle: HTMLElement, point: Place, co: number): void {
    for (const other of this.directions.keys()) other.hidden = other !== handle;
    // A scale of 1.25 reads 125%.
    this.badge.textContent = `${Math.round(co * 100)}%`;
    showAt(handle, point);
    showAt(this.badge, point);
  }

  showGuides(x: number | null, y: number | null): void {
    // Clears the line of the previous move as well as the handles, so two nulls leave nothing
    // showing.
    this.hide();
    if (x !== null) showAt(this.upright, { x, y: 0 });
    if (y !== null) showAt(this.level, { x: 0, y });
  }

  hide(): void {
    for (const element of [...this.directions.keys(), this.badge, this.upright, this.level])
      element.hidden = true;
  }
}
