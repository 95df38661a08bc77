/*
 * Opens deck pages against a running bench and checks that what they mark as on air follows the
 * server. Tiles are made straight in the store before the pages open; presses then go through the
 * page, while stops and messages come from the server's side. The clip and the two overlays are
 * shared by the tests.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import type { Page } from 'playwright-core';
import { deckSlots, overlayChannels, videos } from '../../../app/server/store/index.ts';
import { openDeckBench } from '../../support/deck-bench.ts';

const bench = await openDeckBench();
after(() => bench.close());

const clip = videos.create({ filename: 'a.webm', original_name: 'Pháo hoa.webm' });
const [first] = overlayChannels.listByKind('deck');
const second = overlayChannels.create('Hai', 'deck');

const newTile = (fields = {}) => deckSlots.update(deckSlots.create().id, { video_id: clip.id, ...fields })!;
const press = (page: Page, id: number) => page.evaluate(slot => Deck!.toggle(slot), id);
const playing = (page: Page) => page.evaluate(() => [...Deck!.state.playing]);
/**
 * News of a play reaches the pages a moment later, so the tests wait for a mark instead of reading
 * it at once.
 */
const isOnAir = (page: Page, id: number, onAir = true) =>
  page.waitForFunction(([slot, wanted]) => Deck!.state.playing.has(slot) === wanted, [id, onAir] as const);

test('every window marks what is on air, and a tile that changed its overlay meanwhile is freed', async () => {
  const [a, b] = [newTile({ channel_id: first!.id }), newTile({ channel_id: second.id })];
  const pages = [await bench.openModel(), await bench.openModel()] as const;
  await press(pages[0], a.id);
  await press(pages[0], b.id);
  for (const page of pages) await isOnAir(page, b.id);
  assert.deepEqual(await playing(pages[1]), [a.id, b.id]);

  // The tile moves to the second overlay while its clip still runs on the first. Stopping the
  // first must free it all the same.
  await pages[1].evaluate(([id, channel_id]) => Deck!.patchSlot(id, { channel_id }), [
    a.id,
    second.id,
  ] as const);
  bench.engine.stop(first!.id);
  for (const page of pages) await isOnAir(page, a.id, false);
  await press(pages[1], a.id);
  await isOnAir(pages[0], a.id);
  bench.engine.stop(second.id);
  await isOnAir(pages[0], a.id, false);
  // Three presses left three entries, and each must read as ended, including that of b.
  const log = await pages[0].evaluate(() => Deck!.state.activity.map(({ playing }) => playing));
  assert.deepEqual(log, [false, false, false]);
});

test('after a gap in the connection no tile stays marked that is no longer on air', async () => {
  const tile = newTile();
  const page = await bench.openModel();
  const message = {
    at: 1,
    playId: 1,
    eventId: null,
    channelName: '',
    videoName: '',
    source: 'deck',
    user: '',
  };
  // The engine never started this play; only the message tells of it. After reconnecting, the page
  // must therefore drop the mark.
  bench.io.emit('playback-activity', { ...message, channelId: first!.id, slotId: tile.id });
  await isOnAir(page, tile.id);
  for (const socket of bench.io.sockets.sockets.values()) socket.conn.close();
  await isOnAir(page, tile.id, false);
  await page.waitForFunction(() => Deck!.state.activity[0]?.playing === false);
});

test('two quick presses send one command, and a failed one says so', async () => {
  const tile = newTile({ video_id: null });
  const page = await bench.openModel();
  const presses: string[] = [];
  page.on('request', request => void (request.url().includes('/play') && presses.push(request.url())));
  // Both calls start in one turn of the page, so the second comes before any answer to the first.
  await page.evaluate(id => Promise.all([Deck!.toggle(id), Deck!.toggle(id)]), tile.id);
  assert.equal(presses.length, 1);
  await page.getByText('Ô này chưa gán video').waitFor();
});
