// The addresses that streamers paste into OBS, and what OBS shows there while the app is not running.
// The server and the service worker of the OBS pages both work from this text.

const OBS_PAGE = /^\/(morvantine\/[^/]+|overlay(\/[^/]+)?|likeboard(\/index\.html)?)\/?$/;

/** Every address that the app hands out for OBS ends so; it leads to the page without it. */
const withoutLive = (path: string): string => path.replace(/\.live$/, '');

export const laTrangObs = (path: string): boolean => OBS_PAGE.test(withoutLive(path));

/** One form for all ways to write the address of one page. */
export const chuanHoaDuong = (path: string): string =>
  withoutLive(path)
    .replace(/\/index\.html$/, '')
    .replace(/\/+$/, '') || '/';

/** Invisible on air; it asks again every three seconds until the app answers. */
export const TRANG_CHO = `<!doctype html>
<html lang="vi">
<head>
<meta charset="utf-8">
<meta http-equiv="refresh" content="3">
<title>Chờ Velmora</title>
<style>html,body{margin:0;background:transparent}</style>
</head>
<body></body>
</html>
`;

/**
 * Marks the second connection of a page that already has one, so that it does not count as another live page:
 * `io({ auth: { [THE_KET_NOI_PHU]: true } })`.
 */
export const THE_KET_NOI_PHU = 'ketNoiPhu';
