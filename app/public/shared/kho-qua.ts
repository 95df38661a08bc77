// Page global KhoQua: the gift catalogue kit. It asks no server; pages hand in the catalogue they loaded.
import { boDau } from '../../common/fold-text.ts';
import { esc } from './lib/dom.ts';
import { nhanGia, nhomTheoTen, timQua } from './lib/gifts/gift-list.ts';
import { chon } from './lib/gifts/gift-picker.ts';
import { icon, oQua } from './lib/gifts/gift-tile.ts';

export const khoQua = { boDau, nhomTheoTen, nhanGia, oQua, timQua, icon, chon, esc };

globalThis.KhoQua = khoQua;
