/*
 * Checks how a bank account is read from a picture of a payment code. The first tests feed the
 * parser and the search for a printed name with text built here, without a browser. The later ones
 * draw a picture like a banking app's screen, hand it to the settings page and follow the account
 * into the cloud's stored page. They also check that the reader of codes and the reader of printed
 * text are fetched on demand.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { bandsAround, nameInText } from '../../../app/public/donate-admin/qr/printed-name.ts';
import { crc, parse } from '../../../app/public/donate-admin/qr/vietqr.ts';
import { openDonationApp } from '../../support/donation-app.ts';
import { until } from '../../support/until.ts';

/**
 * Writes a tag, a length of two digits and the value. The length counts bytes, not characters:
 * "AN" gives 02, but a single "ễ" gives 03.
 */
const field = (tag: string, value: string) => tag + String(Buffer.byteLength(value)).padStart(2, '0') + value;

function payload({ service = 'QRIBFTTA', account = '0123456789', more = '' } = {}): string {
  const merchant =
    field('00', 'A000000727') +
    field('01', field('00', '970422') + field('01', account)) +
    field('02', service);
  // The checksum covers its own tag and length, 6304, so these belong to the body; extra fields
  // have to go in before them.
  const body = `000201${field('38', merchant)}53037045802VN${more}6304`;
  return body + crc(Buffer.from(body));
}

test('a transfer code gives its account; lengths count bytes', () => {
  assert.equal(crc(Buffer.from('123456789')), '29B1');
  const code = payload({ more: field('54', '50000') + field('59', ' Nguyễn Đức\n') });
  // Blanks around the code and a checksum in small letters are accepted, and the name is trimmed.
  assert.deepEqual(parse(` ${code.slice(0, -4)}${code.slice(-4).toLowerCase()}\n`), {
    bankCode: '970422',
    accountNumber: '0123456789',
    accountName: 'Nguyễn Đức',
  });
});

test('anything else is refused', () => {
  // Among these are a digit changed under an old checksum, a code padded beyond 2048 characters,
  // field 58 given twice, a tab inside the name, a length of 1 that cuts a three-byte letter, and
  // a length of 99 that runs past the end. Where payload() gets other fields, the checksum is
  // right, so the content itself must be refused.
  for (const code of [
    null,
    'https://example.com/6304ABCD',
    payload().replace('0123456789', '0123456788'),
    payload().padEnd(2049),
    payload({ service: 'QRIBFTTC' }),
    payload({ account: '12A456' }),
    payload({ more: field('58', 'VN') }),
    payload({ more: field('59', 'LE\tAN') }),
    payload({ more: '5901ễ' }),
    payload({ more: '5999AN' }),
  ])
    assert.throws(() => parse(code), /không phải VietQR/, String(code));
});

test('the printed name is the run of capitals nearest to the account number', () => {
  // The number may be printed in groups, and the name may stand above or below it or without any
  // number. Accents and stray marks go. One word alone, or words of two letters, give no name.
  for (const [text, name] of [
    ['CHUYEN TIEN NHANH\n\n@v ĐỖ  THỊ   HÀ\n0123 456 789\nCHI NHANH HA NOI', 'DO THI HA'],
    ['VIETQR NAPAS\n0123456789\nLÊ ĐỨC AN', 'LE DUC AN'],
    ['Quét mã\nMB BANK\nPHAM MINH', 'PHAM MINH'],
    ['NGUYEN\nAB CD\n0123456789', ''],
  ] as const)
    assert.equal(nameInText(text, '0123456789'), name);
  // The code ends at 20 + 200 = 220 of 225 pixels, too close to the bottom for a band below. The
  // one above spans the full width and is cut off at the picture's edge.
  assert.deepEqual(
    bandsAround({ left: 10, top: 20, width: 200, height: 200 }, { width: 220, height: 225 }).map(
      Object.values,
    ),
    [[0, 0, 220, 0.55 * 200]],
  );
});

/** Chooses a picture like the screen of a banking app: the code, under a printed name and number. */
async function chooseScreenshot(page: Page, fixture: string): Promise<void> {
  const code = readFileSync(join(import.meta.dirname, fixture)).toString('base64');
  const picture = await page.evaluate(async source => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1080, height: 2200 });
    const context = canvas.getContext('2d')!;
    context.fillStyle = '#dcefff';
    context.fillRect(0, 0, 1080, 2200);
    Object.assign(context, {
      fillStyle: '#12408a',
      font: 'bold 44px sans-serif',
      textAlign: 'center',
      imageSmoothingEnabled: false,
    });
    context.fillText('NGUYEN VAN MINH', 540, 620);
    context.fillText('1023 456 789', 540, 690);
    context.drawImage(await createImageBitmap(await (await fetch(source)).blob()), 220, 740, 640, 640);
    return canvas.toDataURL().split(',')[1]!;
  }, `data:image/png;base64,${code}`);
  await page.setInputFiles('#bank-qr-file', {
    name: 'qr.png',
    mimeType: 'image/png',
    buffer: Buffer.from(picture, 'base64'),
  });
}

test('the page reads codes and printed names itself, and loads each reader only when it needs it', async t => {
  const { page, server, account } = await openDonationApp(t);
  const loaded = () => page.evaluate(`['jsQR', 'Tesseract'].filter(name => name in window)`);
  const status = (text: string) => page.locator('#qr-status', { hasText: text }).waitFor({ timeout: 90_000 });
  await page.goto(`${server.url}/donate-admin/`);
  await until(() => page.inputValue('#slug'));
  assert.deepEqual(await loaded(), []);

  await page.setInputFiles('#bank-qr-file', {
    name: 'a.png',
    mimeType: 'image/png',
    buffer: Buffer.from('no picture'),
  });
  await status('Không đọc được QR.');
  // Fails once, so the next picture proves that the page fetches the reader again after a failure.
  await page.route('**/jsqr.js', route => route.abort(), { times: 1 });
  await chooseScreenshot(page, 'bank-qr-named.png');
  await status('Chưa tải được bộ đọc QR');
  await chooseScreenshot(page, 'bank-qr-named.png');
  await status('tên từ QR');
  // The name in the code wins over the different one printed on the picture, and the reader of
  // printed text is not even loaded.
  assert.deepEqual([await page.inputValue('#account-name'), await loaded()], ['TRAN THI BICH', ['jsQR']]);

  await chooseScreenshot(page, 'bank-qr-nameless.png');
  await status('Đã đọc tên in trên ảnh: NGUYEN VAN MINH.');
  assert.match(await page.innerText('#va-hint'), /^Vietcombank \+ SePay/);
  await until(() => account.page.bank?.accountName === 'NGUYEN VAN MINH');
  assert.deepEqual(account.page.bank, {
    bankCode: '970436',
    accountNumber: '1023456789',
    accountName: 'NGUYEN VAN MINH',
  });
});

test('the account of a picture is saved, although something was typed while the picture was read', async t => {
  const { page, server, account } = await openDonationApp(t);
  await page.goto(`${server.url}/donate-admin/`);
  await until(() => page.inputValue('#slug'));
  const { promise: whileReading, resolve: endReading } = Promise.withResolvers<void>();
  // Holds the reading of the printed name open, then lets it fail. The number came from the code
  // before that, so it must be saved even without a name.
  await page.route('**/tesseract.min.js', route => whileReading.then(() => route.abort()));
  await chooseScreenshot(page, 'bank-qr-nameless.png');
  await until(() => page.inputValue('#account-number'));
  await page.fill('#display-name', 'An Nhiên');
  await page.locator('#autosave', { hasText: 'Chưa tự lưu: Đang đọc ảnh' }).waitFor();
  endReading();
  await until(() => account.page.bank?.accountNumber === '1023456789');
});
