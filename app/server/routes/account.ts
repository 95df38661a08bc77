import { Router } from 'express';
import type { EventChannel } from '../core/event-channel.ts';
import type { BrowserConnectionManager } from '../live/reader.ts';
import { logOutOfTikTok, tiktokAccount } from '../live/tiktok-account.ts';

/** The TikTok account through which the app reads the room; mounted under the controls. */
export function createAccountRouter(reader: BrowserConnectionManager, io: EventChannel): Router {
  const router = Router();

  router.get('/', async (req, res) => {
    res.json(await tiktokAccount.read(req.query['force'] === '1'));
  });

  router.post('/logout', async (_req, res) => {
    res.json(await logOutOfTikTok(reader, io));
  });

  return router;
}
