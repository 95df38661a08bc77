import { parseJson } from '../../common/parse-json.ts';
import { db } from './db.ts';

const select = db.prepare<{ value: string | null }>('SELECT value FROM settings WHERE key = ?');
const upsert = db.prepare(
  'INSERT INTO settings (key, value) VALUES (?, ?) ON CONFLICT(key) DO UPDATE SET value = excluded.value',
);

/** The key-value store of every durable choice. An absent key means the reader's own default. */
export const settings = {
  get: (key: string): string | null => select.get(key)?.value ?? null,

  set(key: string, value: string | number | null): void {
    upsert.run(key, value === null ? null : String(value));
  },
};

export type SettingsStore = typeof settings;

/** Every switch, with its state until somebody turns it. */
const SWITCHES = {
  auto_reconnect: true,
  auto_watch: false,
  chrome_hidden: true,
  effects_enabled: true,
  hieu_ung_lan_luot: false,
  obs_bat: false,
};

/** A stored switch is on at exactly "1". */
export function docCongTac(name: keyof typeof SWITCHES): boolean {
  const stored = settings.get(name);
  return stored === null ? SWITCHES[name] : stored === '1';
}

/** The parsed document under a key; null when there is none or it does not parse. */
export const docJson = (key: string): unknown => parseJson(settings.get(key) ?? 'null');
