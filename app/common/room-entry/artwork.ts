// Where the pictures of the room entry effects are served.
import type { TopSet } from '../../types/room-entry.ts';
import { clamp } from '../numbers.ts';

export const SAMPLE_AVATAR = '/vao-phong/avt-mau.png';

/** Stands in for a joining viewer, so that the two pictures of a test differ. */
export const SAMPLE_SENDER = '/vao-phong/tim-doi/avt-nguoi-gui.png';

export const ANH_CHU_MAC_DINH = '/vao-phong/tim-doi/avt-chu-mac-dinh.svg';

export const HEART_ME = '/vao-phong/tim-doi/heart-me.webp';

/** Joining has no badge of its own. */
export const tierBadge = (tier: number): string =>
  tier === 0 ? HEART_ME : `/vao-phong/tim-doi/tim-bac-${tier}.png`;

/** Stands in for a tier's badge that does not load. */
export const levelHeart = (level: number): string =>
  `/vao-phong/tim-doi/cap-${clamp(Math.floor(level / 10) * 10, 10, 50)}.png`;

export const TITLE_ICONS = {
  guardian: '/vao-phong/danh-hieu/icon-ho-ve.png',
  superFan: '/vao-phong/danh-hieu/icon-super-fan.png',
} as const;

export const frameFile = (id: string): string => `/vao-phong/khung/${encodeURIComponent(id)}.svga`;

export const frameThumbnail = (id: string): string => `/vao-phong/anh-khung/${encodeURIComponent(id)}.jpg`;

export const topFolder = (set: TopSet | null | undefined): string =>
  `/vao-phong/${set === 'rong-con' ? 'top-de-thuong' : 'tu-linh'}`;

/** A picture from outside comes through the app, so that a canvas that it was drawn on stays readable. */
export const quaApp = (url: string): string =>
  /^https?:/i.test(url) ? `/anh-ngoai?u=${encodeURIComponent(url)}` : url;
