import type { Database } from './database.ts';

const TILE_TABLES = ['deck_slots', 'sound_slots'];

/** Exchanges the places of two tiles; false when either is missing. */
export function doiViTri(db: Database, table: string, a: number, b: number): boolean {
  if (!TILE_TABLES.includes(table)) throw new Error('Unknown slot table');
  const move = db.prepare(`UPDATE ${table} SET position = ? WHERE id = ?`);
  const positionOf = (id: number) =>
    db.prepare<{ position: number }>(`SELECT position FROM ${table} WHERE id = ?`).get(id)?.position;

  return db.transaction(() => {
    const [placeA, placeB] = [positionOf(a), positionOf(b)];
    if (placeA === undefined || placeB === undefined) return false;
    if (a === b) return true;
    const { lowest } = db.prepare<{ lowest: number }>(`SELECT MIN(position) AS lowest FROM ${table}`).get()!;
    move.run(lowest - 1, a); // positions are unique, so one tile steps aside first
    move.run(placeA, b);
    move.run(placeB, a);
    return true;
  })();
}
