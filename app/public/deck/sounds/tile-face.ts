// What a tile of the sound board shows.
import type { SoundTile } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { everyClick } from '../../shared/lib/single-press.ts';
import { Deck } from '../page/shared-deck.ts';
import { state, uploading } from './model.ts';

/**
 * Everything but 'music' counts as an effect, a missing kind included, which matches the 'sfx'
 * default in signature.
 */
export const isMusic = ({ loai }: SoundTile): boolean => loai === 'music';

/**
 * An empty string falls through to the next name just as null does, so clearing the label brings
 * back the sound's own name.
 */
export const labelFor = (tile: SoundTile): string =>
  tile.label || tile.sound_display_name || tile.sound_original_name || 'Chọn file…';

/** Faces with equal signatures look the same: a face is painted again only when this text changes. */
export const signature = (tile: SoundTile): string =>
  [tile.sound_filename, labelFor(tile), tile.color, tile.lap ? 1 : 0, tile.loai || 'sfx'].join('|');

/**
 * Rebuilds the children and sets the classes that follow from the row; the playing, paused and
 * pending marks belong to markTile.
 */
export function paintFace(cell: HTMLElement, tile: SoundTile): void {
  const hasFile = tile.sound_id !== null;
  const colors = Deck.TILE_COLORS;
  // An unknown colour falls back to violet. The empty string removes the inline background, so a
  // tile that lost its file does not keep its old colour.
  cell.style.background = hasFile ? (colors[tile.color] ?? colors.violet) : '';
  cell.classList.toggle('is-empty', !hasFile);
  cell.classList.toggle('is-music', isMusic(tile));
  everyClick(cell, hasFile && !isMusic(tile));
  cell.replaceChildren(
    el('span', { className: 'sound-type' }, isMusic(tile) ? 'MUSIC' : 'SFX'),
    el('span', { className: 'sound-label' }, el('span', { className: 'sound-name' }, labelFor(tile))),
    el('span', { className: 'sound-bars' }, el('i'), el('i'), el('i')),
    el('span', { className: 'sound-mark sound-pause' }, '⏸'),
  );
  // An effect can still carry lap from its time as music, so the kind is checked too.
  if (hasFile && isMusic(tile) && tile.lap)
    cell.append(el('span', { className: 'sound-mark sound-loop' }, '🔁'));
}

/**
 * Touches classes and attributes but no children, so it can follow each change of playback without
 * a repaint.
 */
export function markTile(cell: HTMLElement, tile: SoundTile): void {
  const isPlaying = state.playing.has(tile.id);
  const isPaused = state.paused.has(tile.id);
  cell.classList.toggle('is-playing', isPlaying);
  cell.classList.toggle('is-paused', isPaused);
  cell.classList.toggle('is-pending', state.pending.has(tile.id) || uploading.has(tile.id));
  cell.setAttribute('aria-label', labelFor(tile));
  cell.setAttribute('aria-pressed', String(isPlaying));
  cell.title = labelFor(tile) + nextPress(tile, isPlaying, isPaused);
}

function nextPress(tile: SoundTile, isPlaying: boolean, isPaused: boolean): string {
  // Pressing music that plays or is paused turns it off, whereas an effect that plays starts again
  // from the beginning.
  if (isMusic(tile)) return isPlaying || isPaused ? ' — bấm để tắt' : '';
  return isPlaying ? ' — bấm để phát lại từ đầu' : '';
}
