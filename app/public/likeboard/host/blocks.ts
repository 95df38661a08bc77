// What the page gives a block's script, and what the host asks of it. A block draws inside its element
// ("khoi-hu" …) in pixels of a frame whose short side is 1080; the host places, scales, shows and hides it.
import type { OverlayLayersState, OverlayLayoutConfig } from '../../../types/layers.ts';
import type { SampleGift } from '../../../types/layers-preview.ts';
import type { Channel } from '../../shared/lib/channel.ts';

export interface OverlayPage {
  /** The page's one connection. Listen while starting: the whole state comes right after. */
  socket: Channel;
  /** The page is the admin page's preview. */
  editing: boolean;
}

export interface LikeBoardBlock {
  /** Whether sample viewers may stand in on air. */
  datMau(on: boolean): void;
}

/** Finds the element in which a gift list is drawn. */
export type BoardLookup = (listId: string) => HTMLElement | null | undefined;

export interface GiftBoardsBlock {
  ve(state: OverlayLayersState, lookup: BoardLookup): void;
  /** Plays a cell's receive animation and counts nothing. */
  thu(cellId: string): void;
  phan(cellId: string): { element: HTMLElement } | undefined;
  /** The list that the cell is in. */
  dsCua(cellId: string): string | undefined;
  /** After an edit in place; null brings back the text from before. */
  veLaiChu(cellId: string, text: string | null): void;
}

export interface JarBlock {
  /** Comes after every placement, so the jar may hide its block again. */
  ve(config: OverlayLayoutConfig): void;
  thu(samples: SampleGift[]): void;
  /** A title that was just edited in place. */
  apTen(text: string): void;
}

/** The started blocks by the names of their page globals; one that failed is absent. */
export interface OverlayBlocks {
  BangTim?: LikeBoardBlock | undefined;
  BangQua?: GiftBoardsBlock | undefined;
  HuQua?: JarBlock | undefined;
}

/** A text that is being edited in place must not be drawn over. */
export const isBeingEdited = (element: Element): boolean => element.classList.contains('dang-sua-chu');
