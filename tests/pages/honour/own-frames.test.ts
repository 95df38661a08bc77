// Frames that a streamer drops in: a stack of layers, one picture, or a video.
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { theMacDinh } from '../../../app/server/honour/config.ts';
import type { FolderFrame } from '../../../app/types/honour.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';

const bench = await openObsBench('vinh-danh', 'shared');
after(() => bench.close());

const PICTURE = '/vinh-danh/khung/hoa-long-de-vuong/hoan-chinh.png';
const PLAIN: FolderFrame = {
  ...{ ma: 'own', ten: 'Own', loai: 'anh', anh: PICTURE, svga: null, xemTruoc: null, oTen: null, lop: [] },
  ...{ mau: null, day: null, rong: 500, cao: 500, lo: { cx: 250, cy: 300, r: 100 } },
};

test('each kind is built in place of the last, and an unknown code wears the first frame', async () => {
  const page = await bench.open('/vinh-danh/');
  // An emit reaches just the sockets connected at that moment, so a card sent earlier would be
  // lost.
  await until(() => bench.io.sockets.sockets.size === 1);
  async function wear(frame: FolderFrame, selector: string) {
    const card = { ...theMacDinh(1), nguoi: { ten: 'An', id: 'an', avatar: '/gone.png', xu: 5, hang: 1 } };
    bench.io.emit('vinh-danh', { config: { bat: true, the: [card] }, khung: [frame], the: [card] });
    await until(() => page.locator(selector).count());
    // The selector shows that the new frame is there; a count of one shows that the last was taken
    // away.
    assert.equal(await page.locator('.vd-anh-khung').count(), 1);
  }

  await wear(PLAIN, 'img.vd-anh-khung');
  await until(() => page.locator('.vd-avt[hidden]').count());
  const hole = await page.$eval('.vd-avt-trong', ({ style }) => [style.left, style.top, style.width]);
  // The hole's left edge is (250 - 100) / 500, its top (300 - 100) / 500 and its width 200 / 500.
  assert.deepEqual(hole, ['30%', '40%', '40%']);

  const lop = ['de', 'vong', 'canh-trai'].map(chuyen => ({ anh: PICTURE, chuyen, tam: null }));
  await wear({ ...PLAIN, ma: 'layers', loai: 'lop', lop }, '.vd-lop');
  // The last class of a part tells its kind. The order counts: layers as given, vd-quet straight
  // after the ring, and the seven vd-lap-lanh after the layers.
  assert.deepEqual(await page.$$eval('.vd-lop > *', parts => parts.map(part => [...part.classList].at(-1))), [
    ...['vd-lop-de', 'vd-lop-vong', 'vd-quet', 'vd-lop-canh-trai'],
    ...Array(7).fill('vd-lap-lanh'),
  ]);

  let asked = 0;
  // The route is added before a frame names the video, and it answers 503 so that the page has to
  // ask again.
  bench.app.get('/own.webm', (_req, res) => {
    asked++;
    res.status(503).end();
  });
  await wear({ ...PLAIN, ma: 'video', anh: '/own.webm' }, 'video[loop]');
  // Browsers may refuse to start a video with sound by itself, so it has to be muted.
  assert.equal(await page.$eval('video', video => video.muted), true);
  await until(() => asked === 2); // the app may only have been starting anew

  // this page has no player of animations
  await wear({ ...PLAIN, ma: 'v3', loai: 'v3', svga: '/own.svga' }, '.vd-v3-anh + .vd-v3-ten');
});
