import type { Modules } from '../modules.ts';

export function relayDonations({ io, donate }: Modules): void {
  donate.on('change', () => io.emit('donate-status', { enabled: donate.enabled }));
}
