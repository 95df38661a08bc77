/*
 * Opens database files in old, damaged or half-upgraded states with openDatabase and compares the
 * resulting rows with what is expected. Old files are written through the bare driver, so nothing
 * is upgraded before the call under test. The tests then read tables as plain arrays or dump whole
 * databases to compare two of them. One test stops the upgrade after each possible number of
 * writes and lets a second opening finish it.
 */
import assert from 'node:assert/strict';
import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { after, type TestContext, test } from 'node:test';
import { Database, type SqlValue, Statement } from '../../../app/server/store/database.ts';
import { openDatabase } from '../../../app/server/store/open-database.ts';
import { dataRoot } from '../../support/data-folder.ts';

/**
 * Databases stay open until all tests are over, so a test may open the same file twice and compare
 * both.
 */
const opened: Database[] = [];
after(() => {
  for (const db of opened) db.close();
});

let files = 0;
/**
 * The counter is raised before use, which gives 1.db, 2.db and so on, and no two tests share a
 * file by accident.
 */
const newFile = () => join(dataRoot, `${++files}.db`);

function open(file: string, giftSeed?: string): Database {
  const db = openDatabase(file, giftSeed);
  opened.push(db);
  return db;
}

/** A database as an earlier version left it. */
function oldFile(sql: string): string {
  const file = newFile();
  // The driver is used directly because openDatabase would bring the tables up to date at once.
  // The file is closed before its path is handed on.
  const old = new DatabaseSync(file);
  old.exec(sql);
  old.close();
  return file;
}

const upgrade = (sql: string): Database => open(oldFile(sql));

/**
 * Object.values follows the order of the columns in the query, so the expected arrays depend on
 * how each SELECT lists them.
 */
const rows = (db: Database, query: string): unknown[][] => db.prepare(query).all().map(Object.values);

/**
 * Leaves out sqlite_sequence, SQLite's own table of id counters, so two dumps can be equal
 * although their next ids differ.
 */
function dump(db: Database): unknown {
  const tables = rows(
    db,
    "SELECT name FROM sqlite_master WHERE type = 'table' AND name <> 'sqlite_sequence'",
  );
  return tables.map(([table]) => [table, rows(db, `SELECT * FROM ${table}`)]);
}

/**
 * Settings keys that a new database must hold with the value '1', next to auto_watch with '0'.
 */
const FLAGS = [
  'channels_split',
  'auto_watch_default_off',
  'trigger_cooldown_reset',
  'videos_name_encoding_fixed',
  'deck_khung_tu_dong',
  'sound_slots_ve_loa_may',
];

test('a new database has one overlay of each kind and the gifts to begin with, and stays so', () => {
  const file = newFile();
  const db = open(file);
  assert.deepEqual(rows(db, 'SELECT id, name, kind, slug FROM overlay_channels'), [
    [1, 'Hiệu ứng 1', 'effect', 'hieuung1'],
    [2, 'Video 1', 'deck', 'video1'],
  ]);
  // Maps are compared without regard to order, so the order in which the settings were written
  // does not matter.
  assert.deepEqual(
    new Map(rows(db, 'SELECT * FROM settings') as [string, string][]),
    new Map([...FLAGS.map((flag): [string, string] => [flag, '1']), ['auto_watch', '0']]),
  );
  assert.deepEqual(rows(db, 'SELECT COUNT(*), MIN(diamond_count), MAX(diamond_count) FROM gifts'), [
    [39, 1, 44999],
  ]);
  const before = dump(db);
  // The same file is opened a second time; a step that ran again would show as an added or changed
  // row.
  assert.deepEqual(dump(open(file)), before);
});

/** From before channels, names and actions. */
const EARLY = `
  CREATE TABLE videos (id INTEGER PRIMARY KEY AUTOINCREMENT, filename TEXT NOT NULL,
    original_name TEXT NOT NULL, created_at TEXT NOT NULL DEFAULT (datetime('now')));
  CREATE TABLE trigger_rules (id INTEGER PRIMARY KEY AUTOINCREMENT, event_type TEXT NOT NULL,
    event_value TEXT, video_id INTEGER NOT NULL REFERENCES videos(id) ON DELETE CASCADE,
    cooldown_seconds INTEGER NOT NULL DEFAULT 0, enabled INTEGER NOT NULL DEFAULT 1,
    last_triggered_at TEXT, created_at TEXT NOT NULL DEFAULT (datetime('now')));
  CREATE TABLE overlay_channels (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL,
    created_at TEXT NOT NULL DEFAULT (datetime('now')));
  CREATE TABLE deck_slots (id INTEGER PRIMARY KEY AUTOINCREMENT, position INTEGER NOT NULL UNIQUE,
    video_id INTEGER, channel_id INTEGER REFERENCES overlay_channels(id) ON DELETE SET NULL, label TEXT,
    created_at TEXT NOT NULL DEFAULT (datetime('now')));
  CREATE TABLE sound_slots (id INTEGER PRIMARY KEY AUTOINCREMENT, position INTEGER NOT NULL UNIQUE,
    sound_id INTEGER, channel_id INTEGER, label TEXT, color TEXT NOT NULL DEFAULT 'violet',
    volume INTEGER NOT NULL DEFAULT 100, created_at TEXT NOT NULL DEFAULT (datetime('now')),
    lap INTEGER NOT NULL DEFAULT 0);
  INSERT INTO sound_slots (position, lap) VALUES (0, 1), (1, 0);
  INSERT INTO videos (filename, original_name) VALUES ('a', 'PhÃ¡o hoa.mp4'), ('b', 'Pháo.mp4'), ('c', 'é.mp4');
  INSERT INTO overlay_channels (id, name) VALUES (3, 'Chính'), (5, 'Phụ'), (6, 'Ba');
  INSERT INTO trigger_rules (id, event_type, event_value, video_id, cooldown_seconds, enabled, last_triggered_at)
    VALUES (4, 'gift', 'Rose', 1, 30, 0, '2025-01-01 00:00:00'), (9, 'follow', NULL, 2, 0, 1, NULL);
  INSERT INTO deck_slots (id, position, video_id, channel_id) VALUES (1, 0, 1, 6), (2, 1, 1, 3), (3, 2, 1, NULL);
`;

test('an early database keeps its rules and tiles', () => {
  const db = upgrade(EARLY);
  // The lowest id, 3, becomes the effect overlay and the others become decks, numbered in the
  // order of their ids.
  assert.deepEqual(rows(db, 'SELECT id, kind, slug FROM overlay_channels'), [
    [3, 'effect', 'hieuung1'],
    [5, 'deck', 'video1'],
    [6, 'deck', 'video2'],
  ]);
  // 'Ã¡' is what the two UTF-8 bytes of 'á' look like when read one by one, so the first name is
  // put right. 'é' on its own would be the byte E9, which is no complete UTF-8 before a dot, so
  // names that were fine must stay.
  assert.deepEqual(rows(db, 'SELECT original_name FROM videos'), [['Pháo hoa.mp4'], ['Pháo.mp4'], ['é.mp4']]);
  // Both rules get the action 'video', the effect overlay 3 and a numbered name. The 30 seconds of
  // rule 4 become 0, while its switch and its last time are kept.
  assert.deepEqual(
    rows(
      db,
      `SELECT id, name, event_type, event_value, hanh_dong, video_id, channel_id, cooldown_seconds, enabled,
        last_triggered_at, obs_giay, sound_id, am_fade_vao_ms, nguoi_choi FROM trigger_rules`,
    ),
    [
      [4, 'hieuung1', 'gift', 'Rose', 'video', 1, 3, 0, 0, '2025-01-01 00:00:00', 0, null, 100, ''],
      [9, 'hieuung2', 'follow', null, 'video', 2, 3, 0, 1, null, 0, null, 100, ''],
    ],
  );
  // Tile 1 stays on deck 6. Tile 2 was on overlay 3, which is no deck any more, and tile 3 had
  // none, so both go to the first deck, 5.
  assert.deepEqual(rows(db, 'SELECT id, channel_id, thumbnail_crop FROM deck_slots'), [
    [1, 6, 'auto'],
    [2, 5, 'auto'],
    [3, 5, 'auto'],
  ]);
  // The insert leaves out video_id, which the early table declared NOT NULL. Id 10 follows the
  // highest old id, 9.
  const later = db.prepare("INSERT INTO trigger_rules (event_type, hanh_dong) VALUES ('share', 'obs_canh')");
  assert.equal(later.run().lastInsertRowid, 10, 'a scene rule needs no clip, and ids go on');
});

test('what a start finds missing gets the smallest free number', () => {
  const file = newFile();
  const db = open(file);
  db.exec(`
    DELETE FROM overlay_channels;
    INSERT INTO overlay_channels (id, name, kind, slug)
      VALUES (10, 'a', 'deck', ''), (11, 'b', 'deck', NULL), (12, 'c', 'deck', 'video1'), (13, 'd', 'deck', 'hieuung1');
    INSERT INTO trigger_rules (id, name, event_type, hanh_dong, channel_id)
      VALUES (1, 'Hieuung2', 'gift', 'video', 12), (2, NULL, 'gift', 'video', NULL), (3, '', 'gift', 'obs_canh', NULL);
  `);
  const again = open(file);
  // 'video1' is taken by c, so a and b get 2 and 3. No effect overlay is left, so one is added;
  // its address cannot be 'hieuung1', which d holds, although d is a deck. Addresses are unique
  // across both kinds.
  assert.deepEqual(rows(again, 'SELECT id, name, kind, slug FROM overlay_channels ORDER BY id'), [
    [10, 'a', 'deck', 'video2'],
    [11, 'b', 'deck', 'video3'],
    [12, 'c', 'deck', 'video1'],
    [13, 'd', 'deck', 'hieuung1'],
    [14, 'Hiệu ứng 1', 'effect', 'hieuung2'],
  ]);
  // 'Hieuung2' counts as taken whatever its capitals, so the two rules without a name get 1 and 3.
  // Rule 1 moves from a deck to the effect overlay, while the scene rule stays without one.
  assert.deepEqual(rows(again, 'SELECT name, channel_id FROM trigger_rules'), [
    ['Hieuung2', 14],
    ['hieuung1', 14],
    ['hieuung3', null],
  ]);
});

test('looping sound tiles become music, also after an older version was killed half-way', () => {
  // In the second case the column is already there with 'sfx' in each row, so finding the column
  // must not be taken as proof that looping tiles were converted.
  for (const halfDone of ['', "ALTER TABLE sound_slots ADD COLUMN loai TEXT NOT NULL DEFAULT 'sfx'"]) {
    assert.deepEqual(rows(upgrade(EARLY + halfDone), 'SELECT loai, bam_lai FROM sound_slots'), [
      ['music', 'dung'],
      ['sfx', 'tam-dung'],
    ]);
  }
});

/** Opens the file in a process that dies after so many writes; false when it lived to the end. */
function killedWhileOpening(t: TestContext, file: string, writes: number): boolean {
  // The real methods are kept before mocking, because the replacements call them for the writes
  // that are let through.
  const { exec } = Database.prototype;
  const { run } = Statement.prototype;
  let db: Database | undefined;
  const write = () => {
    // With writes at 2, two calls pass and the third throws. The count goes on below zero, so
    // later writes fail too, as they would in a dead process, even those of an error handler.
    if (writes-- <= 0) throw new Error('killed');
  };
  const mocks = [
    t.mock.method(Database.prototype, 'exec', function (this: Database, sql: string) {
      // When openDatabase throws it returns nothing, so the connection is caught here to be closed
      // below. Closing it drops an unfinished transaction.
      db = this;
      write();
      exec.call(this, sql);
    }),
    t.mock.method(Statement.prototype, 'run', function (this: Statement<unknown>, ...values: SqlValue[]) {
      write();
      return run.apply(this, values);
    }),
  ];
  try {
    openDatabase(file);
    return false;
  } catch {
    return true;
  } finally {
    db?.close();
    for (const { mock } of mocks) mock.restore();
  }
}

test('an upgrade that was killed at any point is finished by the next start', t => {
  t.mock.method(console, 'error', () => {});
  // Times are blanked because created_at depends on the moment at which each file was made.
  const contents = (db: Database) =>
    JSON.stringify(dump(db)).replaceAll(/\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/g, '');
  const expected = contents(upgrade(EARLY));
  const early = oldFile(EARLY);
  const copy = () => {
    const file = newFile();
    copyFileSync(early, file);
    return file;
  };
  let writes = 0;
  // Each round starts from a fresh copy and allows one write more. The loop ends when the whole
  // upgrade fits into the allowance.
  for (let file = copy(); killedWhileOpening(t, file, writes); file = copy()) {
    assert.equal(contents(open(file)), expected, `killed after ${writes} writes`);
    writes += 1;
  }
  // If the mocks caught no writes, the loop would end in its first round without having tested
  // anything.
  assert.ok(writes > 20);
});

test('a broken gift seed costs only the seed', t => {
  const log = t.mock.method(console, 'error', () => {});
  // The seed file does not exist. Opening still has to succeed and leave an empty gifts table,
  // with the failure only logged.
  const db = open(newFile(), join(dataRoot, 'missing.json'));
  assert.equal(db.prepare('SELECT id FROM gifts').get(), undefined);
  assert.match(String(log.mock.calls[0]?.arguments[0]), /^\[db\] không gieo được kho quà mở màn:$/);
});

test('a refused inner transaction undoes the outer one and says why', () => {
  const db = open(newFile());
  const outer = db.transaction(() => {
    db.exec("INSERT INTO settings VALUES ('x', '1')");
    db.transaction(() => {})();
  });
  // SQLite refuses a BEGIN inside a transaction. Its message must reach the caller and not be
  // replaced by an error from the rollback.
  assert.throws(outer, /within a transaction/);
  assert.equal(db.prepare("SELECT 1 FROM settings WHERE key = 'x'").get(), undefined);
});
