/*
 * Puts one wheel object behind HTTP: handlers take fields from the request body, call the wheel
 * and answer with JSON. The router keeps no state of its own, so all requests share the wheel
 * passed in.
 */
import { Router } from 'express';
import { bodyOf, changeOf, UserError } from '../core/http.ts';
import type { VongQuay } from '../wheel/vong-quay.ts';

export function createVongQuayRouter(vongQuay: VongQuay): Router {
  const router = Router();

  router.get('/', (_req, res) => res.json(vongQuay.getState()));

  router.post('/config', (req, res) =>
    res.json(vongQuay.setConfig(changeOf(req, vongQuay.getState().config))),
  );

  router.post('/quay', (req, res) => {
    const { cauHinh, nhanh } = bodyOf(req);
    // Only a real `true` counts for `nhanh`; the string "true" or the number 1 gives false.
    const spin = vongQuay.quay({ cauHinh, nhanh: nhanh === true });
    // A refused spin comes back as a value with `loi`, not as an exception, so it must be turned
    // into a 400 before the answer is sent.
    if ('loi' in spin) throw new UserError(400, spin.loi);
    res.json(spin);
  });

  router.post('/tam-dung', (req, res) =>
    res.json({ tamDung: vongQuay.datTamDung(bodyOf(req)['tamDung'] === true) }),
  );

  router.post('/ket-thuc', (_req, res) => {
    vongQuay.ketThuc();
    res.json({ ok: true });
  });

  return router;
}
