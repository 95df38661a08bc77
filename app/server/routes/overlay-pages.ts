// The pages that OBS loads, one for each overlay channel. They stand outside the login.
import { readFile } from 'node:fs/promises';
import { type Response, Router } from 'express';
import { readId } from '../../common/numbers.ts';
import { TRANG_CHO } from '../../common/obs-pages.ts';
import type { OverlayChannel } from '../../types/rows.ts';
import { laTrinhDuyetObs } from '../core/page-standing.ts';
import { pageFile } from '../core/static.ts';
import { overlayChannels } from '../store/index.ts';

async function sendPage(
  res: Response,
  channel: OverlayChannel | undefined,
  missing = 'Không tìm thấy overlay này.',
): Promise<void> {
  if (!channel) {
    res.status(404);
    // The overlay may come back under its address, and until then nothing may stand on air.
    if (laTrinhDuyetObs(res.req.get('User-Agent'))) res.type('html').send(TRANG_CHO);
    else res.type('text').send(missing);
    return;
  }
  const template = await readFile(pageFile('overlay/index.html'), 'utf8');
  // The row's own id, never a text from the address: it stands in a script.
  res.type('html').send(template.replace('{{CHANNEL_ID}}', String(channel.id)));
}

/** /morvantine/<slug>: the address that the user pastes into OBS. */
export function createSlugRouter(): Router {
  const router = Router();
  router.get('/:slug', (req, res) => sendPage(res, overlayChannels.getBySlug(req.params.slug)));
  return router;
}

/** /overlay and /overlay/<id>: addresses of older browser sources. */
export function createOverlayRouter(): Router {
  const router = Router();
  router.get('/', (_req, res) =>
    sendPage(res, overlayChannels.getDefault(), 'Không có overlay nào được cấu hình.'),
  );
  router.get('/:id', (req, res) => sendPage(res, overlayChannels.get(readId(req.params.id))));
  return router;
}
