// The room's events on their whole road: the real server, the stand-in cloud, and the browser that OBS has.
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { launchObsBrowser } from '../../support/browser.ts';
import { openDonationApp } from '../../support/donation-app.ts';
import { surely } from '../../support/requests.ts';
import { until } from '../../support/until.ts';

test('gifts, likes and follows reach the temple on air, also after the server was killed', async t => {
  const { server, page } = await openDonationApp(t, launchObsBrowser);
  const ask = surely(server.call);
  // `meta` is spread last, so a caller can override the derived ids; 'Lan' gets uniqueId 'lan' and
  // userId 'Lan'.
  const happen = (type: string, user: string, meta: object = {}) =>
    ask('POST /api/gia-lap/su-kien', {
      type,
      user,
      value: 'Vương miện',
      meta: { uniqueId: user.toLowerCase(), userId: user, ...meta },
    });
  // Short-lived things are noted as they come, so that a slow machine misses none.
  await page.addInitScript(() => {
    // The set keeps a text after its element has gone, but it belongs to one document, so a reload
    // would start it empty.
    const seen = new Set<string>();
    new MutationObserver(() => {
      for (const { textContent } of document.querySelectorAll(
        '.scene, .bubble, .lantern, .merit-row, .site-title, .slot, .top-name',
      ))
        seen.add(textContent ?? '');
    }).observe(document, { childList: true, subtree: true });
    Object.assign(window, { seen });
  });
  const shows = (words: string) =>
    until(() => page.evaluate(`[...seen].some(text => text.includes('${words}'))`), 60_000);
  await ask('POST /api/chua/controls', { cheDo: 'qua', khung: { top50: { an: false } } });
  await page.goto(`${server.url}/morvantine/chua.live`);
  await shows('Chùa Núi Đá');

  // Armed before the gift is sent, since a response that came before the wait began would be
  // missed.
  const voice = page.waitForResponse(/tieng-qua/);
  await happen('gift', 'Lan', { giftId: '77', diamonds: 199, repeatCount: 1 });
  await happen('like', 'Huy', { likeCount: 3 });
  await happen('follow', 'Mai');
  for (const words of [
    'Lan được khắc tên',
    'Đã xong: Nền móng',
    '+1 công đức',
    'HuyThánh Gõ Mõ3',
    'Mai vừa theo dõi',
  ])
    await shows(words);
  assert.equal((await voice).status(), 200);
  // The last text expected of this board, 'LanPhật tổ199', is one row's name, title and 199
  // diamonds run together, because textContent puts no space between elements.
  await ask('POST /api/chua/controls', { khung: { bang: { noiDung: 'cong-duc' } } });
  await ask('POST /api/chua/sync', {});
  await shows('LanPhật tổ199');

  await server.kill();
  await server.start();
  // The test does not reload the page, so the page has to find the restarted server by itself; the
  // share is held back until the server reports `obs`.
  await until(async () => (await server.call('GET /api/chua')).data.obs, 60_000);
  await happen('share', 'Tâm');
  await shows('Tâm vừa chia sẻ live');
});
