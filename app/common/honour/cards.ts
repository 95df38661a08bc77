// The limits of an honour card, for the server's cleaning and the panel's fields alike.
import type { FrameCatalogueEntry } from '../../types/honour.ts';

export const MOST_CARDS = 8;
export const LOWEST_RANK = 10;
export const CARD_SIZE = { min: 40, max: 250, usual: 100 } as const;
export const TEXT_LENGTHS = { id: 40, ten: 40, tiktokId: 60, tenHien: 40, nhan: 30 } as const;

/** A card whose frame has left the catalogue wears the first one. */
export const frameOf = (code: string, catalogue: FrameCatalogueEntry[]): FrameCatalogueEntry | undefined =>
  catalogue.find(frame => frame.ma === code) ?? catalogue[0];
