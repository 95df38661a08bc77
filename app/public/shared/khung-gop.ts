// Page global VZLKhungGop: the preview of two overlays as they lie on top of each other on the live.
import type { TempleFrameLayout } from '../../types/temple.ts';
import { callApiOrThrow } from './lib/api.ts';
import { type Placement, templeBlock, thanksCard, topTicker } from './lib/overlay-preview/overlay-blocks.ts';
import { OverlayLayer, type StageHost } from './lib/overlay-preview/overlay-layer.ts';
import { StoredPlacement } from './lib/overlay-preview/stored-placement.ts';

type Layer = Pick<OverlayLayer, 'fit' | 'lamMoi'>;

/** The temple overlay above a donation preview; it shows only while the temple game runs. */
function lopChua(host: StageHost): Layer {
  const khung = new StoredPlacement<TempleFrameLayout>('/api/chua/controls', 'khung');
  return new OverlayLayer(host, {
    page: '/chua-overlay/?preview=1',
    beneath: false,
    blocks: [templeBlock(khung, 'bang'), templeBlock(khung, 'tienDo'), templeBlock(khung, 'moGo')],
    async read() {
      const take = khung.expectAnswer();
      const state = await callApiOrThrow<Record<string, unknown>>('/api/chua');
      take(state);
      return state['dangChay'] === true && Boolean(state['khung']);
    },
  });
}

/** The donation overlay beneath a temple preview. */
function lopDonate(host: StageHost): Layer {
  const card = new StoredPlacement<Placement>('/api/donate/controls', 'card');
  const ticker = new StoredPlacement<Placement>('/api/donate/controls', 'ticker');
  return new OverlayLayer(host, {
    page: '/donate-overlay/?preview=1&muted=1&mau=1',
    beneath: true,
    blocks: [thanksCard(card), topTicker(ticker)],
    async read() {
      const take = [card.expectAnswer(), ticker.expectAnswer()];
      const state = await callApiOrThrow<Record<string, unknown>>('/api/donate');
      for (const taker of take) taker(state);
      return true;
    },
  });
}

export const khungGop = { lopChua, lopDonate };

globalThis.VZLKhungGop = khungGop;
