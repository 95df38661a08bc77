import type { Modules } from '../modules.ts';

export function relayHonour({ io, vinhDanh }: Modules): void {
  vinhDanh.on('update', state => io.emit('vinh-danh', state));
}
