import { asText, type Fields } from '../../common/fields.ts';
import type { CloudRole, CloudStatus } from '../../types/cloud.ts';
import { niemPhong, readSealedOrPlain } from '../core/secrets.ts';
import type { settings } from '../store/settings.ts';

export type CloudSettings = Pick<typeof settings, 'get' | 'set'>;

const ACCOUNT_KEYS = [
  'cloud_token',
  'cloud_username',
  'cloud_expires_at',
  'tai_khoan_vai_tro',
  'tai_khoan_ma_partner',
];

/** The device token and the account's facts. The store is read every time: a change counts from the next call. */
export class SignIn {
  private readonly settings: CloudSettings;
  /** Every gift asks who is signed in, and opening the seal may be a call to the system's key store. */
  private opened: { stored: string; token: string | null } | undefined;

  constructor(settings: CloudSettings) {
    this.settings = settings;
  }

  /** A token that cannot be opened here signs the machine out. */
  token(): string | null {
    const stored = this.settings.get('cloud_token');
    if (!stored) return null;
    if (stored !== this.opened?.stored) this.opened = { stored, token: readSealedOrPlain(stored) || null };
    const { token } = this.opened;
    if (!token) this.forget();
    return token;
  }

  keep(token: string, typedName: string, account: Fields | null): void {
    this.settings.set('cloud_token', niemPhong(token));
    this.settings.set('cloud_username', asText(account?.username) ?? typedName);
    this.settings.set('cloud_expires_at', asText(account?.expiresAt));
    if (account) this.luuVaiTro(account);
  }

  forget(): void {
    this.opened = undefined;
    for (const key of ACCOUNT_KEYS) this.settings.set(key, null);
  }

  /** A slow refusal of an earlier token must not end a sign-in that was made meanwhile. */
  forgetRefused(sentToken: string): void {
    if (this.token() === sentToken) this.forget();
  }

  vaiTro(): CloudRole {
    const role = this.settings.get('tai_khoan_vai_tro');
    return role === 'partner' || role === 'owner' ? role : 'user';
  }

  facts(): Omit<CloudStatus, 'baseUrl'> {
    const loggedIn = this.token() !== null;
    return {
      loggedIn,
      username: this.settings.get('cloud_username'),
      expiresAt: this.settings.get('cloud_expires_at'),
      lastBackupAt: this.settings.get('cloud_last_backup_at'),
      role: loggedIn ? this.vaiTro() : null,
      maPartner: loggedIn ? this.settings.get('tai_khoan_ma_partner') : null,
    };
  }

  private luuVaiTro(account: Fields): void {
    this.settings.set('tai_khoan_vai_tro', asText(account.role) ?? 'user');
    this.settings.set('tai_khoan_ma_partner', asText(account.maPartner));
  }
}
