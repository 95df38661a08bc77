import { Router } from 'express';
import { bodyOf, changeOf, UserError } from '../core/http.ts';
import type { VaoPhong } from '../room-entry/engine.ts';

/** For the settings panel; the page in OBS cannot log in and gets everything over the event channel. */
export function createVaoPhongRouter(vaoPhong: VaoPhong): Router {
  const router = Router();

  router.get('/', (_req, res) => void res.json(vaoPhong.getState()));
  router.post('/config', (req, res) => void res.json(vaoPhong.setConfig(changeOf(req, vaoPhong.config))));
  router.post('/gia-lap', (req, res) => void res.json(vaoPhong.giaLap(bodyOf(req))));
  router.post('/len-cap/gia-lap', (req, res) => void res.json(vaoPhong.giaLapLenCap(bodyOf(req))));

  router.post('/thu', (req, res) => {
    const turn = vaoPhong.thu(String(bodyOf(req)['id'] ?? ''));
    if (!turn) throw new UserError(400, 'Luật không có khung / video để hiện');
    res.json(turn);
  });

  return router;
}
