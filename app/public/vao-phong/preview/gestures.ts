/*
 * Turns drags on the preview's outlines into changes of the layout. A press takes the
 * configuration and makes a gesture from it; each pointer move asks the gesture for a new value,
 * which is held and shown, and the release rounds the last value and saves it. The held change can
 * be read from outside, so that Preview can lay it over a state that arrives in mid-drag.
 */
import type { Size } from '../../../common/box.ts';
import { roundTo } from '../../../common/numbers.ts';
import { LAYOUT_LIMITS } from '../../../common/room-entry/rules.ts';
import type { RoomEntryConfig, RoomEntryPatch } from '../../../types/room-entry.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { letDrag } from '../../shared/lib/follow-pointer.ts';
import {
  bandHeight,
  coToiDa,
  type Direction,
  HUONG_CO,
  moved,
  type Place,
  type Point,
  resized,
} from './moves.ts';

type Change = Omit<RoomEntryPatch, 'quyTac'>;

export interface Edited {
  config(): RoomEntryConfig | null;
  /** Shows the values under the pointer, without saving them. */
  show(change: Change): void;
  save(change: Change): void;
}

/** Something that is moved by its outline and resized by the outline's handles. */
interface Placed {
  outline: HTMLElement;
  /**
   * How far the outline's bottom lies under the mark, in per cent of the page's height. A bottom
   * at 700 of 1000 pixels means 30 without lift and 33 with a lift of 3.
   */
  lift: number;
  ceiling(page: Size): number;
  read(config: RoomEntryConfig): Place;
  write(place: Place, isResized: boolean): Change;
}

interface Gesture<Value> {
  start: Value;
  at(pointer: Point): Value;
  write(value: Value): Change;
  round(value: Value): Value;
}

const pageSize = (): Size => ({ width: innerWidth, height: innerHeight });

const roundPlace = ({ x, cach, co }: Place): Place => ({
  x: Math.round(x),
  cach: Math.round(cach),
  co: roundTo(co, 2),
});

const placedThings = (): Placed[] => [
  {
    outline: byId('vp-gioi-khung'),
    lift: 0,
    ceiling: coToiDa,
    read: ({ khungX, khungCach, khungCo }) => ({ x: khungX, cach: khungCach, co: khungCo }),
    // A mere move leaves the scale out of the change: spreading false adds nothing.
    write: ({ x, cach, co }, isResized) => ({
      khungX: x,
      khungCach: cach,
      ...(isResized && { khungCo: co }),
    }),
  },
  {
    outline: byId('vp-gioi-tc'),
    lift: 3,
    ceiling: () => LAYOUT_LIMITS.scale[1],
    read: ({ thangCap, khungX, khungCach, khungCo }) => ({
      x: thangCap.x ?? khungX,
      cach: thangCap.cach ?? khungCach,
      co: thangCap.co ?? khungCo,
    }),
    // Writes all three values even after a move, so those that read borrowed from the frame become
    // the banner's own.
    write: thangCap => ({ thangCap }),
  },
];

/**
 * -1, 0 and 1 become 0%, 50% and 100% of the outline; a direction with no zero is a corner.
 */
function resizeHandle([hx, hy]: Direction): HTMLElement {
  return el('i', {
    className: `vp-tay vp-tay-8 ${hx && hy ? 'goc' : 'canh'}`,
    title: 'Kéo để đổi kích thước',
    data: { hx: String(hx), hy: String(hy) },
    css: { left: `${(hx + 1) * 50}%`, top: `${(hy + 1) * 50}%` },
  });
}

/** The drags of the edit mode. Each keeps its own values, so a state that arrives meanwhile takes nothing away. */
export class Gestures {
  /** The values of the drag that is going on. */
  held: Change | null = null;
  private readonly edited: Edited;

  constructor(edited: Edited) {
    this.edited = edited;
    for (const thing of placedThings()) {
      this.letMove(thing);
      for (const direction of HUONG_CO) this.letResize(thing, direction);
    }
    this.keo(byId('vp-tay-video'), config => ({
      start: config.vungVideo,
      at: pointer => bandHeight(pointer, pageSize()),
      write: vungVideo => ({ vungVideo }),
      round: Math.round,
    }));
  }

  private letMove({ outline, read, write }: Placed): void {
    this.keo(outline, (config, press) => ({
      start: read(config),
      // Counts the whole way from the press against the place at the press, so the limits and the
      // snap to the centre don't add up from move to move.
      at: ({ x, y }) => moved(read(config), { x: x - press.x, y: y - press.y }, pageSize()),
      write: place => write(place, false),
      round: roundPlace,
    }));
  }

  /**
   * Page and box are measured once, at the press. Showing a change resizes the outline itself, and
   * a fresh box would no longer match the scale the drag started from.
   */
  private letResize({ outline, lift, ceiling, read, write }: Placed, direction: Direction): void {
    this.keo(outline.appendChild(resizeHandle(direction)), config => {
      const page = pageSize();
      const resize = {
        start: read(config),
        box: outline.getBoundingClientRect(),
        direction,
        ceiling: ceiling(page),
        lift,
      };
      return {
        start: resize.start,
        at: pointer => resized(resize, pointer, page),
        write: place => write(place, true),
        round: roundPlace,
      };
    });
  }

  private keo<Value>(
    handle: HTMLElement,
    begin: (config: RoomEntryConfig, press: Point) => Gesture<Value>,
  ): void {
    letDrag(handle, press => {
      const config = this.edited.config();
      if (!config) return null;
      window.focus(); // or the arrow keys would go on moving a slider of the settings page
      const gesture = begin(config, press);
      let value = gesture.start;
      return {
        move: pointer => {
          value = gesture.at(pointer);
          this.held = gesture.write(value);
          this.edited.show(this.held);
        },
        end: () => {
          // Cleared before saving, so that a state that comes in answer isn't overlaid with the
          // unrounded values.
          this.held = null;
          this.edited.save(gesture.write(gesture.round(value)));
        },
      };
    });
  }
}
