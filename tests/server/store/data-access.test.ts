/*
 * Calls the store directly, without routes, and checks what it writes for odd, missing or
 * excessive values and how its tables affect one another. Unlike the routes, which refuse many
 * such values, the store mostly repairs them: it trims, rounds, limits or falls back to a default.
 * Before each test the tables are emptied except for settings and the first two overlays, whose
 * ids 1 and 2 the tests use as the effect and the deck overlay.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import {
  db,
  deckSlots,
  gifts,
  overlayChannels,
  settings,
  soundSlots,
  sounds,
  triggerRules,
  videos,
} from '../../../app/server/store/index.ts';

beforeEach(() =>
  db.exec(`
    DELETE FROM trigger_rules; DELETE FROM deck_slots; DELETE FROM sound_slots; DELETE FROM videos;
    DELETE FROM sounds; DELETE FROM gifts; DELETE FROM overlay_channels WHERE id > 2;
  `),
);

const newVideo = () => videos.create({ filename: 'a.mp4', original_name: 'A.mp4' }).id;
const newSound = () => sounds.create({ filename: 'a.mp3', original_name: 'A.mp3' }).id;
/**
 * The fields come after the default, so a test can replace event_type as well.
 */
const newRule = (fields: object = {}) => triggerRules.create({ event_type: 'follow', ...fields });

test('rule names are never empty and never taken twice', () => {
  // Names are handed out one after another. The blank one gets the lowest free number, hieuung2,
  // since 1 and 3 are taken. ' đêm' is trimmed and clashes with Đêm regardless of case, so it
  // becomes 'đêm 2', and the next gets 3.
  const names = ['hieuung1', 'hieuung3', ' ', 'Đêm', ' đêm', 'ĐÊM'].map(name => newRule({ name }).name);
  assert.deepEqual(names, ['hieuung1', 'hieuung3', 'hieuung2', 'Đêm', 'đêm 2', 'ĐÊM 3']);
  const { id } = newRule({ name: 'Mưa' });
  // A rule does not clash with its own name, so no number is added; the id may also be given as
  // text.
  assert.equal(triggerRules.update(String(id), { name: 'MƯA' })?.name, 'MƯA');
});

test('a rule keeps only the fields of its action, and a field not given stays', () => {
  const [video_id, sound_id] = [newVideo(), newSound()];
  const everything = { video_id, channel_id: 1, obs_canh: ' Cảnh ', obs_giay: 2.54, sound_id, am_tu_ms: 5 };
  const rule = newRule({ ...everything, event_value: 100, nguoi_choi: 'user:@A' });
  // Updates the rule and returns the columns that depend on the action, in a fixed order, for
  // comparison as one array.
  const kept = (fields: object) => {
    const now = { ...triggerRules.update(rule.id, fields) };
    return [
      now.hanh_dong,
      now.video_id,
      now.channel_id,
      now.obs_canh,
      now.obs_giay,
      now.sound_id,
      now.am_tu_ms,
    ];
  };
  // The rule was created with all fields but no action, so it became a video rule and the scene
  // and sound fields were already dropped.
  assert.deepEqual(kept({ enabled: false }), ['video', video_id, 1, null, 0, null, 0]);
  // All fields are sent again because the previous save cleared those of other actions. ' Cảnh '
  // is trimmed and 2.54 seconds is kept as 2.5.
  assert.deepEqual(kept({ ...everything, hanh_dong: 'obs_canh' }), [
    'obs_canh',
    null,
    null,
    'Cảnh',
    2.5,
    null,
    0,
  ]);
  assert.deepEqual(kept({ ...everything, hanh_dong: 'am_thanh' }), [
    'am_thanh',
    null,
    null,
    null,
    0,
    sound_id,
    5,
  ]);
  // An unknown action is treated as video.
  assert.deepEqual(kept({ ...everything, hanh_dong: 'odd' }), ['video', video_id, 1, null, 0, null, 0]);
  const { enabled, event_value, nguoi_choi } = triggerRules.get(rule.id)!;
  // enabled was sent once, several updates ago, and is still 0: a missing field leaves the column
  // alone.
  assert.deepEqual([enabled, event_value, nguoi_choi], [0, '100', 'user:a']);
  assert.equal(triggerRules.update(999, {}), null);
});

test('numbers of a rule are brought within their limits', () => {
  // An empty or null volume means the default of 100, not 0, and an empty fade likewise gives 100
  // ms. Note the rounding: 49.5 becomes 50 and a cooldown of 2.5 becomes 3, while obs_giay keeps
  // its decimal.
  const cases: [column: string, given: unknown[], stored: unknown[]][] = [
    ['volume', [150, -5, 49.5, '70', null, ''], [100, 0, 50, 70, 100, 100]],
    ['cooldown_seconds', [2.5, -1, 'x'], [3, 0, 0]],
    ['am_fade_vao_ms', ['', 7000, -20], [100, 5000, 0]],
    ['obs_giay', [900, 0, -1, 0.1], [600, 0, 0, 0.1]],
  ];
  for (const [column, given, stored] of cases) {
    // The action must be obs_canh, as obs_giay would be reset to 0 under another one.
    const found = given.map(value => Object(newRule({ hanh_dong: 'obs_canh', [column]: value }))[column]);
    assert.deepEqual(found, stored, column);
  }
  // With a start of 2000, an end is kept from 2001 on; an earlier or equal one becomes null.
  const ends = [1500, '', 2000, 2001].map(
    am_den_ms => newRule({ hanh_dong: 'am_thanh', am_tu_ms: 2000, am_den_ms }).am_den_ms,
  );
  assert.deepEqual(ends, [null, null, null, 2001]);
});

test('enabled rules come in the order of their ids, the rule table newest first, with what they point at', () => {
  const first = newRule({ video_id: newVideo(), channel_id: 1 });
  const off = newRule({ enabled: 0 });
  const scene = newRule({ hanh_dong: 'obs_canh', obs_canh: 'x' });
  // The disabled rule is left out here but appears in the full list below. A rule without clip or
  // overlay still shows up, with null in the joined columns.
  assert.deepEqual(
    triggerRules.listEnabled().map(rule => [rule.id, rule.video_original_name, rule.channel_slug]),
    [
      [first.id, 'A.mp4', 'hieuung1'],
      [scene.id, null, null],
    ],
  );
  assert.deepEqual(
    triggerRules.list().map(rule => [rule.id, rule.channel_name]),
    [
      [scene.id, null],
      [off.id, null],
      [first.id, 'Hiệu ứng 1'],
    ],
  );
});

test('a deleted overlay hands its rules and tiles to the next one of its kind', () => {
  // The unknown kind 'odd' makes an effect overlay, as its address hieuung3 shows.
  const effects = [overlayChannels.create('b'), overlayChannels.create('c', 'odd')];
  const deck = overlayChannels.create('d', 'deck');
  assert.deepEqual(
    [...effects, deck].map(({ slug }) => slug),
    ['hieuung2', 'hieuung3', 'video2'],
  );
  const rule = newRule({ video_id: newVideo(), channel_id: effects[0]!.id });
  const [tile, soundTile] = [deckSlots.create(), soundSlots.create()];
  deckSlots.update(tile.id, { channel_id: deck.id });
  soundSlots.update(soundTile.id, { channel_id: deck.id });
  overlayChannels.delete(effects[0]!.id);
  overlayChannels.delete(String(deck.id));
  // Rules and deck tiles move to the remaining overlay of the same kind, 1 and 2. The sound tile
  // is set to null instead.
  assert.equal(triggerRules.get(rule.id)?.channel_id, 1);
  assert.equal(deckSlots.get(tile.id)?.channel_id, 2);
  assert.equal(soundSlots.get(soundTile.id)?.channel_id, null);
  // The lowest free number is used: hieuung2 was released above, while hieuung3 is still taken.
  assert.equal(overlayChannels.create('e').slug, 'hieuung2', 'a freed address is given again');
  assert.throws(() => overlayChannels.delete(2), {
    message: 'Phải còn ít nhất 1 overlay Tapdesk',
    status: 400,
  });
});

test('tiles: null clears, an absent field stays, fixed sets hold, a gap stays', () => {
  // Three tiles are made and two are named; the third matters by holding its position behind the
  // deleted one.
  const [first, second] = [deckSlots.create(), deckSlots.create(), deckSlots.create()];
  deckSlots.update(first.id, { label: 'Mưa', volume: 0 });
  const cleared = deckSlots.update(first.id, { label: null })!;
  assert.deepEqual([cleared.label, cleared.volume], [null, 0]);
  deckSlots.delete(second.id);
  // The place of the deleted tile is not filled again, and the number of tiles left, 2, is not
  // used as the next position.
  assert.equal(deckSlots.create().position, 3);

  const { id } = soundSlots.create();
  soundSlots.update(id, { lap: true, loai: 'music', bam_lai: 'dung' });
  // Values of a fixed set are matched with exact case, so 'MUSIC' falls back to sfx, while lap and
  // bam_lai, not sent, stay.
  const { lap, loai, bam_lai } = soundSlots.update(id, { loai: 'MUSIC' })!;
  assert.deepEqual([lap, loai, bam_lai], [1, 'sfx', 'dung']);
});

test('a sound is in use by tiles and by rules', () => {
  const sound_id = newSound();
  soundSlots.update(soundSlots.create().id, { sound_id });
  newRule({ hanh_dong: 'am_thanh', sound_id });
  // One tile and one rule are added up.
  assert.equal(sounds.dangDungBoi(sound_id), 2);
});

test('the catalogue renames but erases nothing; a single message only fills gaps', () => {
  const gift = (id: string, name: string, diamond_count: number | null, image_url: string | null = null) => ({
    id,
    name,
    diamond_count,
    image_url,
  });
  gifts.upsertMany([
    gift('1', 'Rose', 5, 'a'),
    gift('2', 'Rose', 1),
    gift('3', 'Free', 0),
    gift('4', 'New', null),
  ]);
  // Sorted by diamonds, 0 first, with the gift of unknown price at the end.
  assert.deepEqual(
    gifts.list().map(({ id }) => id),
    ['3', '2', '1', '4'],
  );
  // Two gifts are called Rose; the one for 1 diamond is found, not the one for 5.
  assert.equal(gifts.findByName('Rose')?.id, '2');
  // A null price in a later catalogue does not wipe the known 5, while the new name is taken over.
  assert.equal(gifts.upsertMany([gift('1', 'Hoa hồng', null)]), 1);
  // Gift 1 has both price and picture, so nothing changes and the answer is false. Gift 2 lacks a
  // picture and gets just that, keeping its name and price. An unknown gift is added.
  assert.equal(gifts.themNeuThieu(gift('1', 'x', 9, 'b')), false);
  assert.equal(gifts.themNeuThieu(gift('2', 'x', 9, 'b')), true);
  assert.equal(gifts.themNeuThieu(gift('5', 'Five', null)), true);
  const known = ['1', '2'].map(id => gifts.get(id)!).map(row => [row.name, row.diamond_count, row.image_url]);
  assert.deepEqual(known, [
    ['Hoa hồng', 5, 'a'],
    ['Rose', 1, 'b'],
  ]);
  // The first record is valid and would rename gift 1; it must be undone when the second fails, so
  // the batch is saved whole or not at all.
  assert.throws(() => gifts.upsertMany([gift('1', 'Lost', 1), gift('9', null as never, 1)]));
  assert.equal(gifts.get(1)?.name, 'Hoa hồng', 'a bad record leaves the whole catalogue as it was');
});

test('settings are texts; null reads as absent, the empty text does not', () => {
  settings.set('x', 5);
  assert.equal(settings.get('x'), '5');
  settings.set('x', '');
  assert.equal(settings.get('x'), '');
  settings.set('x', null);
  assert.equal(settings.get('x'), null);
});
