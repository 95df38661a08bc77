// Where and how large a frame file shows the viewer.
import { FRAME_SIZE, FRAME_SLOTS, type FrameSlot, TEXT_SIZE } from '../../../common/room-entry/geometry.ts';
import { posesOf, type SvgaMovie, type SvgaPose, slotSize } from '../../shared/lib/media/svga-movie.ts';

/** Between the second line and the plates, in per cent of the frame's width. */
const DE_MEP_DUOI = 0.2;

export const widthOf = (movie: SvgaMovie): number => movie.videoSize.width || FRAME_SIZE.width;

export const frameAt = (movie: SvgaMovie, share: number): number => Math.floor((movie.frames || 150) * share);

/** The frame that stands for the whole movie. */
export const stillFrame = (movie: SvgaMovie): number => frameAt(movie, 0.72);

export const coO = (movie: SvgaMovie, key: FrameSlot) => slotSize(movie, key) ?? FRAME_SLOTS[key];

function poseNear(movie: SvgaMovie, key: FrameSlot, frame: number): SvgaPose | undefined {
  const poses = posesOf(movie, key);
  return poses[frame] ?? poses.find(pose => pose.alpha > 0.05 && pose.layout.height > 0);
}

/** The letter height in the slot's own units at which every frame's text is equally large on screen. */
export function coChuNguon(movie: SvgaMovie, key: FrameSlot): number {
  const { c = 0, d = 1 } = poseNear(movie, key, stillFrame(movie))?.transform ?? {};
  const size = key === 'name_dynamic' ? TEXT_SIZE.name : TEXT_SIZE.message;
  return (size * widthOf(movie)) / (FRAME_SIZE.width * (Math.hypot(c, d) || 1));
}

/** The top of the badge row, in per cent of the frame's width; null for a frame without a name. */
export function viTriTimDoi(movie: SvgaMovie): number | null {
  const frame = frameAt(movie, 0.55);
  const name = poseNear(movie, 'name_dynamic', frame);
  if (!name) return null;
  const { layout, transform } = poseNear(movie, 'message_dynamic', frame) ?? name;
  const bottom = transform.ty + transform.b * layout.x + transform.d * (layout.y + layout.height);
  return (bottom / widthOf(movie)) * 100 + DE_MEP_DUOI;
}
