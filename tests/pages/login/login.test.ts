/*
 * Checks where a login may lead and what the login page says when it fails. The target function is
 * called directly; the page runs in a browser against a small server whose answer depends on the
 * password typed.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { trangTiep } from '../../../app/public/login/lib/next-page.ts';
import { pageFile, pageFolder } from '../../../app/server/core/static.ts';
import { openBench, type PageBench } from '../../support/page-bench.ts';

let bench: PageBench;

before(async () => {
  bench = await openBench('shared');
  bench.app.use('/login-assets', pageFolder('login'));
  bench.app.get('/login', (_req, res) => res.sendFile(pageFile('login/index.html')));
  bench.app.get('/deck/', (_req, res) => void res.send('Tapdesk'));
  bench.app.post('/login', (req, res) => {
    // Three answers: success, a 502 whose body is HTML and holds no error field, and a 401 that
    // carries its own message.
    if (req.body.password === 'đúng') res.json({ ok: true });
    else if (req.body.password === 'lạ') res.status(502).send('<h1>Bad gateway</h1>');
    else res.status(401).json({ error: 'Mật khẩu không đúng' });
  });
});
after(() => bench.close());

test('a login leads only to pages of this server', () => {
  // Maps each wanted target to the page that must come out. Two slashes begin another host, and a
  // URL parser reads a backslash as a slash and drops a tab, so those forms lead away as well;
  // "//[" cannot be parsed.
  const pages = {
    '/deck/?x=1#a': '/deck/?x=1#a',
    '//evil.example': '/admin/',
    '/\\evil.example': '/admin/',
    '/\t/evil.example': '/admin/',
    'https://evil.example': '/admin/',
    '//[': '/admin/',
    '': '/admin/',
  };
  for (const [next, page] of Object.entries(pages)) {
    assert.equal(trangTiep(next, 'http://127.0.0.1:4000/login'), page, next);
  }
  assert.equal(trangTiep(null, 'http://127.0.0.1:4000/login'), '/admin/');
});

test('a wrong password says why and can be typed over; the right one goes where the user was going', async () => {
  const page = await bench.open('/login?next=%2Fdeck%2F');
  await page.locator('#app-loading').waitFor({ state: 'detached' });
  const error = page.getByRole('alert');
  for (const [typed, shown] of [
    ['sai', 'Mật khẩu không đúng'],
    ['lạ', 'Đăng nhập thất bại'],
  ] as const) {
    // Typed without clicking or clearing anything, so the field must have the focus and the old
    // text must give way. Otherwise the second round would send "sailạ" and get the 401 message
    // again.
    await page.keyboard.type(typed);
    await page.keyboard.press('Enter');
    await error.filter({ hasText: shown }).waitFor();
    assert.equal(await page.getByRole('button').innerText(), 'Đăng nhập');
  }
  await page.keyboard.type('đúng');
  await page.keyboard.press('Enter');
  await page.getByText('Tapdesk').waitFor();
});

test('a server that does not answer', async () => {
  const page = await bench.open('/login');
  await page.locator('#app-loading').waitFor({ state: 'detached' });
  // Cut off only after the page has loaded, so that it is the login request that fails.
  await page.context().setOffline(true);
  await page.keyboard.type('x');
  await page.keyboard.press('Enter');
  await page.getByText('Không kết nối được tới server').waitFor();
});
