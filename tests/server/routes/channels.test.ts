/*
 * Sends requests to the channel API and to the two routers that serve overlay pages, and compares
 * status and body. Both tests use the same store and run in order: the first removes the channel
 * it made and leaves the default one, which the second looks up again.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createChannelsRouter } from '../../../app/server/routes/channels.ts';
import { createOverlayRouter, createSlugRouter } from '../../../app/server/routes/overlay-pages.ts';
import { overlayChannels } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';
import { Stage } from '../../support/engine-stage.ts';

const { call } = await openApi({
  '/api/channels': createChannelsRouter(new Stage().engine),
  '/overlay': createOverlayRouter(),
  '/morvantine': createSlugRouter(),
});

test('channels are made, renamed and deleted; the address stays and one of each kind remains', async () => {
  // The store already holds one effect channel, which is why the new one gets the address ending
  // in 2.
  const first = overlayChannels.getDefault()!;
  const made = await call('POST /api/channels', { name: ' Hai ' });
  const { id, slug } = made.data;
  assert.deepEqual([made.status, made.data.name, slug], [201, 'Hai', 'hieuung2']);
  const renamed = await call(`PUT /api/channels/${id}`, { name: 'Ba' });
  // A rename must not touch the slug, or overlay addresses already in use would stop working.
  assert.deepEqual([renamed.data.name, renamed.data.slug], ['Ba', slug]);
  assert.deepEqual((await call('GET /api/channels?kind=effect')).data, [first, renamed.data]);

  // The first request has no body at all, so it also covers a missing name.
  const refusals = {
    'POST /api/channels': 'Thiếu tên overlay',
    'GET /api/channels?kind=x': 'kind không hợp lệ',
  };
  for (const [route, error] of Object.entries(refusals)) {
    assert.deepEqual(await call(route), { status: 400, data: { error } });
  }
  assert.equal((await call('PUT /api/channels/999', { name: 'x' })).status, 404);

  assert.deepEqual((await call(`DELETE /api/channels/${id}`)).data, { ok: true });
  // With the other channel gone this is the last of its kind, so the deletion is refused.
  const last = await call(`DELETE /api/channels/${first.id}`);
  assert.deepEqual(last, { status: 400, data: { error: 'Phải còn ít nhất 1 overlay hiệu ứng' } });
  // Deleting an unknown id counts as done, whereas renaming one above gives 404.
  assert.deepEqual((await call('DELETE /api/channels/999')).data, { ok: true });
});

test('an overlay page carries the id of its channel and nothing from the address', async () => {
  const { id, slug } = overlayChannels.getDefault()!;
  // By slug, without an id and by id: all three must lead to the default channel.
  for (const path of [`/morvantine/${slug}`, '/overlay', `/overlay/${id}`]) {
    const { status, data } = await call(`GET ${path}`);
    assert.equal(status, 200, path);
    assert.ok(data.includes(`CHANNEL_ID = Number('${id}')`));
  }
  // Slugs match by exact case, and an id that is unknown or no number must not fall back to the
  // default page.
  for (const path of [`/morvantine/${slug.toUpperCase()}`, '/overlay/999', '/overlay/abc']) {
    assert.deepEqual(await call(`GET ${path}`), { status: 404, data: 'Không tìm thấy overlay này.' });
  }
});
