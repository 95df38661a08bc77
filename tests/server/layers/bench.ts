/*
 * Supplies a gift event and an overlay model that works on settings in memory. Settings, clock and
 * chance are handed in from here, so a test can make a write fail, move time or fix a draw. What
 * the first model announces is collected in arrays, and `start` builds another model on the same
 * settings to play a restart.
 */
import { LopPhu } from '../../../app/server/layers/lop-phu.ts';
import { LiveSession } from '../../../app/server/live/live-session.ts';
import type { JarContents, JarDrop, JarGameTurn } from '../../../app/types/jar.ts';
import type { OverlayLayersState } from '../../../app/types/layers.ts';
import type { LiveEvent, LiveEventMeta } from '../../../app/types/live.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { randomFrom } from '../../support/random.ts';

export const MINUTE = 60_000;

/**
 * `meta` is spread after the default, so a test can set its own `repeatCount`; otherwise the gift
 * is a single piece.
 */
export const gift = (name: string, meta: LiveEventMeta = {}, user = 'Lan'): LiveEvent => ({
  type: 'gift',
  value: name,
  user,
  meta: { repeatCount: 1, ...meta },
});

const chuanTen = (name: string) => name.trim().toLowerCase();

/** The overlay's model on a settings store in memory; what it announces and writes is noted. */
export function overlayModel(stored: Record<string, unknown> = {}) {
  // Text is stored as it stands, which lets a test plant broken JSON; other values are stored as
  // their JSON.
  const texts = Object.entries(stored).map(
    ([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)] as const,
  );
  // This first content does not pass through `set`, so it never appears in `disk.writes`.
  const store = new Map(texts);
  const disk = { isFull: false, writes: [] as string[] };
  const clock = new FakeClock();
  /** Chance takes these first. */
  const draws: number[] = [];
  const random = randomFrom(7);
  const settings = {
    get: (key: string) => store.get(key) ?? null,
    // A full disk throws before anything is noted, so `writes` lists only the keys that were
    // really stored.
    set(key: string, text: unknown) {
      if (disk.isFull) throw new Error('disk is full');
      disk.writes.push(key);
      store.set(key, String(text));
    },
  };
  const live = new LiveSession({ settings, clock });
  const start = (live = new LiveSession({ settings, clock })) =>
    new LopPhu({
      settings,
      live,
      // A gift goes by its trimmed, lower-case name alone, so 'both' and 'Both' are one gift.
      tenCuaQua: event => new Set([chuanTen(String(event.value))]),
      chuanTen,
      // An empty queue gives undefined and falls through to the random source. `??` lets a queued
      // 0 count, which `||` would skip.
      ngauNhien: () => draws.shift() ?? random(),
      clock,
    });
  const model = start(live);
  const updates: OverlayLayersState[] = [];
  const drops: JarDrop[] = [];
  const jars: JarContents[] = [];
  const turns: JarGameTurn[] = [];
  // The listeners hang on the first model only. What a model built later by `start` announces does
  // not reach these arrays.
  model.on('update', state => updates.push(state));
  model.on('hu', drop => drops.push(drop));
  model.on('hu-du', jar => jars.push(jar));
  model.on('hu-tro-choi', turn => turns.push(turn));
  /** Both meet a real event of the room. */
  const happen = (event: LiveEvent) => {
    live.hear(event);
    model.nhanSuKien(event);
  };
  const connect = (username: string | null) => model.batDauPhien(live.start(username));
  return { model, live, happen, connect, start, store, disk, clock, draws, updates, drops, jars, turns };
}
