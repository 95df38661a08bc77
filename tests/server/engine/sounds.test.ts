/*
 * Checks how sounds start, pause, resume and stop, both by the messages sent to pages and by the
 * state the tiles show. Every test gets a new stage with the speaker page open, so play numbers
 * begin at 1 again. A take hands over only the kinds of message it names and uses them up; told
 * and lit can therefore be read in turn without losing each other's messages.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import type { PageSocket } from '../../../app/server/core/event-channel.ts';
import type { PlayableSound } from '../../../app/server/engine/sound-entries.ts';
import { overlayChannels } from '../../../app/server/store/index.ts';
import { Stage } from '../../support/engine-stage.ts';

let stage: Stage;
beforeEach(() => {
  stage = new Stage();
  stage.open('loa-may');
});

/**
 * Without a channel the sound goes to the speaker room. The two fades differ, so a message shows
 * which of them was used: 50 for coming in, 200 for going out.
 */
const tile = (id: number, more: Partial<PlayableSound> = {}): PlayableSound => ({
  id,
  channel_id: null,
  sound_filename: 'clap.mp3',
  volume: 80,
  start_ms: 0,
  end_ms: null,
  fade_in_ms: 50,
  fade_out_ms: 200,
  lap: 1,
  loai: 'sfx',
  ...more,
});
const music = (id: number) => tile(id, { loai: 'music' });

/**
 * Makes each message one line of room, event, play number and fade. Missing parts become empty,
 * and trim takes off the spaces they leave at the end.
 */
const told = () =>
  stage
    .take('play-sound', 'stop-sound', 'pause-sound', 'resume-sound', 'stop-all-sounds')
    .map(({ to, event, payload }) =>
      `${to} ${event} ${payload?.playId ?? ''} ${payload?.fadeMs ?? ''}`.trim(),
    );

/** What the tiles show. */
const lit = () => stage.take('sounds-playing').at(-1)?.payload;

test('an effect pressed again starts anew, and a late end of the old sound changes nothing', () => {
  stage.engine.bamSound(tile(1));
  stage.engine.bamSound(tile(1));
  // The second press began play 2, so an end reported for play 1 must leave the tile lit.
  stage.engine.onSoundEnded(1, 1);
  assert.deepEqual(lit(), { ids: [1], paused: [], nhac: null });
  stage.engine.bamSound(tile(1));
  const sent = stage.take('play-sound');
  // The tile itself has lap set to 1, yet an effect is sent out with false.
  assert.equal(sent[0]!.payload.lap, false, 'only music loops');
  stage.engine.onSoundEnded(1, 3);
  assert.deepEqual(lit(), { ids: [], paused: [], nhac: null });
});

test('the music button pauses all music, then resumes it, and leaves effects alone', () => {
  const { engine } = stage;
  for (const sound of [music(1), music(2), tile(3)]) engine.bamSound(sound);
  // Discards the three starts, so that the list compared below begins with the pauses.
  told();
  assert.deepEqual(engine.batTatNhac(), { tamDung: true });
  assert.deepEqual(lit(), { ids: [3], paused: [1, 2], nhac: 'dung' });
  assert.deepEqual(engine.batTatNhac(), { tamDung: false, chayTiep: 2 });
  // Pressing music that is running stops it, whereas an effect would start again.
  assert.deepEqual(engine.bamSound(music(1)), { playing: false });
  assert.deepEqual(told(), [
    'loa-may pause-sound 1 200',
    'loa-may pause-sound 2 200',
    'loa-may resume-sound 1 50',
    'loa-may resume-sound 2 50',
    'loa-may stop-sound 1 200',
  ]);
});

test('music paused before its file has loaded is still there when it is resumed', () => {
  stage.engine.bamSound(music(1));
  stage.engine.batTatNhac();
  stage.engine.setSoundDuration(1, 3, 1);
  // An hour passes against a length of 3 s: a length that arrives during the pause must not run
  // out until the music is resumed.
  stage.clock.tick(60 * 60_000);
  assert.deepEqual(stage.engine.batTatNhac(), { tamDung: false, chayTiep: 1 });
  stage.engine.setSoundDuration(1, 3, 1);
  // Now the music is running, and 5 s are enough to end its 3 s.
  stage.clock.tick(5000);
  assert.equal(stage.engine.trangThaiNhac(), null);
});

test('a sound belongs to the room in which it began', () => {
  const deck = overlayChannels.create('Deck', 'deck').id;
  const onDeck = tile(1, { channel_id: deck });
  stage.engine.bamSound(onDeck);
  stage.engine.bamSound(tile(2));
  assert.equal(stage.engine.kenhDangBan(deck), true);
  stage.engine.bamSound(tile(1)); // moved to the speaker meanwhile
  // Messages 0 and 1 are the two starts. The stop goes to the deck, where play 1 began, although
  // the tile pressed now names no channel.
  assert.equal(told()[2], `overlay:${deck} stop-sound 1 200`);
  // A speaker page that comes in anew has none of the old sounds, so the tiles of that room go
  // dark.
  stage.engine.loaMayVaoLai({ id: 'loaded anew', emit() {} } as unknown as PageSocket);
  assert.deepEqual(lit(), { ids: [], paused: [], nhac: null });
  stage.engine.bamSound(onDeck);
  stage.clock.tick(8000); // no page of that channel is open
  assert.deepEqual(lit(), { ids: [], paused: [], nhac: null });
});

test('stopping all sounds reaches every room, also when no sound is known', () => {
  stage.engine.stopAllSounds();
  // The channels are read from the store, because those created by earlier tests are still there.
  const rooms = ['loa-may', ...overlayChannels.list().map(({ id }) => `overlay:${id}`)];
  assert.deepEqual(
    told(),
    rooms.map(room => `${room} stop-all-sounds`),
  );
});

test('a tile without a file says so', () => {
  // The failure comes back as a value, and no room is told anything.
  assert.deepEqual(stage.engine.bamSound(tile(1, { sound_filename: null })), {
    error: 'Ô này chưa có file âm thanh.',
  });
  assert.deepEqual(told(), []);
});
