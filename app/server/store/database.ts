// The one SQLite connection behind a small interface: rows as plain records, whole numbers as whole numbers.
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';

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

  constructor(engine: StatementSync) {
    this.engine = engine;
  }

  run(...parameters: Parameters): { changes: number; lastInsertRowid: number } {
    const { changes, lastInsertRowid } = this.engine.run(...bound(parameters));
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
  private readonly engine: DatabaseSync;

  constructor(file: string) {
    this.engine = new DatabaseSync(file);
  }

  prepare<Row = Record<string, SqlValue>>(sql: string): Statement<Row> {
    return new Statement<Row>(this.engine.prepare(sql));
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
      try {
        const result = work(...args);
        this.exec('COMMIT');
        return result;
      } catch (error) {
        this.rollBack();
        throw error;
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
