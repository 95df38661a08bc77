/*
 * Lists, creates, edits, moves, deletes, plays and stops the tiles of the video deck. The tiles
 * live in the deckSlots store, while the engine knows what is playing; the list joins the two by
 * tile id. An edit passes the table of field checks before it is written. Creating, editing and
 * deleting announce deck-changed after the store has changed, whereas play and stop only instruct
 * the engine.
 */
import { type Request, Router } from 'express';
import { readId } from '../../common/numbers.ts';
import { COLORS, CROPS, DISPLAY_MODES } from '../../common/tiles.ts';
import type { QueueItem } from '../../types/playback.ts';
import type { DeckSlot, DeckTile } from '../../types/rows.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { bodyOf, UserError } from '../core/http.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import { deckSlots, videos } from '../store/index.ts';
import {
  channelChecks,
  checkFields,
  cleanLabel,
  type FieldCheck,
  isNullOrIn,
  isOneOf,
  isWithin,
  LABEL_CHECK,
  VOLUME_CHECK,
} from './tile-fields.ts';
import { ganRouteDoiViTri } from './tile-swap.ts';

/**
 * Each entry holds a field, its test and the message of its refusal. A null video_id is allowed
 * and leaves the tile without a clip; pressOf later refuses to play a tile that has no file.
 */
const CHECKS: FieldCheck[] = [
  ['video_id', isNullOrIn(videos), 'video_id không hợp lệ'],
  ...channelChecks('Ô Tapdesk phải phát trên overlay Tapdesk'),
  VOLUME_CHECK,
  ['thumbnail_percent', isWithin(0, 100), 'thumbnail_percent phải từ 0 đến 100'],
  ['thumbnail_crop', isOneOf(CROPS), 'thumbnail_crop không hợp lệ'],
  ['display_mode', isOneOf(DISPLAY_MODES), 'display_mode không hợp lệ'],
  ['color', isOneOf(COLORS), 'color không hợp lệ'],
  LABEL_CHECK,
];

/**
 * Edit, play and stop all go through here, so an unknown id gives 404 before anything is changed.
 */
function tileOf(req: Request): DeckSlot {
  const tile = deckSlots.get(readId(req.params['id']));
  if (!tile) throw new UserError(404, 'Không tìm thấy ô');
  return tile;
}

function update(req: Request): DeckSlot | null {
  const { id } = tileOf(req);
  const body = bodyOf(req);
  checkFields(body, CHECKS);
  // The label stands after the spread so that the cleaned text replaces the raw one. The id is
  // that of the tile found, not one from the body.
  return deckSlots.update(id, { ...body, label: cleanLabel(body['label']) } as Partial<DeckSlot>);
}

/**
 * Null means that no overlay has been chosen; other values go to the engine as they are.
 */
function channelOf({ channel_id }: DeckSlot): number {
  if (channel_id === null) throw new UserError(400, 'Ô này chưa chọn overlay');
  return channel_id;
}

/** A press by hand: on air at once, also while the automatic effects are paused. */
function pressOf(tile: DeckSlot): QueueItem {
  if (!tile.video_filename) throw new UserError(400, 'Ô này chưa gán video');
  // slotId ties the clip to its tile, and ruleId is null because no rule fired it. The name shown
  // is the first that is not empty: a tile with no label and no display name goes by the video's
  // original name.
  return {
    ruleId: null,
    manual: true,
    slotId: tile.id,
    videoUrl: `/uploads/${tile.video_filename}`,
    videoName: tile.label || tile.video_display_name || tile.video_original_name || '',
    volume: tile.volume,
    eventType: 'deck',
    eventValue: null,
    user: 'Deck',
  };
}

/** The tiles of the video deck. What goes on air is the engine's business, and it announces it. */
export function createDeckRouter(triggerEngine: TriggerEngine, io: EventChannel): Router {
  const router = Router();
  const announce = () => io.emit('deck-changed');

  router.get('/', (_req, res) => {
    // Asked once, before the mapping, so that the whole list is judged by the same moment.
    const playing = triggerEngine.getActiveSlotIds();
    const tiles = deckSlots
      .list()
      .map((tile): DeckTile => ({ ...tile, is_playing: playing.includes(tile.id) }));
    res.json(tiles);
  });
  router.post('/', (_req, res) => {
    const tile = deckSlots.create();
    announce();
    res.status(201).json(tile);
  });
  // Express tries routes in the order of their registration, so these come before the ones with
  // /:id. They get announce to report a change themselves.
  ganRouteDoiViTri(router, deckSlots, announce);
  router.put('/:id', (req, res) => {
    const tile = update(req);
    announce();
    res.json(tile);
  });
  router.delete('/:id', (req, res) => {
    // The tile is not looked up first, so an id that is already gone is answered with ok as well.
    deckSlots.delete(readId(req.params['id']));
    announce();
    res.json({ ok: true });
  });
  router.post('/:id/play', (req, res) => {
    const tile = tileOf(req);
    // Both checks come before playNow: a tile with neither video nor overlay is refused for the
    // video, and nothing goes on air.
    const item = pressOf(tile);
    triggerEngine.playNow(channelOf(tile), item);
    res.json({ ok: true });
  });
  router.post('/:id/stop', (req, res) => {
    // channelOf runs only when the engine knows no channel for this tile, so a tile whose overlay
    // was cleared can still be stopped while its clip runs. With neither channel the answer is
    // 400.
    const tile = tileOf(req);
    // the tile may have moved to another overlay while its clip runs
    triggerEngine.stop(triggerEngine.channelOfSlot(tile.id) ?? channelOf(tile));
    res.json({ ok: true });
  });
  return router;
}
