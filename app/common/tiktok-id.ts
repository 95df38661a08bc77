/** A TikTok ID in lower case, without its "@". */
export const TIKTOK_RE = /^[a-z0-9_.]{2,24}$/;

export const NO_TIKTOK_ID = 'ID TikTok chỉ gồm chữ, số, dấu chấm và gạch dưới.';

export const withoutAt = (text: string): string => text.replace(/^@+/, '');

/** The name in what somebody typed or pasted: also in a link to the profile or the LIVE. */
export function handleIn(text: string): string {
  // text copied from a phone may carry marks that nobody sees
  const visible = text.replace(/\p{Cf}/gu, '').trim();
  return /\/@([^/?#\s]+)/.exec(visible)?.[1] ?? withoutAt(visible);
}

/** The same, or null for what can be no name. */
export function readUsername(text: string): string | null {
  const name = handleIn(text);
  return TIKTOK_RE.test(name.toLowerCase()) ? name : null;
}

/** An @ID as it is compared: without any leading "@" or the link around it, in lower case. */
export const idTran = (handle: string): string => handleIn(handle).toLowerCase();

/** Whether the two @IDs belong to different people, as far as both are known. */
export const areDifferent = (one: string | null, other: string | null): boolean =>
  Boolean(one && other) && idTran(one!) !== idTran(other!);
