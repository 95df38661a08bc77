/*
 * Drives the partner page in a real browser against a fake cloud service, once for each kind of
 * visitor: a stranger, a partner and the owner. The tests share one service and one partner's
 * book. They write figures straight into that book, let the page fetch and show them, and after a
 * click read the book again to see what was really saved. Faults added to the service replace an
 * answer, so the page's handling of bad replies can be seen as well.
 */
import assert from 'node:assert/strict';
import { after, afterEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { MAKER_SERVICE_URL, MAKER_SITE_URL } from '../../../app/common/cloud/addresses.ts';
import { OWNER, PARTNER, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { openCloudPages } from '../../support/cloud-pages.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { until } from '../../support/until.ts';

const { service, signIn, open, tidy, close } = await openCloudPages();
afterEach(tidy);
after(close);

const OVERVIEW = 'GET /partner/tong-quan';
/**
 * This is the service's live record, not a snapshot: what a test sets here the page shows, and
 * what the page saves can be read back here.
 */
const book = service.partners.bookOf(PARTNER);

/**
 * The last match is taken because a confirming question can repeat the name of the button that
 * opened it, as with "Gỡ partner", and a click on several matches would throw.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).last().click();
const cardsShown = (page: Page) =>
  page.locator('main > [id]:visible').evaluateAll(cards => cards.map(({ id }) => id));
const column = (page: Page, table: string, place: number) =>
  page.locator(`#${table} td:nth-child(${place})`).allInnerTexts();

test('who is no partner, or cannot be told from one, sees one line', async () => {
  const page = await open('/partner/');
  await page.getByText('Không tải được số liệu Partner: Chưa đăng nhập tài khoản đám mây.').waitFor();
  await signIn(STREAMER);
  const refusal = page.getByText('Trang này dành riêng cho Partner của Velmora.');
  await refusal.waitFor();
  assert.deepEqual(await cardsShown(page), ['message']);
  // After the reload nothing is clicked, so the refusal can follow the unreadable answer only if
  // the page asks again by itself.
  service.faults.add(OVERVIEW, 'html');
  await page.reload();
  await page.getByText('Không tải được số liệu Partner: Máy chủ trả lời không đọc được.').waitFor();
  await refusal.waitFor();
});

test("the ledger is split into purchases and top-ups, and strangers' words stay text", async () => {
  // 18:00 UTC is already one in the morning of the next day in Vietnam, hence 5/11/2026 in the row
  // checked below.
  const entry = { luc: '2026-11-04T18:00:00Z', khach: '<b>Lan</b>', soTienDon: 100_000, daTra: false };
  // The first two rows carry no loai: 20,000 out of 100,000 is expected among the top-ups, 50,000
  // out of 100,000 among the purchases. In the last row loai decides, so its 20,000 counts as a
  // purchase.
  book.commissions = [
    { ...entry, orderCode: 'VZL900001', soTien: 20_000 },
    { ...entry, orderCode: 'VZL900002', soTien: 50_000 },
    { ...entry, orderCode: 'VZL100003', soTien: 1_500_000, loai: 'nap-kc', daTra: true },
    { ...entry, orderCode: 'VZL900004', soTien: 20_000, loai: 'mua' },
  ];
  await signIn(PARTNER);
  const page = await open('/partner/');
  // These sums cover the top-ups alone. The unpaid purchases, 50,000 and 20,000, must not be added
  // to the 20.000₫ that is waiting.
  await page.getByText('Tổng chờ nhận: 20.000₫ · đã nhận: 1.500.000₫').waitFor();
  assert.deepEqual(await column(page, 'top-ups', 2), ['VZL900001', 'VZL100003']);
  assert.deepEqual(await column(page, 'purchases', 2), ['VZL900002', 'VZL900004']);
  assert.deepEqual(await page.locator('#purchases tbody tr').first().locator('td').allInnerTexts(), [
    '5/11/2026',
    'VZL900002',
    '<b>Lan</b>',
    '100.000₫',
    '50.000₫',
    'Chờ nhận',
  ]);
});

test('an overview without figures still offers the tools, and the Mac command carries its script', async () => {
  await signIn(PARTNER);
  // The answer has no figures and offers a script address as its link, which must give way to the
  // site's own address below.
  const body = { vaiTro: 'partner', congCuCaiNhanh: 'javascript:alert(1)' };
  service.faults.add(OVERVIEW, { status: 200, body });
  const page = await open('/partner/');
  await press(page, 'Chép lệnh cài cho Mac');
  await page.getByText('Đã chép — dán vào Terminal trên máy Mac').waitFor();
  assert.deepEqual(await cardsShown(page), ['thanks', 'install']);
  assert.equal(
    await page.locator('#windows-tool a').getAttribute('href'),
    `${MAKER_SITE_URL}/cai-nhanh-partner`,
  );
  const command = await page.evaluate(() => navigator.clipboard.readText());
  // The copied command has to be a single line of exactly this form, since the dot in the pattern
  // matches no line break.
  const script = Buffer.from(
    /^echo '(.+)' \| base64 --decode \| bash$/.exec(command)![1]!,
    'base64',
  ).toString();
  assert.ok(script.includes(`'${MAKER_SERVICE_URL}'`) && script.includes('Đã ghi vé vào máy khách.'));
});

test('payout details are saved with a photo that is shrunk to fit', async () => {
  // Noise hardly compresses, so the picture exceeds two megabytes. The size check that follows
  // makes sure there is really something to shrink.
  const noise = '-f lavfi -i color=gray:s=1500x1000,noise=alls=100 -frames:v 1 -c:v png -f image2pipe -';
  const buffer = ffmpeg(...noise.split(' '));
  assert.ok(buffer.length > 2 ** 21);
  await signIn(PARTNER);
  const page = await open('/partner/#nhan-tien');
  await page.evaluate(() => localStorage.setItem('vzl-nhac-nhan-tien', 'today'));
  await until(() =>
    page.locator('#payout').evaluate(card => card.checkVisibility() && card.getBoundingClientRect().top < 40),
  );
  const choose = (buffer: Buffer) =>
    page.locator('#qr-file').setInputFiles({ name: 'qr.png', mimeType: 'image/png', buffer });
  // The file claims to be a PNG, so it can be refused only by trying to read it. The same field
  // must then still accept a good picture.
  await choose(Buffer.from('no picture'));
  await page.getByText('Không đọc được ảnh.').waitFor();
  await choose(buffer);
  await page.getByText('Đã chọn ảnh').waitFor();

  const holder = page.getByLabel('Tên chủ tài khoản');
  await holder.fill('ánh');
  // Typing at the front shows that turning the text into capitals leaves the caret alone. If it
  // jumped to the end after the first letter, the result would be "LÁNHE " instead of "LE ÁNH".
  await holder.press('Home');
  await page.keyboard.type('le ');
  assert.equal(await holder.inputValue(), 'LE ÁNH');
  await page.getByLabel('Ngân hàng').fill(' MB ');
  await page.getByLabel('Số tài khoản').fill('12');
  await press(page, 'Lưu thông tin');
  await page.locator('.is-failure').getByText('Số tài khoản không hợp lệ.').waitFor();
  await page.getByLabel('Số tài khoản').fill('0123456789');
  await press(page, 'Lưu thông tin');
  await page.getByText('Đã cập nhật').waitFor();
  assert.deepEqual([book.nhanTien?.chuTaiKhoan, book.nhanTien?.nganHang], ['LE ÁNH', 'MB']);
  assert.match(book.nhanTien?.anhQr ?? '', /^data:image\/jpeg/);
  assert.equal(await page.evaluate(() => localStorage.getItem('vzl-nhac-nhan-tien')), null);

  // The account changes while the partner's form is still open. Saving must then fail, or the
  // partner's bank details would land in the owner's book.
  await signIn(OWNER);
  await press(page, 'Lưu thông tin');
  await page.locator('.is-failure').getByText('Tài khoản đã thay đổi.').waitFor();
  assert.equal(service.partners.bookOf(OWNER).nhanTien, null);

  await signIn(PARTNER);
  await page.reload();
  // The picture went in 1500 pixels wide and comes back from the service 720 wide.
  await until(() =>
    page.locator('#qr-picture').evaluate((image: HTMLImageElement) => image.naturalWidth === 720),
  );
});

test('the owner adds a partner, looks at the QR code, records a payout and removes a partner', async () => {
  book.nhanTien = { chuTaiKhoan: 'LE ANH', nganHang: 'MB', soTaiKhoan: '0123456789', anhQr: 'data:,' };
  book.commissions = [];
  service.partners.addOrder('0912', 3_000_000);
  await signIn(OWNER);
  const page = await open('/partner/');
  await page.getByText('P•••••').waitFor();
  await press(page, 'Xem QR');
  await page.getByRole('dialog').getByText('Hoa hồng chờ trả: 1.500.000₫').waitFor();
  await press(page, 'Đóng');
  // Half of each order is owed. The button still says 1.500.000₫ when this order makes it
  // 1.600.000₫; another one, added while the question stands, makes it 1.700.000₫, so the first
  // yes only brings a new question.
  service.partners.addOrder('0912', 200_000);
  await press(page, 'Đã chuyển 1.500.000₫');
  // The books go on while the page and the question stand: what is agreed to is what is booked.
  for (const sum of ['1.600.000₫', '1.700.000₫']) {
    await page.getByText(`Ghi nhận đã chuyển khoản ${sum}`).waitFor();
    if (sum.startsWith('1.6')) service.partners.addOrder('0912', 200_000);
    await press(page, 'Đã chuyển khoản');
  }
  await until(async () => (await column(page, 'partners', 6))[0] === '1.700.000₫');
  assert.match(book.payouts[0]?.ghiChu ?? '', /^Ghi nhận trong app \d+\/\d+\/\d{4}$/);

  // A refused account stays in the field so that it can be corrected. The second try has spaces
  // around it, which must not matter.
  const account = page.getByLabel('SĐT hoặc email');
  await account.fill('0000');
  await press(page, 'Đặt làm Partner');
  await page.locator('.is-failure').getByText('Không có tài khoản nào như vậy.').waitFor();
  assert.equal(await account.inputValue(), '0000');
  await account.fill(` ${STREAMER} `);
  await press(page, 'Đặt làm Partner');
  await page.getByText('Chưa có thông tin nhận tiền').waitFor();

  // The first click is on the row's own button and opens the question; the second one confirms it.
  await page.getByRole('row', { name: STREAMER }).getByText('Gỡ partner').click();
  await press(page, 'Gỡ partner');
  await page.getByText(`Đã gỡ ${STREAMER}.`).waitFor();
  assert.equal(service.accounts.find(STREAMER)?.role, 'user');
});
