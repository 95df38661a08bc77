// What the parts of the donation relay know of each other.
import type { DonatePageConfig, DonateSetup, DonationEvent, DonationOutcome } from '../../types/donations.ts';
import type { AccountRecord, LoginStatus } from '../cloud/account-record.ts';
import type { DonateLocalRecord } from './record.ts';

/** Paths are those below the cloud's donation routes; a refusal carries its HTTP `status`. */
export interface DonateCloud extends LoginStatus {
  /** The cloud's time; null before its first answer. */
  now(): number | null;
  donate(path: string, options?: { method: 'POST'; body: unknown }): Promise<unknown>;
  donateAmThanh(path: string): Promise<Uint8Array>;
}

/** What is in memory of one account; a change of account replaces it whole. */
export interface AccountMemory {
  record: DonateLocalRecord;
  profile: DonatePageConfig | null;
  setup: DonateSetup | null;
  /** How often the donor page or its key was changed at the cloud. */
  pageChanges: number;
  lastSave: Promise<unknown>;
  isPageAsked: boolean;
  error: string;
  lastSyncAt: number | null;
  /** The last attempt to read the Top rows, on the steady clock. */
  topAt: number;
}

export const freshMemory = (record: DonateLocalRecord): AccountMemory => ({
  record,
  profile: null,
  setup: null,
  pageChanges: 0,
  lastSave: Promise.resolve(),
  isPageAsked: false,
  error: '',
  lastSyncAt: null,
  topAt: Number.NEGATIVE_INFINITY,
});

export interface Relay {
  readonly cloud: DonateCloud;
  readonly account: AccountRecord;
  readonly memory: AccountMemory;
  /** The date, for what people read. */
  now(): number;
  /** For everything that measures how long something took. */
  steady(): number;
  isStale(event: DonationEvent): boolean;
  /** The output page's connection. */
  alive(): string | null;
  persist(): void;
  broadcast(): void;
  /** The donor page was read or saved. */
  announcePage(): void;
  /** Saves the record and tells the overlays. */
  commit(): void;
  finish(status: DonationOutcome): boolean;
}

export const eventPath = (id: string, action: string): string =>
  `/events/${encodeURIComponent(id)}/${action}`;
