// The addresses under which OBS loads the effect overlays.
import type { OverlayChannel } from '../../types/rows.ts';
import { type EventChannel, type PageSocket, pathOfPage } from '../core/event-channel.ts';
import { overlayChannels } from '../store/index.ts';

/** The channel that a page's path leads to now. */
export function overlayAt(path: string): OverlayChannel | undefined {
  const [, page, name] = /^\/(morvantine|overlay)(?:\/([^/]+))?$/.exec(path) ?? [];
  if (page === 'overlay') return name ? overlayChannels.get(name) : overlayChannels.getDefault();
  return name ? overlayChannels.getBySlug(name) : undefined;
}

/** A page whose channel was deleted loads again once its address leads to another; OBS never would by itself. */
export function reloadIfMoved(page: PageSocket): void {
  const { channelId } = page.data;
  const isOrphan = channelId !== undefined && !overlayChannels.get(channelId);
  if (isOrphan && overlayAt(pathOfPage(page))) page.emit('overlay-moved');
}

export function reloadMovedOverlays(io: EventChannel): void {
  for (const page of io.sockets.sockets.values()) reloadIfMoved(page);
}
