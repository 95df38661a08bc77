/*
 * Adds one swap route to a board's router: both ids must be positive whole JSON numbers, a swap
 * that the store answers with false becomes a 404, and only a completed one is announced.
 */
import type { Router } from 'express';
import { bodyOf, UserError } from '../core/http.ts';
import { isId } from './tile-fields.ts';

/** POST /swap: exchanges the places of two tiles of one board. */
export function ganRouteDoiViTri(
  router: Router,
  tiles: { swap(a: number, b: number): boolean },
  announce: () => void,
): void {
  router.post('/swap', (req, res) => {
    const { from, to } = bodyOf(req);
    if (!isId(from) || !isId(to)) throw new UserError(400, 'Ô không hợp lệ');
    if (!tiles.swap(from, to)) throw new UserError(404, 'Không tìm thấy ô');
    announce();
    res.json({ ok: true });
  });
}
