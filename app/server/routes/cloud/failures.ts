// How a failure of the cloud service is answered. Each of these throws the reply, for use in `.catch(…)`.
import { messageOf } from '../../../common/message-of.ts';
import { flagsOf } from '../../cloud/cloud-error.ts';
import { UserError } from '../../core/http.ts';

/** Only this 401 carries `needLogin`; that of the app's own login does not. */
export function sendCloudError(error: unknown): never {
  const { needLogin = false } = flagsOf(error);
  throw new UserError(needLogin ? 401 : 502, messageOf(error) || 'Lỗi đám mây.', { needLogin });
}

/** The service's own 4xx status and fields reach the page. */
export function sendShopError(error: unknown): never {
  const { needLogin, status = 502, data = {} } = flagsOf(error);
  if (needLogin) sendCloudError(error);
  const { error: _sentence, ...fields } = data;
  throw new UserError(
    status >= 400 && status < 500 ? status : 502,
    messageOf(error) || 'Lỗi cửa hàng.',
    fields,
  );
}
