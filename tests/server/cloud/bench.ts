// The cloud routes over the real database, in front of the stand-in cloud. Each test begins with an empty library.
import '../../support/data-folder.ts';
import { readdirSync, rmSync } from 'node:fs';
import type { TestContext } from 'node:test';
import { PartnerCai, TEP } from '../../../app/server/cloud/partner-cai.ts';
import { GhiNhoDangNhap } from '../../../app/server/cloud/remembered-login.ts';
import type { EventChannel } from '../../../app/server/core/event-channel.ts';
import { ensureDir, UPLOADS_DIR } from '../../../app/server/core/paths.ts';
import { createCloudRouter } from '../../../app/server/routes/cloud/index.ts';
import { settings, videos } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';
import { openCloud } from '../../support/cloud-bench.ts';

/**
 * openRoutes deletes the folder and readdirSync throws on a missing one, so it is created first.
 */
export const uploads = (): string[] => readdirSync(ensureDir(UPLOADS_DIR));

/**
 * The database and the files outlive a test, so videos, uploads, ticket and remembered login are
 * cleared before the cloud is opened. The name goes on unchanged: null means signed out, and
 * leaving it out takes the default account.
 */
export async function openRoutes(t: TestContext, username?: string | null) {
  for (const { id } of videos.list()) videos.delete(id);
  for (const path of [UPLOADS_DIR, TEP]) rmSync(path, { recursive: true, force: true });
  new GhiNhoDangNhap(settings).quenHet();
  const { service, cloud, clock } = await openCloud(t, username);
  const partnerCai = new PartnerCai({ cloud, clock });
  const events: unknown[] = [];
  // Keeps the payload and drops the event name. push returns the new length, so emit answers true.
  const io = { emit: (_name: string, payload: unknown) => events.push(payload) > 0 } as Pick<
    EventChannel,
    'emit'
  >;
  const vaoPhong = {
    config: { kho: [900] },
    // Replaces the whole config, so tests must read vaoPhong.config afresh after a download.
    setConfig(patch: { kho: number[] }) {
      this.config = patch;
    },
  };
  const { call } = await openApi({ '/': createCloudRouter(io, { cloud, partnerCai, vaoPhong }) });
  return { service, cloud, clock, partnerCai, events, vaoPhong, call };
}
