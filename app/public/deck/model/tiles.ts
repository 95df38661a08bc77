// Everything that this page asks the server about tiles.
import type { DeckSlot, DeckTile, LibraryVideo, UploadedClip } from '../../../types/rows.ts';
import { callApi, callApiOrThrow } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { tenVideo } from '../../shared/lib/media/library-files.ts';
import { warnOfLostPicture } from '../../shared/lib/media/unplayable.ts';
import { pickFile } from '../../shared/lib/pick-file.ts';
import { whenTrue } from './connection.ts';
import { confirmDialog } from './dialogs.ts';
import { marks } from './playback.ts';
import { pressOnce } from './press.ts';
import { emit, state } from './state.ts';

export async function loadVideos(): Promise<void> {
  state.videos = await callApiOrThrow('/api/videos');
}

/** Only the deck's own overlays: on an effect overlay the next gift would cut the clip just pressed. */
export async function loadChannels(): Promise<void> {
  state.channels = await callApiOrThrow('/api/channels?kind=deck');
}

/** Undefined for a tile that is gone: another window may have deleted it. */
export const slotById = (id: number): DeckTile | undefined => state.slots.find(slot => slot.id === id);

/** Reads the tiles and what is on air; the server's view replaces every mark. */
export async function loadSlots(): Promise<void> {
  const readTiles = () => callApiOrThrow<DeckTile[]>('/api/deck');
  const isNews = await marks.read(readTiles, slots => {
    state.slots = slots;
    state.playing.clear();
    for (const { id, is_playing } of slots) if (is_playing) state.playing.add(id);
  });
  if (!isNews) return;
  emit('slots');
  emit('playing');
}

/** For callers that can do no more about a failure than keep the old list. */
export const reloadSlots = (): Promise<void> => loadSlots().catch(error => console.error(error));

export async function patchSlot(id: number, patch: Partial<DeckSlot>): Promise<DeckTile | null> {
  const reply = await callApi<DeckTile>(`/api/deck/${id}`, {
    method: 'PUT',
    body: patch,
    fallback: 'Không lưu được',
  });
  if (!reply.ok) {
    thongBao(reply.error);
    return null;
  }
  const tile = slotById(id);
  if (!tile) return reply.data;
  Object.assign(tile, reply.data);
  emit('slot', tile);
  return tile;
}

export async function createSlot(): Promise<DeckTile | null> {
  const reply = await callApi<DeckTile>('/api/deck', { method: 'POST', fallback: 'Không thêm được ô' });
  await reloadSlots();
  if (!reply.ok) {
    thongBao(reply.error);
    return null;
  }
  chooseClip(reply.data);
  return reply.data;
}

/** Opens the clip picker, or the system's file chooser on a page without it. */
export function chooseClip(slot: DeckTile): void {
  if (globalThis.ChonVideo) globalThis.ChonVideo.mo(slot);
  else pickVideoFile(file => void uploadAndAssign(slot.id, file));
}

export async function deleteSlot(id: number): Promise<void> {
  if (!(await confirmDialog('Xoá ô này?', 'Xoá'))) return;
  await callApi(`/api/deck/${id}`, { method: 'DELETE' });
  await reloadSlots();
}

/** The press of a tile. What is on air afterwards, the server announces. */
export async function toggle(slotId: number): Promise<void> {
  const path = () => `/api/deck/${slotId}/${state.playing.has(slotId) ? 'stop' : 'play'}`;
  const board = { pending: state.pending, changed: () => emit('playing'), whenTrue };
  await pressOnce(slotId, path, 'Không thực hiện được', board);
}

export async function uploadAndAssign(slotId: number, file: File): Promise<void> {
  if (!file.type.startsWith('video/')) return thongBao('Chỉ nhận file video');
  const body = new FormData();
  body.append('video', file);
  const reply = await callApi<UploadedClip>('/api/videos', {
    body,
    fallback: 'Tải lên thất bại',
  });
  if (!reply.ok) {
    thongBao(reply.error);
    if (reply.noAnswer) await reloadSlots();
    return;
  }
  if (reply.data.trung) thongBao(alreadyThere(reply.data));
  warnOfLostPicture(reply.data);
  await patchSlot(slotId, { video_id: reply.data.id });
  try {
    await loadVideos();
    await loadSlots();
  } catch {
    thongBao('Tải lên thất bại');
    await reloadSlots();
  }
}

const alreadyThere = (clip: LibraryVideo): string =>
  `Video này đã có trong thư viện (“${tenVideo(clip)}”) — dùng luôn bản có sẵn, không lưu thêm bản sao.`;

export const pickVideoFile = (onPicked: (file: File) => void): void => pickFile('video/*', onPicked);
