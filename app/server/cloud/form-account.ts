// A form that holds somebody's bank details or settings belongs to the cloud account that it was filled for.
import { UserError } from '../core/http.ts';
import type { LoginStatus } from './account-record.ts';

export const accountChanged = () => new UserError(400, 'Tài khoản đã thay đổi. Vui lòng tải lại.');

/** A save that names the account of its form goes to no other. */
export function refuseOtherAccount(cloud: LoginStatus, filledFor: unknown): void {
  const { loggedIn, username } = cloud.status();
  if (filledFor && loggedIn && filledFor !== username) throw accountChanged();
}
