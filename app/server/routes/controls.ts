// The switches that every open window shows alike, and the live gift log of the control panel.
import { Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { readId, readNumber } from '../../common/numbers.ts';
import type { ControlsInfo, GiftLogInfo } from '../../types/playback.ts';
import { config } from '../core/config.ts';
import { bodyOf, UserError } from '../core/http.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import type { GiftLog } from '../gifts/gift-log.ts';
import type { BrowserConnectionManager } from '../live/reader.ts';
import { tiktokAccount } from '../live/tiktok-account.ts';
import { createAccountRouter } from './account.ts';

/** Only JSON's own true and false switch anything: the text "false" must not switch on. */
function readSwitch(body: Fields, name: string): boolean {
  const value = body[name];
  if (typeof value !== 'boolean') throw new UserError(400, `${name} phải là true hoặc false`);
  return value;
}

/**
 * readId's falsy results are refused, so 0 never passes as an id. The caller gives the message.
 */
function idOrRefuse(value: unknown, refusal: string): number {
  const id = readId(value);
  if (!id) throw new UserError(400, refusal);
  return id;
}

/** Counted as the engine keeps it, in whole numbers: 100.4 is 100. */
function readVolume(value: unknown): number {
  const volume = readNumber(value);
  // The lower bound takes the number as it came and the upper one rounds it: -0.4 is refused, and
  // 100.5 rounds to 101 and is refused too. The test is written as a negation so that NaN, for
  // which both comparisons are false, is also refused. The value is returned unrounded.
  if (!(volume >= 0 && Math.round(volume) <= 100)) throw new UserError(400, 'volume phải từ 0 đến 100');
  return volume;
}

const NO_OVERLAY = 'Overlay không hợp lệ';

/**
 * Rows come from the gift log and what is playing from the engine; the event ids in both let a
 * page match them. Deleting rows therefore has to act on both sides.
 */
function createGiftLogRouter(engine: TriggerEngine, giftLog: GiftLog): Router {
  const router = Router();
  router.get('/', (_req, res) => {
    const activeEventIds = engine.getActiveEventIds();
    const log: GiftLogInfo = {
      ...giftLog.getState(),
      activeEventIds,
      activePlays: engine.getActivePlays(),
    };
    res.json(log);
  });
  router.delete('/:id', (req, res) => {
    // The removed row is needed afterwards, because its eventIds say which events to stop.
    const row = giftLog.remove(readId(req.params.id));
    if (!row) throw new UserError(404, 'Không tìm thấy dòng nhật ký');
    // The filter is there for its effect as well as its count: stopEvent runs for each id of the
    // row. If a row has three events and one of them is stopped, the answer says 1.
    const stopped = row.eventIds.filter(eventId => engine.stopEvent(eventId)).length;
    res.json({ ok: true, stopped });
  });
  // Emptying the log also clears the engine, first, so that no clip plays on for a row that is
  // gone.
  router.delete('/', (_req, res) => {
    engine.clearAll();
    res.json({ ok: true, cleared: giftLog.clear('người dùng dọn') });
  });
  return router;
}

/**
 * The setters answer with what the engine returns and not with the value from the request, so a
 * page shows the state that really holds. The validation helpers throw before the engine is
 * touched.
 */
export function createControlsRouter(
  engine: TriggerEngine,
  tiktokConnection: BrowserConnectionManager,
  giftLog: GiftLog,
): Router {
  const router = Router();

  router.get('/', (_req, res) => {
    const { authEnabled } = config;
    // Three sources in one answer: the engine's controls, the login setting from the config, and
    // the TikTok account as known so far.
    const info: ControlsInfo = { ...engine.getControls(), authEnabled, account: tiktokAccount.known };
    res.json(info);
  });

  router.post('/effects', (req, res) => {
    res.json({ effectsEnabled: engine.setEffectsEnabled(readSwitch(bodyOf(req), 'enabled')) });
  });
  router.post('/lan-luot', (req, res) => {
    res.json({ lanLuot: engine.setLanLuot(readSwitch(bodyOf(req), 'lanLuot')) });
  });
  router.post('/pause', (req, res) => {
    res.json({ paused: engine.setPaused(readSwitch(bodyOf(req), 'paused')) });
  });
  router.post('/master-volume', (req, res) => {
    res.json({ masterVolume: engine.setMasterVolume(readVolume(bodyOf(req)['volume'])) });
  });

  router.post('/stop-all', (_req, res) => {
    engine.clearAll();
    res.json({ ok: true });
  });
  router.get('/kenh/:id', (req, res) => {
    res.json(engine.trangThaiKenh(idOrRefuse(req.params.id, NO_OVERLAY)));
  });
  router.post('/bo-qua', (req, res) => {
    const body = bodyOf(req);
    const channelId = idOrRefuse(body['channelId'], NO_OVERLAY);
    // The page may name the clip that it shows; the one that has followed is not meant.
    const { dangChay } = engine.trangThaiKenh(channelId);
    // If the page still shows one clip while the next has begun, the names differ and nothing is
    // skipped: boQua is false. Without dangChay in the body, whatever is playing is meant.
    const isMeant = body['dangChay'] === undefined || body['dangChay'] === dangChay;
    const boQua = isMeant && engine.boQuaClip(channelId);
    // The state is read again after the skip, so the answer does not repeat what was read for the
    // comparison.
    res.json({ ok: true, boQua, ...engine.trangThaiKenh(channelId) });
  });
  router.post('/stop-event', (req, res) => {
    const eventId = idOrRefuse(bodyOf(req)['eventId'], 'eventId không hợp lệ');
    res.json({ ok: true, stopped: engine.stopEvent(eventId) });
  });

  router.use('/gift-log', createGiftLogRouter(engine, giftLog));
  router.use('/account', createAccountRouter(tiktokConnection, engine.io));
  return router;
}
