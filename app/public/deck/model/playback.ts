// What is on air, as the server announces it. A channel shows one clip at a time.
import type { PlaybackActivity, PlaybackStopped } from '../../../types/playback.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { UNPLAYABLE } from '../../shared/lib/media/unplayable.ts';
import { LiveList } from './live-list.ts';
import { emit, state } from './state.ts';

const MAX_ACTIVITY = 50;

/** The marks of the tiles on air; every list of tiles brings them too. */
export const marks = new LiveList();

function unmarkChannel(channelId: number): void {
  for (const tile of state.slots) if (tile.channel_id === channelId) state.playing.delete(tile.id);
}

function endActivity(channelId: number): void {
  for (const entry of state.activity) if (entry.channelId === channelId) entry.playing = false;
}

export function onActivity(message: PlaybackActivity): void {
  const { channelId, slotId } = message;
  marks.change(() => {
    unmarkChannel(channelId);
    if (slotId !== null) state.playing.add(slotId);
  });
  endActivity(channelId);
  state.activity = [{ ...message, playing: true }, ...state.activity].slice(0, MAX_ACTIVITY);
  emit('activity');
  emit('playing');
}

export function onStopped({ channelId, slotId }: PlaybackStopped): void {
  marks.change(() => {
    unmarkChannel(channelId);
    // the tile may have moved to another overlay while its clip ran
    if (slotId !== null) state.playing.delete(slotId);
  });
  endActivity(channelId);
  emit('activity');
  emit('playing');
}

/** Whoever pressed the tile sees nothing happen, and learns why. */
export function onFailed(failed: { channelId: number; playId: number }): void {
  const entry = state.activity.find(
    ({ channelId, playId }) => channelId === failed.channelId && playId === failed.playId,
  );
  if (!entry || entry.failed) return;
  entry.failed = true;
  if (entry.slotId !== null) thongBao(`“${entry.videoName}”: ${UNPLAYABLE}`, 'loi');
  emit('activity');
}

/**
 * After a gap in the connection nobody tells which clips have ended meanwhile. Only tiles are listed with
 * their state, so `readTiles` settles those; whatever else was on air counts as over.
 */
export async function settleActivity(readTiles: () => Promise<void>): Promise<void> {
  const wereOnAir = state.activity.filter(entry => entry.playing);
  for (const entry of wereOnAir) entry.playing = false;
  await readTiles();
  for (const entry of wereOnAir) {
    const isNewest = state.activity.find(({ channelId }) => channelId === entry.channelId) === entry;
    entry.playing = isNewest && entry.slotId !== null && state.playing.has(entry.slotId);
  }
  if (wereOnAir.length > 0) emit('activity');
}
