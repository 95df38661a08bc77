// What the stand-in for TikTok's web site shows: just enough of each page for the reader's Chrome.

const dataBlock = (id: string, content: unknown) =>
  `<script id="${id}" type="application/json">${JSON.stringify(content).replaceAll('<', '\\u003c')}</script>`;

const page = (title: string, body: string) =>
  `<!doctype html><meta charset="utf-8"><title>${title}</title>${body}`;

export const avatarOf = (username: string) => `https://p16-sign.tiktokcdn.com/${username}.png`;

const streamer = (username: string) => ({
  uniqueId: username,
  nickname: `${username} LIVE`,
  avatarThumb: avatarOf(username),
  avatarMedium: avatarOf(username),
  avatarLarger: avatarOf(username),
});

/** Enters the room, loads the gift list and, in a running LIVE, opens the socket of the room's messages. */
const ENTER_ROOM = `
  const entry = await fetch('/webcast/room/enter/?aid=1988', { method: 'POST' });
  if (entry.ok) {
    await fetch('/webcast/gift/list/?aid=1988');
    const { isLive } = await entry.json();
    if (isLive) new WebSocket('wss://webcast-ws.tiktok.com/webcast/im/push/?compress=gzip');
  }`;

export function livePage(username: string): string {
  const data = dataBlock('SIGI_STATE', { LiveRoom: { liveRoomUserInfo: { user: streamer(username) } } });
  return page(
    `${username} is LIVE`,
    `${data}<video autoplay></video><script type="module">${ENTER_ROOM}</script>`,
  );
}

/** The site first sends a check that reloads itself; only then the profile comes. */
export const checkPage = () =>
  page('Please wait', `<script>document.cookie = 'checked=1; path=/'; location.reload();</script>`);

export const profilePage = (username: string) =>
  page(
    `@${username}`,
    dataBlock('__UNIVERSAL_DATA_FOR_REHYDRATION__', {
      __DEFAULT_SCOPE__: {
        'webapp.user-detail': {
          userInfo: { user: streamer(username) },
        },
      },
    }),
  );

/** Asks until the developer lets the login through; the answer then brings the login's cookies. */
export const loginPage = () =>
  page('Log in', `<h1>Log in</h1><script>setInterval(() => fetch('/login/state'), 200)</script>`);
