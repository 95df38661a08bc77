import { Router } from 'express';
import { bodyOf } from '../core/http.ts';
import { storeConfig } from '../likeboard/config.ts';
import type { LikeLeaderboard } from '../likeboard/like-leaderboard.ts';
import { settings } from '../store/index.ts';

export function createLikeboardRouter(likeLeaderboard: LikeLeaderboard): Router {
  const router = Router();

  router.get('/', (_req, res) => res.json(likeLeaderboard.getState()));

  router.post('/config', (req, res) => {
    const config = likeLeaderboard.setConfig(bodyOf(req));
    storeConfig(settings, config);
    res.json(config);
  });

  router.post('/reset', (_req, res) => {
    likeLeaderboard.reset();
    res.json({ ok: true });
  });

  return router;
}
