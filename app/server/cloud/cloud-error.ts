import type { Fields } from '../../common/fields.ts';

export interface CloudErrorFlags {
  /** The machine is not, or no longer, signed in: pages reopen the sign-in form. */
  needLogin?: boolean;
  /** Of the service's failed reply. */
  status?: number;
  /** Of a page that came in place of the service's reply: it refuses nothing. */
  pageStatus?: number;
  /** The body of the service's failed reply. */
  data?: Fields;
  /** A download stalled or broke off; a fresh link may help. */
  dungIm?: boolean;
  /** A pack could not be unpacked. */
  giaiNen?: boolean;
}

/** A failure of the cloud service; its message is a sentence for the user. */
export class CloudError extends Error implements CloudErrorFlags {
  declare needLogin?: boolean;
  declare status?: number;
  declare pageStatus?: number;
  declare data?: Fields;
  declare dungIm?: boolean;
  declare giaiNen?: boolean;
}

export const cloudError = (message: string, extra: CloudErrorFlags = {}): CloudError =>
  Object.assign(new CloudError(message), extra);

/** The flags of whatever was thrown; a failure of another kind has none. */
export const flagsOf = (error: unknown): CloudErrorFlags => (error instanceof CloudError ? error : {});
