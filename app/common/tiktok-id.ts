/** A TikTok ID in lower case, without its "@". */
export const TIKTOK_RE = /^[a-z0-9_.]{2,24}$/;
