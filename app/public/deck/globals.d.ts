// Page globals of the deck's scripts, by script.
import type { DeckTile } from '../../types/rows.ts';

declare global {
  // deck-core
  var Deck: typeof import('./deck-core.ts').deck | undefined;
  /** Makes a tile draggable onto the others of its group; `reload` follows a swap. */
  var VZLTileSwap: typeof import('./model/tile-swap.ts').VZLTileSwap | undefined;

  // deck-menu
  var DeckMenu: { open(slot: DeckTile, x: number, y: number): void; close(): void } | undefined;

  // chon-video
  var ChonVideo: { mo(slot: DeckTile): void; dong(): void } | undefined;

  // sound-board
  var SoundBoard: typeof import('./sound-board.ts').soundBoard | undefined;
}
