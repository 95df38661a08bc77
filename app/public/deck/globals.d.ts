// Page globals of the deck's scripts, by script.
import type { DeckTile } from './model/state.ts';

/** The elements in which a page shows the sound board. */
interface SoundBoardOptions {
  grid: HTMLElement;
  /** Shown only while the board has no tile. */
  empty?: HTMLElement;
  stopAllBtn?: HTMLElement;
  nhacBtn?: HTMLElement;
  /** The music button carries a text beside its icon. */
  nhacCoChu?: boolean;
}

declare global {
  // deck-core
  var Deck: typeof import('./deck-core.ts').deck;
  /** Makes a tile draggable onto the others of its group; `reload` follows a swap. */
  var VZLTileSwap: typeof import('./model/tile-swap.ts').VZLTileSwap;

  // deck-menu
  var DeckMenu: { open(slot: DeckTile, x: number, y: number): void; close(): void } | undefined;

  // chon-video
  var ChonVideo: { mo(slot: DeckTile): void; dong(): void } | undefined;

  // sound-board
  var SoundBoard: { init(options: SoundBoardOptions): Promise<void> } | undefined;
}
