// The screen overlay as the setup pages change it; OBS cannot log in and hears it all on the event channel.
import { Router } from 'express';
import type { JarCounts } from '../../types/jar.ts';
import { bodyOf, changeOf, UserError } from '../core/http.ts';
import type { LopPhu } from '../layers/lop-phu.ts';

export function createLopPhuRouter(lopPhu: LopPhu): Router {
  const router = Router();

  router.get('/', (_req, res) => res.json(lopPhu.getState()));

  // The present config goes to changeOf together with the request, and the page gets back what
  // setConfig returns.
  router.post('/config', (req, res) => res.json(lopPhu.setConfig(changeOf(req, lopPhu.getState().config))));

  router.post('/dat-lai', (_req, res) => {
    lopPhu.datLai();
    res.json({ ok: true });
  });

  router.post('/thu', (req, res) => {
    const { id = '', soLuong } = bodyOf(req);
    // Objects are refused before String could turn them into "[object Object]"; null falls under
    // this too, since its typeof is 'object'. A number such as 5 is looked up as "5", and a
    // missing id as empty text.
    if (typeof id === 'object' || !lopPhu.thu(String(id), soLuong))
      throw new UserError(404, 'Không tìm thấy ô quà');
    res.json({ ok: true });
  });

  router.get('/hu', (_req, res) => {
    const { vien, biTrom, xuBiTrom, khien } = lopPhu.getHu();
    // Of the pieces in the jar only their number is sent, not the list.
    res.json({ soVien: vien.length, biTrom, xuBiTrom, khien } satisfies JarCounts);
  });

  router.post('/do-hu', (_req, res) => {
    lopPhu.doHu(true);
    res.json({ ok: true });
  });

  router.post('/hu-tha-thu', (req, res) => {
    lopPhu.thaThuHu(bodyOf(req)['qua']);
    // The jar is read again after the trial drop, so soVien is the count that follows it.
    res.json({ ok: true, soVien: lopPhu.getHu().vien.length });
  });

  router.post('/tro-choi-thu', (req, res) => res.json({ ok: true, ketQua: lopPhu.thuTroChoi(bodyOf(req)) }));

  return router;
}
