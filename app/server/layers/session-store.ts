// What a show has gathered so far, kept as a safety net for an unexpected exit.
import { parseJson } from '../../common/parse-json.ts';
import type { SettingsStore } from '../store/settings.ts';

const KEYS = {
  totals: 'lop_phu_tong',
  beads: 'lop_phu_hu',
  stolen: 'lop_phu_hu_trom',
  donors: 'lop_phu_hu_top',
};

export type SessionDocuments = Record<keyof typeof KEYS, unknown>;

const NAMES = Object.keys(KEYS) as (keyof SessionDocuments)[];

export class SessionStore {
  private readonly settings: SettingsStore;
  /** The texts last read or written. */
  private readonly known = new Map<keyof SessionDocuments, string>();

  constructor(settings: SettingsStore) {
    this.settings = settings;
  }

  /** Leaves out what has not changed in the store: the memory holds all of that, and perhaps more. */
  read(): Partial<SessionDocuments> {
    const documents: Partial<SessionDocuments> = {};
    for (const name of NAMES) {
      const text = this.settings.get(KEYS[name]) ?? '';
      if (text !== this.known.get(name)) documents[name] = parseJson(text);
      this.known.set(name, text);
    }
    return documents;
  }

  /** A full jar is two megabytes, so a document that is stored already is not written again. */
  write(documents: SessionDocuments): void {
    for (const name of NAMES) {
      const text = JSON.stringify(documents[name]);
      if (text !== this.known.get(name)) this.settings.set(KEYS[name], text);
      this.known.set(name, text);
    }
  }
}
