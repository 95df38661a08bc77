/*
 * Checks the suggestions that the admin page's gift picker builds from rules, wheel triggers and
 * the jar game. Each test fills one or two of these sources through groupsOf, the rest staying
 * empty, and compares the rows that come out. A row's pick is the gift that choosing it would
 * give, and is undefined where no single gift can be told.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { cauHinhMacDinh } from '../../../app/common/layers/defaults.ts';
import {
  type SuggestionSources,
  suggestions,
} from '../../../app/public/likeboard-admin/picker/suggestions.ts';
import { mergeConfig, cauHinhMacDinh as wheelDefaults } from '../../../app/server/wheel/config.ts';
import type { EnabledRule, GiftRow } from '../../../app/types/rows.ts';

/**
 * Two gifts share a name on purpose, so only the id can tell them apart; the second has no
 * picture.
 */
const catalogue = [
  { id: '1', name: 'Hoa hồng', diamond_count: 1, image_url: '/rose.png', ten_khac: ['Rose'] },
  { id: '2', name: 'Hoa hồng', diamond_count: 199, image_url: null },
] as GiftRow[];

const groupsOf = (sources: Partial<SuggestionSources>) =>
  suggestions({ catalogue, game: undefined, wheel: [], rules: [], ...sources });

const rule = (event_type: string, event_value: string | null, fields: Partial<EnabledRule> = {}) =>
  ({ event_type, event_value, name: null, enabled: 1, hanh_dong: 'video', ...fields }) as EnabledRule;

test('rules come by kind, and only one whose gift is in the catalogue can be picked', () => {
  // Given out of order, the rules come out as gifts, then ranges, then likes, with the order
  // inside a kind kept. The name rose is found through the other names of gift 1, in any case, and
  // the rule's name is trimmed and cut to 24 characters.
  const [group] = groupsOf({
    rules: [
      rule('like', '100', { hanh_dong: 'obs_canh', obs_canh: 'Sân khấu' }),
      rule('gift_range', '10-', { enabled: 0 }),
      rule('gift', 'rose', { name: ' Nhảy một bài thật dài cho cả phòng', video_original_name: 'nhay.mp4' }),
      rule('gift', 'Sư tử'),
      rule('gift', null),
    ],
  });
  assert.equal(group?.heading, '');
  assert.deepEqual(
    group.rows.map(({ detail, action, pick, isOff }) => [detail, action, pick?.giftId, pick?.nhan, isOff]),
    [
      ['Quà tặng · rose', 'nhay.mp4', '1', 'Nhảy một bài thật dài ch', false],
      ['Quà tặng · Sư tử', '(chưa có video)', undefined, undefined, false],
      ['Quà tặng · bất kỳ quà nào', '(chưa có video)', undefined, undefined, false],
      ['Quà theo giá trị · từ 10 kim cương', '(chưa có video)', undefined, undefined, true],
      ['Đạt mốc Like · mốc 100', 'OBS → Sân khấu', undefined, undefined, false],
    ],
  );
});

test('a wheel rule gives the very gift that it names, or what it remembers of it', () => {
  const [group] = groupsOf({
    wheel: mergeConfig(wheelDefaults(), {
      kichHoat: [
        { loai: 'follow', cauHinh: 1 },
        { loai: 'qua', giftId: '2', ten: 'Hoa hồng', anh: '/old.png', cauHinh: 2 },
        { loai: 'qua', giftId: '9', ten: 'Sư tử', kimCuong: 29_999, cauHinh: 3 },
        { loai: 'gia', tu: 5, den: null, cauHinh: 4 },
      ],
    }).kichHoat,
  });
  const nhan = 'Quay thưởng';
  assert.deepEqual(
    group?.rows.map(({ detail, pick }) => [detail, pick]),
    [
      ['quay bộ 2', { giftId: '2', ten: 'Hoa hồng', anh: '/old.png', kimCuong: 199, nhan }],
      ['29.999 xu · quay bộ 3', { giftId: '9', ten: 'Sư tử', anh: null, kimCuong: 29_999, nhan }],
      ['Quà 5+ xu · quay bộ 4', undefined],
    ],
  );
});

test('the gifts of a jar game that is off are offered all the same', () => {
  const game = { ...cauHinhMacDinh().hu.troChoi, bat: false, cuu: [] };
  // The rule adds a second group, and with two of them each has a heading; the jar game comes
  // first and is marked as off.
  const groups = groupsOf({ game, rules: [rule('follow', null)] });
  assert.deepEqual(
    groups.map(({ heading }) => heading),
    ['🦹 Trò chơi Hủ quà · Trộm quà · đang tắt', '⚡ Trò chơi Tự Động'],
  );
  const row = groups[0]?.rows[1];
  assert.deepEqual([row?.detail, row?.pick?.nhan], ['99 xu · Bậc 2', 'Trộm quà']);
});
