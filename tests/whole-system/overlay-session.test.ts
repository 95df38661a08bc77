// The overlay's models in the real server: their routes, what pages are told, an import and a restart.
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { RunningServer } from '../support/running-server.ts';
import { until } from '../support/until.ts';

/**
 * Both tests share this server, so the second begins with what the first left behind.
 */
let server: RunningServer;

before(async () => {
  server = await RunningServer.start({ VZL_GIA_LAP: '1' });
});
after(() => server?.stop());

/**
 * Hands back the body alone and hides the status; where the status matters, the tests use
 * `server.call` directly.
 */
const ask = async (route: string, body?: unknown) => (await server.call(route, body)).data;
/**
 * The user stands before the spread, so an event may name another one.
 */
const happen = (event: object) => ask('POST /api/gia-lap/su-kien', { user: 'Lan', ...event });

/** The latest payload of each message that a new page hears. */
async function openPage() {
  // biome-ignore lint/suspicious/noExplicitAny: messages are compared as they come
  const heard: Record<string, any> = {};
  // A later message replaces an earlier one of the same name, so `heard` is the present state and
  // no history.
  server.connect().onAny((name, payload) => Object.assign(heard, { [name]: payload }));
  // A new page is ready once it has been told all three states; reading earlier could meet
  // undefined.
  await until(() => heard['likeboard'] && heard['lop-phu'] && heard['hu-qua-du']);
  return heard;
}

test('the test routes fill cells and jar, and the resets empty them on every page', async () => {
  const heard = await openPage();
  assert.deepEqual(await server.call('POST /api/lop-phu/thu', { id: 'nobody' }), {
    status: 404,
    data: { error: 'Không tìm thấy ô quà' },
  });
  // An amount that is too large is cut down, not refused: 5000 and a call without a number end at
  // 1000 together, worth 99 each, which makes 99,000.
  await ask('POST /api/lop-phu/thu', { id: 'goiy2', soLuong: 5000 });
  await ask('POST /api/lop-phu/thu', { id: 'goiy2' });
  assert.deepEqual((await ask('GET /api/lop-phu')).tong, { goiy2: { giaTri: 99_000, soLuong: 1000 } });
  assert.equal((await ask('POST /api/lop-phu/hu-tha-thu')).soVien, 8);
  // Fifty are asked for but ten fall: 8 + 10 = 18.
  assert.equal((await ask('POST /api/lop-phu/hu-tha-thu', { qua: [{ k: 5, so: 50 }] })).soVien, 18);

  await ask('POST /api/connection/test', { event_type: 'gift', event_value: 'GG', repeat_count: 2 });
  // The jar already held 18, yet `vien` must be 2: this message tells of the new gift alone.
  await until(() => heard['hu-qua']?.vien === 2 && heard['lop-phu'].tong.goiy1?.soLuong === 2);
  const { ketQua } = await ask('POST /api/lop-phu/tro-choi-thu', { cap: 4 });
  assert.deepEqual(await until(() => heard['hu-tro-choi']), ketQua);

  await ask('POST /api/lop-phu/do-hu');
  await ask('POST /api/lop-phu/dat-lai');
  assert.deepEqual(await ask('GET /api/lop-phu/hu'), { soVien: 0, biTrom: 0, xuBiTrom: 0, khien: 0 });
  await until(() => Object.keys(heard['lop-phu'].tong).length === 0);
});

test('gifts outlive an import in mid-show and a restart; of the like board its settings do', async () => {
  const heard = await openPage();
  await ask('POST /api/likeboard/config', { theme: 'hong' });
  await ask('POST /api/lop-phu/config', { khung: 'ngang' });
  // The backup holds 'hong' and 'ngang'. Both settings are changed right after it, so that the
  // import has something visible to bring back.
  const backup = await ask('GET /api/settings/export');
  await ask('POST /api/likeboard/config', { theme: 'halloween' });
  await ask('POST /api/lop-phu/config', { khung: 'doc' });

  const gift = { type: 'gift', value: 'GG', meta: { giftId: '6064', diamonds: 1, repeatCount: 3 } };
  await happen({ type: 'like', value: 40, meta: { likeCount: 15 } });
  await happen(gift);
  assert.equal((await server.call('POST /api/settings/import', backup)).status, 200);
  // The import must put the old settings back without touching what was counted since: the 15
  // likes and 3 gifts are still there.
  await until(() => heard['likeboard'].config.theme === 'hong' && heard['likeboard'].top[0]?.likes === 15);
  await until(() => heard['lop-phu'].config.khung === 'ngang' && heard['lop-phu'].tong.goiy1?.soLuong === 3);

  await happen(gift);
  // Two gifts of 3 make 6. The wait makes sure that the second is counted before the process is
  // stopped.
  await until(() => heard['hu-qua'].top[0].soQua === 6);
  await server.kill('SIGTERM');
  await server.start();
  // A newly connected page hears only what the restarted server knows. In 'hu-qua-du' `vien` is a
  // list, so its length is compared.
  const { likeboard, 'lop-phu': layers, 'hu-qua-du': jar } = await openPage();
  assert.deepEqual(
    [layers.tong.goiy1.soLuong, jar.vien.length, jar.top[0].ten, likeboard.config.theme, likeboard.top],
    [6, 6, 'Lan', 'hong', []],
  );
});
