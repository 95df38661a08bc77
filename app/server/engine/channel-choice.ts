import { overlayChannels } from '../store/index.ts';

/**
 * The channel on which a clip really plays: the one it names while that exists, else the first effect
 * channel; 0 when there is none. Rules are grouped and clips are queued by this one choice.
 */
export function kenhPhat(channelId: number | null | undefined): number {
  const named = channelId == null ? null : overlayChannels.get(channelId);
  return (named ?? overlayChannels.getDefault())?.id ?? 0;
}
