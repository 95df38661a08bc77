// Brings a database of any earlier shape to today's. Every step does nothing when its work is done already.
import { normalizeFilename } from '../core/file-names.ts';
import { isDiskFailure } from '../core/full-disk.ts';
import { CHANNEL_KINDS, slugPrefix } from './channel-kinds.ts';
import type { Database } from './database.ts';
import { smallestFreeName } from './free-name.ts';
import { FIRST_TABLES, REBUILD_RULES } from './schema.ts';

type Columns = Record<string, string>;

const columnNames = (db: Database, table: string): Set<string> =>
  new Set(
    db
      .prepare<{ name: string }>('SELECT name FROM pragma_table_info(?)')
      .all(table)
      .map(({ name }) => name),
  );

/**
 * Only the name is compared: a column that exists keeps its old definition, even when the one
 * given here differs. Names and definitions go into the SQL as text, so they must be constants
 * from this code.
 */
function addColumns(db: Database, table: string, columns: Columns): void {
  const present = columnNames(db, table);
  for (const [name, definition] of Object.entries(columns)) {
    if (!present.has(name)) db.exec(`ALTER TABLE ${table} ADD COLUMN ${name} ${definition}`);
  }
}

/** The step and its mark are one commit, so a killed process can neither skip a step nor repeat it. */
function once(db: Database, key: string, step: () => void): void {
  // The mark lives in `settings`, so that table must exist before the first call. Any non-empty
  // value counts as done, even '0'.
  const done = db.prepare<{ value: string | null }>('SELECT value FROM settings WHERE key = ?').get(key);
  if (done?.value) return;
  // The step runs inside this transaction, so it must not open one of its own: transactions do not
  // nest.
  db.transaction(() => {
    step();
    db.prepare('INSERT OR REPLACE INTO settings (key, value) VALUES (?, ?)').run(key, '1');
  })();
}

const slugsInUse = (db: Database): Set<string> =>
  new Set(
    db
      .prepare<{ slug: string }>("SELECT slug FROM overlay_channels WHERE slug <> ''")
      .all()
      .map(({ slug }) => slug),
  );

function giveMissingSlugs(db: Database): void {
  const taken = slugsInUse(db);
  const channels = db
    .prepare<{ id: number; kind: string }>(
      "SELECT id, kind FROM overlay_channels WHERE slug IS NULL OR slug = '' ORDER BY id",
    )
    .all();
  for (const { id, kind } of channels) {
    // With hieuung1 and hieuung3 taken, an effect channel gets hieuung2. The new slug joins
    // `taken` below, or the next channel in the loop would get the same one.
    const slug = smallestFreeName(slugPrefix(kind), taken);
    db.prepare('UPDATE overlay_channels SET slug = ? WHERE id = ?').run(slug, id);
    taken.add(slug);
  }
}

const FIRST_CHANNEL_NAME = { effect: 'Hiệu ứng 1', deck: 'Video 1' };

function ensureChannelOfEachKind(db: Database): void {
  for (const kind of CHANNEL_KINDS) {
    if (db.prepare('SELECT id FROM overlay_channels WHERE kind = ?').get(kind)) continue;
    // Slugs are read anew for each kind, so one inserted in the previous round is seen.
    const slug = smallestFreeName(slugPrefix(kind), slugsInUse(db));
    db.prepare('INSERT INTO overlay_channels (name, kind, slug) VALUES (?, ?, ?)').run(
      FIRST_CHANNEL_NAME[kind],
      kind,
      slug,
    );
  }
}

/** Rules from before names existed are named in the order in which they were made. */
function nameNamelessRules(db: Database): void {
  const rules = db
    .prepare<{ id: number; name: string | null }>('SELECT id, name FROM trigger_rules ORDER BY id')
    .all();
  const taken = new Set(rules.map(({ name }) => (name ?? '').trim().toLowerCase()));
  for (const [index, { id, name }] of rules.entries()) {
    if (name) continue;
    // The number is the rule's place among all rules, named ones included: if only the second of
    // three rules lacks a name, it becomes hieuung2. If another rule already has that name, the
    // smallest free number is taken instead.
    const byRank = `hieuung${index + 1}`;
    const newName = taken.has(byRank) ? smallestFreeName('hieuung', taken) : byRank;
    db.prepare('UPDATE trigger_rules SET name = ? WHERE id = ?').run(newName, id);
    taken.add(newName);
  }
}

function repairVideoNames(db: Database): void {
  const videos = db.prepare<{ id: number; original_name: string }>('SELECT id, original_name FROM videos');
  for (const { id, original_name } of videos.all()) {
    const name = normalizeFilename(original_name);
    // Names that are already in order cause no write.
    if (name !== original_name) {
      db.prepare('UPDATE videos SET original_name = ? WHERE id = ?').run(name, id);
    }
  }
}

/** A looping tile was background music, and goes on stopping at a second press. */
function tellMusicFromEffects(db: Database): void {
  // The `bam_lai` column serves as the mark that this is done. It must therefore be added in the
  // same transaction as the update: if the column were committed alone, an interrupted run would
  // leave looping tiles as 'sfx' for good.
  if (columnNames(db, 'sound_slots').has('bam_lai')) return;
  db.transaction(() => {
    addColumns(db, 'sound_slots', {
      loai: "TEXT NOT NULL DEFAULT 'sfx'",
      bam_lai: "TEXT NOT NULL DEFAULT 'tam-dung'",
    });
    db.exec("UPDATE sound_slots SET loai = 'music', bam_lai = 'dung' WHERE lap = 1");
  })();
}

/** Rows without a channel of their kind go to the lowest one. They play there anyway, so a full disk may wait. */
function pointAtFirstChannel(db: Database, table: string, kind: string, condition: string): void {
  // Runs at every migration, not once, so rows whose channel has since gone or is of the wrong
  // kind are moved too. Without any channel of the kind, nothing changes. `table`, `kind` and
  // `condition` are put into the SQL as text and must come from this code.
  try {
    db.exec(`
      UPDATE ${table} SET channel_id = (SELECT MIN(id) FROM overlay_channels WHERE kind = '${kind}')
      WHERE ${condition}
        AND EXISTS (SELECT 1 FROM overlay_channels WHERE kind = '${kind}')
        AND (channel_id IS NULL OR channel_id NOT IN (SELECT id FROM overlay_channels WHERE kind = '${kind}'))
    `);
  } catch (error) {
    // Only a disk failure is passed over, and the next migration tries again; any other error
    // stops the migration.
    if (!isDiskFailure(error)) throw error;
  }
}

/**
 * The `kind` column must exist before the split, and the split must come before slugs are given,
 * since a slug's prefix follows the kind. With ids 2, 5 and 6, channel 2 becomes 'effect' and the
 * others 'deck'.
 */
function migrateChannels(db: Database): void {
  addColumns(db, 'overlay_channels', { kind: "TEXT NOT NULL DEFAULT 'effect'", slug: 'TEXT' });
  // Channels were once one list, in which rules played on the lowest id and the deck on all the others.
  once(db, 'channels_split', () =>
    db.exec(`
      UPDATE overlay_channels
      SET kind = CASE WHEN id = (SELECT MIN(id) FROM overlay_channels) THEN 'effect' ELSE 'deck' END
    `),
  );
  giveMissingSlugs(db);
  // Comes after the missing slugs are filled in, because two channels with an empty slug would
  // make a unique index fail.
  db.exec('CREATE UNIQUE INDEX IF NOT EXISTS overlay_channels_slug ON overlay_channels (slug)');
  // Stands last, since it needs the final kinds to tell which one has no channel.
  ensureChannelOfEachKind(db);
}

function migrateOldRules(db: Database): void {
  addColumns(db, 'trigger_rules', {
    volume: 'INTEGER NOT NULL DEFAULT 100',
    channel_id: 'INTEGER REFERENCES overlay_channels(id) ON DELETE SET NULL',
    name: 'TEXT',
    repeat_combo: 'INTEGER NOT NULL DEFAULT 0',
  });
  // Needs the `name` column added just above.
  nameNamelessRules(db);
  // Overwrites the stored setting a single time; a value chosen afterwards stays, because the mark
  // keeps this from running again.
  once(db, 'auto_watch_default_off', () =>
    db.exec("INSERT OR REPLACE INTO settings (key, value) VALUES ('auto_watch', '0')"),
  );
  // The rule editor lost its cooldown field; no rule keeps a cooldown that nobody can see.
  once(db, 'trigger_cooldown_reset', () => db.exec('UPDATE trigger_rules SET cooldown_seconds = 0'));
}

function migrateTiles(db: Database): void {
  addColumns(db, 'deck_slots', {
    volume: 'INTEGER NOT NULL DEFAULT 100',
    thumbnail_percent: 'INTEGER NOT NULL DEFAULT 80',
    thumbnail_crop: "TEXT NOT NULL DEFAULT 'bottom'",
    display_mode: "TEXT NOT NULL DEFAULT 'thumbnail'",
    color: "TEXT NOT NULL DEFAULT 'slate'",
  });
  pointAtFirstChannel(db, 'deck_slots', 'deck', 'TRUE');
  once(db, 'videos_name_encoding_fixed', () => repairVideoNames(db));
  addColumns(db, 'sound_slots', {
    start_ms: 'INTEGER NOT NULL DEFAULT 0',
    end_ms: 'INTEGER',
    fade_in_ms: 'INTEGER NOT NULL DEFAULT 100',
    fade_out_ms: 'INTEGER NOT NULL DEFAULT 100',
    lap: 'INTEGER NOT NULL DEFAULT 0',
  });
  // Reads `lap`, so it must follow the step that adds that column.
  tellMusicFromEffects(db);
  // Also reaches tiles that got 'bottom' as the default of the column added above. Since it runs
  // once, a tile set to 'bottom' later keeps it.
  once(db, 'deck_khung_tu_dong', () =>
    db.exec("UPDATE deck_slots SET thumbnail_crop = 'auto' WHERE thumbnail_crop = 'bottom'"),
  );
  once(db, 'sound_slots_ve_loa_may', () => db.exec('UPDATE sound_slots SET channel_id = NULL'));
}

function migrateRuleActions(db: Database): void {
  // The missing `hanh_dong` column tells that the table still has its old shape. The rebuild is
  // one transaction, so a failure leaves the old table whole.
  if (!columnNames(db, 'trigger_rules').has('hanh_dong')) db.transaction(() => db.exec(REBUILD_RULES))();
  // Its condition names `hanh_dong`, so it can run only after the rebuild. Rules with another
  // action keep their channel as it is.
  pointAtFirstChannel(db, 'trigger_rules', 'effect', "hanh_dong = 'video'");
  addColumns(db, 'trigger_rules', {
    sound_id: 'INTEGER REFERENCES sounds(id) ON DELETE SET NULL',
    am_tu_ms: 'INTEGER NOT NULL DEFAULT 0',
    am_den_ms: 'INTEGER',
    am_fade_vao_ms: 'INTEGER NOT NULL DEFAULT 100',
    am_fade_ra_ms: 'INTEGER NOT NULL DEFAULT 100',
    nguoi_choi: "TEXT NOT NULL DEFAULT ''",
  });
}

/** The order counts: later steps need the columns and the channels of the earlier ones. */
export function migrate(db: Database): void {
  // Runs every time, ahead of the rest: the steps below alter these tables and keep their marks in
  // `settings`.
  db.exec(FIRST_TABLES);
  addColumns(db, 'videos', { display_name: 'TEXT', store_slug: 'TEXT', store_gia: 'INTEGER', kho: 'TEXT' });
  migrateChannels(db);
  migrateOldRules(db);
  migrateTiles(db);
  migrateRuleActions(db);
}
