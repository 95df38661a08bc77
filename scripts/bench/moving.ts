// Frames and processor time of the moving scenes, beside those of a clip that fills the picture, in a fresh room and
// at the end of a long evening.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { OBS_PAGES } from '../../tests/support/every-feature.ts';
import { until } from '../../tests/support/until.ts';
import { clock } from './child.ts';
import { playEvening } from './evening.ts';
import { inObsBrowser, ObsSource } from './obs-source.ts';
import { CLIP, SCENES, type Scene } from './scenes.ts';
import { openStudio, type Studio } from './studio.ts';
import { rowPrinter } from './table.ts';

/** Of a scene that is over sooner, what follows it counts as well. */
const MEASURED_MS = 6000;
/** Two rounds of what a page that runs for hours does every ten seconds. */
const MEASURED_LONG_MS = 20_000;
/** A page has loaded its pictures and shown its first state by then. */
const SETTLE_MS = 4000;
/** And the last bead of its jar lies still; a full one takes longer. */
const REST_MS = { fresh: 12_000, late: 30_000 };
const APART_MS = 200;

interface Motion {
  framesPerSecond: number;
  /** Of one processor, by all of the browser's processes. */
  processors: number;
  /** Of the time passed. */
  mainThread: number;
}

const countFrames = (measuredMs: number) => `new Promise(counted => {
  let frames = -1;
  let start;
  requestAnimationFrame(function frame(now) {
    start ??= now;
    frames++;
    if (now - start < ${measuredMs}) requestAnimationFrame(frame);
    else counted((1000 * frames) / (now - start));
  });
})`;

async function processorSeconds(browser: Browser): Promise<number> {
  const devTools = await browser.newBrowserCDPSession();
  const { processInfo } = await devTools.send('SystemInfo.getProcessInfo');
  await devTools.detach();
  return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0);
}

/** Goes on until the page has counted its frames. */
async function keepUp({ meanwhile }: Scene, studio: Studio, counted: Promise<unknown>): Promise<void> {
  let isOver = false;
  void counted.finally(() => (isOver = true));
  for (let number = 10; meanwhile && !isOver; number++) {
    await meanwhile(studio, number);
    await sleep(APART_MS);
  }
}

async function measure(browser: Browser, source: ObsSource, scene: Scene, studio: Studio): Promise<Motion> {
  const [worked, processors, start] = [await source.workedMs(), await processorSeconds(browser), clock()];
  const measuredMs = scene.runsForHours ? MEASURED_LONG_MS : MEASURED_MS;
  const counted = source.page.evaluate<number>(countFrames(measuredMs));
  await keepUp(scene, studio, counted);
  const framesPerSecond = await counted;
  const passedMs = clock() - start;
  return {
    framesPerSecond,
    processors: (1000 * ((await processorSeconds(browser)) - processors)) / passedMs,
    mainThread: ((await source.workedMs()).all - worked.all) / passedMs,
  };
}

type Room = 'fresh' | 'late';

const motionOf = (scene: Scene, room: Room): Promise<Motion> =>
  inObsBrowser(async browser => {
    const studio = await openStudio(scene.features ?? 'on');
    try {
      await studio.server.ask('pretendLive');
      if (room === 'late') await playEvening(studio);
      await scene.prepare?.(studio);
      const source = await ObsSource.open(browser, studio.server.url + OBS_PAGES[scene.page]);
      await until(() => studio.server.ask('hasPage'));
      const hasFullJar = room === 'late' && scene.page === 'screen';
      await sleep(scene.runsForHours || hasFullJar ? REST_MS[room] : SETTLE_MS);
      await scene.start?.(studio);
      await source.page.waitForFunction(
        `document.querySelector(${JSON.stringify(scene.onAir ?? 'body')}) !== null`,
      );
      return await measure(browser, source, scene, studio);
    } finally {
      await studio.close();
    }
  });

/** What a scene that runs for hours may cost. */
const LONG = { timesClip: 2.5, mainThread: 1 / 3 };
const SLOWEST = 1 / 2;

function isLightEnough({ runsForHours }: Scene, motion: Motion, clip: Motion): boolean {
  if (motion.framesPerSecond < SLOWEST * clip.framesPerSecond) return false;
  if (!runsForHours) return true;
  return motion.processors < LONG.timesClip * clip.processors && motion.mainThread < LONG.mainThread;
}

/** What a scene may lose in an evening, and what standing still may then cost more. */
const EVENING = { frames: 0.9, cost: 1.1 };

const isAsGood = ({ runsForHours }: Scene, late: Motion, fresh: Motion): boolean =>
  late.framesPerSecond >= EVENING.frames * fresh.framesPerSecond &&
  (!runsForHours || late.processors <= EVENING.cost * fresh.processors);

const printRow = rowPrinter([-2, 46, -8, -10, -12, 6, -14, -10, -12, 6]);

/** Every scene whose name has one of the words in it. */
export async function printMotions(figure: number, words: string[]): Promise<void> {
  const clip = await motionOf(CLIP, 'fresh');
  const cellsOf = ({ framesPerSecond, processors, mainThread }: Motion) => [
    framesPerSecond.toFixed(0),
    (processors / clip.processors).toFixed(2),
    `${(100 * mainThread).toFixed(0)} %`,
  ];
  const units = ['× the clip', 'main thread', ''];
  printRow(String(figure), 'moving scenes of the OBS pages', 'frames/s', ...units, 'late frames/s', ...units);
  printRow('', `  a clip that fills the picture, ${clip.processors.toFixed(2)} processors`, ...cellsOf(clip));
  for (const [name, scene] of Object.entries(SCENES)) {
    if (words.length > 0 && !words.some(word => name.includes(word))) continue;
    const [fresh, late] = [await motionOf(scene, 'fresh'), await motionOf(scene, 'late')];
    const verdict = (isMet: boolean) => (isMet ? 'met' : 'missed');
    printRow(
      '',
      `  ${name}`,
      ...cellsOf(fresh),
      verdict(isLightEnough(scene, fresh, clip)),
      ...cellsOf(late),
      verdict(isAsGood(scene, late, fresh)),
    );
  }
}
