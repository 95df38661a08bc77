// The deck as this page knows it. Views read it and hear of changes; only the model writes it.
import type { PlaybackActivity } from '../../../types/playback.ts';
import type { DeckTile, LibraryVideo, OverlayChannel } from '../../../types/rows.ts';

/** A clip that went on air while the page was open. */
export type ActivityEntry = PlaybackActivity & { playing: boolean; failed?: boolean };

export interface DeckState {
  /** The clip library, newest first. */
  videos: LibraryVideo[];
  /** The overlays of the deck. */
  channels: OverlayChannel[];
  /** In the order of the grid. */
  slots: DeckTile[];
  /** Ids of the tiles on air. */
  playing: Set<number>;
  /** Ids of the tiles pressed in this window whose request has not returned. */
  pending: Set<number>;
  /** Newest first. */
  activity: ActivityEntry[];
}

export const state: DeckState = {
  videos: [],
  channels: [],
  slots: [],
  playing: new Set(),
  pending: new Set(),
  activity: [],
};

/** What views hear of: a changed list, one edited tile, changed marks, a changed log. */
export interface DeckEvents {
  slots: undefined;
  slot: DeckTile;
  playing: undefined;
  activity: undefined;
}

type Listener<Name extends keyof DeckEvents> = (payload: DeckEvents[Name]) => void;

const listeners: { [Name in keyof DeckEvents]: Listener<Name>[] } = {
  slots: [],
  slot: [],
  playing: [],
  activity: [],
};

export function on<Name extends keyof DeckEvents>(event: Name, fn: Listener<Name>): void {
  listeners[event].push(fn);
}

export function emit<Name extends keyof DeckEvents>(
  event: Name,
  ...[payload]: DeckEvents[Name] extends undefined ? [] : [DeckEvents[Name]]
): void {
  for (const fn of listeners[event]) fn(payload as DeckEvents[Name]);
}
