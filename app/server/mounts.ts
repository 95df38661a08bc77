// The mount table. Requests meet these entries in this order, and the first that answers wins.

import express, { type Express } from 'express';
import { ARTWORK_FOLDER_URL } from '../common/jar/artwork.ts';
import { createAuthRouter, requireAuth } from './core/auth.ts';
import { config } from './core/config.ts';
import { markUnstored } from './core/full-disk.ts';
import { neverKept, replyWithError } from './core/http.ts';
import { refuseForeignNames, refuseForeignWrites } from './core/own-pages.ts';
import { UPLOADS_DIR } from './core/paths.ts';
import { handshakeRoute } from './core/port.ts';
import { inParts, pageAt, pageFolder } from './core/static.ts';
import { layAnhTiktok } from './live/tiktok-avatar.ts';
import type { Modules } from './modules.ts';
import { createChannelsRouter } from './routes/channels.ts';
import { createCloudRouter } from './routes/cloud/index.ts';
import { createConnectionRouter } from './routes/connection.ts';
import { createControlsRouter } from './routes/controls.ts';
import { createDeckRouter } from './routes/deck.ts';
import { createDonateRouter, createDonateVoiceRouter } from './routes/donate.ts';
import { createGiftsRouter } from './routes/gifts.ts';
import { createVinhDanhRouter } from './routes/honour.ts';
import { createHuQuaAiRouter, installedDesigns } from './routes/jar-designs.ts';
import { createLopPhuRouter } from './routes/layers.ts';
import { createLikeboardRouter } from './routes/likeboard.ts';
import { createObsRouter } from './routes/obs.ts';
import { createAnhNgoaiRouter } from './routes/outside-image.ts';
import { createOverlayRouter, createSlugRouter } from './routes/overlay-pages.ts';
import { createVaoPhongRouter } from './routes/room-entry.ts';
import { previewBackground, serviceWorker, simulatorRoute, stripSuffix } from './routes/root.ts';
import { createSettingsIoRouter } from './routes/settings-io.ts';
import { createSoundsRouter } from './routes/sounds.ts';
import { createChuaOverlayRouter, createChuaRouter } from './routes/temple.ts';
import { createTriggersRouter } from './routes/triggers.ts';
import { createUpdatesRouter } from './routes/updates.ts';
import { createVideosRouter } from './routes/videos.ts';
import { createVongQuayRouter } from './routes/wheel.ts';
import { createWindowsRouter } from './routes/windows.ts';
import { memoryTables } from './store/index.ts';

/** All that OBS and the app's own early windows load, since they cannot log in. */
function mountOpen(app: Express, modules: Modules): void {
  // the jar designer reads its larger bodies itself, behind the login
  app.use(/^(?!\/api\/hu-qua-ai)/, express.json({ limit: '1mb' }));
  // Registered ahead of the pages and routers below, so it meets a request before they compare its
  // path.
  app.use(stripSuffix);
  app.get('/sw-overlay.js', serviceWorker);
  app.use(handshakeRoute());
  app.use('/uploads', inParts, express.static(UPLOADS_DIR));
  app.use(ARTWORK_FOLDER_URL, installedDesigns());
  app.use('/overlay-assets', pageFolder('overlay'));
  app.use('/shared', pageFolder('shared'));
  app.use('/likeboard', pageFolder('likeboard'));
  app.use('/login-assets', pageFolder('login'));
  app.use('/loa-may', pageFolder('loa-may'));
  app.use('/cap-nhat', pageFolder('cap-nhat'));
  app.use('/api/cap-nhat', createUpdatesRouter());
  app.use('/overlay', createOverlayRouter());
  // Must stay ahead of the general `/donate-overlay` entry. The address says `dangyeu` but the
  // folder is `dang-yeu`, so the general one would look for `/donate-overlay/dangyeu/x.js` in a
  // folder of the wrong name.
  app.use('/donate-overlay/dangyeu', pageFolder('donate-overlay/dang-yeu'));
  app.use('/donate-overlay', pageFolder('donate-overlay'));
  app.get('/morvantine/donate', pageAt('donate-overlay/index.html'));
  // The one part of `/api/donate` that works without a login. What this router does not answer
  // falls through to the login check and then to the main donate router in `mountApi`.
  app.use('/api/donate/tieng', createDonateVoiceRouter(modules.donate));
  // The router is asked first, and what it passes on is looked up among the files of the folder.
  app.use('/chua-overlay', createChuaOverlayRouter(modules.chua), pageFolder('chua-overlay'));
  app.get('/morvantine/chua', pageAt('chua-overlay/index.html'));
  // Both addresses open the same page, so a change to that file shows in both.
  app.get(['/morvantine/lopphu', '/morvantine/likeboard'], pageAt('likeboard/index.html'));
  app.use('/vong-quay', pageFolder('vong-quay'));
  app.get('/morvantine/vongquay', pageAt('vong-quay/index.html'));
  app.use('/vao-phong', pageFolder('vao-phong'));
  app.get('/morvantine/vaophong', pageAt('vao-phong/index.html'));
  app.use('/anh-ngoai', createAnhNgoaiRouter());
  app.use('/vinh-danh', pageFolder('vinh-danh'));
  app.get('/morvantine/vinhdanh', pageAt('vinh-danh/index.html'));
  // After the fixed pages, so that no channel's slug can take their address.
  app.use('/morvantine', createSlugRouter());
  // Has to come before `requireAuth`: a login route behind the login check could not be reached by
  // those who still have to log in.
  app.use(createAuthRouter());
}

/**
 * Each name is both the address and the page folder: 'deck' serves the folder `deck` at `/deck`.
 * An entry here is behind the login, because `mountSetupPages` runs after `requireAuth`.
 */
const SETUP_PAGES = [
  'admin',
  'deck',
  'partner',
  'likeboard-admin',
  'donate-admin',
  'chua-admin',
  'vinh-danh-admin',
  'vzl-studio',
];

function mountSetupPages(app: Express): void {
  app.get('/preview-bg', previewBackground);
  for (const name of SETUP_PAGES) app.use(`/${name}`, pageFolder(name));
  // These two setup pages are sections of the likeboard admin page, chosen by the part after the
  // `#`.
  app.get('/vong-quay-admin', (_req, res) => res.redirect('/likeboard-admin/#vongquay'));
  app.get('/vao-phong-admin', (_req, res) => res.redirect('/likeboard-admin/#vaophong'));
  // The redirect above matches the bare address only. A deeper path such as
  // `/vao-phong-admin/x.js` passes it by and is served from this folder.
  app.use('/vao-phong-admin', pageFolder('vao-phong-admin'));
}

function mountApi(app: Express, modules: Modules): void {
  // Stands ahead of the routers so that their requests pass through it. The state is given as a
  // function, not as a value, so it can be read later than this mounting. The API routes of
  // `mountOpen` answer earlier and do not come by here.
  app.use(
    '/api',
    markUnstored(() => memoryTables.isInUse),
  );
  const { io, tiktokConnection, triggerEngine, giftLog, lopPhu, vongQuay } = modules;
  app.use('/api/videos', createVideosRouter(triggerEngine));
  app.use('/api/triggers', createTriggersRouter());
  app.use(
    '/api/connection',
    createConnectionRouter(tiktokConnection, triggerEngine, giftLog, lopPhu, vongQuay),
  );
  app.use('/api/deck', createDeckRouter(triggerEngine, io));
  app.use('/api/sounds', createSoundsRouter(triggerEngine, io));
  app.use('/api/channels', createChannelsRouter(triggerEngine));
  app.use('/api/controls', createControlsRouter(triggerEngine, tiktokConnection, giftLog));
  app.use('/api/gifts', createGiftsRouter());
  app.use('/api/cua-so', createWindowsRouter(modules.cloud));
  app.use('/api/obs', createObsRouter());
  app.use('/api/likeboard', createLikeboardRouter(modules.likeLeaderboard));
  app.use('/api/lop-phu', createLopPhuRouter(lopPhu));
  app.use('/api/hu-qua-ai', createHuQuaAiRouter(modules.cloud));
  app.use('/api/vong-quay', createVongQuayRouter(vongQuay));
  app.use('/api/vinh-danh', createVinhDanhRouter(modules.vinhDanh));
  app.use('/api/vao-phong', createVaoPhongRouter(modules.vaoPhong));
  app.use('/api/settings', createSettingsIoRouter(io));
  // Gets the whole set of modules, where the other routers get just the ones they work with.
  app.use('/api/cloud', createCloudRouter(io, modules));
  app.use('/api/donate', createDonateRouter(modules.donate, layAnhTiktok));
  app.use('/api/chua', createChuaRouter(modules.chua));
  // Read once while mounting, and only the exact value '1' counts, so a change takes a restart.
  // The simulator route is still behind the login.
  if (process.env['VZL_GIA_LAP'] === '1') {
    console.log('  ⚠ VZL_GIA_LAP=1: bật /api/gia-lap/su-kien (chỉ dùng kiểm thử)');
    app.use(simulatorRoute());
  }
}

/**
 * The order of the calls is the access rule, since Express runs handlers as they were registered.
 * What `mountOpen` adds is reached before `refuseForeignNames` and `requireAuth`; what the two
 * later functions add is reached only after both. Moving a route between these functions therefore
 * changes who can use it.
 */
export function mountRoutes(app: Express, modules: Modules): void {
  // Handlers can reach this through `req.app.locals`, also in routers that are created without the
  // engine.
  app.locals['triggerEngine'] = modules.triggerEngine;
  // With 1, Express believes one proxy hop: `req.ip` becomes the last address in `X-Forwarded-For`
  // instead of the proxy's own. That fits a setup with exactly one proxy in front.
  if (config.TRUST_PROXY) app.set('trust proxy', 1);
  // This and the next check come before `mountOpen`, so they also cover the routes that need no
  // login, such as `/api/cap-nhat`.
  app.use('/api', neverKept);
  app.use(refuseForeignWrites);
  mountOpen(app, modules);
  // The setup pages too: without their data they would stay empty, and tell nobody why.
  app.use(refuseForeignNames);
  // From here on the operator must be logged in, when a password is set.
  app.use(requireAuth);
  mountSetupPages(app);
  mountApi(app, modules);
  app.get('/', (_req, res) => res.redirect('/admin/'));
  // Express passes an error on to handlers registered after the one that failed, so this stays
  // last. A route mounted below it would not have its errors answered here.
  app.use(replyWithError);
}
