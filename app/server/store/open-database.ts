import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { messageOf } from '../../common/message-of.ts';
import { isDiskFailure } from '../core/full-disk.ts';
import { Database } from './database.ts';
import { migrate } from './migrations.ts';

const GIFT_SEED = join(import.meta.dirname, 'qua-mac-dinh.json');

interface SeedGift {
  id: string;
  name: string;
  diamond_count?: number;
  image_url?: string;
}

/** Without some gifts, nobody could write a gift rule before the first LIVE. */
function seedGifts(db: Database, file: string): void {
  if (db.prepare('SELECT id FROM gifts LIMIT 1').get()) return;
  try {
    const gifts: SeedGift[] = JSON.parse(readFileSync(file, 'utf8'));
    const insert = db.prepare(
      'INSERT OR IGNORE INTO gifts (id, name, diamond_count, image_url) VALUES (?, ?, ?, ?)',
    );
    db.transaction(() => {
      for (const { id, name, diamond_count, image_url } of gifts) {
        insert.run(String(id), name, diamond_count ?? null, image_url || null);
      }
    })();
  } catch (error) {
    console.error('[db] không gieo được kho quà mở màn:', messageOf(error));
  }
}

/**
 * A full disk has no room for the file in which several programs share the index of the log. A program that has
 * the database to itself keeps that index in memory.
 */
function openLog(file: string): Database {
  const db = new Database(file);
  try {
    db.pragma('journal_mode = WAL');
    return db;
  } catch (error) {
    db.close();
    if (!isDiskFailure(error)) throw error;
  }
  const alone = new Database(file);
  alone.pragma('locking_mode = EXCLUSIVE');
  alone.pragma('journal_mode = WAL');
  return alone;
}

/** Opens the file, makes it when there is none, and brings it to today's shape before anybody reads it. */
export function openDatabase(file: string, giftSeed = GIFT_SEED): Database {
  const db = openLog(file);
  db.pragma('temp_store = MEMORY');
  // No gift waits for the disk. A killed process loses nothing, a power cut at most the last moments.
  db.pragma('synchronous = NORMAL');
  db.pragma('foreign_keys = ON');
  migrate(db);
  seedGifts(db, giftSeed);
  return db;
}
