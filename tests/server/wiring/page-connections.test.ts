/*
 * Connects real socket.io clients to PageConnections around one shared TriggerEngine, and checks
 * which pages are told to play or stop and whose reports move the queue. The tests share the
 * server, the engine and the lists `pages` and `serials`, so the hook before each test has to
 * empty the room and the engine first. A test opens pages through the helpers, which return once
 * the server has answered the entry, then queues clips or sounds directly on the engine. It judges
 * by the events a page heard or by the engine's own state. Messages cross a real connection, so
 * the tests wait with `until` or `settled` before they compare.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { after, beforeEach, mock, test } from 'node:test';
import { io as connect, type Socket } from 'socket.io-client';
import { createEventChannel } from '../../../app/server/core/event-channel.ts';
import { UPLOADS_DIR } from '../../../app/server/core/paths.ts';
import { uploadPath } from '../../../app/server/core/upload.ts';
import type { PlayableSound } from '../../../app/server/engine/sound-entries.ts';
import { TriggerEngine } from '../../../app/server/engine/trigger-engine.ts';
import { tiktokConnection } from '../../../app/server/live/reader.ts';
import { overlayChannels } from '../../../app/server/store/index.ts';
import { PageConnections } from '../../../app/server/wiring/page-connections.ts';
import type { PageHandlers, ServerHandlers } from '../../../app/types/channel.ts';
import type { PlaySoundMessage, QueueItem, SoundOnPage } from '../../../app/types/playback.ts';
import type { EnabledRule } from '../../../app/types/rows.ts';
import { listen } from '../../support/ports.ts';
import { toneWav } from '../../support/tone.ts';
import { until } from '../../support/until.ts';

const CLIP = `${import.meta.dirname}/../../fixtures/alpha.webm`;

const server = createServer();
const io = createEventChannel(server);
const engine = new TriggerEngine(io, { live: tiktokConnection.live });
/**
 * The return type `never` lets the same function stand in as an attach step and as a state step
 * below.
 */
function fail(): never {
  throw new Error('a module cannot tell its state');
}
// Every page of these tests is heard and told the rest, although one module fails it.
mock.method(console, 'error', () => {});
// The failing module stands first in both lists, so the entry after it shows that a throw does not
// end the round. `settled` below counts the connection-status events that the second state entry
// sends.
new PageConnections(
  { io, triggerEngine: engine, tiktokConnection },
  {
    attach: [['broken', fail]],
    state: [
      ['broken', fail],
      ['status', page => page.emit('connection-status', tiktokConnection.getStatus())],
    ],
  },
);
const url = `http://127.0.0.1:${await listen(server)}`;
/**
 * Pages are added in the order of opening and taken out by the hook before the next test, so
 * at(-1) is the newest page of the running test.
 */
const pages: Socket[] = [];
/** Of the clips that the pages were sent. */
const serials: number[] = [];
after(() => io.close());

/**
 * `onAir` reads this channel and the overlays join it, so the tests expect `enqueueDefault` to put
 * its clips here.
 */
const channelId = overlayChannels.getDefault()!.id;
const queue = (videoName: string) =>
  engine.enqueueDefault({ videoName, videoUrl: `/uploads/${videoName}` } as QueueItem);
const onAir = () => engine.trangThaiKenh(channelId).dangChay;

// The order matters: the pages leave, the server notices, and then the engine is cleared. Cleared
// earlier, it could still get a report from a page of the former test.
beforeEach(async () => {
  for (const page of pages.splice(0)) page.disconnect();
  await until(() => io.engine.clientsCount === 0);
  engine.clearAll();
});

/** A page that has entered its room, and the names of all that it was told. */
async function openPage(
  enter: (page: Socket<ServerHandlers, PageHandlers>) => void,
  userAgent = '',
  auth = {},
) {
  // `forceNew` keeps the client from reusing a cached manager. The page thus has a connection with
  // its own headers and auth, and adds one to `clientsCount`, which the tests use to see who has
  // gone.
  const page: Socket<ServerHandlers, PageHandlers> = connect(url, {
    forceNew: true,
    auth,
    extraHeaders: { 'User-Agent': userAgent },
  });
  pages.push(page);
  const heard: string[] = [];
  page.onAny(event => heard.push(event));
  // A clip adds its playId once for each page that receives it, so the list can hold duplicates;
  // at(-1) is the id that arrived last.
  page.on('play', ({ playId }) => void serials.push(playId));
  const count = (event: string) => heard.filter(name => name === event).length;
  // The socket has not connected yet. socket.io keeps what is emitted now and sends it in the same
  // order on connecting, and the listeners above are already in place for the answers.
  enter(page);
  await until(() => count('master-volume') === 2); // the welcome, then the answer to the entry
  return {
    page,
    heard,
    /** Resolves when the server has dealt with all that the page has sent. */
    async settled() {
      // Earlier answers stay in `heard`, so only a rise above this count proves a new one.
      // Messages of one connection arrive in order, which puts this question behind what the page
      // sent before it.
      const before = count('connection-status');
      page.emit('xin-trang-thai');
      await until(() => count('connection-status') > before);
    },
  };
}
/**
 * The tests pass true for the pages that they call previews.
 */
const openOverlay = (xemTruoc = false) =>
  openPage(page => page.emit('join-overlay', { channelId, xemTruoc }));
/**
 * `page-shown` goes out before the join, so the server can know whether the source is on air by
 * the time it enters the room.
 */
const openInObs = (isShown = true) =>
  openPage(page => {
    page.emit('page-shown', { isShown });
    page.emit('join-overlay', { channelId });
  }, 'Chrome/103 OBS/30.2');
/**
 * The empty `dangKeu` says that the page is playing nothing; the last test relies on this to end a
 * sound that an older page had.
 */
const openSpeaker = () => openPage(page => page.emit('join-loa-may', { dangKeu: [] }));

test('an overlay that comes back takes off a picture that the app has forgotten, and no other', async () => {
  const { heard } = await openOverlay();
  assert.ok(heard.includes('stop') && heard.includes('stop-all-sounds'));
  // With 'a' on air the next page to enter hears no 'stop', while the first one, which entered an
  // idle channel, did.
  queue('a');
  assert.equal((await openOverlay()).heard.includes('stop'), false);
});

test('a preview moves the queue only while no real source is there', async () => {
  const [source, preview] = [await openOverlay(), await openOverlay(true)];
  for (const name of ['a', 'b', 'c']) queue(name);
  // The message carries no playId, which its type would refuse, hence the cast. While `source` is
  // connected, the preview's word leaves 'a' on air and the word of `source` brings 'b'; once
  // `source` has gone, the same word from the preview brings 'c'.
  preview.page.emit('playback-ended', { channelId } as never);
  await preview.settled();
  assert.equal(onAir(), 'a');
  source.page.emit('playback-ended', { channelId } as never);
  await source.settled();
  assert.equal(onAir(), 'b');
  source.page.disconnect();
  // One client left means that the server has noticed the departure; before that, the preview
  // would still rank behind a real source.
  await until(() => io.engine.clientsCount === 1);
  preview.page.emit('playback-ended', { channelId } as never);
  await preview.settled();
  assert.equal(onAir(), 'c');
});

test('a clip that no source shows starts again for the one that comes, and nowhere twice', async () => {
  const preview = await openOverlay(true);
  const first = await openOverlay();
  queue('a');
  await until(() => first.heard.includes('play'));
  assert.equal((await openOverlay(true)).heard.includes('play'), false);
  first.page.disconnect(); // OBS loads the source anew
  // The two previews stay connected, so a count of 2 means that the server has missed `first`.
  await until(() => io.engine.clientsCount === 2);
  const second = await openOverlay();
  await until(() => second.heard.includes('play'));
  // The preview got the clip when it was queued and must not get it again when the clip starts
  // anew for `second`.
  assert.equal(preview.heard.filter(event => event === 'play').length, 1);

  second.page.disconnect();
  await until(() => io.engine.clientsCount === 2);
  const shown = { playId: serials.at(-1)!, videoUrl: '/uploads/a' };
  // This page enters while naming the clip on air as the one it shows, so it must be left alone
  // instead of being sent 'play'.
  const back = await openPage(page => page.emit('join-overlay', { channelId, ...shown }));
  await back.settled();
  assert.equal(back.heard.includes('play'), false, 'only its line was gone');
  // One below the playId on air, so this page claims a clip that the engine has left behind and is
  // told to stop it.
  const old = { playId: shown.playId - 1, videoUrl: '/uploads/old' };
  const late = await openPage(page => page.emit('join-overlay', { channelId, ...old }));
  assert.ok(late.heard.includes('stop'), 'its clip is over');
  // The report names the clip on air and nothing waits behind it, so the channel becomes empty.
  back.page.emit('playback-ended', { channelId, playId: shown.playId });
  await until(() => onAir() === null);
});

test('of several copies of an overlay, the one on air says when a clip is over; who cannot play takes only itself off', async () => {
  const [tab, offAir, preview] = [await openOverlay(), await openInObs(false), await openOverlay(true)];
  const obs = await openInObs();
  const cannotPlay = { video: '/uploads/a', ly: 'khong-nap', readyState: 0, networkState: 2 } as const;
  for (const name of ['a', 'b', 'c']) queue(name);
  await until(() => obs.heard.includes('play'));
  // `end` reads this variable when it is called, so it has to name the clip on air before the next
  // round of reports.
  let clip = { channelId, playId: serials.at(-1)! };
  // Sends the end of the current clip as one page, after a report of failure if `fails`, and
  // returns what is on air once the server has handled both.
  const end = async ({ page, settled }: typeof obs, fails = false) => {
    if (fails) page.emit('playback-loi', { ...clip, ...cannotPlay });
    page.emit('playback-ended', clip);
    await settled();
    return onAir();
  };
  // The calls run from left to right. A failure off air and an end in a browser tab leave 'a' on
  // air; the end from the OBS source that is shown brings 'b'.
  assert.deepEqual([await end(offAir, true), await end(tab), await end(obs)], ['a', 'a', 'b']);

  clip = { channelId, playId: serials.at(-1)! };
  // The failure of `obs` does not end 'b' for the others, and neither the failure off air nor the
  // word of the preview moves the queue.
  assert.deepEqual([await end(obs, true), await end(offAir, true), await end(preview)], ['b', 'b', 'b']);
  obs.page.disconnect();
  const reloaded = await openInObs();
  await until(() => reloaded.heard.includes('play'));
  // `clip` was not read anew after the reload, so the end of 'b' is accepted under the playId it
  // had before. The tab still ranks behind the reloaded source and changes nothing.
  assert.deepEqual([await end(tab), await end(reloaded)], ['b', 'c']);
});

test('a source that gave up a clip while it was off air gets it with its scene, and no other time', async () => {
  const [offAir, onProgram] = [await openInObs(false), await openInObs()];
  queue('a');
  await until(() => offAir.heard.includes('play'));
  const clip = { channelId, playId: serials.at(-1)! };
  // The hidden source reports a failure and then the end, as a page does that gives a clip up;
  // `onProgram` goes on showing 'a'.
  offAir.page.emit('playback-loi', { ...clip, video: '/uploads/a', ly: 'khong-nap' });
  offAir.page.emit('playback-ended', clip);
  const plays = () => offAir.heard.filter(event => event === 'play').length;
  onProgram.page.emit('page-shown', { isShown: false });
  await onProgram.settled();
  // The other source leaving the air is no reason to send the clip again; the count rises to 2
  // when the scene of `offAir` itself is shown.
  assert.equal(plays(), 1);
  offAir.page.emit('page-shown', { isShown: true });
  await until(() => plays() === 2);
});

test('a page whose line broke takes the place of its former connection, and what it still plays goes on', async () => {
  // The same `key` in the auth marks two connections as one page. A page with another key is
  // opened between them and must survive the return.
  const enter = (dangKeu: SoundOnPage[] = []) =>
    openPage(page => page.emit('join-overlay', { channelId, dangKeu }), '', { key: 'its own' });
  const former = await enter();
  await openPage(page => page.emit('join-overlay', { channelId }), '', { key: 'another' });
  const tile = { id: 5, channel_id: channelId, sound_filename: 'a.wav', loai: 'music' } as PlayableSound;
  const sound = engine.bamSound(tile) as { playId: number };
  queue('sent on the dead line');
  // The returning page says that it still plays slot 5 with a minute left, so the engine has to
  // keep that sound instead of counting it as lost.
  const back = await enter([{ slotId: 5, playId: sound.playId, paused: false, secondsLeft: 60 }]);
  await until(() => former.page.disconnected);
  await back.settled();
  // Two clients remain, the returned page and the one with the other key; the former connection
  // was closed by the server's side of the exchange, as the test never disconnects it.
  assert.deepEqual([io.engine.clientsCount, engine.getPlayingSoundIds()], [2, [5]]);
  engine.stopAllSounds();
});

test('a speaker page that was never clicked neither hurries the turns of a sound nor hides that it sounds', async () => {
  const [clicked, silent] = [await openSpeaker(), await openSpeaker()];
  const played: number[] = [];
  clicked.page.on('play-sound', ({ playId }) => void played.push(playId));
  // The silent page answers a sound with a failure at once, long before the clicked page could
  // have finished it.
  silent.page.on('play-sound', ({ slotId, playId }) =>
    silent.page.emit('sound-ended', { slotId, playId, isFailure: true }),
  );
  const rule = { id: 1, sound_filename: 'a.mp3', repeat_combo: 1 } as unknown as EnabledRule;
  // Four turns are asked for. The sound of rule 1 appears as slot -1, the id that the assertion
  // and the later reports use.
  engine.phatAmThanhLuat(rule, true, { lan: 4 });
  await until(() => played.length === 1);
  // The silent page is settled first, so its failure has been handled; settling the clicked page
  // then makes sure that a second turn started by it would already have arrived in `played`.
  await silent.settled();
  await clicked.settled();
  assert.deepEqual([played.length, engine.getPlayingSoundIds()], [1, [-1]]);

  const sound = { slotId: -1, playId: played[0]!, paused: false, secondsLeft: 60 };
  // A new speaker page makes the server ask who plays what, and the clicked page answers by
  // joining again with its list. Without this answer the sound would not be known to be running.
  clicked.page.on('tell-sounds', () => clicked.page.emit('join-loa-may', { dangKeu: [sound] }));
  await openSpeaker();
  await until(() => engine.getPlayingSoundIds().length === 1);
  // The page that really sounds reports the end, and now the second turn may start.
  clicked.page.emit('sound-ended', { slotId: -1, playId: played[0]! });
  await until(() => played.length === 2);
});

test('music on an overlay follows its source in OBS, whatever a copy in a browser does', async () => {
  const music = { id: 7, channel_id: channelId, sound_filename: 'a.mp3', loai: 'music' } as PlayableSound;
  const [tab, before] = [await openOverlay(), await openInObs()];
  engine.bamSound(music);
  await until(() => tab.heard.includes('play-sound'));
  before.page.disconnect();
  const obs = await openInObs();
  await until(() => obs.heard.includes('play-sound'));
  // The tab's failure must not end the music, because the OBS source that came back is the one it
  // follows.
  tab.page.emit('sound-ended', { slotId: 7, playId: 1, isFailure: true });
  await tab.settled();
  assert.deepEqual(engine.getPlayingSoundIds(), [7]);
  // Pressing music that is playing turns it off, and the source is told so.
  assert.deepEqual(engine.bamSound(music), { playing: false });
  await until(() => obs.heard.includes('stop-sound'));
});

test('music waits for a scene only where no better page plays it, and is over for all', async () => {
  const music = { id: 7, channel_id: channelId, sound_filename: 'a.mp3', loai: 'music' } as PlayableSound;
  const [offAir, tab] = [await openInObs(false), await openOverlay()];
  const sent: PlaySoundMessage[] = [];
  tab.page.on('play-sound', message => void sent.push(message));
  // The three presses start, stop and start the music, which makes two play messages. `obs` joins
  // before the last one, so the first waits on `offAir` and the second on `obs`.
  engine.bamSound(music);
  engine.bamSound(music);
  const obs = await openInObs();
  engine.bamSound(music);
  await until(() => sent.length === 2);
  assert.deepEqual(
    sent.map(({ waitsOn }) => waitsOn),
    [[offAir.page.id], [obs.page.id]],
  );
  // `offAir` may have heard 'stop-sound' from the second press, so its list is emptied before the
  // stop under test.
  offAir.heard.length = 0;
  obs.page.emit('sound-ended', { slotId: 7, playId: sent[1]!.playId });
  await until(() => offAir.heard.includes('stop-sound'));
  assert.deepEqual(engine.getPlayingSoundIds(), []);
});

test('only a clip whose file is at fault is told', async () => {
  mkdirSync(UPLOADS_DIR, { recursive: true });
  writeFileSync(uploadPath('sound.wav'), toneWav(1));
  writeFileSync(uploadPath('picture.webm'), readFileSync(CLIP));
  const notLoaded = { ly: 'loi-video', ma: 4, chu: 'MEDIA_ELEMENT_ERROR: Format error' } as const;
  // The last column says whether the page is to be told. The playId is the index plus one, so 4,
  // 5, 7, 8 and 10 are expected. The `ma` does not settle it: with 4, the text
  // DEMUXER_ERROR_COULD_NOT_OPEN counts against picture.webm, while `notLoaded` counts only for
  // gone.webm, which was not written.
  const cases = [
    ['picture.webm', { ly: 'khong-nap', readyState: 0, networkState: 2 }, false],
    ['picture.webm', { ly: 'khong-phat', ten: 'NotAllowedError' }, false],
    ['picture.webm', { ly: 'loi-video', ma: 2, chu: 'PIPELINE_ERROR_READ' }, false],
    ['picture.webm', { ly: 'loi-video', ma: 3, chu: 'PIPELINE_ERROR_DECODE' }, true],
    ['picture.webm', { ly: 'loi-video', ma: 4, chu: 'DEMUXER_ERROR_COULD_NOT_OPEN' }, true],
    ['picture.webm', notLoaded, false],
    ['gone.webm', notLoaded, true],
    ['gone.webm', { ly: 'khong-nap', readyState: 0, networkState: 2 }, true],
    ['sound.wav', { ly: 'khong-hinh' }, false],
    ['picture.webm', { ly: 'khong-hinh' }, true],
  ] as const;
  const { page } = await openOverlay();
  const failed: number[] = [];
  page.on('playback-failed', ({ playId }) => void failed.push(playId));
  for (const [index, [name, report]] of cases.entries())
    page.emit('playback-loi', { channelId, playId: index + 1, video: `/uploads/${name}`, ...report });
  // The last case has to be one that is told, because its playId is the sign that the reports are
  // done. The comparison after it also fixes the order.
  await until(() => failed.includes(cases.length));
  assert.deepEqual(
    failed,
    cases.flatMap(([, , isTold], index) => (isTold ? index + 1 : [])),
  );
});

test('no sound counts as playing when its speaker page has gone or was loaded anew', async () => {
  const tile = { id: 1, channel_id: null, sound_filename: 'a.mp3', loai: 'sfx' } as PlayableSound;
  const { page } = await openSpeaker();
  engine.bamSound(tile);
  assert.deepEqual(engine.getPlayingSoundIds(), [1]);
  // The new page enters with an empty list while the old one is still connected, and the old one
  // does not answer for its sound.
  await openSpeaker(); // before the server misses the old page
  assert.deepEqual(engine.getPlayingSoundIds(), []);
  engine.bamSound(tile);
  page.disconnect();
  // The newest speaker page has to go as well, so that no speaker page is left to play the sound.
  pages.at(-1)!.disconnect();
  await until(() => engine.getPlayingSoundIds().length === 0);
});
