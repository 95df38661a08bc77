/** The maker's cloud account of this machine, as GET /api/cloud/status gives it. */
export interface CloudStatus {
  /** Without a slash at the end. */
  baseUrl: string;
  loggedIn: boolean;
  username: string | null;
  /** ISO time. */
  lastBackupAt: string | null;
  role: 'user' | 'partner' | 'owner' | null;
  maPartner: string | null;
}
