/*
 * Checks the words that describe a rule's action and the volume factor of a fading sound. Both
 * functions get plain values and return their result, so no server or browser is needed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { mucFade } from '../../../app/public/admin/rules/listening.ts';
import { moTaHanhDong } from '../../../app/public/admin/rules/rule-words.ts';
import type { ListedRule } from '../../../app/types/rows.ts';

test('a rule is told in a few words', () => {
  // A start of 0 and an end of null mean an uncut sound, so no times are told. The cases below
  // change one or two of these fields at a time.
  const sound = {
    hanh_dong: 'am_thanh',
    sound_original_name: 'a.mp3',
    am_tu_ms: 0,
    am_den_ms: null,
  } as const;
  const cases: [Partial<ListedRule>, string][] = [
    [sound, '🔊 a.mp3'],
    [{ ...sound, am_tu_ms: 1500 }, '🔊 a.mp3 · từ 1.5s'],
    [{ ...sound, am_den_ms: 3000, sound_display_name: 'Chuông' }, '🔊 Chuông · 0s → 3s'],
    [{ ...sound, sound_original_name: null }, '🔊 (chưa chọn file)'],
    [{ hanh_dong: 'obs_canh', obs_canh: 'Nghỉ', obs_giay: 0 }, 'OBS → Nghỉ · 10s'],
    [{ hanh_dong: 'obs_canh', obs_canh: null, obs_giay: 2.5 }, 'OBS → (chưa chọn cảnh) · 2,5s'],
    [{ hanh_dong: 'video', video_display_name: ' ', video_original_name: 'b.webm' }, 'b.webm'],
  ];
  for (const [rule, words] of cases) assert.equal(moTaHanhDong(rule as ListedRule), words);
});

test('a sound rises at its start, falls before its end, and does both in a short segment', () => {
  assert.equal(mucFade(0, 2000, 500, 500), 0);
  assert.equal(mucFade(250, 1750, 500, 500), 0.5);
  assert.equal(mucFade(1000, 1000, 500, 500), 1);
  assert.equal(mucFade(1900, 100, 500, 500), 0.2);
  // Half of the rise is done (100/200) but a quarter of the fall is left (50/200): the lower one
  // counts, not their product.
  assert.equal(mucFade(100, 50, 200, 200), 0.25);
  assert.equal(mucFade(9000, Number.POSITIVE_INFINITY, 0, 500), 1);
});
