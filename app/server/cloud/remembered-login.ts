import type { RememberedLogin } from '../../types/cloud.ts';
import { moNiemPhong, niemPhong } from '../core/secrets.ts';
import type { CloudSettings } from './sign-in.ts';

const USER_KEY = 'cloud_remember_user';
const SECRET_KEY = 'cloud_remember_secret';

/** The cloud account's name and, sealed, its password. Pages only learn whether a password is remembered. */
export class GhiNhoDangNhap {
  /** How often the password was remembered or forgotten. */
  changes = 0;
  private readonly settings: CloudSettings;

  constructor(settings: CloudSettings) {
    this.settings = settings;
  }

  luu(username: string, password = ''): void {
    this.settings.set(USER_KEY, username.trim() || null);
    this.settings.set(SECRET_KEY, password ? niemPhong(password) : null);
    this.changes++;
  }

  quenMatKhau(): void {
    this.settings.set(SECRET_KEY, null);
    this.changes++;
  }

  quenHet(): void {
    this.settings.set(USER_KEY, null);
    this.quenMatKhau();
  }

  trangThai(): RememberedLogin {
    return { username: this.settings.get(USER_KEY), coMatKhau: Boolean(this.settings.get(SECRET_KEY)) };
  }

  /** A password that only the desktop shell can open stays: the machine may be back in the shell later. */
  matKhau(): string | null {
    const { state, text } = moNiemPhong(this.settings.get(SECRET_KEY) ?? '');
    if (state === 'damaged') this.quenMatKhau();
    return text;
  }
}
