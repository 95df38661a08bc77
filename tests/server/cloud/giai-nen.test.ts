/*
 * Builds small zip packs in memory, breaks some on purpose, and checks what cacTep lists and
 * refuses. Each pack goes through list(), which writes it to disk and hands over the path. Faults
 * of the pack as a whole must surface while listing; faults of one entry must surface later, when
 * its docRa() is awaited.
 */
import assert from 'node:assert/strict';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { cacTep } from '../../../app/server/cloud/giai-nen.ts';
import { makeZip, type ZipEntry } from '../../stand-ins/cloud/zip.ts';
import { dataRoot } from '../../support/data-folder.ts';

function list(zip: Buffer) {
  // Each call overwrites the same file, so one pack has to be listed and read before the next is
  // written.
  const path = join(dataRoot, 'pack.zip');
  writeFileSync(path, zip);
  return cacTep(path);
}

const one = (facts: Partial<ZipEntry> = {}) => makeZip([{ name: 'a/b.mp4', content: 'clip clip', ...facts }]);
const many = (count: number) =>
  makeZip(Array.from({ length: count }, (_, at) => ({ name: `${at}/`, content: '' })));

/** With a 32-bit number overwritten; a negative place counts from the end. */
function patched(zip: Buffer, at: number, value: number): Buffer {
  zip.writeUInt32LE(value, at < 0 ? zip.length + at : at);
  return zip;
}

test('files are listed by their base names, without folders and hidden files', async () => {
  const entries: ZipEntry[] = [
    { name: 'Tết/', content: '' },
    { name: 'Tết/Pháo hoa.webm', content: 'một' },
    { name: '..\\..\\ra.mp4', content: 'hai', method: 0 },
    { name: Buffer.from('café.mp4', 'latin1'), content: '' },
    { name: '__MACOSX/Tết/x.webm', content: 'x' },
    { name: 'Tết/.DS_Store', content: 'x' },
  ];
  const files = await list(makeZip(entries, 'a comment'));
  const read = await Promise.all(files.map(async ({ ten, co, docRa }) => [ten, co, String(await docRa())]));
  assert.deepEqual(read, [
    ['Pháo hoa.webm', 5, 'một'],
    ['ra.mp4', 3, 'hai'],
    ['café.mp4', 0, ''],
  ]);
  // Folders vanish from the list yet count towards the limit: 500 of them pass, and 501 are
  // refused in the next test.
  assert.deepEqual([await list(many(0)), await list(many(500))], [[], []]);
});

test('a damaged pack is refused when it is listed', async () => {
  // In a pack without a comment, the offset of the central directory starts 6 bytes from the end:
  // 9999 lies past the file, 0 hits a local header instead, and 0xffffffff is the mark for ZIP64.
  const cases = [
    [Buffer.from('PK'), 'File tải về không phải gói zip.'],
    [one().subarray(0, -1), 'File tải về không phải gói zip.'],
    [patched(one(), -6, 0xffffffff), 'Gói zip quá lớn (ZIP64), bản app này chưa đọc được.'],
    [many(501), 'Gói zip có quá nhiều file.'],
    [patched(one(), -6, 9999), 'Mục lục gói zip hỏng.'],
    [patched(one(), -6, 0), 'Mục lục gói zip hỏng.'],
  ] as const;
  for (const [zip, message] of cases) await assert.rejects(list(zip), { message, giaiNen: true });
});

test('a damaged entry is refused when it is read', async () => {
  // The real content has 9 bytes. A size of 2 ** 30 is still accepted and fails at the checksum;
  // one byte more is too large. Byte 0 starts the local header's signature and byte 26 its name
  // length, so 0xffff points far past the end.
  const cases = [
    [one({ flags: 1 }), '“a/b.mp4” trong gói bị đặt mật khẩu.'],
    [one({ size: 2 ** 30 + 1 }), '“a/b.mp4” trong gói quá lớn.'],
    [one({ size: 2 ** 30, method: 0 }), '“a/b.mp4” trong gói bị hỏng (sai mã kiểm tra).'],
    [one({ crc: 1 }), '“a/b.mp4” trong gói bị hỏng (sai mã kiểm tra).'],
    [one({ size: 3 }), '“a/b.mp4” trong gói bị hỏng.'],
    [one({ method: 12 }), '“a/b.mp4” nén theo kiểu app chưa đọc được.'],
    [patched(one(), 0, 0), 'Gói zip hỏng.'],
    [patched(one(), 26, 0xffff), 'Gói zip bị cụt.'],
  ] as const;
  for (const [zip, message] of cases) {
    const [file] = await list(zip);
    await assert.rejects(file!.docRa(), { message, giaiNen: true });
  }
});
