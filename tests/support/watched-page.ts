import type { Browser, Page } from 'playwright-core';
import { standInPictureHosts } from '../stand-ins/picture-hosts.ts';

/** A page as OBS makes it, not opened yet. Each error that it logs and each file that it misses goes into `faults`. */
export async function watchedPage(browser: Browser, faults: string[]): Promise<Page> {
  // Half of a LIVE's picture, since many of these share one machine.
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  page.on('pageerror', error => faults.push(`${page.url()} threw ${error.stack}`));
  page.on('response', reply => reply.status() === 404 && faults.push(`${reply.url()} is missing`));
  page.on('console', line => {
    // The browser itself reports every knock at a server that is being started again.
    const isServerAway = /ERR_CONNECTION_|ERR_EMPTY_RESPONSE|WebSocket connection/.test(line.text());
    if (line.type() === 'error' && !isServerAway)
      faults.push(`${page.url()} logged ${line.text()} ${line.location().url}`);
  });
  await standInPictureHosts(page);
  return page;
}
