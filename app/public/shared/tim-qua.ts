// Page global VZLTimQua: the gift search.
import { doc, GOI_Y, khop } from './lib/gifts/gift-search.ts';

const api = { doc, khop, goiY: GOI_Y };

declare global {
  var VZLTimQua: typeof api;
}

globalThis.VZLTimQua = api;
