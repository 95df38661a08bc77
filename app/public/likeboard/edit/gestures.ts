// What a press on a block or on a handle begins.
import { frameSize } from '../../shared/lib/dom.ts';
import { type Box, scaleOn, viTriTuKhung } from '../host/geometry.ts';
import type { Editor } from './editor.ts';
import { batDinh, handlePoint, movedBox, resized, SNAP_PX } from './moves.ts';

export interface Gesture {
  move(event: PointerEvent): void;
  end(cancelled: boolean): void;
}

const MOVE_THRESHOLD_PX = 3;

/** The pointer is not captured: a following double click would go to the block instead of the text under it. */
export function dragBlock(editor: Editor, element: HTMLElement, press: PointerEvent): Gesture {
  // Read from the block itself, and used as its key in the config and in each message to the admin
  // page.
  const khoi = element.dataset['khoi']!;
  const start = element.getBoundingClientRect();
  // A block that is picked up near a line does not jump onto it.
  const snaps = { x: false, y: false };
  // Stays undefined until the pointer has gone far enough, which is how end tells a click from a
  // drag.
  let last: Box | undefined;
  editor.chon(khoi);
  editor.admin.post('vzl-lop-phu-chon', { khoi });
  return {
    move({ clientX, clientY }) {
      const travel = { x: clientX - press.clientX, y: clientY - press.clientY };
      // A travel of 2 by 2 pixels is about 2.8 and still counts as a click; 3 by 0 begins the
      // drag. Once begun, coming back near the start does not undo it.
      if (!last && Math.hypot(travel.x, travel.y) < MOVE_THRESHOLD_PX) return;
      if (!last) editor.camLen(element);
      // Each axis latches on its own: after more than 26 pixels of travel it may snap for the rest
      // of the gesture, even when the pointer returns.
      snaps.x ||= Math.abs(travel.x) > SNAP_PX;
      snaps.y ||= Math.abs(travel.y) > SNAP_PX;
      const frame = frameSize();
      const box = movedBox(start, travel, frame);
      const x = snaps.x ? batDinh(box.left, box.width, frame.width) : null;
      const y = snaps.y ? batDinh(box.top, box.height, frame.height) : null;
      // The snapped start replaces the free one per axis, so a block can hold to a line on one
      // axis and still slide along the other.
      last = { ...box, left: x?.start ?? box.left, top: y?.start ?? box.top };
      editor.moveTo(element, last);
      editor.handles.showGuides(x?.line ?? null, y?.line ?? null);
    },
    end(cancelled) {
      // The cancelled flag matters only for a press that never became a drag: it then does not
      // count as a click.
      if (!last) return cancelled ? undefined : clickBlock(editor, khoi, press.target as Element);
      const viTri = viTriTuKhung(last, frameSize());
      editor.luuKhoi(khoi, viTri);
      editor.admin.post('vzl-lop-phu-vi-tri', { khoi, viTri });
    },
  };
}

/**
 * A click on an empty place asks the admin page to put a cell there. Elsewhere it selects the cell
 * under the pointer, or clears the cell selection when there is none.
 */
function clickBlock(editor: Editor, khoi: string, target: Element): void {
  const emptyPlace = target.closest<HTMLElement>('.qo-trong')?.dataset['cho'];
  if (emptyPlace !== undefined) {
    editor.admin.post('vzl-lop-phu-them-o', { ds: khoi, cho: Number(emptyPlace) });
    return;
  }
  const o = target.closest<HTMLElement>('.qo')?.dataset['id'];
  editor.chonO(o ?? null);
  if (o) editor.admin.post('vzl-lop-phu-chon', { khoi, o });
}

/**
 * Needs a visible selected block with a placement, since a handle belongs to whichever block is
 * selected; otherwise no gesture begins.
 */
export function resizeBlock(editor: Editor, handle: HTMLElement, press: PointerEvent): Gesture | undefined {
  const { element, placement, selected: khoi } = editor;
  const direction = editor.handles.directions.get(handle);
  if (!element || !placement || !khoi || !direction) return undefined;
  const start = element.getBoundingClientRect();
  const startScale = placement.co;
  let now: { co: number; box: Box } = { co: startScale, box: start };
  const draw = () => {
    editor.moveTo(element, now.box);
    element.style.transform = `scale(${scaleOn(frameSize(), now.co)})`;
    editor.handles.showResize(handle, handlePoint(now.box, direction), now.co);
  };
  // With the capture, moves keep going to the handle when the pointer runs ahead of it.
  handle.setPointerCapture(press.pointerId);
  // Must come before the first draw, which sets left, top and scale on the understanding that the
  // origin is the top left corner.
  editor.camLen(element);
  draw();
  return {
    move({ clientX: x, clientY: y }) {
      // Computed from the box and scale at the press, not from the previous move, so rounding the
      // scale does not add up over a long resize.
      now = resized(start, startScale, direction, { x, y });
      draw();
    },
    end() {
      const { co, box } = now;
      // Nothing to report, but the block was taken into the hand, so an empty change lets go of it
      // and draws it at its stored placement again.
      if (co === startScale) return editor.luuKhoi(khoi, {});
      // A resize from the anchored side moves the block, so both go in one save.
      const viTri = viTriTuKhung(box, frameSize());
      editor.luuKhoi(khoi, { ...viTri, co });
      editor.admin.post('vzl-lop-phu-co', { khoi, co, viTri });
    },
  };
}
