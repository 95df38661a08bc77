import type { Modules } from '../modules.ts';

export function relayLikeBoard({ io, likeLeaderboard }: Modules): void {
  likeLeaderboard.on('update', state => io.emit('likeboard', state));
  likeLeaderboard.on('card', card => io.emit('likeboard-card', card));
}
