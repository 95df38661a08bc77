// The few answers that the server core gives itself.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { type RequestHandler, Router } from 'express';
import { asFields } from '../../common/fields.ts';
import { bodyOf, UserError } from '../core/http.ts';
import { DATA_DIR } from '../core/paths.ts';
import { pageFile, sendFile } from '../core/static.ts';
import { tiktokConnection } from '../live/reader.ts';

const URL_SUFFIX = '.live';

/** Every address handed out for OBS ends in ".live"; no route ever sees it. */
export const stripSuffix: RequestHandler = (req, _res, next) => {
  const [path = '', ...query] = req.url.split('?');
  if (path.endsWith(URL_SUFFIX)) req.url = [path.slice(0, -URL_SUFFIX.length), ...query].join('?');
  next();
};

/** At the root, so that the service worker's scope covers every page that OBS loads. */
export const serviceWorker: RequestHandler = (_req, res) => {
  res.set('Cache-Control', 'no-cache');
  sendFile(res, pageFile('overlay/sw-overlay.js'));
};

const PREVIEW_BG_NAMES = ['preview-bg.png', 'preview-bg.jpg', 'preview-bg.jpeg', 'preview-bg.webp'];

/** A screenshot of a real live, put there by the user, behind the clip previews. */
export const previewBackground: RequestHandler = (_req, res) => {
  const picture = PREVIEW_BG_NAMES.map(name => join(DATA_DIR, name)).find(path => existsSync(path));
  if (picture) sendFile(res, picture);
  else res.status(404).end();
};

const SIMULATED = ['event', 'binh-luan', 'chu-phong'] as const;

/** Lets a developer send events as the reader would; there only when the environment asks for it. */
export function simulatorRoute(): Router {
  return Router().post('/api/gia-lap/su-kien', (req, res) => {
    const { kenh = 'event', ...data } = bodyOf(req);
    const event = SIMULATED.find(name => name === kenh);
    if (!event) throw new UserError(400, 'kenh không hợp lệ');
    // Whatever was posted goes out as it is: the simulator also shows how modules bear odd events.
    (tiktokConnection.emit as (name: string, payload: unknown) => boolean)(event, asFields(data));
    res.json({ ok: true });
  });
}
