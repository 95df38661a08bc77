export type CloudRole = 'user' | 'partner' | 'owner';

/** The maker's cloud account of this machine, as GET /api/cloud/status gives it. */
export interface CloudStatus {
  /** Without a slash at the end. */
  baseUrl: string;
  loggedIn: boolean;
  username: string | null;
  /** As the service gives it. */
  expiresAt: string | null;
  /** ISO time. */
  lastBackupAt: string | null;
  role: CloudRole | null;
  maPartner: string | null;
}

export interface RememberedLogin {
  username: string | null;
  /** A password is remembered for that name. */
  coMatKhau: boolean;
}
