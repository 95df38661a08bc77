/*
 * Checks for five features that a configuration the database refuses to store does not take effect
 * in memory either. Each feature's router is mounted under a short name, and the same steps run
 * for each: read, fail to save, read again, then save for real. All five write through one
 * database connection, whose write access is switched off and on around the failing request.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { VinhDanh } from '../../../app/server/honour/vinh-danh.ts';
import { LopPhu } from '../../../app/server/layers/lop-phu.ts';
import { LikeLeaderboard } from '../../../app/server/likeboard/like-leaderboard.ts';
import { LiveSession } from '../../../app/server/live/live-session.ts';
import { VaoPhong } from '../../../app/server/room-entry/engine.ts';
import { createVinhDanhRouter } from '../../../app/server/routes/honour.ts';
import { createLopPhuRouter } from '../../../app/server/routes/layers.ts';
import { createLikeboardRouter } from '../../../app/server/routes/likeboard.ts';
import { createVaoPhongRouter } from '../../../app/server/routes/room-entry.ts';
import { createVongQuayRouter } from '../../../app/server/routes/wheel.ts';
import { db } from '../../../app/server/store/db.ts';
import { settings } from '../../../app/server/store/settings.ts';
import { VongQuay } from '../../../app/server/wheel/vong-quay.ts';
import { openApi } from '../../support/api-bench.ts';

test('a configuration that could not be stored is not in force', async t => {
  const live = new LiveSession({ settings });
  const names = { settings, live, tenCuaQua: () => new Set<string>(), chuanTen: String };
  const { call } = await openApi({
    '/wheel': createVongQuayRouter(new VongQuay(names)),
    '/likes': createLikeboardRouter(new LikeLeaderboard({ live })),
    '/entry': createVaoPhongRouter(new VaoPhong({ settings })),
    '/layers': createLopPhuRouter(new LopPhu(names)),
    '/honour': createVinhDanhRouter(new VinhDanh({ settings, live })),
  });
  t.mock.method(console, 'error', () => {});
  // Restores writing even if an assertion fails while the database is read-only.
  t.after(() => db.pragma('query_only = 0'));
  // The keys double as route names. Each change has to differ from the configuration in force, or
  // the final comparison would fail.
  const changes = {
    wheel: { giayKetQua: 29 },
    likes: { goalManual: 500 },
    entry: { bat: false },
    layers: { hu: { tieuDe: 'Hũ của Na' } },
    honour: { the: [] },
  };
  for (const [feature, change] of Object.entries(changes)) {
    const config = async () => (await call(`GET /${feature}`)).data.config;
    const before = await config();
    // SQLite then rejects writes on this connection but still answers reads.
    db.pragma('query_only = 1'); // as with a full disk
    assert.equal((await call(`POST /${feature}/config`, change)).status, 500, feature);
    assert.deepEqual(await config(), before, feature);
    db.pragma('query_only = 0');
    // The same change now goes through, which shows that the 500 came from storing it and not from
    // its content.
    await call(`POST /${feature}/config`, change);
    assert.notDeepEqual(await config(), before, feature);
  }
});
