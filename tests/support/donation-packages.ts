// What the server sends to a donation overlay, for tests that play the server.
import { cleanAmLuong, cleanCard, cleanTicker } from '../../app/common/donations/layout.ts';
import type { DonatePlayback, DonationItem } from '../../app/types/donations.ts';
import { FakeClock } from './fake-clock.ts';

/** The server's time at which these items start. */
export const STARTED_AT = new FakeClock().now();

export const itemOf = (fields: Partial<DonationItem> = {}): DonationItem => ({
  id: 'first',
  type: 'thanks',
  donorName: 'Minh Anh',
  amount: 50_000,
  message: '',
  chucVu: null,
  tts: false,
  voice: 'vi-standard',
  options: {},
  startedAt: STARTED_AT,
  durationMs: 12_000,
  paused: false,
  ...fields,
});

/** The package of the output page. */
export const packageOf = (
  active: DonationItem | null,
  fields: Partial<DonatePlayback> = {},
): DonatePlayback => ({
  ban: 'one',
  serverNow: STARTED_AT,
  active,
  thu: false,
  bo: 'velmora',
  top: [],
  ticker: cleanTicker(),
  card: cleanCard(),
  amLuong: cleanAmLuong(),
  paused: active?.paused ?? false,
  allowed: true,
  thuTieng: false,
  audioAllowed: true,
  playbackToken: 'token',
  ...fields,
});
