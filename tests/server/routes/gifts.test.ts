/*
 * Stores two gifts and reads the list back over HTTP to see which name leads and which ones are
 * kept as alternatives.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createGiftsRouter } from '../../../app/server/routes/gifts.ts';
import { gifts } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';

const api = await openApi({ '/api/gifts': createGiftsRouter() });

test('gifts are listed under their Vietnamese names and findable by the others', async () => {
  const gift = { diamond_count: 1, image_url: null };
  gifts.upsertMany([
    { ...gift, id: '5655', name: 'Rosa' },
    { ...gift, id: '99999999', name: 'Unheard of' },
  ]);
  const { data } = await api.call('GET /api/gifts');
  const names = (id: string) => {
    const { name, ten_khac } = data.find((row: { id: string }) => row.id === id);
    return [name, ten_khac];
  };
  // The stored name moves to the alternatives, beside one that was not stored here.
  assert.deepEqual(names('5655'), ['Hoa hồng', ['Rosa', 'Rose']]);
  // Not inserted above, so the list holds more than the stored rows.
  assert.deepEqual(names('5269'), ['TikTok', undefined]);
  assert.deepEqual(names('99999999'), ['Unheard of', undefined]);
});
