/*
 * Keeps the deck's tiles in `deck_slots` and gives them out joined with the names of their video
 * and channel. Reads share one SELECT, and creating or updating a tile reads it again through that
 * SELECT, so callers get the joined names as they are after the write.
 */
import type { DeckSlot } from '../../types/rows.ts';
import { db } from './db.ts';
import { assignments, merged } from './record.ts';
import { doiViTri } from './tile-swap.ts';

/**
 * The columns that `update` writes. `position` is not among them; moving a tile goes through
 * `swap`.
 */
const EDITABLE = [
  'video_id',
  'channel_id',
  'volume',
  'thumbnail_percent',
  'thumbnail_crop',
  'label',
  'display_mode',
  'color',
] as const;

/**
 * Left joins keep a tile that has no video or no channel; its joined names are then null.
 */
const SELECT = `
  SELECT tile.*, video.filename AS video_filename, video.original_name AS video_original_name,
    video.display_name AS video_display_name, channel.name AS channel_name
  FROM deck_slots tile
  LEFT JOIN videos video ON video.id = tile.video_id
  LEFT JOIN overlay_channels channel ON channel.id = tile.channel_id
`;

/** The tiles of the video deck. */
export const deckSlots = {
  list: (): DeckSlot[] => db.prepare<DeckSlot>(`${SELECT} ORDER BY tile.position`).all(),

  get: (id: number | string): DeckSlot | undefined =>
    db.prepare<DeckSlot>(`${SELECT} WHERE tile.id = ?`).get(id),

  /** An empty tile behind the last one, on the first deck overlay. */
  create(): DeckSlot {
    // Positions 0, 1 and 4 give 5, so gaps are not filled; in an empty table MAX is null and the
    // tile gets 0. Without a deck channel, `channel_id` is null.
    const insert = db.prepare(`
      INSERT INTO deck_slots (position, channel_id, thumbnail_crop) VALUES (
        (SELECT COALESCE(MAX(position) + 1, 0) FROM deck_slots),
        (SELECT MIN(id) FROM overlay_channels WHERE kind = 'deck'),
        'auto')
    `);
    return deckSlots.get(insert.run().lastInsertRowid)!;
  },

  /** Values are stored as given: the deck routes have tested them. */
  update(id: number | string, fields: Partial<Pick<DeckSlot, (typeof EDITABLE)[number]>>): DeckSlot | null {
    const stored = deckSlots.get(id);
    if (!stored) return null;
    db.prepare(`UPDATE deck_slots SET ${assignments(EDITABLE)} WHERE id = :id`).run({
      ...merged(EDITABLE, stored, fields),
      id: stored.id,
    });
    return deckSlots.get(id)!;
  },

  delete(id: number | string): void {
    db.prepare('DELETE FROM deck_slots WHERE id = ?').run(id);
  },

  swap: (a: number, b: number): boolean => doiViTri(db, 'deck_slots', a, b),
};
