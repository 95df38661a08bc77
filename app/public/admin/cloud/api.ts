import { ApiError, type ApiOptions, callApiOrThrow } from '../../shared/lib/api.ts';

/** Asks a route below /api/cloud. A refusal throws, with the server's sentence. */
export const apiCloud = <Data>(path: string, options: ApiOptions = {}): Promise<Data> =>
  callApiOrThrow<Data>(`/api/cloud${path}`, { fallback: 'Lỗi đám mây.', ...options });

/** Whether a failure asks for a new sign-in, or for the password to be typed. */
export const asksFor = (error: unknown, flag: 'needLogin' | 'needMatKhau'): boolean =>
  error instanceof ApiError && Reflect.get(Object(error.reply.data), flag) === true;
