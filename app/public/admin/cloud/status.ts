import type { CloudStatus } from '../../../types/cloud.ts';
import { byId } from '../../shared/lib/dom.ts';
import { apiCloud } from './api.ts';
import { gioMay } from './words.ts';

const SIGNED_OUT: CloudStatus = {
  baseUrl: '',
  loggedIn: false,
  username: null,
  expiresAt: null,
  lastBackupAt: null,
  role: null,
  maPartner: null,
};

/** A status that cannot be read counts as signed out. */
export const readCloudStatus = (): Promise<CloudStatus> =>
  apiCloud<CloudStatus>('/status').catch(() => SIGNED_OUT);

export const loadCloudStatus = async (): Promise<void> => veCloud(await readCloudStatus());

export function veCloud(status: CloudStatus): void {
  const { loggedIn, username, baseUrl, lastBackupAt } = status;
  globalThis.veTaiKhoanMay?.(status);
  byId('cloud-badge').className = `badge ${loggedIn ? 'badge-ok' : 'badge-neutral'}`;
  byId('cloud-badge').textContent = loggedIn ? username || 'Đã đăng nhập' : 'Chưa đăng nhập';
  byId('cloud-login').hidden = loggedIn;
  byId('cloud-account').hidden = !loggedIn;
  byId('cloud-note').textContent = `Máy chủ: ${baseUrl} · Sao lưu gần nhất: ${gioMay(lastBackupAt)}`;
  if (!loggedIn) byId('cloud-backups').hidden = true;
}
