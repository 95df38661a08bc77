// What a feature keeps for each cloud account of this machine, and the guard that keeps the answer for one
// account out of another's record.
import { createHash } from 'node:crypto';

export interface RecordStore {
  get(key: string): string | null;
  set(key: string, value: string): void;
}

export interface LoginStatus {
  status(): { loggedIn: boolean; username: string | null };
}

export interface AccountRecordOptions {
  settings: RecordStore;
  cloud: LoginStatus;
  /** The start of the settings key: "donate_v1_". */
  prefix: string;
  /** The account is about to change; a write still goes under its key. */
  onLeave?: () => void;
  /** The account has changed, perhaps to none; also at the first look. */
  onEnter: () => void;
}

export class AccountRecord {
  /** The account that is followed. Keys come from it, never from a fresh look at the login. */
  identity: string | null = null;
  private isFollowing = false;
  private changes = 0;
  private readonly options: AccountRecordOptions;

  constructor(options: AccountRecordOptions) {
    this.options = options;
  }

  who(): string | null {
    const { loggedIn, username } = this.options.cloud.status();
    return loggedIn && username ? username : null;
  }

  key(identity = this.identity ?? ''): string {
    return this.options.prefix + createHash('sha256').update(identity).digest('hex').slice(0, 32);
  }

  /** Follows the login; true when the account changed. */
  syncIdentity(): boolean {
    const identity = this.who();
    if (this.isFollowing && identity === this.identity) return false;
    if (this.identity !== null) this.options.onLeave?.();
    this.isFollowing = true;
    this.identity = identity;
    if (identity !== null) this.options.settings.set(this.lastKey, this.key());
    this.changes++;
    this.options.onEnter();
    return true;
  }

  /**
   * The stored value; null when there is none. While nobody is signed in it is that of the last account, since a
   * sign-out changes nothing on the picture. Throws when it is no JSON.
   */
  read(): unknown {
    const { settings } = this.options;
    const key = this.identity === null ? settings.get(this.lastKey) : this.key();
    return JSON.parse((key && settings.get(key)) ?? 'null');
  }

  private get lastKey(): string {
    return `${this.options.prefix}cuoi`;
  }

  /** Writes only what is new: owners also come here when nothing has changed. */
  write(value: unknown): void {
    if (this.identity === null) return;
    const { settings } = this.options;
    const text = JSON.stringify(value);
    if (text !== settings.get(this.key())) settings.set(this.key(), text);
  }

  /** Call it before an await. What it gives says whether the record in memory is still the same one. */
  noteOwner(): () => boolean {
    const noted = this.changes;
    return () => {
      this.syncIdentity();
      return this.changes === noted;
    };
  }

  /** The answer of a cloud call; null, also in place of its failure, when the account changed meanwhile. */
  async forOwner<Value>(call: () => Promise<Value>): Promise<{ value: Value } | null> {
    const isOwner = this.noteOwner();
    try {
      const value = await call();
      return isOwner() ? { value } : null;
    } catch (error) {
      if (isOwner()) throw error;
      return null;
    }
  }
}
