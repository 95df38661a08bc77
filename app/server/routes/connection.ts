// The reader as the setup pages see it: its state and switches, the TikTok login, connect and disconnect,
// and the test fire.

import { Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import { handleIn, NO_TIKTOK_ID, readUsername } from '../../common/tiktok-id.ts';
import type { ConnectionInfo } from '../../types/live.ts';
import { chromeLauncher } from '../chrome/chrome-launcher.ts';
import { profileHasBeenUsed } from '../chrome/chrome-profile.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { bodyOf, goesOnAlone, UserError } from '../core/http.ts';
import { runTestAction, testEvent } from '../engine/test-fire.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import type { GiftLog } from '../gifts/gift-log.ts';
import type { LopPhu } from '../layers/lop-phu.ts';
import type { BrowserConnectionManager } from '../live/reader.ts';
import { savedUsername } from '../live/saved-username.ts';
import { lookAtLogin, openLoginPage } from '../live/tiktok-login.ts';
import { docCongTac, settings } from '../store/index.ts';
import type { VongQuay } from '../wheel/vong-quay.ts';

/**
 * Each name is both a field of the request body and a key in the settings. POST /browser uses the
 * list to store and to answer; connectionInfo names the same three by hand, so a new switch has to
 * be added there too.
 */
const SWITCHES = ['chrome_hidden', 'auto_reconnect', 'auto_watch'] as const;

/**
 * Joins three sources: the reader's live status, the saved username, and the browser's status with
 * the stored switches. The later entries win over fields of the same name in the spread ones.
 */
function connectionInfo(reader: BrowserConnectionManager): ConnectionInfo {
  return {
    ...reader.getStatus(),
    savedUsername: savedUsername(),
    chrome: {
      ...chromeLauncher.status(),
      hiddenPref: docCongTac('chrome_hidden'),
      autoReconnect: docCongTac('auto_reconnect'),
      autoWatch: docCongTac('auto_watch'),
    },
  };
}

function createChromeRouter(io: EventChannel): Router {
  const router = Router();
  router.post('/login', async (_req, res) => {
    await openLoginPage();
    res.json({ ok: true, profileDir: chromeLauncher.profileDir });
  });
  router.get('/login', async (_req, res) => {
    // Awaited before the answer is put together, so that running and daDungHoSo are read after the
    // look and describe the same moment.
    const login = await lookAtLogin(io);
    res.json({ ...login, running: chromeLauncher.owns, daDungHoSo: profileHasBeenUsed() });
  });
  router.post('/stop', (_req, res) => {
    chromeLauncher.stop();
    res.json({ ok: true });
  });
  return router;
}

/**
 * Text without a usable username is refused in one of two ways: if handleIn still finds a handle
 * in it, the message is NO_TIKTOK_ID, otherwise that the username is missing. An empty body takes
 * the second way.
 */
function usernameIn(body: Fields): string {
  const typed = String(body['username'] ?? '');
  const username = readUsername(typed);
  if (username) return username;
  throw new UserError(400, handleIn(typed) ? NO_TIKTOK_ID : 'Thiếu username TikTok');
}

export function createConnectionRouter(
  tiktokConnection: BrowserConnectionManager,
  triggerEngine: TriggerEngine,
  giftLog: GiftLog,
  lopPhu: Pick<LopPhu, 'nhanSuKien'>,
  vongQuay: Pick<VongQuay, 'nhanSuKien'>,
): Router {
  const router = Router();

  router.get('/', (_req, res) => res.json(connectionInfo(tiktokConnection)));

  router.post('/browser', (req, res) => {
    const body = bodyOf(req);
    for (const name of SWITCHES) {
      // Fields that are absent stay as stored: { auto_watch: false } writes '0' for that switch
      // and leaves the other two alone.
      if (body[name] !== undefined) settings.set(name, body[name] ? '1' : '0');
    }
    // The stored switch alone does not end a watch that is already running, so switching it off
    // also tells the reader. Switching it on calls nothing here.
    if (body['auto_watch'] !== undefined && !body['auto_watch']) tiktokConnection.stopWatch();
    // Read back from the settings, so the answer holds all three switches even when the request
    // named one.
    res.json(Object.fromEntries(SWITCHES.map(name => [name, docCongTac(name)])));
  });

  router.use('/chrome', createChromeRouter(triggerEngine.io));

  // Without "prefer" the answer comes when the attempt is over: half a minute when the room is not live.
  router.post('/connect', async (req, res) => {
    const username = usernameIn(bodyOf(req));
    // Saved before the attempt, so the name is kept even when the connection fails.
    settings.set('tiktok_username', username);
    // The catch is attached at once, so whoever waits for the attempt, this handler or
    // goesOnAlone, meets the error already turned into a 502.
    const attempt = tiktokConnection.connect(username).catch(error => {
      throw new UserError(502, messageOf(error) || 'Kết nối thất bại');
    });
    // When the attempt goes on alone, the status below is the one of this moment and not the
    // outcome.
    if (!goesOnAlone(req, attempt)) await attempt;
    res.json(tiktokConnection.getStatus());
  });

  router.post('/disconnect', async (req, res) => {
    const end = tiktokConnection.disconnect();
    if (!goesOnAlone(req, end)) await end;
    res.json(tiktokConnection.getStatus());
  });

  router.post('/test', async (req, res) => {
    // Tagged once, before anything else sees it: the pages, the gift log, the overlay, the wheel
    // and the engine then all receive the same event object.
    const event = triggerEngine.tagEvent(testEvent(bodyOf(req)));
    triggerEngine.io.emit('live-event', event);
    giftLog.add(event);
    lopPhu.nhanSuKien(event);
    vongQuay.nhanSuKien(event);
    // Comes last and is awaited. If it fails, the request fails, but the log, the overlay and the
    // wheel have already had the event.
    await runTestAction(triggerEngine, event, bodyOf(req));
    res.json({ ok: true });
  });

  return router;
}
