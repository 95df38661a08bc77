/*
 * Lets the user choose which part of a clip's height stays visible, by dragging a window over the
 * video or pressing a preset. Both ways go through `show`, which keeps the current position and
 * redraws the window, the preset marks and the readout. Storing is separate: a preset saves at
 * once, a drag only when it ends. The caller gets two elements and places them itself.
 */
import { markChosen } from '../../likeboard-admin/frame/controls.ts';
import { el } from '../../shared/lib/dom.ts';
import { letDrag } from '../../shared/lib/follow-pointer.ts';
import { button } from '../panel/parts.ts';
import { draggedSlice, SLICE_PRESETS, visibleShare } from './cut.ts';

/** Which part of a tall clip shows in the band: a window over the clip, and three ready choices. */
export function slicePicker(
  video: HTMLVideoElement,
  band: number,
  stored: number,
  save: (slice: number) => unknown,
) {
  let slice = stored;
  // Until the clip's size is known it is taken as 9 by 16; a band of 50 per cent then shows half
  // of its height.
  const share = () => visibleShare(band, video.videoWidth || 9, video.videoHeight || 16);
  const pane = el('i', { className: 'vp-cua-so', title: 'Phần hiển thị — kéo lên / xuống' });
  const readout = el('output');
  const presets = SLICE_PRESETS.map(([value, label]) => {
    const mark = el('i');
    const choose = () => {
      show(value);
      save(value);
    };
    return { value, mark, node: button('seg-btn', choose, el('span', { className: 'vp-lat' }, mark), label) };
  });

  // `at` runs from 0 to 100 over the free room, not the full height: with a share of 0.5, at 50
  // gives a top of 25% and at 100 a top of 50%, so the window never leaves the clip.
  const place = ({ style }: HTMLElement, at: number) =>
    Object.assign(style, { height: `${share() * 100}%`, top: `${at * (1 - share())}%` });
  const show = (at: number) => {
    slice = at;
    // A drag can give fractions, so the presets are compared with the rounded value; 37.4 marks
    // none and reads "37%".
    const whole = Math.round(at);
    place(pane, at);
    for (const { value, mark, node } of presets) {
      place(mark, value);
      markChosen(node, value === whole);
    }
    readout.textContent = presets.some(({ value }) => value === whole) ? '' : `${whole}%`;
  };

  letDrag(pane, press => {
    // Both are fixed at the press, so each move is measured from there and steps do not add up. A
    // 400 px high video with half showing leaves 200 px of room, and 20 px of drag is 10 points.
    const [before, room] = [slice, video.clientHeight * (1 - share())];
    return {
      move: ({ clientY }) => show(draggedSlice(before, clientY - press.clientY, room)),
      end: () => save(Math.round(slice)),
    };
  });
  // The real proportions may change the share, so the window is drawn again at the same position.
  video.addEventListener('loadedmetadata', () => show(slice));
  show(slice);
  const choices = el('div', { className: 'seg' }, ...presets.map(({ node }) => node));
  return { pane, block: el('div', { className: 'vp-dong flex-wrap' }, 'Phần hiển thị', choices, readout) };
}
