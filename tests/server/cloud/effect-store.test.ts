/*
 * Tests listing and downloading store products through the routes, down to the rows and files that
 * they leave in the library. openStore joins the routes with the service's store and faults and
 * adds two helpers: download() fetches a product, and offered() maps product ids to whether the
 * library has them. Products with an fx: id come from the service in one request, those with a
 * web: id take a download link first and then the file. Tests of failures also check that no
 * partial file or temporary archive stays behind.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { type TestContext, test } from 'node:test';
import { UNREADABLE_REPLY } from '../../../app/server/cloud/service-link.ts';
import { uploadPath } from '../../../app/server/core/upload.ts';
import { videos } from '../../../app/server/store/index.ts';
import type { StoreProduct } from '../../../app/types/cloud.ts';
import type { LibraryVideo } from '../../../app/types/rows.ts';
import type { Fault } from '../../stand-ins/cloud/faults.ts';
import { makeZip } from '../../stand-ins/cloud/zip.ts';
import { until } from '../../support/until.ts';
import { openRoutes, uploads } from './bench.ts';

const INTERRUPTED = 'Tải bị gián đoạn giữa chừng. Hãy thử lại.';
const NOT_THE_FILE = 'File tải về không khớp với bản trên máy chủ. Hãy thử lại.';
const [FILES, LINK, OWN_FILE] = ['GET /files/*', 'POST /cua-hang/quyen-tai', 'GET /store/1/download'];

const namesOf = (rows: LibraryVideo[]) => rows.map(({ original_name }) => original_name);
/**
 * The process id in the name keeps archives of test files that run at the same time out of the
 * result.
 */
const zipsLeft = () =>
  readdirSync(tmpdir()).filter(name => name.startsWith('vzl-goi-') && name.includes(`-${process.pid}-`));

async function openStore(t: TestContext) {
  // Failures are provoked on purpose, so their log lines are silenced. The mocks belong to t and
  // end with the test.
  for (const level of ['error', 'warn'] as const) t.mock.method(console, level, () => {});
  const bench = await openRoutes(t);
  const download = (id: string) => bench.call('POST /cua-hang/tai-ve', { id });
  const offered = async (query = '') => {
    const { products } = (await bench.call(`GET /cua-hang${query}`)).data;
    return Object.fromEntries(products.map(({ id, daCo }: StoreProduct) => [id, daCo]));
  };
  return { ...bench, store: bench.service.store, faults: bench.service.faults, download, offered };
}

test('a clip comes into the library once, however many ask for it at a time', async t => {
  const { store, service, events, download, offered } = await openStore(t);
  store.addClip('fx:1', 'x.html', 'một');
  store.addClip('web:hoa', 'Hoa.webm', 'hai');
  assert.deepEqual(await offered(), { 'fx:1': false, 'web:hoa': false });
  // Stretches the transfer so that the second request comes while the first is under way.
  store.transferMs = 200;
  const replies = await Promise.all([download('web:hoa'), download('web:hoa')]);
  // Either request may be the one that stores the clip, so the replies are sorted: one says 201
  // for a new clip, the other 200 for one already there.
  assert.deepEqual(replies.map(({ status, data }) => [status, data.daCoSan]).sort(), [
    [200, true],
    [201, false],
  ]);
  // The clock stands still, so only the first chunk is reported.
  assert.match(
    JSON.stringify(events),
    /^\[{"id":"web:hoa","bytes":\d,"total":3},{"id":"web:hoa","done":true}]$/,
  );
  // One entry means that the two downloads shared one transfer; null means that the account's
  // token was not sent along to the file address.
  assert.deepEqual(
    service.seen(FILES).map(({ token }) => token),
    [null],
  );

  const { video } = (await download('fx:1')).data;
  assert.deepEqual(
    [video.original_name, video.store_slug, video.store_gia, video.kho],
    ['x.html', 'fx:1', 0, null],
  );
  // The file is stored under a name that does not end in html, while the row keeps the original
  // name.
  assert.doesNotMatch(video.filename, /html$/);
  assert.equal(readFileSync(uploadPath(video.filename), 'utf8'), 'một');
  assert.deepEqual([await offered(), uploads().length], [{ 'fx:1': true, 'web:hoa': true }, 2]);
  assert.equal((await download('fx:2')).status, 404);
});

test('a clip whose pack overtakes it is not stored a second time', async t => {
  const { store, service, faults, download } = await openStore(t);
  store.addClip('web:hoa', 'Hoa.webm', 'hai');
  store.addPack('tet', { 'Hoa.webm': 'hai' });
  // The clip's transfer is held while a pack with the same file is downloaded and stored. When it
  // resumes, it must find the pack's video and answer 200 with that one, leaving a single file on
  // disk.
  const letIn = faults.hold(FILES);
  const slow = download('web:hoa');
  await until(() => service.seen(FILES).length);
  const [ofPack] = (await download('web:tet')).data.videos;
  letIn();
  const { status, data } = await slow;
  assert.deepEqual([status, data.video.id, uploads()], [200, ofPack.id, [ofPack.filename]]);
});

test('an older service is listed by its older path', async t => {
  const { store, faults, call } = await openStore(t);
  store.addClip('fx:7', 'Hoa.webm', 'x');
  // A 404 counts as an older service whether it comes as a plain refusal or as a page. The
  // description is then filled with empty text.
  for (const fault of [{ status: 404 }, { page: 404 }]) {
    faults.add('GET /cua-hang', fault);
    const { products, web } = (await call('GET /cua-hang')).data;
    assert.deepEqual([products[0].id, products[0].description, web], ['fx:7', '', { noi: false, cu: true }]);
  }
});

test('a failed download tells why, ends its progress and leaves nothing', async t => {
  const { store, faults, events, download } = await openStore(t);
  store.addClip('fx:1', 'a.webm', 'a whole clip');
  store.addClip('web:b', 'b.webm', 'a whole clip');
  // The digest is overwritten so that it does not match the content. Its row below uses a fault
  // that is over at once, so the whole file arrives and the comparison alone rejects it.
  store.addClip('web:lied', 'c.webm', 'a whole clip').digest = '0'.repeat(64);
  const unpaid = { error: 'Chưa mua.', gia: 5 };
  // The same 402 differs by step: from the link request it is passed on with its price, from the
  // file request it becomes a 502 with just the message. The last row has to stay last, because
  // its 403 ends the session and later rows would fail for that reason.
  const cases: [id: string, route: string, Fault, status: number, reply: object][] = [
    ['fx:1', OWN_FILE, 'cut', 502, { error: INTERRUPTED }],
    ['fx:1', OWN_FILE, 'html', 502, { error: NOT_THE_FILE }],
    ['fx:1', OWN_FILE, { page: 403 }, 502, { error: UNREADABLE_REPLY }],
    ['fx:1', OWN_FILE, { status: 402, body: unpaid }, 502, { error: 'Chưa mua.' }],
    ['web:b', LINK, { status: 402, body: unpaid }, 402, unpaid],
    ['web:b', FILES, 'cut', 502, { error: INTERRUPTED }],
    ['web:b', FILES, 'drop', 502, { error: 'Không tải được file từ kho của cửa hàng.' }],
    ['web:b', FILES, { status: 403 }, 502, { error: 'Đường tải đã hết hạn. Bấm tải lại một lần nữa.' }],
    ['web:lied', FILES, { until: Promise.resolve() }, 502, { error: NOT_THE_FILE }],
    ['fx:1', OWN_FILE, { status: 403 }, 401, { error: 'Tài khoản không dùng được nữa.', needLogin: true }],
  ];
  for (const [id, route, fault, status, data] of cases) {
    faults.add(route, fault);
    assert.deepEqual(await download(id), { status, data });
    // splice(0) empties the log for the next row and hands over its events. The last one must say
    // done even after a failure, or a progress display would wait on.
    assert.deepEqual([events.splice(0).at(-1), uploads(), videos.list()], [{ id, done: true }, [], []]);
  }
});

test('a pack that stalls or breaks off has three tries, each with a fresh link', async t => {
  const { store, service, faults, clock, events, download } = await openStore(t);
  store.addPack('tet', { 'a.webm': 'a' });
  // Three cuts use up all three tries, so this download fails after asking for three links.
  faults.add(FILES, 'cut', 3);
  assert.equal((await download('web:tet')).data.error, INTERRUPTED);

  events.length = 0;
  faults.add(FILES, 'stall');
  const reply = download('web:tet');
  // The clock may move once the transfer has begun to report; the stall is then given up after 30
  // s.
  await until(() => events.length);
  clock.tick(30_000);
  assert.equal((await reply).status, 201);
  // Three links for the failed download, then one for the stalled try and one for the successful
  // one, make 5.
  assert.deepEqual([service.seen(LINK).length, zipsLeft()], [5, []]);
});

test('a pack adds only what the library lacks by name and by content', async t => {
  const { store, download, offered } = await openStore(t);
  store.addClip('fx:1', 'Cũ.webm', 'old');
  // With 'Cũ.webm' already in the library, the first entry matches by name and the second by
  // content, so both lead to the same video, reported once as reused. The third loses its folder
  // and passes despite its capital extension, the fourth is new, and the text file is skipped. Two
  // new files beside the old one make 3.
  store.addPack('tet', {
    'Cũ.webm': 'other',
    'Bản sao.webm': 'old',
    'x/Mới.WEBM': 'new',
    'Nữa.mp4': 'more',
    'đọc.txt': 'text',
  });
  await download('fx:1');
  assert.equal((await offered())['web:tet'], false);
  const { status, data } = await download('web:tet');
  assert.deepEqual(
    [status, namesOf(data.videos), namesOf(data.dungLai)],
    [201, ['Mới.WEBM', 'Nữa.mp4'], ['Cũ.webm']],
  );
  assert.deepEqual([uploads().length, (await offered())['web:tet']], [3, true]);
  assert.equal((await download('web:tet')).status, 200);

  // A pack counts as present while all its videos are there. After one is deleted it is on offer
  // again, and the next download brings back just that one.
  videos.delete(data.videos[0].id);
  assert.equal((await offered())['web:tet'], false);
  assert.deepEqual(namesOf((await download('web:tet')).data.videos), ['Mới.WEBM']);
});

test('a pack that fails half-way keeps its whole clips, and stays on offer', async t => {
  const { store, download, offered } = await openStore(t);
  const zip = makeZip([
    { name: 'a.webm', content: 'a' },
    { name: 'b.webm', content: 'b', crc: 1 },
  ]);
  store.addClip('web:hong', 'hong.zip', zip, { goi: true });
  store.addPack('chu', { 'đọc.txt': 'text' });
  assert.deepEqual(await download('web:hong'), {
    status: 502,
    data: { error: '“b.webm” trong gói bị hỏng (sai mã kiểm tra).' },
  });
  assert.equal((await download('web:chu')).data.error, 'Gói tải về không có video nào.');
  assert.deepEqual([namesOf(videos.list()), uploads().length, zipsLeft()], [['a.webm'], 1, []]);
  assert.deepEqual(await offered(), { 'web:hong': false, 'web:chu': false });
});

test('products for room entry have their own list and library, and join the pool', async t => {
  const { store, vaoPhong, download, offered } = await openStore(t);
  store.addClip('fx:1', 'Xe.webm', 'xe');
  store.addPack('vip', { 'Xe.webm': 'xe', 'Rồng.webm': 'rồng' }, { loai: 'video-user' });
  assert.deepEqual(
    [await offered(), await offered('?kho=vao-phong')],
    [{ 'fx:1': false }, { 'web:vip': false }],
  );
  const { video } = (await download('fx:1')).data;
  // An ordinary clip does not join the pool by being downloaded.
  assert.deepEqual(vaoPhong.config.kho, [900]);
  const [added] = (await download('web:vip')).data.videos;
  // The pack's 'Xe.webm' is already in the library, so the existing video joins the pool beside
  // the new one, after the 900 that was there before, and no second copy is added.
  assert.deepEqual([added.kho, vaoPhong.config.kho], ['vao-phong', [900, video.id, added.id]]);
});
