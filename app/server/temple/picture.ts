// The streamer's picture on the temple.
import { createHash } from 'node:crypto';
import type { PictureSource } from '../../types/temple.ts';
import type { TypedBytes } from '../core/guarded-router.ts';
import { UserError } from '../core/http.ts';

export const PICTURE_SOURCES: PictureSource[] = ['tu-dong', 'rieng', 'tat'];

const LONGEST_UPLOAD = 250_000;
const LONGEST_PICTURE = LONGEST_UPLOAD + 2000;
const DATA_URL = /^data:(image\/(?:webp|png|jpeg));base64,([A-Za-z0-9+/=]+)$/;
const WEB_ADDRESS = /^https:\/\/[^\s"'<>]+$/;

export const isUpload = (value: unknown): value is string =>
  typeof value === 'string' && value.length <= LONGEST_UPLOAD && DATA_URL.test(value);

/** Of the streamer's other pictures the first usable one stands in for an own one. */
export function anhChua(
  { anhNguon, anhRieng }: { anhNguon: PictureSource; anhRieng: string | null },
  others: (string | null | undefined)[],
): string | null {
  if (anhNguon === 'tat') return null;
  if (anhNguon === 'rieng' && anhRieng) return anhRieng;
  const usable = others.find(picture => isUpload(picture) || WEB_ADDRESS.test(picture ?? ''));
  return usable?.slice(0, LONGEST_PICTURE) ?? null;
}

/** The address changes with the content, so that OBS never keeps an old picture. */
export function anhView(picture: string | null): string | null {
  if (!picture?.startsWith('data:')) return picture;
  return `/chua-overlay/anh?v=${createHash('sha256').update(picture).digest('hex').slice(0, 12)}`;
}

export function anhTep(picture: string | null): TypedBytes {
  const [, type, content] = DATA_URL.exec(picture ?? '') ?? [];
  if (!type || !content) throw new UserError(404, 'Chưa có ảnh.');
  return { type, body: Buffer.from(content, 'base64') };
}
