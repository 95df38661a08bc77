// Every table in its first shape; the migrations bring it to today's, in new and in old databases alike.
export const FIRST_TABLES = `
  CREATE TABLE IF NOT EXISTS videos (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    filename TEXT NOT NULL,
    original_name TEXT NOT NULL,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  CREATE TABLE IF NOT EXISTS trigger_rules (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    event_type TEXT NOT NULL,
    event_value TEXT,
    video_id INTEGER NOT NULL REFERENCES videos(id) ON DELETE CASCADE,
    cooldown_seconds INTEGER NOT NULL DEFAULT 0,
    volume INTEGER NOT NULL DEFAULT 100,
    enabled INTEGER NOT NULL DEFAULT 1,
    last_triggered_at TEXT,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  CREATE TABLE IF NOT EXISTS settings (
    key TEXT PRIMARY KEY,
    value TEXT
  );
  CREATE TABLE IF NOT EXISTS deck_slots (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    position INTEGER NOT NULL UNIQUE,
    video_id INTEGER REFERENCES videos(id) ON DELETE SET NULL,
    channel_id INTEGER REFERENCES overlay_channels(id) ON DELETE SET NULL,
    label TEXT,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  CREATE TABLE IF NOT EXISTS gifts (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    diamond_count INTEGER,
    image_url TEXT,
    updated_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  CREATE TABLE IF NOT EXISTS overlay_channels (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    kind TEXT NOT NULL DEFAULT 'effect',
    slug TEXT,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  CREATE TABLE IF NOT EXISTS sounds (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    filename TEXT NOT NULL,
    original_name TEXT NOT NULL,
    display_name TEXT,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  CREATE TABLE IF NOT EXISTS sound_slots (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    position INTEGER NOT NULL UNIQUE,
    sound_id INTEGER REFERENCES sounds(id) ON DELETE SET NULL,
    channel_id INTEGER REFERENCES overlay_channels(id) ON DELETE SET NULL,
    label TEXT,
    color TEXT NOT NULL DEFAULT 'violet',
    volume INTEGER NOT NULL DEFAULT 100,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
`;

/** The rules once all played a clip; SQLite cannot drop the NOT NULL of video_id in place. */
export const REBUILD_RULES = `
  CREATE TABLE trigger_rules_moi (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT,
    event_type TEXT NOT NULL,
    event_value TEXT,
    hanh_dong TEXT NOT NULL DEFAULT 'video',
    video_id INTEGER REFERENCES videos(id) ON DELETE CASCADE,
    channel_id INTEGER REFERENCES overlay_channels(id) ON DELETE SET NULL,
    obs_canh TEXT,
    obs_giay INTEGER NOT NULL DEFAULT 0,
    cooldown_seconds INTEGER NOT NULL DEFAULT 0,
    volume INTEGER NOT NULL DEFAULT 100,
    repeat_combo INTEGER NOT NULL DEFAULT 0,
    enabled INTEGER NOT NULL DEFAULT 1,
    last_triggered_at TEXT,
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
  );
  INSERT INTO trigger_rules_moi (id, name, event_type, event_value, video_id, channel_id, cooldown_seconds,
      volume, repeat_combo, enabled, last_triggered_at, created_at)
    SELECT id, name, event_type, event_value, video_id, channel_id, cooldown_seconds,
      volume, repeat_combo, enabled, last_triggered_at, created_at
    FROM trigger_rules;
  DROP TABLE trigger_rules;
  ALTER TABLE trigger_rules_moi RENAME TO trigger_rules;
`;
