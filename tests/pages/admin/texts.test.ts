/*
 * Checks the texts of the admin page that are built from stored or imported data: ranges of gift
 * value, the question before an import and the report after it. The functions are called directly
 * with small made-up values and their text is compared.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { importQuestion, importReport } from '../../../app/public/admin/lib/import-report.ts';
import { describeRange, parseRangeValue } from '../../../app/public/admin/lib/rule-texts.ts';

test('ranges of gift value are read and described', () => {
  assert.deepEqual(parseRangeValue('10 - 99'), { min: '10', max: '99' });
  assert.deepEqual(parseRangeValue('10-'), { min: '10', max: '' });
  // What is not a range gives two empty fields instead of an error.
  assert.deepEqual(parseRangeValue('abc'), { min: '', max: '' });

  const diamond = '<i class="diamond"></i>';
  assert.equal(describeRange('500-'), `từ 500 ${diamond} trở lên`);
  assert.equal(describeRange('1-100'), `1 – 100 ${diamond}`);
  assert.equal(describeRange(null), '—');
  // an imported file may hold anything
  assert.equal(describeRange('<img src=x onerror=alert(1)>'), '&lt;img src=x onerror=alert(1)&gt;');
});

test('the question before an import tells apart what stays, what is replaced and what is missing', () => {
  // A part that is null is not in the file and stays as it is, while one with a total of 0 is
  // there and still replaces what exists.
  const preview = {
    exportedAt: null,
    overlayChannels: 2,
    triggerRules: null,
    deckSlots: { tong: 0, dungDuoc: 0 },
    videoThieu: Array.from({ length: 11 }, (_, at) => `clip ${at}.webm`),
    coLikeboard: true,
  };
  const lines = importQuestion(preview, 'Nhập thiết lập từ file này?').split('\n');
  assert.deepEqual(lines.slice(0, 6), [
    'Nhập thiết lập từ file này?',
    '',
    '  Overlay       : 2',
    '  Luật kích hoạt: giữ nguyên (bản này không có phần đó)',
    '  Ô Tapdesk     : 0/0 dùng được',
    '  Có kèm cấu hình bảng thả tim',
  ]);
  assert.equal(lines[7], 'THIẾU 11 video trên máy này:');
  assert.deepEqual(lines.slice(15, 17), ['  - clip 7.webm', '  ...và 3 video nữa']);
  assert.equal(lines.at(-1), 'LƯU Ý: toàn bộ ô Tapdesk đang có sẽ bị thay thế.');
  assert.match(importReport({ kenh: 1, luat: 2, o: 3, boQua: 4, videoThieu: [] }), /thiếu video: 4$/);
});
