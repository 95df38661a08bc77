// The screen overlay in two scenes of OBS.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer } from 'node:http';
import { after, test } from 'node:test';
import express from 'express';
import { createEventChannel, type PageSocket } from '../../../app/server/core/event-channel.ts';
import { pageFolder } from '../../../app/server/core/static.ts';
import { shareSeenEffects } from '../../../app/server/wiring/seen-effects.ts';
import { AS_OBS, openEverydayBrowser, type Tab } from '../../support/everyday-browser.ts';
import { listen } from '../../support/ports.ts';
import { until } from '../../support/until.ts';
import { turnOf } from '../jar/bench.ts';
import { stateOf } from '../layers/layouts.ts';
import { spinOf, stateOf as wheelOf } from '../wheel/spins.ts';

const app = express();
// Each folder is served under its own name, so the pages find their files at these paths.
for (const folder of ['likeboard', 'vong-quay', 'shared']) app.use(`/${folder}`, pageFolder(folder));
const server = createServer(app);
const io = createEventChannel(server);
shareSeenEffects(io);
const url = `http://127.0.0.1:${await listen(server)}`;
after(() => io.close());

/**
 * Compares with true, so a page that has not told its state yet does not count as off air.
 */
const isOffAir = ({ data }: PageSocket) => data.isHidden === true;

/** Whether the wheel has a spin to show, and the stolen coins as far as the turns have told them. */
const STATE = `[
  document.querySelector('#khoi-vongquay.dang-quay') !== null,
  document.getElementById('hu-khien-so').textContent,
].join()`;

test('a scene off air keeps the spins and turns that nobody has seen, and drops those that another one shows', async t => {
  const obs = await openEverydayBrowser(AS_OBS);
  t.after(() => obs.close());
  const scenes = [await obs.open(`${url}/likeboard/`), await obs.open(`${url}/likeboard/`)] as const;
  const reaches = (scene: Tab, state: string) => until(async () => (await scene.evaluate(STATE)) === state);
  for (const scene of scenes) await reaches(scene, 'false,0');
  // A third tab in front puts both scenes in the background.
  await obs.open('about:blank');
  // The size is checked as well, because every() is also true when there are no sockets at all.
  await until(() => io.sockets.sockets.size === 2 && io.sockets.sockets.values().every(isOffAir));

  const layout = stateOf([]);
  for (const id of ['hu', 'tramgap', 'maybay', 'vongquay']) layout.config.khoi[id]!.hien = true;
  io.emit('lop-phu', layout);
  io.emit('vong-quay', wheelOf());
  io.emit('vong-quay-quay', spinOf(1));
  io.emit('hu-tro-choi', turnOf({ xuBiTrom: 8 }));
  // Off air, both scenes hold the spin and leave the count at 0, although the turn has already
  // told of 8 coins.
  for (const scene of scenes) await reaches(scene, 'true,0');
  await scenes[0].show();
  // With the first scene on air, the second drops its waiting spin and goes straight to the final
  // count of 8.
  await reaches(scenes[1], 'false,8');
  // Read at once, without until: the first scene still has its own spin to show, so its count has
  // not moved yet.
  assert.equal(await scenes[0].evaluate(STATE), 'true,0');
});
