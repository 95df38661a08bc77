// Attaching to a Chrome that runs as an ordinary process. The attachment is always dropped, never the Chrome.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, BrowserContext } from 'playwright-core';
import { inTime } from '../core/in-time.ts';
import { chromeLauncher, DEFAULT_PORT } from './chrome-launcher.ts';
import { namesPrivateProfile } from './chrome-profile.ts';
import { connectToOwnTabs } from './own-tabs.ts';

const ATTACH_LIMIT_MS = 15_000;
const WORK_LIMIT_MS = 60_000;
const GONE_CHECK_MS = 50;
const GONE_LIMIT_MS = 5000;

/** The browser's own settings stay as they are: it may be the user's everyday Chrome. */
export async function attach(endpoint: string): Promise<{ browser: Browser; context: BrowserContext }> {
  // Loaded only now, since it takes as long and as much memory as all the rest of the server.
  const { chromium } = await import('playwright-core');
  const line = await connectToOwnTabs(endpoint, ATTACH_LIMIT_MS);
  const browser = await chromium
    .connectOverCDP(line, { noDefaults: true, timeout: ATTACH_LIMIT_MS })
    .catch(error => {
      line.close();
      throw error;
    });
  const context = browser.contexts()[0];
  if (context) return { browser, context };
  await browser.close();
  throw new Error('Chrome has no open profile');
}

type Work<Result> = (context: BrowserContext, browser: Browser) => Promise<Result>;

/** Works in a Chrome that has just answered, and waits for one that has become too busy since. */
export async function inSureChrome<Result>(work: Work<Result>): Promise<Result> {
  const { browser, context } = await attach(`http://127.0.0.1:${DEFAULT_PORT}`);
  return inTime(WORK_LIMIT_MS, work(context, browser)).finally(() => browser.close().catch(() => {}));
}

/** Works in the running Chrome; null when there is none, or when anything on the way fails. */
export async function trongChrome<Result>(work: Work<Result>): Promise<Result | null> {
  if (!(await chromeLauncher.answers())) return null;
  return inSureChrome(work).catch(() => null);
}

/** The debug port may be that of the user's everyday Chrome, whose logins are none of our business. */
export async function runsPrivateProfile(browser: Browser): Promise<boolean> {
  if (chromeLauncher.owns) return true;
  const session = await browser.newBrowserCDPSession();
  const { commandLine } = await session.send('SystemInfo.getInfo');
  return namesPrivateProfile(commandLine);
}

/** Ends the browser and resolves once its process has let go of the profile. */
async function endWhole(browser: Browser): Promise<void> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  const pid = processInfo.find(({ type }) => type === 'browser')?.id;
  await session.send('Browser.close');
  const end = performance.now() + GONE_LIMIT_MS;
  while (pid && runs(pid) && performance.now() < end) await sleep(GONE_CHECK_MS);
}

function runs(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

/**
 * What a killed server left running, out of sight: this one could neither show it for a login nor stop it. Who
 * connects meanwhile gets the next Chrome, not this one.
 */
export function endStrandedChrome(): Promise<unknown> {
  const ended = trongChrome(async (_context, browser) => {
    if (!chromeLauncher.owns && (await runsPrivateProfile(browser))) await endWhole(browser);
  });
  chromeLauncher.waitFor(ended);
  return ended;
}
