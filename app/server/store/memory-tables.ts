// A full disk costs the storing, not the show. The first write that finds no room copies the tables that a show
// writes by itself into memory, where every statement then finds them under their own names: a temporary table
// hides the stored one. What changed there is stored as soon as there is room again.
import { isDiskFailure } from '../core/full-disk.ts';
import type { Database } from './database.ts';

const TABLES = ['settings', 'xu_nguoi_xem', 'gifts'];
const RETRY_MS = 10_000;

export class MemoryTables {
  /** Empty while the disk takes everything. */
  private inMemory: string[] = [];
  private retry: NodeJS.Timeout | undefined;
  private readonly db: Database;

  constructor(db: Database) {
    this.db = db;
    db.makeRoom = () => this.leaveDisk();
  }

  get isInUse(): boolean {
    return this.inMemory.length > 0;
  }

  /** Stores what changed in memory; without room for it, all stays as it is. */
  store(): void {
    if (!this.isInUse) return;
    try {
      this.db.transaction(() => {
        for (const table of this.inMemory) {
          this.db.exec(
            `INSERT OR REPLACE INTO main.${table} SELECT * FROM temp.${table} EXCEPT SELECT * FROM main.${table}`,
          );
          this.db.exec(`DROP TABLE temp.${table}`);
        }
      })();
    } catch (error) {
      if (!isDiskFailure(error)) console.error('[db]', error);
      return;
    }
    console.log('[db] Ổ đĩa đã có chỗ trống: đã lưu các thay đổi đang chờ.');
    clearInterval(this.retry);
    this.inMemory = [];
  }

  /** True when the failed write is worth another try. */
  private leaveDisk(): boolean {
    if (this.isInUse) return false;
    console.error('[db] Ổ đĩa đầy: cài đặt và sổ xu tạm giữ trong bộ nhớ, sẽ lưu khi có chỗ trống.');
    const stored = this.definitionsIn('main');
    const triggers = this.definitionsIn('temp'); // they would hear nothing of what changes in memory
    const tables = stored.filter(({ name, tbl_name }) => name === tbl_name).map(({ name }) => name);
    this.db.transaction(() => {
      for (const { sql } of stored) this.db.exec(sql.replace(/^CREATE (UNIQUE )?(TABLE|INDEX) /, '$&temp.'));
      for (const table of tables) this.db.exec(`INSERT INTO temp.${table} SELECT * FROM main.${table}`);
      for (const { sql } of triggers)
        this.db.exec(sql.replace('TRIGGER ', 'TEMP TRIGGER in_memory_').replace(' ON main.', ' ON temp.'));
    })();
    this.inMemory = tables;
    this.retry = setInterval(() => this.store(), RETRY_MS).unref();
    return true;
  }

  private definitionsIn(schema: 'main' | 'temp') {
    return this.db
      .prepare<{ name: string; tbl_name: string; sql: string }>(
        `SELECT name, tbl_name, sql FROM ${schema}.sqlite_schema WHERE sql IS NOT NULL ORDER BY rowid`,
      )
      .all()
      .filter(({ tbl_name }) => TABLES.includes(tbl_name));
  }
}
