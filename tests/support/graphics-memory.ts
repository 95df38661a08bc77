import { execFileSync } from 'node:child_process';
import type { Browser } from 'playwright-core';

/** What the browser's graphics process holds, with the pictures that pages share with it. */
export async function graphicsMegabytes(browser: Browser): Promise<number> {
  const devTools = await browser.newBrowserCDPSession();
  const { processInfo } = await devTools.send('SystemInfo.getProcessInfo');
  await devTools.detach();
  const graphics = processInfo.find(({ type }) => type === 'GPU');
  return Number(execFileSync('ps', ['-o', 'rss=', '-p', String(graphics?.id)])) / 1024;
}
