/*
 * Runs the whole server as a separate process and judges it from outside, by HTTP answers, socket
 * events, its output, the gift log and the database. The two groups start one server each and
 * share it between their tests, so what a test leaves behind, such as a locked address, is met by
 * the later ones. The tests at the end start servers of their own, because they restart them or
 * need other settings. Where an effect may come later than the answer, until() waits for a visible
 * sign.
 */
import assert from 'node:assert/strict';
import { createHmac, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { dirname, join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { after, before, describe, test } from 'node:test';
import { NAV_ITEMS } from '../../../app/public/shared/lib/sidebar/nav-items.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { RunningServer } from '../../support/running-server.ts';
import { until } from '../../support/until.ts';

/** Whether a page with these headers gets onto the event channel. */
const channelOpens = (server: RunningServer, headers: Record<string, string>) =>
  new Promise<boolean>(resolve => {
    const socket = server.connect(headers);
    socket.on('connect', () => resolve(true)).on('connect_error', () => resolve(false));
  });

/** What a browser is answered that found this server under the given name. */
const statusFor = (server: RunningServer, host: string, path: string, method = 'GET') =>
  new Promise<number | undefined>((resolve, reject) =>
    get(server.url + path, { method, headers: { host } }, answer => resolve(answer.resume().statusCode)).on(
      'error',
      reject,
    ),
  );

describe('a server without a password', () => {
  let server: RunningServer;
  before(async () => {
    // Loaded into the server's process, this throws outside any request once the signal comes.
    // NODE_OPTIONS is split at blanks, so the script is passed percent-encoded.
    const fault = 'process.on("SIGUSR2", () => { throw new Error("nobody caught this"); })';
    server = await RunningServer.start({
      VZL_GIA_LAP: '1',
      NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(fault)}`,
    });
  });
  after(() => server.stop());

  // The file may not exist before something is logged; an empty string lets until() keep asking.
  const giftBook = () => {
    const file = join(server.root, 'data', 'nhat-ky-qua.jsonl');
    return existsSync(file) ? readFileSync(file, 'utf8') : '';
  };

  test('OBS pages answer at once, with and without their suffix', async () => {
    for (const path of [
      '/overlay.live?c=1',
      '/overlay',
      '/morvantine/hieuung1.live',
      '/loa-may/',
      '/sw-overlay.js',
    ]) {
      assert.equal((await server.request(path)).status, 200, path);
    }
    // The suffix is taken off once, so a doubled one leads to no page.
    assert.equal((await server.request('/morvantine/hieuung1.live.live')).status, 404);
    assert.equal((await server.request('/')).headers.get('location'), '/admin/');
    // PortOpener asks this same path: a running server names itself velmora there, the placeholder
    // giu-cho.
    const song = await server.request('/__vzl/song');
    assert.deepEqual(
      [song.headers.get('cache-control'), await song.json()],
      ['no-store', { app: 'velmora' }],
    );
  });

  test('no browser keeps what it is told under /api', async () => {
    for (const path of ['deck', 'controls', 'cap-nhat', 'settings/export', 'none'])
      assert.equal((await server.request(`/api/${path}`)).headers.get('cache-control'), 'no-store', path);
  });

  test('every row of the rail leads to its page, or to a section of it', async () => {
    // The item itself goes first, with muc undefined, and its page is checked for the rail's
    // script. A row below it without an href falls back to the item's page; where it has a muc,
    // the page must contain the matching id.
    for (const { href, con = [] } of NAV_ITEMS)
      for (const row of [{ href, muc: undefined }, ...con]) {
        const page = await server.request(`${row.href ?? href}/`);
        assert.equal(page.status, 200, row.href);
        assert.ok(
          (await page.text()).includes(row.muc ? `id="muc-${row.muc}"` : '/sidebar.js'),
          row.muc ?? row.href,
        );
      }
  });

  test('the banner names the addresses for OBS, and each of them answers', async () => {
    // Output arrives in pieces; this word is awaited so that the address lines are there to be
    // read.
    await until(() => server.output.includes('Bảo mật'));
    const paths = [...server.output.matchAll(/OBS +: http:..localhost:\d+(\S+)/g)].map(([, path]) => path!);
    const pages = ['lopphu', 'vongquay', 'vaophong', 'vinhdanh', 'chua'];
    assert.deepEqual(paths, ['/overlay.live', ...pages.map(name => `/morvantine/${name}.live`)]);
    for (const path of paths) assert.equal((await server.request(path)).status, 200, path);
  });

  test('a page that asks is told the whole state, in its order', async () => {
    const page = server.connect();
    const heard: string[] = [];
    page.onAny(event => event !== 'overlay-listeners' && heard.push(event));
    await until(() => heard.includes('master-volume'));
    // A new page is sent events unasked. They are awaited and dropped here, or they would mix with
    // the answer to xin-trang-thai, whose last event is am-nguon.
    heard.length = 0;
    page.emit('xin-trang-thai');
    await until(() => heard.includes('am-nguon'));
    assert.deepEqual(heard, [
      ...['live-over', 'donate-status', 'connection-status', 'likeboard', 'lop-phu', 'hu-qua-du'],
      ...['vong-quay', 'vao-phong', 'vinh-danh', 'qua-dem', 'am-nguon'],
    ]);
  });

  test('a body that is too large or no JSON is refused without a stack trace', async () => {
    const tooLarge = await server.request('/api/triggers', { name: 'x'.repeat(1_100_000) });
    // Plain fetch sends the broken text as it is, where server.request() takes a value to send.
    const broken = await fetch(`${server.url}/api/triggers`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: '{',
    });
    assert.deepEqual([tooLarge.status, broken.status], [413, 400]);
    assert.doesNotMatch(await broken.text(), /node_modules|\{/);
  });

  test('a simulated gift reaches pages and log; one broken event does not stop the next', async () => {
    const page = server.connect();
    const seen: string[] = [];
    page.on('live-event', event => seen.push(event.user));
    await until(() => page.connected);
    const gift = { type: 'gift', value: 'Rose', meta: { giftId: '5655', userId: '7', repeatCount: 3 } };
    // The event without meta goes first, so Lan's arrival shows that the server got past it.
    await server.request('/api/gia-lap/su-kien', { type: 'gift', user: 'No meta' });
    await server.request('/api/gia-lap/su-kien', { ...gift, user: 'Lan' });
    await until(() => seen.includes('Lan'));
    const log = await (await server.request('/api/controls/gift-log')).json();
    // Three Roses at 1 each give the value 3; entry 0 is the latest.
    assert.deepEqual([log.entries[0].user, log.entries[0].count, log.entries[0].value], ['Lan', 3, 3]);
    assert.equal((await server.request('/api/gia-lap/su-kien', { kenh: 'x' })).status, 400);
  });

  test('odd messages of a page change nothing and end nothing', async () => {
    const page = server.connect() as unknown as { connected: boolean; emit(...message: unknown[]): void };
    await until(() => page.connected);
    for (const event of [
      'join-overlay',
      'playback-ended',
      'playback-duration',
      'playback-loi',
      'sound-ended',
      'am-dang-ky',
    ]) {
      for (const payload of [null, 7, 'x', [], { channelId: {}, slotId: [], playId: {}, trang: 5 }])
        page.emit(event, payload);
    }
    // Messages of one socket arrive in order, so once this report is in the log, the 30 odd ones
    // before it have come in as well. Its video name of 300 characters is cut to 200.
    page.emit('playback-loi', { channelId: 1, ly: 'loi-video', video: 'v'.repeat(300) });
    await until(() => giftBook().includes('vvv'));
    const line = giftBook()
      .split('\n')
      .find(text => text.includes('vvv'));
    assert.equal(JSON.parse(line ?? '{}').video.length, 200);
    assert.equal((await server.request('/overlay')).status, 200);
  });

  test('a failure that nobody caught is written down, and the show goes on', async () => {
    // Fires the handler planted in before(). Node ends a process on such an error unless something
    // catches it globally.
    process.kill(server.pid ?? 0, 'SIGUSR2');
    await until(() => giftBook().includes('nobody caught this'));
    assert.equal((await server.request('/overlay')).status, 200);
  });

  test('foreign web sites cannot open the event channel', async () => {
    const asProxied = { Origin: 'https://evil.example', 'X-Forwarded-Host': 'evil.example' };
    assert.equal(await channelOpens(server, { Origin: 'http://evil.example' }), false);
    assert.equal(await channelOpens(server, asProxied), false, 'there is no proxy that could say so');
    assert.equal(await channelOpens(server, { Origin: server.url }), true);
    // Plain http.get, because fetch does not let a caller set Host. Without an Origin, the foreign
    // Host is the one clue that the server has.
    const asOwnSite = await new Promise<IncomingMessage>(resolve =>
      get(`${server.url}/socket.io/?EIO=4&transport=polling`, { headers: { Host: 'evil.example' } }, resolve),
    );
    assert.equal(asOwnSite.resume().statusCode, 403, 'a page that polls its own site sends no Origin');
    assert.equal(await channelOpens(server, {}), true);
    // With j in the query, engine.io polling answers as a script. The Host is the server's own
    // here, so the refusal has to come from j.
    const asScript = await server.request('/socket.io/?EIO=4&transport=polling&j=0');
    assert.equal(asScript.status, 403, 'a script tag carries no Origin');
  });

  test('foreign web sites cannot press anything', async () => {
    // To the browser, a name that leads here is the page's own site, so Sec-Fetch-Site alone
    // proves nothing; without a trusted proxy the strange Origin decides.
    const ledHereByItsName = { Origin: 'https://evil.example', 'Sec-Fetch-Site': 'same-origin' };
    const sites = [
      { Origin: 'http://evil.example' },
      { Origin: 'null' },
      { Origin: server.url },
      ledHereByItsName,
    ];
    const presses = sites.map(headers => fetch(`${server.url}/api/deck`, { method: 'POST', headers }));
    const statuses = (await Promise.all(presses)).map(({ status }) => status);
    assert.deepEqual(statuses, [403, 403, 201, 403]);
  });

  test('a web site whose name leads here reads nothing; local names read all, and OBS pages open for any', async () => {
    // A name without a dot, one under .local and a private address count as local, with or without
    // a port; a public domain does not.
    const names = { 'evil.example': 403, 'my-pc:4000': 200, 'my-pc.local': 200, '192.168.1.9:4000': 200 };
    for (const [host, expected] of Object.entries(names)) {
      for (const path of ['/api/donate', '/admin/'])
        assert.equal(await statusFor(server, host, path), expected, host + path);
      assert.equal(await statusFor(server, host, '/overlay'), 200, host);
    }
  });

  test('setup pages learn how many real sources a channel has', async () => {
    const counts: unknown[] = [];
    server.connect().on('overlay-listeners', ({ channelId, danhSach }) => {
      // The list is sent anew as sources come and go, hence the checks look at the latest one.
      if (channelId === 1) counts.push(danhSach.map(page => page.ten).join());
    });
    const sources = [1, 2].map(() => server.connect({ 'User-Agent': 'Chrome/103 OBS/30.1' }));
    for (const source of sources) source.emit('join-overlay', { channelId: 1 });
    // A preview must not be counted: it would add a third name to OBS,OBS.
    server.connect().emit('join-overlay', { channelId: 1, xemTruoc: true });
    await until(() => counts.at(-1) === 'OBS,OBS');
    sources[0]?.disconnect();
    await until(() => counts.at(-1) === 'OBS');
  });
});

describe('a server with a password, behind a proxy', () => {
  const SESSION_SECRET = 'chỉ máy chủ biết';
  let server: RunningServer;
  before(async () => {
    server = await RunningServer.start({
      ADMIN_PASSWORD: 'bí mật',
      HOST: '0.0.0.0',
      SESSION_SECRET,
      PUBLIC_URL: 'https://live.example/',
      TRUST_PROXY: '1',
    });
  });
  after(() => server.stop());

  const login = (password: unknown) => server.request('/login', { password });

  test('what OBS and the early windows load is open, with every file that it names', async () => {
    const design = `${randomUUID()}.png`;
    for (const file of ['uploads/clip.webm', `data/hu-qua-ai/${design}`]) {
      // Put on disk directly, so that the paths which serve these two files have something to
      // give.
      mkdirSync(dirname(join(server.root, file)), { recursive: true });
      writeFileSync(join(server.root, file), 'bytes');
    }
    const obsPages = [
      'hieuung1',
      'lopphu',
      'likeboard',
      'donate',
      'chua',
      'vongquay',
      'vaophong',
      'vinhdanh',
    ];
    const pages = [
      ...obsPages.map(name => `/morvantine/${name}.live`),
      ...['/overlay', '/overlay/1', '/likeboard/', '/loa-may/', '/cap-nhat/', '/login'],
    ];
    // A path held back by the gate would answer with a redirect or 401, so even 400, 404 and 409
    // show that the request reached its route.
    const expected = new Map([
      ['/sw-overlay.js', 200],
      ['/__vzl/song', 200],
      ['/uploads/clip.webm', 200],
      [`/hu-qua-ai/anh/${design}`, 200],
      ['/api/cap-nhat', 200],
      // These refuse for reasons of their own: there is nothing to give.
      ['/anh-ngoai', 400],
      ['/chua-overlay/anh', 404],
      ['/chua-overlay/tieng-qua', 409],
      ['/api/donate/tieng/a', 404],
    ]);
    for (const path of pages) {
      const page = await server.request(path);
      assert.equal(page.status, 200, path);
      // Takes names with a file extension from src and href; excluding the colon leaves out links
      // with a scheme.
      const files = [...(await page.text()).matchAll(/(?:src|href)="([^"#:]+\.\w+)["#]/g)];
      assert.ok(files.length > 0, path);
      // Relative names are resolved against the page: '../a.js' on /morvantine/donate.live gives
      // /a.js. The map holds a file shared by several pages once.
      for (const [, file] of files) expected.set(new URL(file!, server.url + path).pathname, 200);
    }
    for (const [path, status] of expected) assert.equal((await server.request(path)).status, status, path);
  });

  test('everything else asks for the login', async () => {
    for (const path of [
      ...['/', '/preview-bg', '/admin/?a=1.live', '/deck/', '/deck/pad.html', '/partner/', '/vzl-studio/'],
      ...['/likeboard-admin/', '/likeboard-admin/lop-phu-admin.js', '/donate-admin/', '/chua-admin/'],
      ...[
        '/vong-quay-admin',
        '/vao-phong-admin',
        '/vao-phong-admin/vao-phong-admin.css',
        '/uploads/none.mp4',
      ],
    ]) {
      const { headers } = await server.request(path);
      // A .live in the query must not open a page as it does at the end of a path. The way back is
      // kept whole: /admin/?a=1.live becomes next=%2Fadmin%2F%3Fa%3D1.live.
      assert.equal(headers.get('location'), `/login?next=${encodeURIComponent(path)}`, path);
    }
    for (const name of [
      ...['videos', 'triggers', 'connection', 'deck', 'sounds', 'channels', 'controls', 'gifts', 'obs'],
      ...['cua-so/kha-nang', 'likeboard', 'lop-phu', 'hu-qua-ai', 'vong-quay', 'vinh-danh', 'vao-phong'],
      ...['cloud/status', 'donate', 'donate/config', 'donate/tieng', 'chua', 'chua/anh', 'gia-lap/su-kien'],
      ...['settings/export', 'settings/export.live', 'none'],
    ])
      for (const body of [undefined, {}]) {
        // Each name is asked without a body and with an empty one, so reading and writing are both
        // behind the gate.
        const data = await server.request(`/api/${name}`, body);
        assert.deepEqual([data.status, await data.json()], [401, { error: 'Chưa đăng nhập' }], name);
      }
  });

  test('the session cookie opens the gate; a forged or expired one does not', async () => {
    const cookie = (await login('bí mật')).headers.get('set-cookie')?.split(';')[0] ?? '';
    const ask = (header: string) => fetch(`${server.url}/api/triggers`, { headers: { cookie: header } });
    // %zz is broken percent-encoding; a foreign cookie like that must not spoil the reading of the
    // session cookie.
    assert.equal((await ask(`other=%zz; ${cookie}`)).status, 200);
    const [name, token = ''] = cookie.split('=');
    // The token is an expiry time and a signature joined by a dot. One millisecond added without
    // signing anew must close the gate.
    const later = String(Number(token.split('.')[0]) + 1);
    assert.equal((await ask(`${name}=${later}.${token.split('.')[1]}`)).status, 401);
    // A worthless second cookie of the same name is not passed over in favour of the good one.
    assert.equal((await ask(`${cookie}; ${name}=x`)).status, 401);
    // The signature is the HMAC-SHA256 of the time as decimal text. Of the two cookies made with
    // it, the second is signed correctly and refused for its age alone.
    const signedUntil = (time: number) =>
      `${name}=${time}.${createHmac('sha256', SESSION_SECRET).update(String(time)).digest('base64url')}`;
    const statuses = [Date.now() + 60_000, Date.now() - 1].map(
      async time => (await ask(signedUntil(time))).status,
    );
    assert.deepEqual(await Promise.all(statuses), [200, 401]);
  });

  test('the event channel opens for pages that came through the proxy or by the public address', async () => {
    const viaProxy = { 'X-Forwarded-Host': 'show.example' };
    assert.equal(await channelOpens(server, { ...viaProxy, Origin: 'https://show.example' }), true);
    assert.equal(await channelOpens(server, { ...viaProxy, Origin: 'https://live.example' }), true);
    assert.equal(await channelOpens(server, { ...viaProxy, Origin: 'https://evil.example' }), false);
    // Here no header names the outside host, so Origin and Host differ. Behind a trusted proxy the
    // browser's same-origin settles it, while the server without a proxy refuses a press with such
    // headers.
    const changedByProxy = { Origin: 'https://show.example', 'Sec-Fetch-Site': 'same-origin' };
    assert.equal(await channelOpens(server, changedByProxy), true);
  });

  test('eight wrong passwords lock the address, also for the right one', async () => {
    // The lock stays on this address, so the test that logs in for a cookie has to run before this
    // one.
    for (let attempt = 0; attempt < 8; attempt++) assert.equal((await login('no')).status, 401);
    assert.equal((await login('bí mật')).status, 429);
  });

  test('who writes the header that names the client is locked out all the same', async () => {
    const statuses = new Set<number>();
    for (let attempt = 0; attempt < 80; attempt++) {
      const headers = { 'X-Forwarded-For': `10.0.0.${attempt}`, 'Content-Type': 'application/json' };
      const { status } = await fetch(`${server.url}/login`, { method: 'POST', headers, body: '{}' });
      statuses.add(status);
    }
    // Each of the 80 addresses is used once, so a limit of eight per address is not reached; 429
    // must come from a count that the header cannot dodge. A Set keeps the order of first sight,
    // so 401 came first.
    assert.deepEqual([...statuses], [401, 429]);
  });

  test('the public name reads, behind the login; a foreign one does not even press what is open to this machine', async () => {
    // 401 means that the name passed and the login is missing; 403 means that the name itself was
    // refused.
    assert.equal(await statusFor(server, 'live.example', '/api/donate'), 401);
    assert.equal(await statusFor(server, 'evil.example', '/api/donate'), 403);
    assert.equal(await statusFor(server, 'evil.example', '/api/cap-nhat/kiem-tra', 'POST'), 403);
    // 501 is the route's own answer, so the request got past both the name check and the login.
    assert.equal(await statusFor(server, 'localhost', '/api/cap-nhat/kiem-tra', 'POST'), 501);
  });
});

test('a killed server comes back with its data, and the fixed switches are on again', async () => {
  const server = await RunningServer.start({ VZL_GIA_LAP: '1' });
  try {
    const meta = { giftId: '5655', userId: '7', repeatCount: 3 };
    await server.request('/api/gia-lap/su-kien', { type: 'gift', value: 'Rose', user: 'Lan', meta });
    await server.request('/api/channels', { name: 'Góc phải', kind: 'effect' });
    await server.request('/api/controls/effects', { enabled: false });
    // Killed, not stopped, so the server has no chance to save on its way out; what it must keep
    // has to be on disk by now.
    await server.kill();
    writeFileSync(join(server.root, 'data', 'preview-bg.webp'), 'picture');
    await server.start();
    // Read-only, since the running server uses the same database.
    const database = new DatabaseSync(join(server.root, 'data', 'app.db'), { readOnly: true });
    const ledger = database.prepare('SELECT khoa, xu FROM xu_nguoi_xem').all();
    database.close();
    assert.deepEqual(ledger.map(Object.values), Array(2).fill(['7', 3]), 'for the week and the month');
    const channels = await (await server.request('/api/channels')).json();
    assert.ok(channels.some((channel: { name: string }) => channel.name === 'Góc phải'));
    const controls = await (await server.request('/api/controls')).json();
    // Switched off before the kill and on again now: unlike the channel, this switch does not keep
    // its state across a restart.
    assert.equal(controls.effectsEnabled, true);
    assert.equal(await (await server.request('/preview-bg')).text(), 'picture');
  } finally {
    await server.stop();
  }
});

test('after a restart the app finds its own way back: to OBS, to pages that died, to the next LIVE', async t => {
  const [server, obs] = await Promise.all([RunningServer.start(), FakeObs.start()]);
  t.after(() => Promise.all([server.stop(), obs.stop()]));
  // An OBS source that shows a page of this server, and so loses it with the kill.
  obs.inputs.set('VZL dead', { url: `${server.url}/morvantine/hieuung1.live` });
  await server.call('PUT /api/obs', { url: obs.url, bat: true });
  await server.call('POST /api/connection/browser', { auto_watch: true });
  await server.kill();
  // As after a login to TikTok and a first LIVE.
  mkdirSync(join(server.root, 'data/chrome-profile/Default'), { recursive: true });
  writeFileSync(join(server.root, 'data/chrome-profile/Default/Cookies'), '');
  // Written while the server is down, so that it finds the name when it starts; the connection is
  // closed before that.
  const database = new DatabaseSync(join(server.root, 'data/app.db'));
  database.exec("INSERT INTO settings VALUES ('tiktok_username', 'lan')");
  database.close();
  // Drops what OBS was asked before the kill, so that the awaited press must stem from the new
  // start.
  obs.requests.length = 0;
  await server.start();
  await until(() => obs.requests.some(({ type }) => type === 'PressInputPropertiesButton'), 60_000);
  await until(async () => (await server.call('GET /api/connection')).data.status === 'waiting', 60_000);
});

test('behind a proxy that hides the address, the refusal names the setting that is missing', async t => {
  const server = await RunningServer.start({ ADMIN_PASSWORD: 'x', TRUST_PROXY: '1' });
  t.after(() => server.stop());
  // The Origin is foreign and no header names the outside host, so the server cannot match the
  // two; its output has to point to PUBLIC_URL.
  await fetch(`${server.url}/login`, { method: 'POST', headers: { Origin: 'http://show.example' } });
  await until(() => server.output.includes('PUBLIC_URL'));
});
