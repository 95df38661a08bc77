import type { ChannelKind } from '../../types/rows.ts';

export const CHANNEL_KINDS: readonly ChannelKind[] = ['effect', 'deck'];

/** The tail of a channel's OBS address: the prefix of its kind and a number. */
export const SLUG_PREFIX: Readonly<Record<ChannelKind, string>> = { effect: 'hieuung', deck: 'video' };

export const isChannelKind = (kind: string): kind is ChannelKind =>
  (CHANNEL_KINDS as readonly string[]).includes(kind);

export const slugPrefix = (kind: string): string => SLUG_PREFIX[isChannelKind(kind) ? kind : 'effect'];
