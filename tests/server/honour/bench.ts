/*
 * Sets up the honour cards, the live session and the coin ledger on one fake clock, with the
 * settings in a plain map. A gift sent through `give` reaches the session first and the cards
 * second, and the states that the cards announce pile up in `updates`. A restart is played by
 * calling `start` again, since the new model reads the map that the old one wrote.
 */
import { SoXu } from '../../../app/server/gifts/coin-ledger.ts';
import { type HonourOptions, VinhDanh } from '../../../app/server/honour/vinh-danh.ts';
import { LiveSession } from '../../../app/server/live/live-session.ts';
import { Database } from '../../../app/server/store/database.ts';
import type { HonourState } from '../../../app/types/honour.ts';
import type { LiveEventMeta } from '../../../app/types/live.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { gift } from '../layers/bench.ts';

/** The honour cards on a store and a ledger in memory; `start` builds them again on the same data. */
export function honourBench(stored: Record<string, string> = {}, options: Partial<HonourOptions> = {}) {
  const store = new Map(Object.entries(stored));
  const clock = new FakeClock();
  const soXu = new SoXu({ db: new Database(':memory:'), bayGio: clock.now });
  const settings = {
    get: (key: string) => store.get(key) ?? null,
    // Values are turned into text on the way in, so a model built later has to parse what it reads
    // back.
    set: (key: string, text: unknown) => void store.set(key, String(text)),
  };
  const live = new LiveSession({ settings, clock });
  // Without an argument this builds a fresh session too, as a restart would; the call below passes
  // the session that tests hold as `live`.
  const start = (live = new LiveSession({ settings, clock })) =>
    new VinhDanh({ settings, live, soXu, clock, ...options });
  const honour = start(live);
  const updates: HonourState[] = [];
  honour.on('update', state => updates.push(state));
  const give = (name: string, diamonds: number, meta: LiveEventMeta = {}) => {
    const event = gift('Hoa hồng', { uniqueId: name.toLowerCase(), diamonds, ...meta }, name);
    live.hear(event);
    honour.nhanSuKien(event);
  };
  return { honour, live, store, clock, soXu, updates, give, start };
}

/** "An 30" for each card, or null where nobody stands. */
export const standing = (honour: VinhDanh) =>
  honour.getState().the.map(({ nguoi }) => nguoi && `${nguoi.ten} ${nguoi.xu}`);
