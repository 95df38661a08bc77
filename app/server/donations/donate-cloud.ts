// The cloud's side of the donations, as the relay and the donor page ask it.
import type { LoginStatus } from '../cloud/account-record.ts';

/** Paths are those below the cloud's donation routes; a refusal carries its HTTP `status`. */
export interface DonateCloud extends LoginStatus {
  /** The cloud's time; null before its first answer. */
  now(): number | null;
  donate(path: string, options?: { method: 'POST'; body: unknown }): Promise<unknown>;
  donateAmThanh(path: string): Promise<Uint8Array>;
}

export const eventPath = (id: string, action: string): string =>
  `/events/${encodeURIComponent(id)}/${action}`;
