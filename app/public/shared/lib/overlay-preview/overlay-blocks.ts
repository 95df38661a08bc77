// The blocks of an overlay that can be dragged on a preview stage, and how far each may go.

import type { Size } from '../../../../common/box.ts';
import { BOX_IDS, LIMITS } from '../../../../common/temple/layout.ts';
import type { TempleBoxKey, TempleFrameLayout } from '../../../../types/temple.ts';
import {
  type Limits,
  movePlace,
  type Place,
  type PlaceLimits,
  stretch,
  widthAround,
} from './drag-placement.ts';
import type { StoredPlacement } from './stored-placement.ts';

/** Where a block stands on its overlay, in per cent, and how large it is. */
export interface Placement extends Place {
  scale: number;
  width?: number;
  /** The temple's name for the width. */
  rong?: number;
}

/** "doi" moves the block, "co" scales it, "rong" sets its width. */
export type DragMode = 'doi' | 'co' | 'rong';

export interface Drag {
  mode: DragMode;
  /** Pixels since the press. */
  travel: Place;
  /** Distance of the pointer from the stage's left edge. */
  pointerX: number;
  stage: Size;
  canvasWidth: number;
  /** The handle's width at the press. */
  handleWidth: number;
}

export interface Block {
  name: string;
  /** Element id in the overlay page. */
  element: string;
  /** The block shows only while this element does. */
  shownWith?: string;
  handleId?: string;
  /** What the handle and its grip say where the usual words do not fit. */
  tip?: string;
  gripTip?: string;
  grips: DragMode[];
  limits: PlaceLimits;
  // biome-ignore lint/suspicious/noExplicitAny: each block knows the shape of its own setting
  setting: StoredPlacement<any>;
  /** The message type that hands an unsaved setting to the overlay. */
  draft: { type: string; field: string };
  get(): Placement;
  set(placement: Placement): void;
  drag(start: Placement, drag: Drag): Placement;
}

const WHOLE: Limits = [0, 100];

/** A block whose corner dot follows the pointer sideways. */
const boxDrag =
  (limits: PlaceLimits, scale: Limits): Block['drag'] =>
  (start, { mode, travel, stage, handleWidth }) =>
    mode === 'co'
      ? { ...start, scale: stretch(start.scale, handleWidth, travel.x, scale) }
      : { ...start, ...movePlace(start, travel, stage, limits) };

/** The bar stands centred, so its corner widens it by twice the travel. */
const top50Drag: Block['drag'] = (start, { mode, travel, stage, handleWidth }) =>
  mode === 'co'
    ? { ...start, rong: stretch(start.rong!, handleWidth, 2 * travel.x, LIMITS.rong, 0) }
    : { ...start, ...movePlace(start, travel, stage, LIMITS) };

const TEMPLE_BOXES: Record<TempleBoxKey, Pick<Block, 'name'> & Partial<Block>> = {
  bang: { name: 'Bảng công đức' },
  tienDo: { name: 'Tiến độ chùa' },
  moGo: { name: 'Mõ thả tim' },
  ho: { name: 'Hồ sen thả đèn', tip: 'kéo lên / xuống' },
  congTrinh: { name: 'Công trình buổi live' },
  top50: {
    name: 'Top 50 chùa',
    tip: 'kéo để dời · góc phải để kéo dài / ngắn',
    gripTip: 'Kéo để đổi bề ngang',
    drag: top50Drag,
  },
};

export const templeBlock = (khung: StoredPlacement<TempleFrameLayout>, key: TempleBoxKey): Block => ({
  element: BOX_IDS[key],
  handleId: `h-${key}`,
  grips: ['co'],
  limits: LIMITS,
  setting: khung,
  draft: { type: 'vzl-chua-khung-draft', field: 'khung' },
  get: () => khung.value![key],
  set: placement => khung.edit({ ...khung.value!, [key]: placement }),
  drag: boxDrag(LIMITS, LIMITS.scale),
  ...TEMPLE_BOXES[key],
});

export function thanksCard(card: StoredPlacement<Placement>): Block {
  const limits: PlaceLimits = { x: WHOLE, y: WHOLE };
  return {
    name: 'Khung cảm ơn',
    element: 'effect-shell',
    shownWith: 'effect',
    grips: ['co'],
    limits,
    setting: card,
    draft: { type: 'vzl-card-draft', field: 'card' },
    get: () => card.value!,
    set: placement => card.edit(placement),
    drag: boxDrag(limits, [0.4, 1.6]),
  };
}

/** The ticker's height at scale 1 on its canvas. */
const TICKER_HEIGHT = 52;

export function topTicker(ticker: StoredPlacement<Placement>): Block {
  const limits: PlaceLimits = { x: WHOLE, y: [0, 95] };
  return {
    name: 'Dải Top',
    element: 'ticker',
    grips: ['rong', 'co'],
    limits,
    setting: ticker,
    draft: { type: 'vzl-ticker-draft', field: 'ticker' },
    get: () => ticker.value!,
    set: placement => ticker.edit(placement),
    drag(start, { mode, travel, pointerX, stage, canvasWidth }) {
      if (mode === 'rong') {
        const centre = (stage.width * start.x) / 100;
        return { ...start, width: widthAround(centre, pointerX, stage.width, [20, 100]) };
      }
      if (mode === 'doi') return { ...start, ...movePlace(start, travel, stage, limits) };
      const height = (TICKER_HEIGHT * start.scale * stage.width) / canvasWidth;
      return { ...start, scale: stretch(start.scale, height, travel.y, [0.6, 2]) };
    },
  };
}
