/*
 * Serves the list of overlays and lets the panel create, rename and delete them. Input is checked
 * before the store is touched, and a bad value is thrown as a `UserError` with its status.
 * Creating and deleting also tell open pages, through the engine's event channel, that overlays
 * may have moved; renaming does not.
 */
import { type Request, Router } from 'express';
import { readId } from '../../common/numbers.ts';
import type { ChannelKind, OverlayChannel } from '../../types/rows.ts';
import { bodyOf, UserError } from '../core/http.ts';
import { reloadMovedOverlays } from '../engine/overlay-addresses.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import { CHANNEL_KINDS, overlayChannels } from '../store/index.ts';

/** null when none is named. */
function readKind(value: unknown): ChannelKind | null {
  // An empty `?kind=` counts as no filter, but an unknown kind is refused.
  if (value === undefined || value === null || value === '') return null;
  const kind = CHANNEL_KINDS.find(known => known === value);
  if (!kind) throw new UserError(400, 'kind không hợp lệ');
  return kind;
}

function nameIn(req: Request): string {
  const { name } = bodyOf(req);
  const text = typeof name === 'string' ? name.trim() : '';
  if (text === '') throw new UserError(400, 'Thiếu tên overlay');
  return text;
}

function rename(req: Request): OverlayChannel | undefined {
  // The name is checked first, so a blank one answers 400 even when the overlay does not exist.
  const name = nameIn(req);
  const channel = overlayChannels.get(readId(req.params['id']));
  if (!channel) throw new UserError(404, 'Không tìm thấy overlay');
  return overlayChannels.rename(channel.id, name);
}

export function createChannelsRouter(engine: TriggerEngine): Router {
  const { io } = engine;
  const router = Router();
  router.get('/', (req, res) => {
    const kind = readKind(req.query['kind']);
    res.json(kind ? overlayChannels.listByKind(kind) : overlayChannels.list());
  });
  router.post('/', (req, res) => {
    const name = nameIn(req);
    // An overlay posted without a kind becomes an `effect` one.
    const channel = overlayChannels.create(name, readKind(bodyOf(req)['kind']) ?? 'effect');
    reloadMovedOverlays(io);
    res.status(201).json(channel);
  });
  router.put('/:id', (req, res) => {
    res.json(rename(req));
  });
  router.delete('/:id', (req, res) => {
    const id = readId(req.params['id']);
    overlayChannels.delete(id);
    // The engine is told after the row is deleted, and pages are notified last, so that what they
    // fetch again no longer holds the overlay.
    engine.channelGone(id);
    reloadMovedOverlays(io);
    // its tiles have moved
    io.emit('deck-changed');
    io.emit('sounds-changed');
    res.json({ ok: true });
  });
  return router;
}
