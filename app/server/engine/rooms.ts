// The rooms of the event channel that play clips and sounds, and how long the engine waits for them.
import type { EventChannel } from '../core/event-channel.ts';

export const PHONG_LOA_MAY = 'loa-may';

/** The pages of one overlay channel; null is the speaker page of this machine. */
export const phongTieng = (channelId: number | null): string =>
  channelId === null ? PHONG_LOA_MAY : `overlay:${channelId}`;

/** The connections in a room at this moment. */
export const trangTrongPhong = (io: EventChannel, channelId: number | null): string[] => [
  ...(io.sockets.adapter.rooms.get(phongTieng(channelId)) ?? []),
];

/** Those of them that are pages in OBS; a preview in a setup page is none. */
export const sourcesInRoom = (io: EventChannel, channelId: number): string[] =>
  trangTrongPhong(io, channelId).filter(id => !io.sockets.sockets.get(id)?.data.xemTruoc);

/** For a page that is there but never reports. */
const SAFETY_TIMEOUT_MS = 600_000;
/** For a room without a page that could play: what is on air there is seen by nobody. */
const BLIND_TIMEOUT_MS = 8000;

/** How long something may last from now on when no page reports its end; `leftMs` once its length is known. */
export const safetyTimeoutMs = (hasPlayers: boolean, leftMs = SAFETY_TIMEOUT_MS): number =>
  hasPlayers ? leftMs : Math.min(leftMs, BLIND_TIMEOUT_MS);

/** A page that reported the length gets this much longer for reporting the end. */
export const timeoutForLengthMs = (seconds: number): number => seconds * 1000 + 2000;

/** Pages quote the serial of what they played; a report without one is about whatever plays now. */
export const isAbout = (playId: number | undefined, current: number | undefined): boolean =>
  playId === undefined || playId === current;
