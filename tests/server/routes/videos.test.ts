/*
 * Uploads clips through the video routes and follows them through storage, listing, renaming and
 * deletion, comparing the replies with the uploads folder and the store. One folder, one database
 * and one stage serve the whole file with no reset in between. Tests therefore compare the folder
 * before and after, and a few counts and lists depend on what earlier tests left. The last test
 * removes the folder itself.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { describe, test } from 'node:test';
import { setImmediate as settle } from 'node:timers/promises';
import { Router } from 'express';
import { UPLOADS_DIR } from '../../../app/server/core/paths.ts';
import { receiveFile, uploadPath } from '../../../app/server/core/upload.ts';
import { createVideosRouter } from '../../../app/server/routes/videos.ts';
import { deckSlots, triggerRules, videos } from '../../../app/server/store/index.ts';
import type { ListedVideo } from '../../../app/types/rows.ts';
import { openApi } from '../../support/api-bench.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { Stage } from '../../support/engine-stage.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { formOf } from '../../support/requests.ts';
import { until } from '../../support/until.ts';

/**
 * A receiver of its own with a limit of 1 MB, so that the refusal of large files can be tried with
 * a body of 5 million bytes. It is mounted under /small, beside the real routes.
 */
const smallUploads = receiveFile({
  field: 'video',
  maxMegabytes: 1,
  accepts: () => true,
  refusal: '',
  storedName: name => name,
});
const stage = new Stage();
const { call, url } = await openApi({
  '/api/videos': createVideosRouter(stage.engine),
  '/small': Router().post('/', smallUploads),
});

const form = (name: string, bytes: string, type = 'video/webm', fields = {}) =>
  formOf({ video: new File([bytes], name, { type }), ...fields });
const upload = (...given: Parameters<typeof form>) => call('POST /api/videos', form(...given));
/**
 * Sorted because the order of a directory listing is not promised, and two listings are compared
 * as whole arrays.
 */
const stored = () => readdirSync(UPLOADS_DIR).sort();

describe('uploading', () => {
  test('stores the file under a name of its own and keeps the typed one', async () => {
    const { status, data } = await upload('Pháo hoa.WEBM', 'fire');
    assert.equal(status, 201);
    assert.equal(data.original_name, 'Pháo hoa.WEBM');
    assert.match(data.filename, /^[\w-]+\.webm$/);
    // Expects exactly one file in the folder, so this has to remain the first upload.
    assert.deepEqual(stored(), [data.filename]);
  });

  test('the extension never comes freely from the user', async () => {
    // The name says .html while the type says video; the stored name then gets .mp4 in place of
    // the typed extension.
    const { data } = await upload('page.html', 'markup');
    assert.match(data.filename, /\.mp4$/);
  });

  test('the same bytes are stored once; of a clip for room entry alone the main library then has it too', async () => {
    // First the bytes exist for vao-phong alone. An upload without kho then returns the same row
    // with kho null, still called a.webm. A third one for vao-phong finds the clip in the main
    // library and answers 200 with trung.
    const own = (await upload('a.webm', 'same bytes', 'video/webm', { kho: 'vao-phong' })).data;
    const before = stored();
    const shared = { ...own, kho: null };
    assert.deepEqual(await upload('b.webm', 'same bytes'), { status: 201, data: shared });
    const again = await upload('c.webm', 'same bytes', 'video/webm', { kho: 'vao-phong' });
    assert.deepEqual(again, { status: 200, data: { ...shared, trung: true } });
    // Both texts are ten bytes long, so a comparison by size, or by size and name, would wrongly
    // take them for one clip.
    assert.equal((await upload('a.webm', 'diff bytes')).status, 201, 'same size and name, other bytes');
    assert.equal(stored().length, before.length + 1);
  });

  test('refusals answer as JSON and leave no file', async () => {
    const before = stored();
    const wrongType = await upload('a.txt', 'text', 'text/plain');
    assert.deepEqual(wrongType, { status: 400, data: { error: 'Chỉ chấp nhận file video' } });
    const none = await call('POST /api/videos', new FormData());
    assert.deepEqual(none, { status: 400, data: { error: 'Thiếu file video' } });
    assert.deepEqual(stored(), before);
  });

  test('a file over the limit is refused and removed', async () => {
    const before = stored();
    const { status, data } = await call('POST /small', form('big', 'x'.repeat(5_000_000)));
    assert.deepEqual([status, data], [400, { error: 'File quá lớn (tối đa 1MB)' }]);
    assert.deepEqual(stored(), before);
  });

  test('an upload that breaks off leaves no file', async () => {
    const before = stored();
    const { hostname, port } = new URL(url);
    const socket = connect(Number(port), hostname);
    // Written by hand because the request must stay unfinished: it promises 100000 bytes, sends
    // the start of the file part and stops.
    socket.write(
      [
        'POST /api/videos HTTP/1.1',
        'Host: x',
        'Content-Type: multipart/form-data; boundary=b',
        'Content-Length: 100000',
        '',
        '--b',
        'Content-Disposition: form-data; name="video"; filename="half.webm"',
        'Content-Type: video/webm',
        '',
        'half of a clip',
      ].join('\r\n'),
    );
    // Waiting for the half file to appear is essential. Without it the socket could close before
    // anything was written, and the check below would hold without proving any removal.
    await until(() => stored().length > before.length);
    socket.destroy();
    await until(() => stored().length === before.length);
  });
});

describe('the library', () => {
  test('tells in which format the picture of a clip is, wherever its file names it', async () => {
    const [picture, tone] = ['-f lavfi -i color=d=1:s=64x64', '-f lavfi -i sine=d=1'];
    // The part of each name before the first dot is the expected picture, so '.mp4', which has
    // sound alone, expects an empty one. The files vary where the format is found: behind a sound
    // track, with the index moved to the front by faststart, or in a webm whose title repeats
    // 'MV_' up to 6000 characters.
    const files = {
      'hvc1.mov': `${tone} ${picture} -c:v libx265 -x265-params log-level=none -tag:v hvc1 -timecode 00:00:00:00`,
      'avc1.mp4': `${picture} -c:v libx264 -movflags faststart`,
      'V_VP8.webm': `${tone} ${picture} -metadata title=${'MV_'.repeat(2000)} -c:v libvpx`,
      '.mp4': tone,
    };
    // The options are split at spaces, so no single option may contain one.
    for (const [name, options] of Object.entries(files)) ffmpeg(...options.split(' '), `${dataRoot}/${name}`);
    // The loop above has no await, so no socket event could be handled while it ran; one turn of
    // the event loop lets them through before the next request.
    await settle(); // meanwhile the server may have closed the connection
    for (const name of Object.keys(files)) {
      const video = new File([readFileSync(`${dataRoot}/${name}`)], name, { type: 'video/mp4' });
      assert.equal((await call('POST /api/videos', formOf({ video }))).data.picture, name.split('.')[0]);
    }
    const { data } = await call('GET /api/videos');
    const listed = data.map((video: ListedVideo) => video.picture);
    // The newest clip comes first, the reverse of the upload order; clips of earlier tests follow
    // and are sliced off.
    assert.deepEqual(listed.slice(0, 4), ['', 'V_VP8', 'avc1', 'hvc1']);
    // a file that was listed while it was still being copied
    writeFileSync(uploadPath(data[0].filename), readFileSync(`${dataRoot}/hvc1.mov`));
    // An empty picture is not final: the listing looks into the file again and finds the format
    // once the content is there.
    assert.equal((await call('GET /api/videos')).data[0].picture, 'hvc1');
  });

  test('lists the main library, one private store, or all', async () => {
    await upload('riêng.webm', 'for room entry alone', 'video/webm', { kho: 'vao-phong' });
    // Returns the kho of each listed clip, which is enough to tell the stores apart.
    const names = async (query: string) =>
      (await call(`GET /api/videos${query}`)).data.map((video: { kho: string | null }) => video.kho);
    assert.deepEqual(new Set(await names('')), new Set([null]));
    // Just one clip is left here, because the earlier vao-phong clip passed to the main library
    // when its bytes were uploaded again.
    assert.deepEqual(await names('?kho=vao-phong'), ['vao-phong']);
    // An unknown store falls back to the main library, and tatCa asks for everything even with the
    // value 0.
    assert.deepEqual(await names('?kho=none'), await names(''));
    assert.equal((await names('?tatCa=0')).length, videos.list().length);
  });

  test('a display name of up to 120 characters; blanks bring the original name back', async () => {
    const { id } = videos.create({ filename: 'gone.webm', original_name: 'gone.webm' });
    const rename = (displayName: string) => call(`PATCH /api/videos/${id}`, { displayName });
    // Blanks are cut off before measuring: 122 characters are sent, 120 remain and are accepted.
    assert.equal((await rename(` ${'x'.repeat(120)} `)).data.display_name, 'x'.repeat(120));
    assert.deepEqual(await rename('x'.repeat(121)), {
      status: 400,
      data: { error: 'Tên dài quá 120 ký tự.' },
    });
    assert.equal((await rename('  ')).data.display_name, null);
    // Counts the two renames that succeeded; the refused one sends nothing. The count reaches back
    // to the start of the file.
    assert.equal(stage.take('deck-changed').length, 2, 'tiles bear the name of their clip');
    // The clip was created as a row without a file, which is what this answer is about.
    const reveal = await call(`POST /api/videos/${id}/mo-thu-muc`);
    assert.deepEqual(reveal, { status: 404, data: { error: 'File không còn trong thư mục video.' } });
  });

  test('a deleted clip takes its file, its rules and its effects along and leaves its deck tiles empty', async () => {
    const { id } = videos.create({ filename: 'rule.webm', original_name: 'rule.webm' });
    writeFileSync(uploadPath('rule.webm'), '');
    const rule = triggerRules.create({ event_type: 'follow', video_id: id });
    const tile = deckSlots.create();
    deckSlots.update(tile.id, { video_id: id });
    // Two events from different users tie more than one effect to the clip, and none may remain
    // busy after the deletion.
    for (const user of ['An', 'Lan'])
      stage.engine.handleEvent(stage.engine.tagEvent({ type: 'follow', value: null, user, meta: {} }));
    assert.deepEqual(await call(`DELETE /api/videos/${id}`), { status: 200, data: { ok: true } });
    assert.equal(triggerRules.get(rule.id), undefined);
    assert.deepEqual([[...stage.engine.getBusyEventIds()], stage.take('deck-changed').length], [[], 1]);
    assert.equal(deckSlots.get(tile.id)?.video_id, null);
    assert.equal(stored().includes('rule.webm'), false);
    assert.equal((await call(`DELETE /api/videos/${id}`)).status, 404);
  });
});

test('an uploads folder that was removed is made again', async () => {
  // Runs last, since rows of earlier clips lose their files here.
  rmSync(UPLOADS_DIR, { recursive: true });
  assert.equal((await upload('sau.webm', 'after the tidying')).status, 201);
});
