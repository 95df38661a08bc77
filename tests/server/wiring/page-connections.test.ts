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
import type { QueueItem } from '../../../app/types/playback.ts';
import { listen } from '../../support/ports.ts';
import { toneWav } from '../../support/tone.ts';
import { until } from '../../support/until.ts';

const CLIP = `${import.meta.dirname}/../../fixtures/alpha.webm`;

const server = createServer();
const io = createEventChannel(server);
const engine = new TriggerEngine(io, { live: tiktokConnection.live });
function fail(): never {
  throw new Error('a module cannot tell its state');
}
// Every page of these tests is heard and told the rest, although one module fails it.
mock.method(console, 'error', () => {});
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
const pages: Socket[] = [];
/** Of the clips that the pages were sent. */
const serials: number[] = [];
after(() => io.close());

const channelId = overlayChannels.getDefault()!.id;
const queue = (videoName: string) =>
  engine.enqueueDefault({ videoName, videoUrl: `/uploads/${videoName}` } as QueueItem);
const onAir = () => engine.trangThaiKenh(channelId).dangChay;

beforeEach(async () => {
  for (const page of pages.splice(0)) page.disconnect();
  await until(() => io.engine.clientsCount === 0);
  engine.clearAll();
});

/** A page that has entered its room, and the names of all that it was told. */
async function openPage(enter: (page: Socket<ServerHandlers, PageHandlers>) => void) {
  const page: Socket<ServerHandlers, PageHandlers> = connect(url, { forceNew: true });
  pages.push(page);
  const heard: string[] = [];
  page.onAny(event => heard.push(event));
  page.on('play', ({ playId }) => void serials.push(playId));
  const count = (event: string) => heard.filter(name => name === event).length;
  enter(page);
  await until(() => count('master-volume') === 2); // the welcome, then the answer to the entry
  return {
    page,
    heard,
    /** Resolves when the server has dealt with all that the page has sent. */
    async settled() {
      const before = count('connection-status');
      page.emit('xin-trang-thai');
      await until(() => count('connection-status') > before);
    },
  };
}
const openOverlay = (xemTruoc = false) =>
  openPage(page => page.emit('join-overlay', { channelId, xemTruoc }));
const openSpeaker = () => openPage(page => page.emit('join-loa-may', { dangKeu: [] }));

test('an overlay that comes back takes off a picture that the app has forgotten, and no other', async () => {
  const { heard } = await openOverlay();
  assert.ok(heard.includes('stop') && heard.includes('stop-all-sounds'));
  queue('a');
  assert.equal((await openOverlay()).heard.includes('stop'), false);
});

test('a preview moves the queue only while no real source is there', async () => {
  const [source, preview] = [await openOverlay(), await openOverlay(true)];
  for (const name of ['a', 'b', 'c']) queue(name);
  preview.page.emit('playback-ended', { channelId } as never);
  await preview.settled();
  assert.equal(onAir(), 'a');
  source.page.emit('playback-ended', { channelId } as never);
  await source.settled();
  assert.equal(onAir(), 'b');
  source.page.disconnect();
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
  await until(() => io.engine.clientsCount === 2);
  const second = await openOverlay();
  await until(() => second.heard.includes('play'));
  assert.equal(preview.heard.filter(event => event === 'play').length, 1);

  second.page.disconnect();
  await until(() => io.engine.clientsCount === 2);
  const shown = { playId: serials.at(-1)!, videoUrl: '/uploads/a' };
  const back = await openPage(page => page.emit('join-overlay', { channelId, ...shown }));
  await back.settled();
  assert.equal(back.heard.includes('play'), false, 'only its line was gone');
  const old = { playId: shown.playId - 1, videoUrl: '/uploads/old' };
  const late = await openPage(page => page.emit('join-overlay', { channelId, ...old }));
  assert.ok(late.heard.includes('stop'), 'its clip is over');
  back.page.emit('playback-ended', { channelId, playId: shown.playId });
  await until(() => onAir() === null);
});

test('only a clip whose file is at fault is told', async () => {
  mkdirSync(UPLOADS_DIR, { recursive: true });
  writeFileSync(uploadPath('sound.wav'), toneWav(1));
  writeFileSync(uploadPath('picture.webm'), readFileSync(CLIP));
  const notLoaded = { ly: 'loi-video', ma: 4, chu: 'MEDIA_ELEMENT_ERROR: Format error' } as const;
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
  await openSpeaker(); // before the server misses the old page
  assert.deepEqual(engine.getPlayingSoundIds(), []);
  engine.bamSound(tile);
  page.disconnect();
  pages.at(-1)!.disconnect();
  await until(() => engine.getPlayingSoundIds().length === 0);
});
