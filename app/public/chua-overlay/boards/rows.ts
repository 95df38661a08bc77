// What the merit board and the tap board have in common.
import { art, div } from '../page/parts.ts';

export const boardTitle = (title: string): HTMLElement =>
  div('board-title', art('sen.svg'), div('gilded', title), art('sen.svg'));

export const invitation = (call: string): HTMLElement =>
  div('board-empty', `${call} — người đầu tiên được phước gấp đôi 🙏`);
