// The one SQLite connection behind a small interface: rows as plain records, whole numbers as whole numbers.
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { isDiskFailure } from '../core/full-disk.ts';

export type SqlValue = string | number | bigint | null | Uint8Array;
export type SqlRecord = Record<string, SqlValue>;
type Parameters = SqlValue[] | [SqlRecord];

// The engine binds every JavaScript number as a float, and a text column would then hold "5.0".
const bindable = (value: SqlValue): SQLInputValue =>
  typeof value === 'number' && Number.isSafeInteger(value) ? BigInt(value) : value;

const isRecord = (value: SqlValue | SqlRecord | undefined): value is SqlRecord =>
  typeof value === 'object' && value !== null && !(value instanceof Uint8Array);

function bound(parameters: Parameters): SQLInputValue[] {
  const [first] = parameters;
  if (!isRecord(first)) return (parameters as SqlValue[]).map(bindable);
  const named = Object.entries(first).map(([name, value]) => [name, bindable(value)]);
  return [Object.fromEntries(named)];
}

// The engine's rows have no prototype. Giving them one is three times as fast as copying them, and the rules
// are read for every live event.
const plain = <Row>(row: object | undefined): Row | undefined =>
  row && (Object.setPrototypeOf(row, Object.prototype) as Row);

/** Takes values for "?" in order, or one record for ":name". */
export class Statement<Row> {
  private readonly engine: StatementSync;
  private readonly database: Database;

  constructor(engine: StatementSync, database: Database) {
    this.engine = engine;
    this.database = database;
  }

  run(...parameters: Parameters): { changes: number; lastInsertRowid: number } {
    const values = bound(parameters);
    const { changes, lastInsertRowid } = this.database.write(() => this.engine.run(...values));
    return { changes: Number(changes), lastInsertRowid: Number(lastInsertRowid) };
  }

  get(...parameters: Parameters): Row | undefined {
    return plain<Row>(this.engine.get(...bound(parameters)));
  }

  all(...parameters: Parameters): Row[] {
    return this.engine.all(...bound(parameters)).map(row => plain<Row>(row)!);
  }
}

export class Database {
  /** Asked when the disk refuses a write; true when the write is worth another try. */
  makeRoom = (): boolean => false;
  private readonly engine: DatabaseSync;
  private isInWork = false;

  constructor(file: string) {
    this.engine = new DatabaseSync(file);
  }

  prepare<Row = Record<string, SqlValue>>(sql: string): Statement<Row> {
    return new Statement<Row>(this.engine.prepare(sql), this);
  }

  /** A write that belongs to a transaction fails with all of it, whose caller may begin again. */
  write<Result>(work: () => Result): Result {
    try {
      return work();
    } catch (error) {
      if (this.isInWork || !isDiskFailure(error) || !this.makeRoom()) throw error;
      return work();
    }
  }

  exec(sql: string): void {
    this.engine.exec(sql);
  }

  pragma(setting: string): void {
    this.engine.exec(`PRAGMA ${setting}`);
  }

  /** True between BEGIN and its end. */
  get inTransaction(): boolean {
    return this.engine.isTransaction;
  }

  /** Makes a function that SQL can call. */
  define(name: string, work: (argument: unknown) => void): void {
    this.engine.function(name, argument => {
      work(argument);
      return null;
    });
  }

  /** The function given back runs whole or not at all. Transactions do not nest: the inner one fails. */
  transaction<Args extends unknown[], Result>(work: (...args: Args) => Result): (...args: Args) => Result {
    return (...args) => {
      this.exec('BEGIN'); // outside the try: a refused inner begin must not roll back the outer transaction
      this.isInWork = true;
      try {
        const result = work(...args);
        this.exec('COMMIT');
        return result;
      } catch (error) {
        this.rollBack();
        throw error;
      } finally {
        this.isInWork = false;
      }
    };
  }

  private rollBack(): void {
    try {
      this.exec('ROLLBACK');
    } catch {
      // The engine has rolled back by itself; the first error is the one that tells what happened.
    }
  }

  close(): void {
    this.engine.close();
  }
}
