// What the parts of the temple know of each other.
import type { Clock } from '../../common/clock.ts';
import type { Fields } from '../../common/fields.ts';
import type { AccountRecord } from '../cloud/account-record.ts';
import type { RequestOptions } from '../cloud/client.ts';
import type { TempleLocalState } from './local-state.ts';
import type { TempleOverlays } from './overlays.ts';

/** Paths are those below the cloud's temple routes; a refusal carries its HTTP `status`. */
export interface TempleCloud {
  status(): { baseUrl: string; loggedIn: boolean; username: string | null };
  chua(path: string, options?: RequestOptions): Promise<Fields>;
  chuaAmThanh(path: string): Promise<Uint8Array>;
}

export interface Temple {
  /** Its timers end with the module. */
  readonly clock: Clock;
  readonly cloud: TempleCloud;
  readonly account: AccountRecord;
  /** A change of account replaces it whole. */
  readonly local: TempleLocalState;
  readonly overlays: TempleOverlays;
  /** Follows the login; true while an account is signed in and the module is open. */
  isSignedIn(): boolean;
  dangChay(): boolean;
  henLuu(): void;
  broadcast(): void;
  announcePromises(): void;
}

/** A forced run skips its wait, and nothing else. */
export interface RunOptions {
  ep?: boolean;
}
