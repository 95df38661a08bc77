/*
 * Keeps the tiles of the sound board in `sound_slots`. Reads go through one joined query that adds
 * the names of the sound and the slug of the channel. Creating and updating write the bare table
 * and then read the row again through that query, so callers get the same shape everywhere.
 */
import type { SoundSlot } from '../../types/rows.ts';
import { db } from './db.ts';
import { assignments, merged } from './record.ts';
import { doiViTri } from './tile-swap.ts';

/**
 * Feeds the field type, the merge and the UPDATE alike. The names go into the SQL as they are, so
 * they must be real columns. `position` is not among them: an update cannot move a tile.
 */
const EDITABLE = [
  'sound_id',
  'channel_id',
  'volume',
  'label',
  'color',
  'start_ms',
  'end_ms',
  'fade_in_ms',
  'fade_out_ms',
  'lap',
  'loai',
  'bam_lai',
] as const;

/** `lap` may also come as true or false; the texts outside the two fixed sets fall back to the first member. */
export type SoundSlotFields = Partial<
  Omit<Pick<SoundSlot, (typeof EDITABLE)[number]>, 'lap' | 'loai' | 'bam_lai'>
> & { lap?: unknown; loai?: unknown; bam_lai?: unknown };

/**
 * Left joins, so that a tile without a sound or channel is still listed, with nulls.
 */
const SELECT = `
  SELECT tile.*, sound.filename AS sound_filename, sound.original_name AS sound_original_name,
    sound.display_name AS sound_display_name, channel.slug AS channel_slug
  FROM sound_slots tile
  LEFT JOIN sounds sound ON sound.id = tile.sound_id
  LEFT JOIN overlay_channels channel ON channel.id = tile.channel_id
`;

/** The tiles of the sound board. */
export const soundSlots = {
  list: (): SoundSlot[] => db.prepare<SoundSlot>(`${SELECT} ORDER BY tile.position`).all(),

  get: (id: number | string): SoundSlot | undefined =>
    db.prepare<SoundSlot>(`${SELECT} WHERE tile.id = ?`).get(id),

  /** An empty tile behind the last one, on this machine's own speakers. */
  create(): SoundSlot {
    // Positions 0, 1 and 4 give 5, as gaps are not filled; an empty table gives 0.
    const insert = db.prepare(
      'INSERT INTO sound_slots (position) SELECT COALESCE(MAX(position) + 1, 0) FROM sound_slots',
    );
    return soundSlots.get(insert.run().lastInsertRowid)!;
  },

  update(id: number | string, fields: SoundSlotFields): SoundSlot | null {
    const stored = soundSlots.get(id);
    if (!stored) return null;
    // An undefined field keeps its stored value, while null overwrites it.
    const next = merged(EDITABLE, stored, fields);
    db.prepare(`UPDATE sound_slots SET ${assignments(EDITABLE)} WHERE id = :id`).run({
      ...next,
      lap: next['lap'] ? 1 : 0,
      loai: next['loai'] === 'music' ? 'music' : 'sfx',
      bam_lai: next['bam_lai'] === 'dung' ? 'dung' : 'tam-dung',
      id: stored.id,
    });
    return soundSlots.get(id)!;
  },

  delete(id: number | string): void {
    db.prepare('DELETE FROM sound_slots WHERE id = ?').run(id);
  },

  swap: (a: number, b: number): boolean => doiViTri(db, 'sound_slots', a, b),
};
