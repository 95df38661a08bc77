// The nine themes: one choice styles the donor page, the thanks card, the scenes and the Top ticker.
import type { ThemeId } from '../../types/donations.ts';

export interface Theme {
  id: ThemeId;
  name: string;
  accent: string;
  /** The folder of its pictures under /donate-overlay/. */
  folder?: string;
  /** Stands for a theme without pictures. */
  symbol?: string;
}

export const TEMPLATES: readonly Theme[] = [
  { id: 'velmora', name: 'Velmora', accent: '#fe2c55', symbol: '♥' },
  { id: 'trongsuot', name: 'Trong suốt', accent: '#ffffff', symbol: '♡' },
  { id: 'dangyeu', name: 'Đáng yêu', accent: '#ff5fa8', folder: 'dang-yeu' },
  { id: 'noel', name: 'Noel', accent: '#e23b4a', folder: 'noel' },
  { id: 'hoangkim', name: 'Hoàng Kim', accent: '#e8b54a', folder: 'hoangkim' },
  { id: 'nganha', name: 'Ngân Hà', accent: '#9b7bff', folder: 'nganha' },
  { id: 'anhdao', name: 'Anh Đào', accent: '#ff6f9c', folder: 'anhdao' },
  { id: 'tet', name: 'Tết', accent: '#d7261e', folder: 'tet' },
  { id: 'chua', name: 'Chùa', accent: '#d98a1f', folder: 'chua' },
];

/** Anything unknown stands for the first theme. */
export const themeOf = (value: unknown): Theme => TEMPLATES.find(({ id }) => id === value) ?? TEMPLATES[0]!;

export const boGiaoDien = (value: unknown): ThemeId => themeOf(value).id;
