/*
 * Shows, configures and resets the like leaderboard. A new config is cleaned against the current
 * one, written to the settings and then given to the running board, so the stored and the live
 * version come from the same object.
 */
import { Router } from 'express';
import { bodyOf } from '../core/http.ts';
import { cleanConfig, storeConfig } from '../likeboard/config.ts';
import type { LikeLeaderboard } from '../likeboard/like-leaderboard.ts';
import { settings } from '../store/index.ts';

export function createLikeboardRouter(likeLeaderboard: LikeLeaderboard): Router {
  const router = Router();

  router.get('/', (_req, res) => res.json(likeLeaderboard.getState()));

  router.post('/config', (req, res) => {
    const config = cleanConfig(bodyOf(req), likeLeaderboard.getState().config);
    storeConfig(settings, config);
    // Comes after the store, so if storing throws, the running board keeps its old config.
    res.json(likeLeaderboard.setConfig(config));
  });

  router.post('/reset', (_req, res) => {
    likeLeaderboard.reset();
    res.json({ ok: true });
  });

  return router;
}
