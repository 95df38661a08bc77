/*
 * Turns a catalogue entry into the frame element of a card, and tells where the avatar must lie to
 * show through it. The kind in `loai` picks the builder, and of these only the v3 one heeds
 * `isAnimated`.
 */
import { TOP_FRAME } from '../../../common/jar/geometry.ts';
import type { FrameCatalogueEntry } from '../../../types/honour.ts';
import { type BuiltFrame, boxAround, placeOf } from './frame.ts';
import { dungLop, singleFrame } from './pictures.ts';
import { royalFrame } from './royal.ts';
import { PlateFrame } from './v3.ts';

export function buildFrame(entry: FrameCatalogueEntry, isAnimated: boolean): BuiltFrame {
  switch (entry.loai) {
    case 'top-frames':
      return royalFrame(entry.hang);
    case 'v3':
      return new PlateFrame(entry, isAnimated);
    case 'lop':
      return dungLop(entry);
    case 'anh':
      return singleFrame(entry);
  }
}

/** The styles that lay the avatar under the frame's hole. */
export function holePlaceOf(entry: FrameCatalogueEntry | undefined) {
  // A card without a frame falls through to the measures of the top frames, so its avatar still
  // has a place.
  if (entry && entry.loai !== 'top-frames') return placeOf(boxAround(entry.lo), entry);
  const { size, avatar } = TOP_FRAME;
  return placeOf(boxAround({ ...avatar, r: avatar.radius }), { rong: size, cao: size });
}
