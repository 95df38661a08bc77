// Page global SoundBoard: the tiles that play sounds and music by hand, on the deck page and the control panel.
// Every press goes to the server as it is; several open boards agree because all of them draw what it announces.
import { closeFloatLayer } from '../shared/lib/layers/float-layer.ts';
import { tellFailedPresses } from '../shared/lib/media/unreadable-sound.ts';
import { Deck } from './page/shared-deck.ts';
import { Board, type SoundBoardOptions } from './sounds/board.ts';
import { drawWith, load, onConnect, onSoundsPlaying, state } from './sounds/model.ts';

let board: Board | undefined;
const render = () => board?.draw();
drawWith(render);

export const soundBoard = {
  init(options: SoundBoardOptions): Promise<void> {
    board = new Board(options);
    return load();
  },
  load,
  render,
  closeMenu: closeFloatLayer,
  state,
};

globalThis.SoundBoard = soundBoard;

Deck.socket.on('sounds-playing', onSoundsPlaying);
Deck.socket.on('sounds-changed', () => void load());
Deck.socket.on('connect', onConnect);
tellFailedPresses(Deck.socket);
