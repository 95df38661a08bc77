/** A TikTok ID in lower case, without its "@". */
export const TIKTOK_RE = /^[a-z0-9_.]{2,24}$/;

export const withoutAt = (text: string): string => text.replace(/^@+/, '');
