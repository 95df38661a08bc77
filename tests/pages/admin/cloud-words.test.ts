/*
 * Checks, without a browser, the functions that turn stored times, backup summaries and download
 * results into the Vietnamese text of the admin page.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { backupLine, gioMay } from '../../../app/public/admin/cloud/words.ts';
import { downloadReport, progressText } from '../../../app/public/admin/store/words.ts';
import type { LibraryVideo } from '../../../app/types/rows.ts';

// gioMay gives local time, so the zone is fixed at UTC+7 to get the same results on each machine.
process.env['TZ'] = 'Asia/Ho_Chi_Minh';

test('stored times are shown in local time', () => {
  // A time without a zone counts as UTC: 15:11 becomes 22:11, and 18:05 on 1 January passes
  // midnight into the 2nd. Text that is no time comes back unchanged, and null gives a dash.
  assert.deepEqual(['2026-08-26 15:11:00', '2026-01-01T18:05:00.000Z', 'hôm qua', null].map(gioMay), [
    '26/08/2026 22:11',
    '02/01/2026 01:05',
    'hôm qua',
    '—',
  ]);
});

test('a backup names what it holds', () => {
  // A count of zero, here deckSlots, is left out of the line.
  const backup = { id: 1, createdAt: '', summary: { triggerRules: 3, deckSlots: 0, overlayChannels: 1 } };
  assert.equal(
    backupLine({ ...backup, deviceName: 'STUDIO-PC', note: null }),
    '3 luật · 1 overlay — STUDIO-PC',
  );
  assert.equal(backupLine({ ...backup, summary: {}, note: 'Trống' }), 'Không có mục nào — Trống');
});

test('the progress and the end of a download in words', () => {
  // 999 of 1000 is 99.9 %, cut to 99. Without a total there is no percentage, so the amount is
  // given in units of 2^20 bytes.
  assert.deepEqual(
    [progressText(999, 1000), progressText(12.5 * 2 ** 20, null)],
    ['Đang tải 99%', 'Đang tải 12.5MB'],
  );
  const rows = (count: number) => Array<LibraryVideo>(count);
  const pack = (added: number, reused: number) =>
    downloadReport('Tết', { goi: true, videos: rows(added), dungLai: rows(reused), daCoSan: added === 0 });
  assert.deepEqual(
    [pack(4, 0), pack(1, 3), pack(0, 4)],
    [
      'Đã thêm 4 hiệu ứng của “Tết” vào thư viện.',
      'Đã thêm 1 hiệu ứng của “Tết” vào thư viện. 3 hiệu ứng đã có sẵn nên dùng lại, không lưu thêm bản sao.',
      'Thư viện đã có đủ 4 hiệu ứng của “Tết”, không tải thêm bản sao.',
    ],
  );
});
