// The main admin page over the real routes of its lists; what needs a live room is stood in for.
import './data-folder.ts';
import express from 'express';
import { replyWithError, UserError } from '../../app/server/core/http.ts';
import { UPLOADS_DIR } from '../../app/server/core/paths.ts';
import { TriggerEngine } from '../../app/server/engine/trigger-engine.ts';
import { LiveSession } from '../../app/server/live/live-session.ts';
import { createChannelsRouter } from '../../app/server/routes/channels.ts';
import { createSettingsIoRouter } from '../../app/server/routes/settings-io.ts';
import { createTriggersRouter } from '../../app/server/routes/triggers.ts';
import { createVideosRouter } from '../../app/server/routes/videos.ts';
import { settings } from '../../app/server/store/index.ts';
import type { ReaderStatus } from '../../app/types/live.ts';
import { openBench, type PageBench } from './page-bench.ts';

export interface AdminBench extends PageBench {
  /** Requests that begin with one of these ("POST /api/x") are refused with a sentence. */
  refused: Map<string, string>;
  /** What went to the stood-in routes. */
  sent: { route: string; body: unknown }[];
}

/**
 * The answer of GET /api/connection is spread from this object at each request, with the saved
 * username and Chrome's details laid over it.
 */
export const READER: ReaderStatus = {
  status: 'idle',
  username: null,
  error: null,
  browserSource: null,
  chromeHidden: false,
  retryInSeconds: null,
  watching: false,
  watchTries: 0,
  watchSince: null,
};

/**
 * The order of mounting decides who answers: first the refusals, then the real routers, then the
 * fixed answers, the catch-all for POST and last the error handler.
 */
export async function openAdminBench(): Promise<AdminBench> {
  const bench = await openBench('shared', 'admin');
  const refused: AdminBench['refused'] = new Map();
  const sent: AdminBench['sent'] = [];
  const { app, io } = bench;
  const engine = new TriggerEngine(io as never, { live: new LiveSession({ settings }) });
  app.use((req, _res, next) => {
    const route = `${req.method} ${req.originalUrl}`;
    // The map is read anew for each request, so a test can refuse and allow while the page is
    // open. The first matching entry wins, and "POST /api/videos" also catches "POST
    // /api/videos/5".
    const refusal = [...refused].find(([start]) => route.startsWith(start));
    // Without a refusal this is `next(undefined)` and the request goes on; an error skips the
    // routes below and goes to `replyWithError`.
    next(refusal && new UserError(401, refusal[1]));
  });
  app.use('/uploads', express.static(UPLOADS_DIR));
  app.use('/api/channels', createChannelsRouter(engine));
  app.use('/api/videos', createVideosRouter(engine));
  app.use('/api/triggers', createTriggersRouter());
  app.use('/api/settings', createSettingsIoRouter(io));
  const chrome = { chromePath: '/opt/chrome', owned: false, autoWatch: true };
  app.get('/api/connection', (_req, res) => void res.json({ ...READER, savedUsername: 'tovelin', chrome }));
  app.get('/api/connection/chrome/login', (_req, res) => {
    res.json({ loggedIn: null, daDungHoSo: true, running: false, isOpen: false });
  });
  app.get('/api/controls', (_req, res) => void res.json({ lanLuot: true }));
  // Takes only a POST that no router above has answered; mounted earlier, it would swallow the
  // real ones.
  app.post('/api/*path', (req, res) => {
    sent.push({ route: req.originalUrl, body: req.body });
    res.json({});
  });
  // Express hands an error only to handlers mounted after the place where it arose.
  app.use(replyWithError);
  // The middleware keeps these same two objects, so change `refused` in place.
  return { ...bench, refused, sent };
}
