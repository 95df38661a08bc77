// npm run soak -- [minutes]: a busy show with faults thrown in. At the end everything sent must have been counted
// and played once, nothing may still wait or show, and the server must not have grown.
import { setTimeout as sleep } from 'node:timers/promises';
import type { DonateState } from '../../app/types/donations.ts';
import type { TempleAdminState } from '../../app/types/temple.ts';
import { graphicsMegabytes } from '../../tests/support/graphics-memory.ts';
import { until } from '../../tests/support/until.ts';
import { Audience } from './audience.ts';
import { FAULTS, type Fault } from './faults.ts';
import { featureChecks } from './features.ts';
import { type Check, GiftBook } from './gift-book.ts';
import { Stage } from './stage.ts';

const PAUSE_MS = 4000;
const LOOK_MS = 1000;
const HEALTH_LOOKS = 10;
const QUIET_LIMIT_MS = 180_000;
/** Memory is compared within the last run of the server, once every kind of fault has passed. */
const FIRST: Fault[] = ['socket dropped', 'server killed', 'Chrome killed', 'server restarted'];
const THEN: Fault[] = [
  'socket dropped',
  'overlay reloaded in mid-clip',
  'line stalled',
  'proxy answers for the cloud',
  'settings imported',
  'OBS gone and back',
  'clock set wrong and right',
  'cloud gone and back',
  'line away for 90 s',
  'cloud slow, its answers crossing',
  'Chrome killed',
];

const minutes = Number(process.argv[2] ?? 10);
const end = Date.now() + minutes * 60_000;
const thrown = new Map<Fault, number>();

async function throwFaults(faults: Fault[]): Promise<void> {
  for (const name of faults) {
    await sleep(PAUSE_MS + Math.random() * PAUSE_MS);
    const start = Date.now();
    await FAULTS[name](stage, audience);
    thrown.set(name, (thrown.get(name) ?? 0) + 1);
    console.log(
      `${new Date().toLocaleTimeString('en-GB')}  ${name}, whole again after ${Date.now() - start} ms`,
    );
  }
}

/** Everything has played and the pictures are empty. */
async function isQuiet(): Promise<boolean> {
  await sleep(LOOK_MS);
  const { busyEvents, sounds } = await stage.server.ask('health');
  const { hangDoi } = await stage.call<TempleAdminState>('GET /api/chua');
  const { active, pendingAcks } = await stage.call<DonateState>('GET /api/donate');
  const unplayed = stage.cloud.donations
    .of()
    .book.entries.filter(({ status }) => status === 'waiting').length;
  return (
    busyEvents + sounds + hangDoi + pendingAcks + unplayed === 0 &&
    !active &&
    (await stage.effectsOnAir()).length === 0
  );
}

/** Requests, and pages that load anew, come and go: a leak raises even the least of a late look above the most of an early one. */
async function health() {
  const look = async () => ({
    ...(await stage.server.ask('health')),
    graphicsMegabytes: await graphicsMegabytes(stage.browser),
  });
  const looks = [await look()];
  while (looks.length <= HEALTH_LOOKS) {
    await sleep(LOOK_MS);
    looks.push(await look());
  }
  const rangeOf = (name: 'listeners' | 'openThings' | 'graphicsMegabytes') => {
    const counts = looks.map(look => look[name]);
    return { least: Math.min(...counts), most: Math.max(...counts) };
  };
  const { heapMegabytes } = looks[0]!;
  return {
    heapMegabytes,
    listeners: rangeOf('listeners'),
    openThings: rangeOf('openThings'),
    graphicsMegabytes: rangeOf('graphicsMegabytes'),
  };
}

const stage = await Stage.open();
const book = new GiftBook();
const audience = new Audience(stage, book);
stage.channel.on('playback-activity', clip => book.clipBegan(clip));
await stage.connect();
const show = audience.stay();

await throwFaults([...FIRST, ...THEN]);
const early = await health();
while (Date.now() < end) await throwFaults(THEN);
const late = await health();
audience.leave();
await show;
// The wheel is minutes behind so many dear gifts; a streamer ends its queue by hand.
await stage.call('POST /api/vong-quay/ket-thuc');
const wentQuiet = await until(isQuiet, QUIET_LIMIT_MS).catch(() => false);
const leftOnAir = await stage.effectsOnAir();
const balance = book.balance(`${stage.server.root}/data/app.db`);
const features = await featureChecks(stage, audience, balance.each);
await stage.close();

// Without the cloud there is no voice, and the browser logs the server's honest answer.
const pageFaults = stage.pageFaults.filter(fault => !/status of 502 .*\/tieng/.test(fault));

const checks: Check[] = [
  ['gifts sent, of these surely received', `${balance.gifts}, ${balance.sure}`, balance.sure > 0],
  ['counted', String(balance.counted), balance.counted >= balance.sure],
  ['clips due, played', `${balance.clips}, ${balance.played}`, balance.played > 0],
  ['gifts lost or doubled', String(balance.faults.length), balance.faults.length === 0],
  book.milestoneCheck(),
  ...features,
  ['queues and pictures empty at the end', wentQuiet ? 'yes' : `no ${leftOnAir}`, wentQuiet],
  ['errors and missing files of pages', String(pageFaults.length), pageFaults.length === 0],
  [
    'heap early → late',
    `${early.heapMegabytes.toFixed(1)} → ${late.heapMegabytes.toFixed(1)} MB`,
    late.heapMegabytes < early.heapMegabytes * 1.1,
  ],
  [
    'listeners, most early → least late',
    `${early.listeners.most} → ${late.listeners.least}`,
    late.listeners.least <= early.listeners.most,
  ],
  [
    'open handles, least early → least late',
    `${early.openThings.least} → ${late.openThings.least}`,
    late.openThings.least <= early.openThings.least + 5,
  ],
  [
    'OBS’s graphics process, most early → least late',
    `${early.graphicsMegabytes.most.toFixed()} → ${late.graphicsMegabytes.least.toFixed()} MB`,
    late.graphicsMegabytes.least < early.graphicsMegabytes.most * 1.1,
  ],
];
console.log(`\n${minutes} minutes; ${[...thrown].map(([name, times]) => `${times} × ${name}`).join(', ')}\n`);
for (const [what, found, isGood] of checks)
  console.log(`${isGood ? 'ok  ' : 'BAD '} ${what.padEnd(48)} ${found}`);
for (const fault of [...balance.faults, ...new Set(pageFaults)]) console.log(`  ${fault}`);
process.exit(checks.every(([, , isGood]) => isGood) ? 0 : 1);
