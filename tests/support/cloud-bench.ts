// The real cloud client in front of the stand-in cloud. Import "data-folder.ts" before it.
import type { TestContext } from 'node:test';
import { Cloud } from '../../app/server/cloud/client.ts';
import { settings } from '../../app/server/store/settings.ts';
import { PASSWORD, STREAMER } from '../stand-ins/cloud/accounts.ts';
import { FakeCloud } from '../stand-ins/cloud/index.ts';
import { FakeClock } from './fake-clock.ts';

/** Signed in as the streamer, unless another account or none (null) is named. Ends with the test. */
export async function openCloud(t: TestContext, username: string | null = STREAMER, clock = new FakeClock()) {
  const service = await FakeCloud.start();
  t.after(() => service.stop());
  const cloud = new Cloud({ settings, clock, url: service.url });
  await cloud.logout();
  if (username) await cloud.login(username, PASSWORD);
  service.requests.length = 0;
  return { service, cloud, clock };
}
