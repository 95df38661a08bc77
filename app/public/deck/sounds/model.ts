// The sound board as this page knows it. Only the server decides what a press does; what sounds, it announces.
import type { MusicState, SoundBoardInfo, SoundsPlaying } from '../../../types/playback.ts';
import type { SoundSlot, SoundTile } from '../../../types/rows.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { timeLimit } from '../../shared/lib/time-limit.ts';
import { pressOnce } from '../model/press.ts';
import { Deck } from '../page/shared-deck.ts';

/** The loop is read as 0 or 1 and written as false or true. */
export type SoundPatch = Partial<Omit<SoundSlot, 'lap'>> & { lap?: boolean };

const ADD_LIMIT_MS = 10_000;

export const state = {
  /** In the order of the grid. */
  slots: [] as SoundTile[],
  /** Ids that sound now; those below 0 are sounds of rules and belong to no tile. */
  playing: new Set<number>(),
  paused: new Set<number>(),
  nhac: null as MusicState,
  /** Tiles pressed in this window whose request has not returned. */
  pending: new Set<number>(),
};

/** Tiles that a file is on its way to. */
export const uploading = new Set<number>();

let draw = () => {};
export const drawWith = (fn: () => void): void => {
  draw = fn;
};

const board = new Announced<SoundTile[]>(slots => {
  state.slots = slots;
});
const marks = new Announced<Partial<SoundsPlaying>>(({ ids = [], paused = [], nhac = null }) => {
  state.playing = new Set(ids);
  state.paused = new Set(paused);
  state.nhac = nhac;
});

/** Reads the board again. When that fails, the old one stays. */
export async function load(): Promise<void> {
  const take = { slots: board.ask(), marks: marks.ask() };
  const { ok, data } = await callApi<SoundBoardInfo>('/api/sounds');
  if (!ok) return;
  take.slots(data.slots);
  take.marks(marksOf(data));
  draw();
}

function marksOf({ slots, nhac, ruleSounds }: SoundBoardInfo): SoundsPlaying {
  const idsOf = (mark: 'is_playing' | 'is_paused') => slots.filter(tile => tile[mark]).map(({ id }) => id);
  return {
    ids: [...ruleSounds.ids, ...idsOf('is_playing')],
    paused: [...ruleSounds.paused, ...idsOf('is_paused')],
    nhac,
  };
}

export function onSoundsPlaying(message: Partial<SoundsPlaying>): void {
  marks.hear(message);
  draw();
}

/** Nobody tells what has ended during a gap in the connection: the app may have been restarted. */
export function onConnect(): void {
  state.playing.clear();
  state.paused.clear();
  void load();
}

export const tileById = (id: number): SoundTile | undefined => state.slots.find(tile => tile.id === id);

function send(id: number, path: string, refusal: string): Promise<void> {
  const board = { pending: state.pending, changed: draw, whenTrue: Deck.whenTrue };
  return pressOnce(id, () => path, refusal, board);
}

export const press = (id: number) => send(id, `/api/sounds/${id}/bam`, 'Không phát được');

/** The one music button waits among the tiles, none of which has this id. */
export const pressMusic = () => send(0, '/api/sounds/nhac', 'Không thực hiện được');

/** Tells whether the server took the change. */
export async function patchSound(id: number, patch: SoundPatch): Promise<boolean> {
  const reply = await callApi<SoundSlot>(`/api/sounds/${id}`, {
    method: 'PUT',
    body: patch,
    fallback: 'Không lưu được',
  });
  if (!reply.ok) {
    if (!reply.noAnswer) thongBao(reply.error);
    return false;
  }
  const tile = tileById(id);
  if (tile) Object.assign(tile, reply.data);
  draw();
  return true;
}

/** Gives the new tile's id, or null when the server made none. */
export async function addTile(): Promise<number | null> {
  const signal = timeLimit(ADD_LIMIT_MS); // a file may be waiting for the tile
  const reply = await callApi<SoundSlot>('/api/sounds', { method: 'POST', signal });
  await load();
  return reply.ok ? reply.data.id : null;
}

export async function deleteTile(id: number): Promise<void> {
  if (!(await Deck.confirmDialog('Xoá ô âm thanh này?', 'Xoá'))) return;
  await callApi(`/api/sounds/${id}`, { method: 'DELETE' });
  await load();
}

/** Puts a new file into the library and into the tile; tells whether that worked. */
export async function uploadInto(id: number, file: File): Promise<boolean> {
  const body = new FormData();
  body.append('sound', file);
  body.append('slotId', String(id));
  uploading.add(id);
  draw();
  const reply = await callApi('/api/sounds/tep', { body, fallback: 'Tải lên thất bại' });
  uploading.delete(id);
  if (!reply.ok) thongBao(reply.error);
  if (reply.ok || reply.noAnswer) await load();
  else draw();
  return reply.ok;
}
