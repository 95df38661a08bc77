// What the parts of the donation relay know of each other.
import type { DonationEvent, DonationOutcome } from '../../types/donations.ts';
import type { AccountRecord } from '../cloud/account-record.ts';
import type { DonateCloud } from './donate-cloud.ts';
import type { DonorPage } from './donor-page.ts';
import type { DonateLocalRecord } from './record.ts';

/** What is in memory of one account; a change of account replaces it whole. */
export interface AccountMemory {
  record: DonateLocalRecord;
  error: string;
  lastSyncAt: number | null;
  /** The last attempt to read the Top rows, on the steady clock. */
  topAt: number;
}

export const freshMemory = (record: DonateLocalRecord): AccountMemory => ({
  record,
  error: '',
  lastSyncAt: null,
  topAt: Number.NEGATIVE_INFINITY,
});

export interface Relay {
  readonly cloud: DonateCloud;
  readonly account: AccountRecord;
  readonly page: DonorPage;
  readonly memory: AccountMemory;
  /** The date, for what people read. */
  now(): number;
  /** For everything that measures how long something took. */
  steady(): number;
  isStale(event: DonationEvent): boolean;
  /** The output page's connection. */
  alive(): string | null;
  /** Whether what begins now would be seen. */
  isOnAir(): boolean;
  persist(): void;
  broadcast(): void;
  /** Saves the record and tells the overlays. */
  commit(): void;
  finish(status: DonationOutcome): boolean;
}
