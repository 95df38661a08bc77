// What the pages in OBS cost while nothing happens, and what a long show leaves behind in them.
import { setTimeout as sleep } from 'node:timers/promises';
import { OBS_PAGES, OBS_VIEWPORT, type ObsPageName } from '../../tests/support/every-feature.ts';
import { clock } from './child.ts';
import type { Lines } from './compare.ts';
import { inObsBrowser } from './obs-source.ts';
import { RacingPage } from './racing-page.ts';

const NAMES = Object.keys(OBS_PAGES) as ObsPageName[];
/** What the server tells with a delay has come by then, and its sounds have ended. */
const SETTLE_MS = 6000;
/** Whole rounds of what pages do every ten seconds. */
const REST_MS = 20_000;
/** What a page keeps does not depend on its pixels, and painting them would take most of the time. */
const SMALL_VIEWPORT = { width: 270, height: 480 };
const UNPAINTED = '*, ::before, ::after { visibility: hidden !important }';
/** By the first, everything that a page shows has come up, and what it keeps is nearly full. */
const LONG_SHOW = { early: 600, late: 2000 };
const RESETS = ['lop-phu/do-hu', 'lop-phu/dat-lai', 'likeboard/reset', 'vinh-danh/dat-lai'];

/** Neither figure depends on the machine's load, so the pages run side by side. */
function ofEveryPage(
  names: string[],
  viewport: typeof OBS_VIEWPORT,
  measure: (page: RacingPage, name: string) => Promise<Lines>,
): Promise<Lines> {
  return inObsBrowser(async browser => {
    const chosen = NAMES.filter(name => names.length === 0 || names.includes(name));
    const lines = chosen.map(async name => {
      const page = await RacingPage.open(browser, name, viewport);
      return measure(page, name).finally(() => page.close());
    });
    return Object.assign({}, ...(await Promise.all(lines)));
  });
}

/** After a few effects, since a loop that never ends begins with one. */
export const atRest = (names: string[]): Promise<Lines> =>
  ofEveryPage(names, OBS_VIEWPORT, async (page, name) => {
    for (const reset of RESETS) await page.studio.call(`POST /api/${reset}`);
    await sleep(SETTLE_MS);
    await page.settle();
    const [before, start] = [await page.source.workedMs(), clock()];
    await sleep(REST_MS);
    const after = await page.source.workedMs();
    return { [name]: { measured: after.all - before.all, base: clock() - start } };
  });

async function sizeAfter(page: RacingPage, effects: number) {
  await page.playUpTo(effects);
  await sleep(SETTLE_MS);
  return page.source.size();
}

export const afterLongShow = (names: string[]): Promise<Lines> =>
  ofEveryPage(names, SMALL_VIEWPORT, async (page, name) => {
    await page.source.page.addStyleTag({ content: UNPAINTED });
    const [early, late] = [await sizeAfter(page, LONG_SHOW.early), await sizeAfter(page, LONG_SHOW.late)];
    return {
      [`${name}, heap`]: { measured: late.megabytes, base: early.megabytes },
      [`${name}, nodes`]: { measured: late.nodes, base: early.nodes, unit: '' },
    };
  });
