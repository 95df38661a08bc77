/*
 * Checks the room-entry routes against a bench engine that records what it plays. Both tests share
 * that record, so the first has to leave it empty.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createVaoPhongRouter } from '../../../app/server/routes/room-entry.ts';
import { openApi } from '../../support/api-bench.ts';
import { roomEntry } from '../room-entry/bench.ts';

const { engine, played } = roomEntry();
const api = await openApi({ '/api/vao-phong': createVaoPhongRouter(engine) });

test('a request without a body saves nothing new and tests no rule', async () => {
  const { config } = engine.getState();
  assert.deepEqual(await api.call('POST /api/vao-phong/config'), { status: 200, data: config });
  assert.deepEqual(await api.call('POST /api/vao-phong/thu'), {
    status: 400,
    data: { error: 'Luật không có khung / video để hiện' },
  });
  assert.deepEqual(played, []);
});

test('the reply to a test is what the pages are sent', async () => {
  const { data } = await api.call('POST /api/vao-phong/thu', { id: 'lc3' });
  // The round trip through JSON gives the recorded objects the form a reply has, without undefined
  // fields. Wrapping data in a list also proves that exactly one was played.
  assert.deepEqual([data], JSON.parse(JSON.stringify(played)));
});
