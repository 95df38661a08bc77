/*
 * Runs the store and the parts built on it against a database file that may not grow. Each test
 * caps the file with fillDisk, makes changes, checks what is answered from memory or refused, then
 * lifts the cap and looks at what has been stored. All tests share one db, so rows and settings
 * from one are still there in the next, and the order of the tests matters.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { join } from 'node:path';
import { type TestContext, test } from 'node:test';
import { Router } from 'express';
import { UNSTORED_MARK } from '../../../app/common/unstored-mark.ts';
import { PartnerCai } from '../../../app/server/cloud/partner-cai.ts';
import { markUnstored } from '../../../app/server/core/full-disk.ts';
import { Donate } from '../../../app/server/donations/donate.ts';
import { SoXu } from '../../../app/server/gifts/coin-ledger.ts';
import { accountRoutes } from '../../../app/server/routes/cloud/account.ts';
import { createDonateRouter } from '../../../app/server/routes/donate.ts';
import {
  db,
  gifts,
  memoryTables,
  overlayChannels,
  settings,
  sounds,
  triggerRules,
} from '../../../app/server/store/index.ts';
import { migrate } from '../../../app/server/store/migrations.ts';
import { openDatabase } from '../../../app/server/store/open-database.ts';
import { openApi } from '../../support/api-bench.ts';
import { openCloud } from '../../support/cloud-bench.ts';
import { dataRoot } from '../../support/data-folder.ts';

/**
 * At SQLite's default page size of 4096 bytes this text takes about five pages. A short row could
 * still slip into the free room of a page that the file already has.
 */
const LONG_TEXT = 'x'.repeat(20_000);

/** Not a page more than the file has now; gives the way to free the disk. */
function fillDisk(t: TestContext): () => void {
  t.mock.method(console, 'error', () => {});
  t.mock.method(console, 'log', () => {});
  // SQLite does not cut a file below its present size: a limit of 1 becomes the current page
  // count, so reads and writes within existing pages go on.
  db.pragma('max_page_count = 1');
  const free = () => {
    db.pragma('max_page_count = 1000000');
    // Raising the limit stores nothing by itself; this call moves what was held in memory into the
    // file.
    memoryTables.store();
  };
  // The database is shared, so the cap has to go even when an assertion fails before the test
  // calls free itself.
  t.after(free);
  return free;
}

test('with a full disk settings and coins go on in memory, and are stored when there is room again', t => {
  const ledger = new SoXu({ db });
  ledger.cong({ userId: '1', xu: 1 });
  const freeDisk = fillDisk(t);
  for (let userId = 1; userId <= 300; userId++) ledger.cong({ userId: String(userId), ten: 'Na Na', xu: 5 });
  settings.set('tiktok_username', 'na');
  settings.set('long', LONG_TEXT);
  // An attempt to store while there is still no room must leave the values in memory, so isInUse
  // stays true.
  memoryTables.store();
  assert.equal(memoryTables.isInUse, true);
  // Viewer 1 had 1 coin in the file and got 5 more with the disk full: the total of 6 joins both.
  assert.deepEqual([settings.get('tiktok_username'), ledger.tong({ userId: '1' })], ['na', 6]);
  assert.deepEqual([ledger.hang({ userId: '1' }), ledger.hang({ userId: '2' })], [1, 2]);

  freeDisk();
  assert.equal(memoryTables.isInUse, false);
  // A second connection reads the file itself, so a value that was held only in memory would be
  // missing here.
  const file = openDatabase(join(dataRoot, 'data/app.db'));
  const coins = file.prepare<{ sum: number }>('SELECT SUM(xu) AS sum FROM xu_nguoi_xem').get()?.sum;
  const long = file.prepare<{ value: string }>("SELECT value FROM settings WHERE key = 'long'").get()?.value;
  file.close();
  // One early coin and 300 gifts of 5 make 1501 coins, and the sum over the whole table is twice
  // what was given.
  assert.deepEqual([coins, long], [2 * 1501, LONG_TEXT]);
});

test('with a full disk a gift that was never seen before has a price, which is stored later', t => {
  const freeDisk = fillDisk(t);
  const price = () => gifts.get('new')?.diamond_count;
  assert.equal(price(), undefined);
  gifts.themNeuThieu({ id: 'new', name: 'New', diamond_count: 99, image_url: LONG_TEXT });
  assert.equal(price(), 99);
  freeDisk();
  assert.deepEqual([memoryTables.isInUse, price()], [false, 99]);
});

test('the answer to a change tells that a full disk has not kept it, or has refused it', async t => {
  // The value is 40,000 characters because the first test has already stored 20,000 under the same
  // key, whose pages a value of equal length could use again.
  const router = Router()
    .use(markUnstored(() => memoryTables.isInUse))
    .post('/setting', (_req, res) => res.json(settings.set('long', LONG_TEXT.repeat(2))))
    .post('/sound', (_req, res) => res.json(sounds.create({ filename: 'a.mp3', original_name: LONG_TEXT })));
  const { url } = await openApi({ '/api': router });
  const send = async (what: string) => {
    const { status, headers } = await fetch(`${url}/api/${what}`, { method: 'POST' });
    return [status, headers.has(UNSTORED_MARK)];
  };
  const freeDisk = fillDisk(t);
  // The setting is sent first, so memory is already in use when the sound is refused; a 507 still
  // carries no mark, since nothing of that change was kept anywhere.
  assert.deepEqual(
    [await send('setting'), await send('sound')],
    [
      [200, true],
      [507, false],
    ],
  );
  freeDisk();
  assert.deepEqual(
    [await send('setting'), await send('sound')],
    [
      [200, false],
      [200, false],
    ],
  );
});

test('a sign-out and a changed donation switch hold with a full disk, and are stored later', async t => {
  const { cloud, clock } = await openCloud(t);
  // Each call builds a new Donate on the same settings, so what a later one reports must have come
  // from there and not from the fields of the one behind the router.
  const open = () => new Donate({ settings, cloud, clock, timers: false });
  const { call } = await openApi({
    '/donate': createDonateRouter(open()),
    '/cloud': accountRoutes(cloud, new PartnerCai({ cloud, clock })),
  });
  const freeDisk = fillDisk(t);
  // Longer again than the 40,000 characters left by the test before, so that it needs pages the
  // file does not have. The same goes for the 80,000 further down.
  settings.set('long', LONG_TEXT.repeat(3));
  const { status, data } = await call('POST /donate/controls', { enabled: true, card: { scale: 1.5 } });
  assert.deepEqual([status, data.enabled, data.error], [200, true, '']);
  freeDisk();
  assert.deepEqual([open().enabled, open().state().card.scale], [true, 1.5]);

  fillDisk(t);
  settings.set('long', LONG_TEXT.repeat(4));
  assert.equal((await call('POST /cloud/logout', {})).data.status.loggedIn, false);
});

test('the app starts with a full disk, also when rules have no overlay of their own yet', t => {
  // A row grows by the id that it is given, and full pages have no room for that.
  db.exec("UPDATE overlay_channels SET id = id + 1000000000 WHERE kind = 'effect'");
  // In a SQLite record NULL takes no bytes of content and an id above a billion takes four, so
  // giving 300 rules their overlay adds some 1200 bytes to packed pages.
  for (let count = 0; count < 300; count++)
    triggerRules.create({ event_type: 'gift', hanh_dong: 'video', video_id: null, channel_id: null });
  new SoXu({ db }).cong({ userId: 'early', xu: 3 });
  // VACUUM rewrites the file with its pages packed and none free, and the dropped index gives
  // migrate something more to build.
  db.exec('DROP INDEX xu_nguoi_xem_at_id; VACUUM'); // as an earlier version left it
  const freeDisk = fillDisk(t);
  migrate(db);
  assert.equal(new SoXu({ db }).tong({ userId: 'early' }), 3);
  freeDisk();
  // The first run only had to get through without an error; this one, with room again, must leave
  // all rules on the default overlay.
  migrate(db);
  const { id } = overlayChannels.getDefault()!;
  assert.deepEqual([...new Set(triggerRules.list().map(rule => rule.channel_id))], [id]);
});
