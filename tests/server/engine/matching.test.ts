/*
 * Checks how an event is turned into groups of rules, how long a rule rests, how often it repeats
 * and which member of a group is drawn. The helper matched reads the enabled rules from the store
 * at each call and hands them to matchRules with a fresh live session, unless the test passes its
 * own. Groups come back as text: rules that tie are joined by a plus sign, separate layers are
 * separate entries. The rules table is emptied before each test.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, describe, test } from 'node:test';
import { isOnCooldown, matchRules, repeatCountFor } from '../../../app/server/engine/matching.ts';
import { pickFrom, type TieGroup } from '../../../app/server/engine/tie-groups.ts';
import { LiveSession } from '../../../app/server/live/live-session.ts';
import {
  db,
  gifts,
  overlayChannels,
  settings,
  triggerRules,
  videos,
} from '../../../app/server/store/index.ts';
import type { LiveEvent, LiveEventMeta } from '../../../app/types/live.ts';

const video_id = videos.create({ filename: 'a.webm', original_name: 'a.webm' }).id;
const [first, second] = [overlayChannels.getDefault()!.id, overlayChannels.create('Hai', 'effect').id];

// Three kinds of price that have to be told apart: 1, a true 0, and null for one that is not
// known.
gifts.upsertMany([
  { id: '5655', name: 'Rose', diamond_count: 1, image_url: null },
  { id: '77777', name: 'Free', diamond_count: 0, image_url: null },
  { id: '88888', name: 'Secret', diamond_count: null, image_url: null },
]);

const rule = (name: string, fields: object) =>
  triggerRules.create({ name, event_type: 'gift', hanh_dong: 'video', video_id, ...fields });

const gift = (value: string, meta: LiveEventMeta = {}): LiveEvent => ({
  type: 'gift',
  value,
  user: 'An',
  meta,
});
/**
 * The event carries a name that differs from the stored one, so a match with Rose can only come
 * through the id.
 */
const roses = (repeatCount: number, meta: LiveEventMeta = {}): LiveEvent =>
  gift('Hoa hồng', { giftId: '5655', repeatCount, ...meta });
const likes = (value: number): LiveEvent => ({ type: 'like', value, user: 'An', meta: {} });

const namesIn = (groups: TieGroup[]) => groups.map(group => group.map(({ name }) => name).join('+'));

/** The matched groups, each as the names of its rules. */
function matched(evt: LiveEvent, state: Partial<Parameters<typeof matchRules>[2]> = {}): string[] {
  const rules = triggerRules.listEnabled();
  // State comes last in the spread and can replace the session or the time. Like milestones need
  // one shared session, since each new one starts without any reached.
  return namesIn(matchRules(rules, evt, { live: new LiveSession({ settings }), now: Date.now(), ...state }));
}

beforeEach(() => db.exec('DELETE FROM trigger_rules'));

describe('gift rules', () => {
  test('a typed name meets every name of the gift', () => {
    // Spaces and case do not count, neither in the typed name nor in that of the event.
    rule('english', { event_value: ' rose ' });
    assert.deepEqual(matched(roses(1)), ['english']);
    assert.deepEqual(matched(gift('Hoa hồng')), [], 'without an id only the event’s own name counts');
    assert.deepEqual(matched(gift('ROSE')), ['english']);
  });

  const tiers: [string, Record<string, string | null>, LiveEvent, string][] = [
    [
      'the higher minimum wins',
      { '10-200': '10-200', '100-1000': '100-1000', any: null },
      roses(120),
      '100-1000',
    ],
    ['a named gift beats a range of its price', { Rose: 'Rose', '1-99': '1-99' }, roses(1), 'Rose'],
    ['the lower maximum wins', { '1-': '1-', '1-99': '1-99' }, roses(5), '1-99'],
    ['a range beats a cheaper named gift', { Rose: 'Rose', '5-20': '5-20' }, roses(5), '5-20'],
    ['open ranges tie', { '1-': '1-', '1 -': '1 -' }, roses(5), '1-+1 -'],
    ['bounds are inside, a free gift has a value', { '0-0': '0-0', '1-5': '1-5' }, gift('Free'), '0-0'],
    ['an unknown price is in no range', { '0-': '0-', any: ' ' }, gift('Secret'), 'any'],
  ];
  for (const [title, values, evt, expected] of tiers) {
    test(title, () => {
      for (const [name, event_value] of Object.entries(values)) {
        // The name of a rule in the table decides its type: one that starts with a digit becomes a
        // range.
        rule(name, { event_value, event_type: /^\d/.test(name) ? 'gift_range' : 'gift' });
      }
      assert.deepEqual(matched(evt), [expected]);
    });
  }

  test('a running streak leaves value ranges to its last message', () => {
    rule('any', {});
    rule('range', { event_type: 'gift_range', event_value: '1-' });
    // The value of a streak still grows while it runs, so a range waits. Once it is final, the
    // range beats the rule for any gift.
    assert.deepEqual(matched(roses(3), { streakStep: true }), ['any']);
    assert.deepEqual(matched(roses(3)), ['range']);
    assert.deepEqual(matched({ ...roses(3), type: 'gift_range' }), ['range'], 'a test fire of the range');
  });

  test('overlays, sounds and scenes are layers of their own; no channel means the first one', () => {
    rule('first', { channel_id: first });
    rule('none', { channel_id: null });
    rule('second', { channel_id: second });
    rule('scene', { hanh_dong: 'obs_canh', obs_canh: 'Cảnh' });
    rule('sound', { hanh_dong: 'am_thanh' });
    rule('sound 2', { hanh_dong: 'am_thanh' });
    // Ties exist only within a layer, so one gift can set off several things at once: one per
    // overlay, a scene and a sound.
    assert.deepEqual(matched(roses(1)), ['first+none', 'second', 'scene', 'sound+sound 2']);
  });

  test('the player filter holds for viewers, not for test fires', () => {
    rule('fans', { nguoi_choi: 'user:an' });
    // The filter ignores the at sign and the case of the id. A viewer without an id does not pass,
    // but a test fire does.
    assert.deepEqual(matched(roses(1, { uniqueId: '@An' })), ['fans']);
    assert.deepEqual(matched(roses(1)), []);
    assert.deepEqual(matched(roses(1, { thu: true })), ['fans']);
  });
});

describe('like milestones', () => {
  test('every milestone that is passed fires once, equal ones as one group', () => {
    const live = new LiveSession({ settings });
    for (const [name, event_value] of Object.entries({ a: '100', b: '100', c: '500', d: '900', e: 'x' })) {
      rule(name, { event_type: 'like', event_value });
    }
    assert.deepEqual(matched(likes(99), { live }), []);
    assert.deepEqual(matched(likes(600), { live }), ['a+b', 'c']);
    // Matching itself records in the session how far the likes have come. 600 passes 100 and 500
    // in one go, 900 then brings just d, and asking again with 900 brings nothing. The test fire
    // with 500 ignores that record.
    assert.deepEqual(matched(likes(900), { live }), ['d']);
    assert.deepEqual(matched(likes(900), { live }), []);
    assert.deepEqual(matched({ ...likes(500), meta: { thu: true } }, { live }), ['a+b', 'c']);
  });
});

describe('rest, repetitions and the draw', () => {
  test('a resting rule leaves the draw to the others, except in the streak that it fired in', () => {
    const resting = rule('resting', { cooldown_seconds: 60 });
    rule('ready', {});
    // The trigger time is the real one, so the cases below move the time of the question instead.
    // A question 61 seconds before the trigger means that the date was changed, and then the rule
    // does not rest.
    triggerRules.markTriggered(resting.id);
    assert.deepEqual(matched(roses(1)), ['ready']);
    assert.deepEqual(matched(roses(1), { now: Date.now() + 61_000 }), ['resting+ready']);
    assert.deepEqual(matched(roses(1), { now: Date.now() - 61_000 }), ['resting+ready'], 'a date set back');
    assert.deepEqual(matched(roses(1), { firedInStreak: new Set([resting.id]) }), ['resting+ready']);
  });

  test('an unreadable time does not rest', () => {
    rule('odd', { cooldown_seconds: 60 });
    const [row] = triggerRules.listEnabled();
    assert.equal(isOnCooldown({ ...row!, last_triggered_at: 'yesterday' }, Date.now()), false);
  });

  test('only gifts repeat, at most 20 times', () => {
    rule('often', { repeat_combo: 1 });
    const [row] = triggerRules.listEnabled();
    // A count of 35 is cut to 20. Zero and an unreadable number still give one play, as the event
    // did happen.
    const counts = [1, 5, 35, 0, Number.NaN].map(count => repeatCountFor(row!, roses(count)));
    assert.deepEqual(counts, [1, 5, 20, 1, 1]);
    assert.equal(repeatCountFor(row!, { ...likes(5), meta: { repeatCount: 5 } }), 1);
    assert.equal(repeatCountFor({ ...row!, repeat_combo: 0 }, roses(5)), 1);
  });

  test('every member of a group can be drawn', () => {
    for (const name of ['a', 'b', 'c']) rule(name, {});
    const group = triggerRules.listEnabled() as TieGroup;
    assert.deepEqual(
      [0, 0.34, 0.999].map(chance => pickFrom(group, () => chance).name),
      ['a', 'b', 'c'],
    );
  });
});
