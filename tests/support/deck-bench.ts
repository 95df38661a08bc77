// The deck's pages before the real routes of tiles, clips and overlays, and the real rule engine.
import './data-folder.ts';
import express from 'express';
import type { Page } from 'playwright-core';
import type {} from '../../app/public/deck/globals.d.ts';
import type {} from '../../app/public/shared/globals.d.ts';
import { replyWithError } from '../../app/server/core/http.ts';
import { UPLOADS_DIR } from '../../app/server/core/paths.ts';
import { TriggerEngine } from '../../app/server/engine/trigger-engine.ts';
import { LiveSession } from '../../app/server/live/live-session.ts';
import { createChannelsRouter } from '../../app/server/routes/channels.ts';
import { createDeckRouter } from '../../app/server/routes/deck.ts';
import { createVideosRouter } from '../../app/server/routes/videos.ts';
import { settings } from '../../app/server/store/index.ts';
import { openBench, type PageBench } from './page-bench.ts';

/**
 * The bench's own members with the engine behind its routes, so a test can act on the engine
 * directly and see what the page does.
 */
export interface DeckBench extends PageBench {
  engine: TriggerEngine;
  /** A page with the deck's model alone. */
  openModel(markup?: string): Promise<Page>;
}

/**
 * Plain script tags run in this order, so deck-core.js starts when the other four have run.
 */
const SCRIPTS = [
  '/shared/hop-thoai.js',
  '/shared/icon.js',
  '/socket.io/socket.io.js',
  '/shared/thumbs.js',
  '/deck/deck-core.js',
];

/**
 * The three routers share one engine, and it sends over the bench's own channel: a request from
 * the page and a direct call from the test meet the same state.
 */
export async function openDeckBench(): Promise<DeckBench> {
  const bench = await openBench('shared', 'deck');
  const engine = new TriggerEngine(bench.io as never, { live: new LiveSession({ settings }) });
  bench.app.use('/api/deck', createDeckRouter(engine, bench.io as never));
  bench.app.use('/api/channels', createChannelsRouter(engine));
  bench.app.use('/api/videos', createVideosRouter(engine));
  bench.app.use('/uploads', express.static(UPLOADS_DIR));
  // Express passes an error only to handlers added after the route that failed, so this one stays
  // last.
  bench.app.use(replyWithError);
  return {
    ...bench,
    engine,
    async openModel(markup = '') {
      // The markup comes before the scripts, so its elements already exist when they run.
      const page = await bench.open(`<link rel="stylesheet" href="/shared/theme.css">
        <link rel="stylesheet" href="/deck/tiles.css"><body>${markup}
        ${SCRIPTS.map(src => `<script src="${src}"></script>`).join('')}`);
      // The socket connects some time after the scripts have run, and a broadcast sent before that
      // would miss the page.
      await page.waitForFunction(() => Deck!.socket.connected);
      return page;
    },
  };
}
