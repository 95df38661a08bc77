// A page in the browser that OBS has, and what the browser knows of its costs.
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Browser, CDPSession, Page } from 'playwright-core';
import { SAMPLE_AVATAR } from '../../app/common/room-entry/artwork.ts';
import { launchObsBrowser } from '../../tests/support/browser.ts';
import { OBS_VIEWPORT } from '../../tests/support/every-feature.ts';

const LONGEST_LOAD_MS = 120_000;

/** Stands for every photo and gift picture, so that nothing is asked of the outside. */
export const PICTURE = readFileSync(
  resolve(import.meta.dirname, `../../app/public${SAMPLE_AVATAR}`),
  'base64',
);

/** An error that a page has not caught spoils the figure. */
export async function inObsBrowser<Result>(work: (browser: Browser) => Promise<Result>): Promise<Result> {
  const errors: Error[] = [];
  const browser = await launchObsBrowser(errors);
  const result = await work(browser).finally(() => browser.close());
  if (errors.length > 0) throw new AggregateError(errors, 'A page has failed');
  return result;
}

/** Not by Playwright's routes, which would switch the browser's cache off. */
async function answerForOutside(devTools: CDPSession): Promise<void> {
  const responseHeaders = [
    { name: 'content-type', value: 'image/png' },
    { name: 'access-control-allow-origin', value: '*' },
  ];
  devTools.on('Fetch.requestPaused', ({ requestId }) => {
    const answer = { requestId, responseCode: 200, responseHeaders, body: PICTURE };
    devTools.send('Fetch.fulfillRequest', answer).catch(() => {}); // the page no longer wants it
  });
  await devTools.send('Fetch.enable', {
    patterns: [{ urlPattern: 'https://*' }, { urlPattern: '*/anh-ngoai*' }],
  });
}

export class ObsSource {
  readonly page: Page;
  readonly devTools: CDPSession;

  private constructor(page: Page, devTools: CDPSession) {
    this.page = page;
    this.devTools = devTools;
  }

  /** `script` runs before the page's own. */
  static async open(browser: Browser, url: string, script = '', viewport = OBS_VIEWPORT): Promise<ObsSource> {
    const page = await browser.newPage({ viewport, serviceWorkers: 'block' });
    const devTools = await page.context().newCDPSession(page);
    await answerForOutside(devTools);
    await page.addInitScript(script);
    await page.goto(url, { timeout: LONGEST_LOAD_MS });
    // The thread's own time: waiting for a processor on a busy machine does not count.
    await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
    return new ObsSource(page, devTools);
  }

  /** What the main thread has worked so far, and how much of that in scripts. */
  async workedMs(): Promise<{ all: number; script: number }> {
    const { metrics } = await this.devTools.send('Performance.getMetrics');
    const ms = (wanted: string) => 1000 * (metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN);
    return { all: ms('TaskDuration'), script: ms('ScriptDuration') };
  }

  /** After forced collections. Nodes that have left the document count while something holds them. */
  async size(): Promise<{ megabytes: number; nodes: number }> {
    for (let pass = 0; pass < 3; pass++) await this.devTools.send('HeapProfiler.collectGarbage');
    const { usedSize } = await this.devTools.send('Runtime.getHeapUsage');
    const { nodes } = await this.devTools.send('Memory.getDOMCounters');
    return { megabytes: usedSize / 1e6, nodes };
  }
}
