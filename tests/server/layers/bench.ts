import { LopPhu } from '../../../app/server/layers/lop-phu.ts';
import type { JarContents, JarDrop, JarGameTurn } from '../../../app/types/jar.ts';
import type { OverlayLayersState } from '../../../app/types/layers.ts';
import type { LiveEvent, LiveEventMeta } from '../../../app/types/live.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { randomFrom } from '../../support/random.ts';

export const MINUTE = 60_000;

export const gift = (name: string, meta: LiveEventMeta = {}, user = 'Lan'): LiveEvent => ({
  type: 'gift',
  value: name,
  user,
  meta: { repeatCount: 1, ...meta },
});

const chuanTen = (name: string) => name.trim().toLowerCase();

/** The overlay's model on a settings store in memory; what it announces and writes is noted. */
export function overlayModel(stored: Record<string, unknown> = {}) {
  const texts = Object.entries(stored).map(
    ([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)] as const,
  );
  const store = new Map(texts);
  const disk = { isFull: false, writes: [] as string[] };
  const clock = new FakeClock();
  /** Chance takes these first. */
  const draws: number[] = [];
  const random = randomFrom(7);
  const start = () =>
    new LopPhu({
      settings: {
        get: key => store.get(key) ?? null,
        set(key, text) {
          if (disk.isFull) throw new Error('disk is full');
          disk.writes.push(key);
          store.set(key, String(text));
        },
      },
      tenCuaQua: event => new Set([chuanTen(String(event.value))]),
      chuanTen,
      ngauNhien: () => draws.shift() ?? random(),
      clock,
    });
  const model = start();
  const updates: OverlayLayersState[] = [];
  const drops: JarDrop[] = [];
  const jars: JarContents[] = [];
  const turns: JarGameTurn[] = [];
  model.on('update', state => updates.push(state));
  model.on('hu', drop => drops.push(drop));
  model.on('hu-du', jar => jars.push(jar));
  model.on('hu-tro-choi', turn => turns.push(turn));
  return { model, start, store, disk, clock, draws, updates, drops, jars, turns };
}
