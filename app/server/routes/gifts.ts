import { Router } from 'express';
import type { CatalogueGift, GiftRow } from '../../types/rows.ts';
import { TEN_GOC, TEN_VIET } from '../gifts/gift-names.ts';
import { gifts } from '../store/index.ts';

/** The pages show the Vietnamese name, and find by the others what older rules and settings name. */
function withVietnameseName(gift: CatalogueGift): GiftRow {
  const name = TEN_VIET[gift.id];
  if (!name) return gift;
  const others = new Set([gift.name, TEN_GOC[gift.id]].filter(other => other && other !== name));
  return { ...gift, name, ...(others.size > 0 && { ten_khac: [...others] as string[] }) };
}

export function createGiftsRouter(): Router {
  const router = Router();
  router.get('/', (_req, res) => {
    res.json(gifts.list().map(withVietnameseName));
  });
  return router;
}
