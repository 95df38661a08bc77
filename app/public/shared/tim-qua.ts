// Page global VZLTimQua: the gift search.
import { doc, GOI_Y, khop } from './lib/gifts/gift-search.ts';

export const timQua = { doc, khop, goiY: GOI_Y };

globalThis.VZLTimQua = timQua;
