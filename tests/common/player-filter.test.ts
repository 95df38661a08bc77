/*
 * Checks both halves of the player filter: the form in which a setting is stored, and which live
 * events the stored text lets through.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { chuanNguoiChoi, khopNguoiChoi, loiNguoiChoi } from '../../app/common/player-filter.ts';
import type { LiveEventMeta } from '../../app/types/live.ts';

test('filters are stored in one form, or refused with a reason', () => {
  const noIds = 'Chọn "Theo user" thì phải nhập ít nhất một @ID TikTok';
  // Exactly one of the last two is null: a value is either stored or refused with a reason. Ids
  // lose their @ signs and capitals, and a repeated one is kept once, as with Lan and LAN.
  const cases: [value: unknown, stored: string | null, refusal: string | null][] = [
    [undefined, '', null],
    ['  ', '', null],
    [' super-fan ', 'super-fan', null],
    ['user:@Lan; mai,LAN  @@hoa.1', 'user:lan,mai,hoa.1', null],
    ['user:https://www.tiktok.com/@Lan?lang=vi, @mai', 'user:lan,mai', null],
    ['user: ,;@ ', null, noIds],
    ['Tim-Doi', null, 'Người chơi không hợp lệ'],
    [5, null, 'Người chơi không hợp lệ'],
  ];
  for (const [value, stored, refusal] of cases) {
    assert.deepEqual([chuanNguoiChoi(value), loiNguoiChoi(value)], [stored, refusal], String(value));
  }
});

test('what is not known of the sender never passes a filter', () => {
  // A gift unless stated otherwise, as a like passes even a filter by user.
  const passes = (nguoi_choi: string, meta: LiveEventMeta, event_type = 'gift') =>
    khopNguoiChoi({ event_type, nguoi_choi }, { meta });
  // Ids are compared whole, so "ma" does not match "mai", and a filter of unknown form lets nobody
  // through.
  const cases: [filter: string, meta: LiveEventMeta, passes: boolean][] = [
    ['', {}, true],
    ['tim-doi', { capTimDoi: 1 }, true],
    ['tim-doi', {}, false],
    ['super-fan', { superFan: true }, true],
    ['super-fan', { capTimDoi: 9 }, false],
    ['user:lan,mai', { uniqueId: '@Mai' }, true],
    ['user:lan,mai', { uniqueId: 'ma' }, false],
    ['user:lan', {}, false],
    ['odd', { superFan: true }, false],
  ];
  for (const [filter, meta, expected] of cases) assert.equal(passes(filter, meta), expected, filter);
  assert.equal(passes('user:lan', {}, 'like'), true, 'a like threshold counts the whole room');
  assert.equal(passes('user:lan', { thu: true }), true, 'a test fire has no sender');
});
