/*
 * Checks which pages are told of effects that others have begun to show, with real socket clients
 * on a server that has only the event channel and `shareSeenEffects`. Each page says whether it is
 * shown, effects are then begun one after another, and the last list a page received is compared.
 * Acknowledged 'still-there' messages mark the points where the server has caught up.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer } from 'node:http';
import { after, test } from 'node:test';
import { io as connect, type Socket } from 'socket.io-client';
import { createEventChannel } from '../../../app/server/core/event-channel.ts';
import { shareSeenEffects } from '../../../app/server/wiring/seen-effects.ts';
import type { PageHandlers, ServerHandlers } from '../../../app/types/channel.ts';
import { listen } from '../../support/ports.ts';

const server = createServer();
const io = createEventChannel(server);
shareSeenEffects(io);
const url = `http://127.0.0.1:${await listen(server)}`;
after(() => io.close());

async function open(userAgent: string, isShown: boolean) {
  const extraHeaders = { 'User-Agent': userAgent };
  const page: Socket<ServerHandlers, PageHandlers> = connect(url, { forceNew: true, extraHeaders });
  after(() => page.close());
  let told: string[] = [];
  // A message carries the whole list, so it replaces the former one instead of being added to it.
  page.on('effects-seen', ({ ids }) => {
    told = ids;
  });
  page.emit('page-shown', { isShown });
  // The acknowledgement comes after `page-shown` on the same connection, so the server knows the
  // page's state before `open` returns.
  await page.emitWithAck('still-there');
  return {
    page,
    /** What the page has been told in answer to all that was sent before. */
    async told() {
      await page.emitWithAck('still-there');
      return told.join('');
    },
  };
}

test('what is on air is told to the copies that nobody sees, and what only a browser shows not to a scene of OBS', async () => {
  const [onAir, fading, offAir] = [
    await open('OBS', true),
    await open('OBS', true),
    await open('OBS', false),
  ];
  const [tab, tabBehind, preview] = [await open('', true), await open('', false), await open('', true)];
  // No page joins an overlay here, so the mark of a preview is set directly on the server's
  // socket.
  io.sockets.sockets.get(preview.page.id!)!.data.xemTruoc = true;
  // Waiting after each effect fixes their order as p, t, o, which is why the hidden tab reads
  // 'to'. The preview's p reaches nobody, and the hidden OBS source gets o but not the tab's t.
  for (const [id, { page }] of Object.entries({ p: preview, t: tab, o: onAir })) {
    page.emit('effect-begun', { id });
    await page.emitWithAck('still-there');
  }
  const told = () => Promise.all([onAir, fading, offAir, tab, tabBehind].map(page => page.told()));
  assert.deepEqual(await told(), ['', '', 'o', '', 'to']);
  fading.page.emit('page-shown', { isShown: false });
  offAir.page.emit('effect-begun', { id: 's' }); // its scene comes, and the first frame before that word
  await offAir.told();
  assert.deepEqual((await told())[1], 'os');
});
