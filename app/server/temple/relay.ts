import { guarded } from '../../common/guarded.ts';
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
  donate.on('trang', () => chua.broadcast());
  donate.on('cong-duc', saved => guarded('chua', () => chua.controls(saved)));
  likeLeaderboard.on('update', () => chua.doiTim());
}
