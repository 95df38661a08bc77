// What is on air, as the server announces it. A channel shows one clip at a time.
import type { PlaybackActivity, PlaybackStopped } from '../../../types/playback.ts';
import { emit, state } from './state.ts';

const MAX_ACTIVITY = 50;

/** Changes of the marks that a list of tiles on its way from the server may not know yet. */
const missedByLoads = new Set<(() => void)[]>();

function changeMarks(change: () => void): void {
  change();
  for (const missed of missedByLoads) missed.push(change);
}

/** Collects the changes from now on; the result ends that and makes them once more, on the new list. */
export function noteMarks(): { end(): void; repeat(): void } {
  const missed: (() => void)[] = [];
  missedByLoads.add(missed);
  return {
    end: () => void missedByLoads.delete(missed),
    repeat: () => {
      for (const change of missed) change();
    },
  };
}

function unmarkChannel(channelId: number): void {
  for (const tile of state.slots) if (tile.channel_id === channelId) state.playing.delete(tile.id);
}

function endActivity(channelId: number): void {
  for (const entry of state.activity) if (entry.channelId === channelId) entry.playing = false;
}

export function onActivity(message: PlaybackActivity): void {
  const { channelId, slotId } = message;
  changeMarks(() => {
    unmarkChannel(channelId);
    if (slotId !== null) state.playing.add(slotId);
  });
  endActivity(channelId);
  state.activity = [{ ...message, playing: true }, ...state.activity].slice(0, MAX_ACTIVITY);
  emit('activity');
  emit('playing');
}

export function onStopped({ channelId, slotId }: PlaybackStopped): void {
  changeMarks(() => {
    unmarkChannel(channelId);
    // the tile may have moved to another overlay while its clip ran
    if (slotId !== null) state.playing.delete(slotId);
  });
  endActivity(channelId);
  emit('activity');
  emit('playing');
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
