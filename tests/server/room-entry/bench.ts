/*
 * Builds a VaoPhong engine whose settings, clips, frames and clock live in memory. roomEntry hands
 * out the store and clips along with the engine, and restart makes another engine on the same
 * store to show what was saved. Turns are noted in played for the first engine only.
 */
import { type RoomEntryOptions, VaoPhong } from '../../../app/server/room-entry/engine.ts';
import type { RankedViewer, RoomEntryTurn } from '../../../app/types/room-entry.ts';
import type { LibraryVideo } from '../../../app/types/rows.ts';
import { FakeClock } from '../../support/fake-clock.ts';

/**
 * The first entry is also what a rule gets when it names a frame that is not listed.
 */
export const FRAMES = ['02_canh_tim', '15_canh_hong'];

export const viewer = (fields: Partial<RankedViewer> = {}): RankedViewer => ({
  ten: 'Lan',
  id: 'lan.test',
  userId: '71',
  avatar: null,
  capTang: 0,
  capTimDoi: 0,
  timDoi: { cap: 0, diem: null, anh: null },
  tenDoi: '',
  hoVe: null,
  superFan: null,
  ...fields,
});

/** An engine on a settings store and a clip library in memory; what it plays is noted. */
export function roomEntry(stored?: unknown, options: Partial<RoomEntryOptions> = {}) {
  const store = new Map<string, string>();
  // Text is stored as it is, so that broken JSON can be tried; other values are serialised, and
  // undefined leaves the record missing.
  if (stored !== undefined)
    store.set('vao_phong', typeof stored === 'string' ? stored : JSON.stringify(stored));
  const clips = new Map([
    [7, { filename: 'a.webm', original_name: 'pháo hoa.webm', display_name: null, kho: 'vao-phong' }],
    [8, { filename: 'b.webm', original_name: 'x.webm', display_name: ' Top 2 cũ', kho: null }],
  ] as [number, Partial<LibraryVideo>][]);
  const clock = new FakeClock();
  const start = () =>
    new VaoPhong({
      settings: { get: key => store.get(key) ?? null, set: (key, text) => store.set(key, text) },
      dsKhung: () => FRAMES,
      layVideo: id => (clips.get(id) as LibraryVideo) ?? null,
      clock,
      ...options,
    });
  const engine = start();
  const played: RoomEntryTurn[] = [];
  engine.on('vao', turn => played.push(turn));
  return { engine, restart: start, store, clips, clock, played };
}
