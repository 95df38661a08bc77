// The blocks of an overlay that can be dragged on a preview stage, and how far each may go.

import {
  type Limits,
  movePlace,
  type Place,
  type PlaceLimits,
  type Size,
  stretch,
  widthAround,
} from './drag-placement.ts';
import type { StoredPlacement } from './stored-placement.ts';

/** Where a block stands on its overlay, in per cent, and how large it is. */
export interface Placement extends Place {
  scale: number;
  width?: number;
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

type Layout = Record<string, Placement>;

const WHOLE: Limits = [0, 100];

/** A block whose corner dot follows the pointer sideways. */
const boxDrag =
  (limits: PlaceLimits, scale: Limits): Block['drag'] =>
  (start, { mode, travel, stage, handleWidth }) =>
    mode === 'co'
      ? { ...start, scale: stretch(start.scale, handleWidth, travel.x, scale) }
      : { ...start, ...movePlace(start, travel, stage, limits) };

export function templeBlock(
  khung: StoredPlacement<Layout>,
  name: string,
  element: string,
  key: string,
): Block {
  const limits: PlaceLimits = { x: WHOLE, y: [0, 98] };
  return {
    name,
    element,
    grips: ['co'],
    limits,
    setting: khung,
    draft: { type: 'vzl-chua-khung-draft', field: 'khung' },
    get: () => khung.value![key]!,
    set: placement => khung.edit({ ...khung.value, [key]: placement }),
    drag: boxDrag(limits, [0.4, 2]),
  };
}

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
