import { join } from 'node:path';
import { DATA_DIR, ensureDir } from '../core/paths.ts';
import { MemoryTables } from './memory-tables.ts';
import { openDatabase } from './open-database.ts';

/** The one connection of the process; it is never closed. */
export const db = openDatabase(join(ensureDir(DATA_DIR), 'app.db'));

export const memoryTables = new MemoryTables(db);
