// How the honour cards read outside values.
import { catChu, lamSachAnh } from '../../common/clean.ts';
import { TEXT_LENGTHS } from '../../common/honour/cards.ts';
import { idTran } from '../../common/tiktok-id.ts';

/** Numbers and flags count as their text. */
export const textOf = (value: unknown, length: number): string =>
  value == null || typeof value === 'object' ? '' : catChu(String(value).trim(), length);

export const nameOf = (value: unknown): string => textOf(value, 60);

export const handleOf = (value: unknown): string => idTran(textOf(value, TEXT_LENGTHS.tiktokId));

/** TikTok sends "0" for a user id that it does not tell. */
export function userIdOf(value: unknown): string | null {
  const id = textOf(value, 60);
  return id === '' || id === '0' ? null : id;
}

/** A viewer's picture is of the web, never a path of this server. */
export function avatarOf(value: unknown): string | null {
  const address = lamSachAnh(value);
  return address?.startsWith('/') ? null : address;
}
