/** A TikTok ID in lower case, without its "@". */
export const TIKTOK_RE = /^[a-z0-9_.]{2,24}$/;

export const NO_TIKTOK_ID = 'ID TikTok chỉ gồm chữ, số, dấu chấm và gạch dưới.';

export const withoutAt = (text: string): string => text.replace(/^@+/, '');

/** The user name in what somebody typed or pasted, a link to the profile or the LIVE too; null when there is none. */
export function readUsername(text: string): string | null {
  // text copied from a phone may carry marks that nobody sees
  const visible = text.replace(/\p{Cf}/gu, '').trim();
  const name = /\/@([^/?#\s]+)/.exec(visible)?.[1] ?? withoutAt(visible);
  return TIKTOK_RE.test(name.toLowerCase()) ? name : null;
}
