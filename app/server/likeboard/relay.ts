/*
 * Forwards whole board states and single cards to the channel; a second call would send each
 * twice.
 */
import type { EventChannel } from '../core/event-channel.ts';
import type { LikeLeaderboard } from './like-leaderboard.ts';

export function relayLikeBoard(io: EventChannel, likeLeaderboard: LikeLeaderboard): void {
  likeLeaderboard.on('update', state => io.emit('likeboard', state));
  likeLeaderboard.on('card', card => io.emit('likeboard-card', card));
}
