import assert from 'node:assert/strict';
import { generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { after, beforeEach, test } from 'node:test';
import { taoKenh } from '../../app/desktop/patches/channel.ts';
import { bamGoc, duongHopLe, KHONG_VA, kiemGoi } from '../../app/desktop/patches/goi-va.ts';
import { dataRoot } from '../support/data-folder.ts';
import { FakeClock } from '../support/fake-clock.ts';
import { PUBLIC_KEY, patchFile, signed } from '../support/patches.ts';
import { listen } from '../support/ports.ts';
import { until } from '../support/until.ts';

const projectRoot = join(dataRoot, 'app');
const thuMuc = join(dataRoot, 'va-ngam');
mkdirSync(join(projectRoot, 'public'), { recursive: true });
writeFileSync(join(projectRoot, 'public/a.txt'), 'one\r\ntwo');
writeFileSync(join(projectRoot, 'public/empty.txt'), '');

const file = patchFile(projectRoot, 'public/a.txt', 'new');
const patch = (fields: object = {}) => signed({ phienBan: '1.0.0', tep: [file], ...fields });

test('the path rule', () => {
  for (const path of ['server/a/b-c_d.js', 'server/x.json', 'public/A.HTML', `public/${'a'.repeat(190)}.js`])
    assert.ok(duongHopLe(path), path);
  const refused = [
    'server/../a.js',
    'server//a.js',
    'public/./a.js',
    'server/a.css',
    'Public/a.js',
    'public/a',
  ];
  for (const path of [
    ...refused,
    ...KHONG_VA,
    'public/.js',
    'public/a\\b.js',
    'desktop/main.js',
    `public/${'a'.repeat(191)}.js`,
    7,
  ])
    assert.ok(!duongHopLe(path), String(path));
});

test('a package passes only when it is signed, whole and made for this build', () => {
  const docGoc = (path: string) =>
    existsSync(join(projectRoot, path)) ? readFileSync(join(projectRoot, path)) : null;
  const verify = (raw: string) => kiemGoi(raw, { phienBan: '1.0.0', docGoc, khoaCongKhai: PUBLIC_KEY });
  const { goi, chuKy } = JSON.parse(patch({ tep: [{ ...file, goc: bamGoc(Buffer.from('one\ntwo')) }] }));
  assert.equal(String(verify(JSON.stringify({ chuKy, goi }, null, 2)).tep[0]?.noiDung), 'new');

  const otherBuild = 'bản gốc trên máy không khớp gói (khác bản dựng): ';
  const cases: [string, string][] = [
    [`\uFEFF${patch()}`, 'gói vá không phải JSON'],
    ['null', 'gói vá thiếu goi/chuKy'],
    [JSON.stringify({ goi: JSON.parse(patch({ soVa: 2 })).goi, chuKy }), 'chữ ký gói vá SAI'],
    [JSON.stringify({ goi, chuKy: '' }), 'chữ ký gói vá SAI'],
    [signed({ phienBan: '1.0.0' }, generateKeyPairSync('ed25519').privateKey), 'chữ ký gói vá SAI'],
    [patch({ dinhDang: '1' }), 'định dạng gói vá lạ: 1'],
    [patch({ phienBan: '0.9' }), 'gói vá cho 0.9, app đang là 1.0.0'],
    ...[0, 1.5, '1'].map((soVa): [string, string] => [patch({ soVa }), 'số vá hỏng']),
    [patch({ tep: {} }), 'gói vá thiếu danh sách tệp'],
    [patch({ tep: [{ ...file, duong: 'server/cua-so.js' }] }), 'đường tệp không được phép: server/cua-so.js'],
    [patch({ tep: [file, file] }), 'tệp lặp: public/a.txt'],
    [
      patch({ tep: [{ ...file, sha256: file.sha256.toUpperCase() }, null] }),
      'sha256 không khớp: public/a.txt',
    ],
    [
      patch({ tep: [{ ...file, duong: 'public/empty.txt', goc: null }] }),
      'gói tưởng tệp mới nhưng bản gốc đã có: public/empty.txt',
    ],
    [patch({ tep: [{ ...file, goc: file.sha256 }] }), `${otherBuild}public/a.txt`],
    [patch({ tep: [{ ...file, duong: 'public/b.txt' }] }), `${otherBuild}public/b.txt`],
  ];
  for (const [raw, message] of cases) assert.throws(() => verify(raw), { message });
});

/** What the publisher's server hands out: a package, or a status. */
let offered: string | number;
let requests: string[];
let log: string[];
const publisher = createServer((req, res) => {
  requests.push(req.url!);
  if (typeof offered === 'number') res.writeHead(offered).end();
  else res.end(offered);
});
const gocUrl = `http://127.0.0.1:${await listen(publisher)}/va-ngam/`;
after(() => publisher.close());
beforeEach(() => {
  rmSync(thuMuc, { recursive: true, force: true });
  [offered, requests] = [404, []];
});

/** One start of the app. */
function start(phienBan = '1.0.0') {
  log = [];
  const clock = new FakeClock();
  const channel = taoKenh({
    projectRoot,
    thuMuc,
    phienBan,
    gocUrl,
    clock,
    khoaCongKhai: PUBLIC_KEY,
    ghiLog: line => log.push(line),
  });
  const soVa = channel.kichHoat()?.soVa;
  const offer = (answer: typeof offered) => {
    offered = answer;
    return channel.kiemTra();
  };
  return { channel, clock, soVa, offer };
}

test('a download waits for the next start, and only a higher number takes its place', async () => {
  const { channel, offer } = start();
  const answers = [
    404,
    500,
    '{}',
    patch({ soVa: 2 }),
    patch({ soVa: 2 }),
    patch(),
    patch({ soVa: 3, ghiChu: 'sửa' }),
  ];
  const queued = [];
  for (const answer of answers) queued.push(await offer(answer));
  assert.deepEqual(queued, [null, null, null, 2, null, null, 3]);
  assert.deepEqual(log.slice(0, 3), [
    '[va-ngam] không hỏi được gói vá: HTTP 500',
    '[va-ngam] bỏ gói vá tải về: gói vá thiếu goi/chuKy',
    '[va-ngam] đã tải gói vá số 2, áp ở lần mở app sau',
  ]);
  assert.equal(channel.dangDung(), null);

  mkdirSync(join(thuMuc, 'moi-abc123'));
  const next = start();
  assert.deepEqual(log, [
    '[va-ngam] đã áp gói vá số 3 (1 tệp) — sửa',
    '[va-ngam] đang dùng gói vá số 3: public/a.txt',
  ]);
  assert.equal(readFileSync(next.channel.timVa(join(projectRoot, 'public/a.txt'))!, 'utf8'), 'new');
  assert.equal(next.channel.timVa(join(projectRoot, 'public/empty.txt')), null);
  assert.deepEqual(readdirSync(thuMuc), ['dang-dung', 'trang-thai.json']);

  await next.offer(patch({ soVa: 4, tep: [] }));
  assert.equal(await start().offer(patch({ soVa: 3 })), null);
  assert.equal(log.at(-1), '[va-ngam] đang dùng gói vá số 4: (gói gỡ — bản gốc)');
});

test('two starts in a row that die block a package for good; a healthy one between them counts anew', async () => {
  await start().offer(patch());
  start();
  const healthy = start();
  healthy.channel.batDau();
  healthy.clock.tick(120_000);
  await until(() => requests.length === 2);
  assert.deepEqual([start().soVa, start().soVa, start().soVa], [1, 1, undefined]);
  assert.equal(await start().offer(patch()), null);
  writeFileSync(join(thuMuc, 'cho.json'), patch());
  assert.deepEqual([start().soVa, log, readdirSync(thuMuc)], [undefined, [], ['trang-thai.json']]);
});

test('the first check comes after a minute, the next six hours after its end', async () => {
  const { channel, clock } = start('1.0.0+b');
  offered = 500;
  channel.batDau();
  await clock.pass(59_999);
  assert.deepEqual(requests, []);
  await clock.pass(1);
  await until(() => log.length === 1);
  await clock.pass(6 * 60 * 60_000);
  await until(() => log.length === 2);
  assert.deepEqual(requests, ['/va-ngam/1.0.0%2Bb.json', '/va-ngam/1.0.0%2Bb.json']);
});

test('a new version drops the packages of the old one, and a broken folder stops no start', async () => {
  await start().offer(patch());
  await start().offer(patch({ soVa: 2 }));
  assert.equal(start('1.0.1').soVa, undefined);
  const why = 'gói vá cho 1.0.0, app đang là 1.0.1';
  assert.deepEqual(log, [`[va-ngam] bỏ gói chờ: ${why}`, `[va-ngam] gỡ gói cũ: ${why}`]);

  rmSync(thuMuc, { recursive: true });
  writeFileSync(thuMuc, 'a file');
  assert.equal(start().soVa, undefined);
  assert.match(log[0]!, /kênh vá hỏng, chạy bản gốc:/);
});
