/*
 * Takes one update window through a whole update: the offer, the download, a failure with a retry,
 * and the finished state. Each dat call hands over only some fields, and later steps lean on those
 * set earlier, so their order matters. Buttons pressed in the page come back as calls of the mocks
 * given to dangKy.
 */
import '../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, mock, test } from 'node:test';
import { dangKy, dat, dungIo } from '../../app/server/cap-nhat.ts';
import { createUpdatesRouter } from '../../app/server/routes/updates.ts';
import { openBench } from '../support/page-bench.ts';
import { until } from '../support/until.ts';

const bench = await openBench('cap-nhat', 'shared');
after(() => bench.close());
bench.app.use('/api/cap-nhat', createUpdatesRouter());
dungIo(bench.io);
const actions = { tai: mock.fn(), deSau: mock.fn() };
dangKy(actions);

const MB = 1024 * 1024;

test('the window follows an update from its offer over a failure to the restart', async () => {
  // Sixty lines of notes are taller than the window, so the position of the accept button is
  // asserted below; their markup has to show as text.
  const ghiChu = '<b>một</b>\n'.repeat(60);
  dat({ giaiDoan: 'co-ban-moi', phienBan: '2.0.0', phienBanHienTai: '1.0.0', kenh: 'ban-som', ghiChu });
  const page = await bench.open('/cap-nhat/', { width: 460, height: 444 });
  const buttons = () => page.getByRole('button').allTextContents();
  const shows = (text: string) => page.getByText(text).waitFor();
  await shows('Có bản mới: Velmora 2.0.0 (bản sớm Partner)');
  await shows('<b>một</b>');
  await until(() => bench.io.of('/').sockets.size);
  await page.waitForLoadState('networkidle');
  const accept = page.getByRole('button', { name: 'Cập nhật ngay' });
  assert.ok((await accept.boundingBox())!.y < 400);
  // The second click must not start a second download: the count is still 1 further down.
  await accept.dblclick();

  dat({ giaiDoan: 'dang-tai' });
  await shows('Đang chuẩn bị tải…');
  const loader = await page.getByRole('status', { name: 'Đang tải' }).elementHandle();
  // A quarter of a megabyte, 0.25, shows as 0,3 and 0.5 percent as 1%, both rounded up at the
  // half.
  dat({ phanTram: 0.5, daTai: MB / 4, tong: 1250 * MB, tocDo: 1.5 * MB });
  await shows('1% · 0,3 MB / 1250,0 MB');
  await shows('1,5 MB/giây');
  assert.deepEqual(
    [await loader?.evaluate(node => node.isConnected), await buttons()],
    [true, ['Ẩn cửa sổ']],
  );
  assert.equal(actions.tai.mock.callCount(), 1);

  dat({ giaiDoan: 'loi', loi: 'mất mạng' });
  await page.getByRole('button', { name: 'Thử lại' }).click();
  await until(() => actions.tai.mock.callCount() === 2);
  // With no version to fetch, the failure offers no retry, only the closing button.
  dat({ phienBan: null });
  await until(async () => String(await buttons()) === 'Đóng');
  dat({ giaiDoan: 'moi-nhat', loi: null });
  await shows('Bạn đang dùng bản mới nhất');
  await page.getByRole('button', { name: 'Đóng' }).click();
  await until(() => actions.deSau.mock.callCount() === 1);
  dat({ giaiDoan: 'xong' });
  await shows('Đã tải xong');
  assert.deepEqual(await buttons(), []);
});
