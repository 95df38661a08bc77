// Every address of TikTok's web site that the reader and the account code open, in one place.

export const TIKTOK_ORIGIN = 'https://www.tiktok.com';

export const LOGIN_PAGE = `${TIKTOK_ORIGIN}/login`;

/** The name is typed by hand, so it must stay one segment of the path. */
export const profilePage = (username: string): string => `${TIKTOK_ORIGIN}/@${encodeURIComponent(username)}`;

export const livePage = (username: string): string => `${profilePage(username)}/live`;

/** Whether the page belongs to a user, and not to this one. */
export function isSomebodyElses(address: string, username: string): boolean {
  const [, owner] = /^\/@([^/]+)/.exec(URL.parse(address)?.pathname ?? '') ?? [];
  return owner !== undefined && owner.toLowerCase() !== encodeURIComponent(username).toLowerCase();
}

/** Compares whole labels: "eviltiktok.com" is nobody's subdomain. */
export const isWithinDomain = (host: string, domain: string): boolean =>
  `.${host.toLowerCase()}`.endsWith(`.${domain}`);

/** TikTok's login page, also in the forms to which it redirects. */
export function isLoginPage(address: string): boolean {
  const url = URL.parse(address);
  return url !== null && isWithinDomain(url.hostname, 'tiktok.com') && address.includes('/login');
}
