/*
 * Subscribes to the temple, the donation page and the like leaderboard, and turns each of their
 * events into one call on another part or one emit on the channel. Nothing here unsubscribes, so
 * calling it twice would double each reaction.
 */
import { chon } from '../../common/clean.ts';
import { asFields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { CHE_DO } from '../../common/temple/tables.ts';
import type { EventChannel } from '../core/event-channel.ts';
import type { Donate } from '../donations/donate.ts';
import type { LikeLeaderboard } from '../likeboard/like-leaderboard.ts';
import type { Chua } from './chua.ts';

export function relayTemple(
  io: EventChannel,
  chua: Chua,
  donate: Donate,
  likeLeaderboard: LikeLeaderboard,
): void {
  chua.on('su-phu', master => io.emit('chua-su-phu', master));
  chua.on('bxh', () => donate.broadcast());
  // The page's theme decides whether gifts count, and its picture stands on the temple.
  donate.page.on('change', () => chua.broadcast());
  // The event's payload is not used: the profile is read when the handler runs, so it must already
  // hold the new values when the page emits.
  donate.page.on('cong-duc', () => {
    const { cheDo, tenChua } = asFields(donate.page.profile?.congDuc);
    const mode = chon(cheDo, CHE_DO, undefined); // the cloud may have none
    guarded('chua', () => chua.controls({ cheDo: mode, tenChua }));
  });
  likeLeaderboard.on('update', () => chua.doiTim());
}
