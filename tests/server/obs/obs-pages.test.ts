/*
 * Checks which browser sources lamMoiTrangChet loads anew. FakeObs supplies the list of sources,
 * while socket clients with forged headers play the pages that are open on a real local server.
 * The sources and pages are set up first, then the link to OBS is opened, and the returned names
 * are compared in order. A source is left alone when enough pages are connected for its address.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer } from 'node:http';
import { networkInterfaces } from 'node:os';
import { after, test } from 'node:test';
import { io as connect } from 'socket.io-client';
import { THE_KET_NOI_PHU } from '../../../app/common/obs-pages.ts';
import { createEventChannel } from '../../../app/server/core/event-channel.ts';
import * as obs from '../../../app/server/obs/index.ts';
import { lamMoiTrangChet } from '../../../app/server/obs/obs-pages.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { listen } from '../../support/ports.ts';
import { until } from '../../support/until.ts';

const server = createServer();
const io = createEventChannel(server);
const port = await listen(server);
const fake = await FakeObs.start();
after(async () => {
  obs.ngat();
  await io.close();
  await fake.stop();
});

/**
 * Ends in an OBS token, which the ordinary browser further down lacks; a page open there must not
 * count for a source.
 */
const OBS = 'Mozilla/5.0 Chrome/103.0.5060.134 Safari/537.36 OBS/29.0.2';

/** A page as the server sees it: by the headers of its first request. */
async function openPage(path: string, userAgent = OBS, auth = {}): Promise<void> {
  const headers = { referer: `http://localhost:${port}${path}`, 'user-agent': userAgent };
  // forceNew gives every page a connection of its own, with its own referer.
  const page = connect(`http://127.0.0.1:${port}`, { extraHeaders: headers, auth, forceNew: true });
  after(() => page.close());
  await new Promise<void>(resolve => page.on('connect', resolve));
}

test('only sources of this app that no page connected back from are loaded anew', async () => {
  const addresses = Object.values(networkInterfaces()).flatMap(list => list ?? []);
  const inNetwork = addresses.find(({ family, internal }) => family === 'IPv4' && !internal);
  // The machine's network address has to be recognised as this app as well. Without an external
  // IPv4 address the loopback one takes its place.
  const lanAddress = inNetwork?.address ?? '127.0.0.1';
  // The names tell the expected outcome. Different spellings, such as /overlay.live and /overlay/,
  // stand for one page and are counted together.
  const sources: Record<string, string> = {
    alive: `http://localhost:${port}/morvantine/hieuung1.live`,
    dead: `http://${lanAddress}:${port}/morvantine/hieuung2.live?a=1`,
    'one of two, on air': `http://localhost:${port}/overlay.live`,
    'two of two, on air': `http://localhost:${port}/overlay/`,
    'dead, before its waiting clips': `http://localhost:${port}/morvantine/hieuung3.live`,
    'one board': `http://localhost:${port}/likeboard/index.html`,
    'the other board': `http://localhost:${port}/likeboard/`,
    'another tool': 'http://localhost:1/morvantine/hieuung2.live',
    'another site': `http://example.com:${port}/overlay`,
    'a setup page': `http://localhost:${port}/admin/`,
    'no address': '',
  };
  for (const [name, url] of Object.entries(sources)) fake.inputs.set(name, { url });
  // Two sources share one address, and both shut down while not visible. Only the one in the scene
  // on air needs a page, so a single connection is enough for both.
  for (const [name, shutdown] of Object.entries({ shown: true, hidden: true })) {
    const url = `http://localhost:${port}/morvantine/lopphu.live`;
    fake.inputs.set(name, { url, shutdown });
    fake.scenes
      .get(name === 'shown' ? 'Chính' : 'Game')
      ?.push({ sceneItemId: 99, sourceName: name, enabled: true });
  }
  await openPage('/morvantine/lopphu');
  // OBS shows a local file here, so the address left in the settings means nothing.
  fake.inputs.set('a file', { url: sources['dead'], is_local_file: true });

  await openPage('/morvantine/hieuung1');
  await openPage('/morvantine/hieuung2.live', 'Mozilla/5.0 Chrome/140 Safari/537.36');
  await openPage('/overlay');
  await openPage('/likeboard.live');
  // An extra connection of a page already counted. The two boards therefore have one page between
  // them, and since nobody can tell whose it is, both are reloaded.
  await openPage('/likeboard.live', OBS, { [THE_KET_NOI_PHU]: true });

  obs.luuCauHinh({ url: fake.url, bat: true });
  await until(() => obs.doc().noi);
  // One page is connected for the two overlay sources, but it is on air, so neither is touched.
  // The hieuung3 path is on air too, yet has no page to disturb and is reloaded.
  const onAir = ['/overlay', '/morvantine/hieuung3'];
  const reload = () => lamMoiTrangChet({ io, obs, port, kenhDangBan: path => onAir.includes(path) });
  const dead = ['dead', 'dead, before its waiting clips', 'one board', 'the other board'];
  assert.deepEqual(await reload(), dead);

  // A refused source list must reach the caller as an error and not pass for "no dead pages".
  fake.refused.GetInputList = 'Unknown request';
  await assert.rejects(reload, /Unknown request/);
});
