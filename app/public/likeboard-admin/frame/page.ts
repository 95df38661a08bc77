// What the advanced-features page gives the panels of its sections.
//
// The page itself drives these marks, wherever a panel has them: a switch `.khoi-hien[data-khoi]`, and inside a
// card `[data-khoi-dk]` the texts `.khoi-co-so` and `.khoi-vi-tri` and the buttons `.khoi-co-goc` and `.khoi-ve-cho`.
import type { OverlayLayersState, OverlayLayoutConfig, OverlayLayoutPatch } from '../../../types/layers.ts';
import type { GiftPickTarget, PreviewMessage } from '../../../types/layers-preview.ts';
import type { Channel } from '../../shared/lib/channel.ts';

export interface AdminPage {
  /** The page's one connection. Listen while starting: the whole state comes right after. */
  socket: Channel;
  /** Saves and redraws. A failure is told to the user and gives null. */
  luu(patch: OverlayLayoutPatch): Promise<OverlayLayoutConfig | null>;
  layState(): OverlayLayersState | null;
  /** Draws after every state and every save: four times a second while gifts come in. */
  onDraw(draw: (state: OverlayLayersState) => void): void;
  /** Tells the overlay in the preview. */
  guiXem(message: PreviewMessage): void;
  moKhoQua(target: GiftPickTarget): void;
}

/** Room entry is no block of the overlay, so its switch in the sidebar asks its panel. */
export interface RoomEntryPanel {
  /** Unknown before the first state; the panel raises "vao-phong-ve" on the window after each. */
  bat(): boolean | undefined;
  luu(patch: { bat: boolean }): unknown;
}

/** The started panels by the names of their page globals; one that failed is absent. */
export interface AdminPanels {
  VaoPhongAdmin?: RoomEntryPanel | undefined;
  [name: string]: unknown;
}
