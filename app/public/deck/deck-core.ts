// Page globals Deck and VZLTileSwap: the one video deck behind the deck page and the control panel. Both pages
// load /deck/tiles.css for the looks of tiles, marks and menus, and call loadVideos, loadChannels and loadSlots.
import { ignoreStrayFileDrops } from '../shared/lib/file-drop.ts';
import { catchUpOnConnect, socket, whenTrue } from './model/connection.ts';
import { confirmDialog, promptDialog } from './model/dialogs.ts';
import { onActivity, onFailed, onStopped, settleActivity } from './model/playback.ts';
import { emit, on, state } from './model/state.ts';
import { VZLTileSwap } from './model/tile-swap.ts';
import * as tiles from './model/tiles.ts';
import { khungTuDong } from './tiles/auto-fit.ts';
import { paintFace } from './tiles/paint-face.ts';
import * as values from './tiles/values.ts';

export const deck = {
  socket,
  whenTrue,
  state,
  on,
  emit,
  ...values,
  khungTuDong,
  paintFace,
  ...tiles,
  confirmDialog,
  promptDialog,
};

globalThis.Deck = deck;
globalThis.VZLTileSwap = VZLTileSwap;

socket.on('playback-activity', onActivity);
socket.on('playback-stopped', onStopped);
socket.on('playback-failed', onFailed);
socket.on('deck-changed', () => void tiles.reloadSlots());
// The server tells a new connection nothing about tiles, and it may have been restarted meanwhile.
catchUpOnConnect(() => settleActivity(tiles.reloadSlots));
ignoreStrayFileDrops();
// A key held down presses a button again and again: the second press of a tile would stop its clip.
window.addEventListener('keydown', event => event.repeat && event.key === 'Enter' && event.preventDefault());
