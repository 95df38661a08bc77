/*
 * Exercises the OBS routes against a fake OBS server that asks for a password. The link is a
 * single state shared by the whole process, read with doc(), so each test begins by restoring
 * address, password and switch and waiting until a current scene is known. The fake's scenes,
 * inputs and canvas are not reset in between, so later tests build on the source that earlier ones
 * inserted.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, beforeEach, test } from 'node:test';
import { doc, ngat } from '../../../app/server/obs/index.ts';
import { createObsRouter } from '../../../app/server/routes/obs.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { openApi } from '../../support/api-bench.ts';
import { freePort } from '../../support/ports.ts';
import { until } from '../../support/until.ts';

const { call } = await openApi({ '/api/obs': createObsRouter() });
const fake = await FakeObs.start({ password: 'bí mật' });
after(async () => {
  ngat();
  await fake.stop();
});

// Some tests switch the link off or point it elsewhere. Saving returns before the scene is known,
// hence the wait.
beforeEach(async () => {
  await call('PUT /api/obs', { url: fake.url, matKhau: 'bí mật', bat: true });
  await until(() => doc().canhHienTai);
});

/**
 * The doubled and trailing spaces are deliberate: the source has to appear as 'VZL Lớp phủ'.
 */
const PAGE = { url: 'http://localhost:4000/morvantine/lopphu.live', ten: 'VZL  Lớp  phủ ' };

test('the settings are read and changed, the password never comes back', async () => {
  const { data } = await call('GET /api/obs');
  // The comparison is strict, so a password field added to the reply would fail it; only the flag
  // coMatKhau tells that one is set.
  assert.deepEqual(data, { ...doc(), url: fake.url, coMatKhau: true });

  for (const url of ['', null, 'http://127.0.0.1:4455']) {
    const refused = await call('PUT /api/obs', { url });
    assert.deepEqual(refused, {
      status: 400,
      data: { error: 'Địa chỉ phải bắt đầu bằng ws:// hoặc wss://' },
    });
  }
  // Refused addresses leave the existing connection up.
  assert.equal(doc().noi, true);
  // An empty password clears the stored one, so coMatKhau turns false.
  const off = await call('PUT /api/obs', { bat: false, matKhau: '' });
  assert.deepEqual(off.data, { ...doc(), url: fake.url, coMatKhau: false });
  assert.equal(off.data.bat, false);
});

test('a scene switch by hand reports what OBS says', async () => {
  assert.deepEqual(await call('POST /api/obs/thu-chuyen-canh', { canh: 'Game', giay: 0.1 }), {
    status: 200,
    data: { ok: true },
  });
  // Waits for the scene on air to be 'Chính' again, as the later tests insert into it.
  await until(() => fake.onAir === 'Chính');
  // A missing scene is caught by the route itself, while an unknown one brings back the message
  // from OBS word for word.
  for (const [canh, error] of [
    [undefined, 'Chưa chọn cảnh'],
    ['Không có', 'No source was found by the name of `Không có`.'],
  ]) {
    assert.deepEqual(await call('POST /api/obs/thu-chuyen-canh', { canh }), { status: 400, data: { error } });
  }
});

test('a page becomes one source over the whole canvas, on top of the scene on air', async () => {
  fake.scenes.get('Chính')!.push({ sceneItemId: 99, sourceName: 'Camera', enabled: true });
  const first = await call('POST /api/obs/chen', PAGE);
  assert.deepEqual(first, {
    status: 200,
    data: {
      ok: true,
      canh: 'Chính',
      ten: 'VZL Lớp phủ',
      rong: 1080,
      cao: 1920,
      manRong: 1080,
      manCao: 1920,
      capNhat: false,
    },
  });
  // The last item of the list is the topmost. Reversing puts the camera on top, and the second
  // insertion has to lift the source above it again without adding another.
  fake.scenes.get('Chính')!.reverse(); // somebody moved the camera above it
  assert.equal((await call('POST /api/obs/chen', PAGE)).data.capNhat, true);
  assert.deepEqual(
    fake.scenes.get('Chính')!.map(item => item.sourceName),
    ['Camera', 'VZL Lớp phủ'],
  );

  fake.putOnAir('Game');
  assert.equal((await call('POST /api/obs/chen', PAGE)).data.canh, 'Game');
  // The second scene gets its own item, but both items share one input.
  assert.deepEqual([...fake.inputs.keys()], ['VZL Lớp phủ']);
  assert.equal(fake.scenes.get('Game')!.length, 1);
  assert.equal(fake.scenes.get('Chính')!.length, 2);
  // Nothing else puts the scene back, and the next test looks for its source in 'Chính'.
  fake.putOnAir('Chính');
});

test('the source fits every canvas', async () => {
  // Each pair is canvas, then source. Only the orientation selects the source size: 720×1280 gives
  // 1080×1920, and a square counts as portrait. A canvas of 0×0 falls back to portrait for the
  // bounds as well.
  for (const [canvas, source] of [
    [
      [720, 1280],
      [1080, 1920],
    ],
    [
      [1080, 1080],
      [1080, 1920],
    ],
    [
      [1920, 1080],
      [1920, 1080],
    ],
    [
      [0, 0],
      [1080, 1920],
    ],
  ] as [[number, number], [number, number]][]) {
    fake.canvas = { baseWidth: canvas[0], baseHeight: canvas[1] };
    const { data } = await call('POST /api/obs/chen', PAGE);
    const { transform } = fake.scenes.get('Chính')!.at(-1)!;
    assert.deepEqual([data.rong, data.cao], source);
    assert.deepEqual(
      [transform?.boundsWidth, transform?.boundsHeight],
      canvas[0] ? canvas : [1080, 1920],
      'the bounds follow the canvas',
    );
    assert.equal(fake.inputs.get('VZL Lớp phủ')!['width'], source[0]);
  }
});

test('only pages of the app go into OBS, under names of the app', async () => {
  const foreign = 'Chỉ chèn được URL của app Velmora.';
  const badName = 'Tên nguồn phải bắt đầu bằng VZL.';
  // In the second address the text before @ is user information, so the host is evil.example. The
  // file address has a local host but the wrong scheme. 'VZLớp phủ' starts with the right letters,
  // yet they have to stand as a word of their own.
  for (const [fields, error] of [
    [{ url: 'lopphu.live' }, 'URL không hợp lệ.'],
    [{ url: 'http://127.0.0.1@evil.example/' }, foreign],
    [{ url: 'http://[::1]:4000/overlay.live' }, foreign],
    [{ url: 'file://localhost/etc/passwd' }, foreign],
    [{ ten: 'VZLớp phủ' }, badName],
    [{ ten: 'Nguồn VZL' }, badName],
  ] as const) {
    assert.deepEqual(await call('POST /api/obs/chen', { ...PAGE, ...fields }), {
      status: 400,
      data: { error, canCaiDat: false, coMatKhau: true },
    });
  }
});

test('the press switches the link on, and says what to set up when OBS is away', async () => {
  await call('PUT /api/obs', { bat: false });
  assert.equal((await call('POST /api/obs/chen', PAGE)).status, 200);

  // Nothing listens on a free port, so connecting fails and the reply asks for setup.
  await call('PUT /api/obs', { bat: false, url: `ws://127.0.0.1:${await freePort()}` });
  const { status, data } = await call('POST /api/obs/chen', PAGE);
  assert.equal(status, 409);
  assert.deepEqual(data, {
    error: 'Chưa nối được tới OBS. Kiểm tra OBS đã bật WebSocket Server chưa.',
    canCaiDat: true,
    coMatKhau: true,
  });
  // The switch stays on even though the connection failed.
  assert.equal(doc().bat, true);
});
