/*
 * Draws the music button from the state it is given: 'keu' offers pause, 'dung' offers resume, and
 * null disables it. Clicks are wired by the owner of the button.
 */
import type { MusicState } from '../../../types/playback.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';

const TOOLTIPS = { keu: 'Tạm dừng nhạc (ô Music)', dung: 'Tiếp tục nhạc' };

/** The one button that pauses and resumes all music. Gives the way to draw it. */
export function musicButton(button: HTMLButtonElement, hasText: boolean): (nhac: MusicState) => void {
  // Starts as undefined, not null, so that a first draw with null still disables the button.
  let drawn: MusicState | undefined;
  return nhac => {
    if (nhac === drawn) return;
    drawn = nhac;
    const isPaused = nhac === 'dung';
    button.disabled = nhac === null;
    button.replaceChildren(iconNode(isPaused ? 'play' : 'pause', 'vzl-icon--xs'));
    if (hasText) button.append(isPaused ? 'Tiếp tục nhạc' : 'Tạm dừng nhạc');
    button.title = nhac ? TOOLTIPS[nhac] : 'Chưa có nhạc nào đang phát';
    button.setAttribute('aria-label', nhac === 'keu' ? 'Tạm dừng nhạc' : 'Tiếp tục nhạc');
    button.classList.toggle('nhac-keu', nhac === 'keu');
    button.classList.toggle('nhac-dung', isPaused);
  };
}
