// /api/cua-so: pages ask for the windows of the desktop app, and do the job themselves when refused.
import { type RequestHandler, Router } from 'express';
import { asFields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import type { Cloud } from '../cloud/client.ts';
import { flagsOf } from '../cloud/cloud-error.ts';
import { chiMayNay, UserError } from '../core/http.ts';
import { cuaSo, type WindowBridge } from '../cua-so.ts';

type Tickets = Pick<Cloud, 'xinVeStudio'>;

const NO_WINDOWS = 'Bản này không có cửa sổ app.';

/**
 * Turns a failed ticket request into the error that the page gets. The order decides: a 403 stays
 * a 403 even when `needLogin` is set, and `needLogin` wins over a 404. Any other status, such as
 * 500, becomes a 502, because the failure lies behind this server.
 */
function ticketRefusal(error: unknown): UserError {
  const { status, needLogin } = flagsOf(error);
  const message = messageOf(error);
  if (status === 403) return new UserError(403, message);
  if (needLogin) return new UserError(401, message, { needLogin });
  if (status === 404) return new UserError(502, 'Máy chủ chưa có VZL Studio. Thử lại sau.');
  if (status) return new UserError(502, message);
  // Without a status there was no answer to pass on, so the page gets 503 and `matMang`.
  return new UserError(503, message || 'Không kết nối được máy chủ.', { matMang: true });
}

async function ticketUrl(cloud: Tickets): Promise<string> {
  const ticket = await cloud.xinVeStudio('/studio').catch(error => Promise.reject(ticketRefusal(error)));
  const { url } = asFields(ticket);
  // The address goes to a desktop window, so anything but an http or https URL is refused,
  // including a missing or non-string one.
  if (typeof url === 'string' && /^https?:\/\//i.test(url)) return url;
  throw new UserError(502, 'Máy chủ trả vé vào không hợp lệ.');
}

async function openStudio(cloud: Tickets, bridge: WindowBridge): Promise<{ ok: true; daMo?: true }> {
  if (!bridge.coStudio()) throw new UserError(501, NO_WINDOWS);
  // A ticket serves once: none is asked for a window that is open.
  if (bridge.duaStudioLen()) return { ok: true, daMo: true };
  // The ticket is requested only here, after both checks; if that request fails, its error leaves
  // this function before any window is opened.
  if (!bridge.moStudio(await ticketUrl(cloud))) throw new UserError(500, 'Không mở được cửa sổ VZL Studio.');
  return { ok: true };
}

/**
 * The action is called as a bare function, detached from the bridge, so the bridge's methods must
 * work without `this`. A false result becomes the 501 that tells the page to do the job itself.
 */
const switchMode =
  (action: () => boolean): RequestHandler =>
  (_req, res) => {
    if (!action()) throw new UserError(501, NO_WINDOWS);
    res.json({ ok: true });
  };

export function createWindowsRouter(cloud: Tickets, bridge = cuaSo): Router {
  const atMachine = chiMayNay('Chỉ từ máy đang chạy app.');
  return Router()
    .get('/kha-nang', (_req, res) => void res.json({ studio: bridge.coStudio() }))
    .post('/bang-dieu-khien', atMachine, switchMode(bridge.moBangDieuKhien))
    .post('/thiet-lap', atMachine, switchMode(bridge.moThietLap))
    .post('/studio', atMachine, async (_req, res) => void res.json(await openStudio(cloud, bridge)));
}
