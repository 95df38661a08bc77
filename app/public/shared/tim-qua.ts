// Page global VZLTimQua: the gift search.
import { doc, khop, SEARCH_HINT } from './lib/gifts/gift-search.ts';

export const timQua = { doc, khop, goiY: SEARCH_HINT };

globalThis.VZLTimQua = timQua;
