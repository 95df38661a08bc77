/*
 * Keeps the rows of the sounds table. create and rename write first and then read the row back
 * through get, so callers receive what the database stored, its defaults included.
 */
import type { SoundFile } from '../../types/rows.ts';
import { db } from './db.ts';

/** The sound library. */
export const sounds = {
  list: (): SoundFile[] =>
    db.prepare<SoundFile>('SELECT * FROM sounds ORDER BY created_at DESC, id DESC').all(),

  get: (id: number | string): SoundFile | undefined =>
    db.prepare<SoundFile>('SELECT * FROM sounds WHERE id = ?').get(id),

  create({ filename, original_name }: Pick<SoundFile, 'filename' | 'original_name'>): SoundFile {
    const { lastInsertRowid } = db
      .prepare('INSERT INTO sounds (filename, original_name) VALUES (?, ?)')
      .run(filename, original_name);
    return sounds.get(lastInsertRowid)!;
  },

  rename(id: number | string, name: string | null | undefined): SoundFile | undefined {
    // An empty name is stored as NULL, just like a missing one.
    db.prepare('UPDATE sounds SET display_name = ? WHERE id = ?').run(name || null, id);
    return sounds.get(id);
  },

  delete(id: number | string): void {
    db.prepare('DELETE FROM sounds WHERE id = ?').run(id);
  },

  /** How many tiles and rules play this file; above 0 it must not be removed. */
  dangDungBoi(id: number | string): number {
    // The one :id value serves both subqueries. Each COUNT gives 0 when nothing matches, so a row
    // comes back even for an unknown id; two tiles and one rule give 3.
    const uses = db.prepare<{ count: number }>(`
      SELECT (SELECT COUNT(*) FROM sound_slots WHERE sound_id = :id)
           + (SELECT COUNT(*) FROM trigger_rules WHERE sound_id = :id) AS count
    `);
    return uses.get({ id })!.count;
  },
};
