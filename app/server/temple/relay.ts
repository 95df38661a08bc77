import type { Modules } from '../modules.ts';

export function relayTemple({ io, chua, donate, likeLeaderboard }: Modules): void {
  chua.on('su-phu', master => io.emit('chua-su-phu', master));
  chua.on('bxh', () => donate.broadcast());
  likeLeaderboard.on('update', () => chua.doiTim());
}
