import { type Browser, chromium, type Locator, type Page } from 'playwright-core';
import { findObsBrowser } from '../../scripts/obs-browser.ts';
import { findBrowser } from '../../scripts/programs.ts';

async function launch(executablePath: string, errors: Error[], args: string[] = []): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath,
    // As in OBS: clips with sound start by themselves.
    args: ['--autoplay-policy=no-user-gesture-required', ...args],
  });
  browser.on('context', context => context.on('weberror', thrown => errors.push(thrown.error())));
  return browser;
}

/** The browser for pages of the app. What a page throws and nobody catches goes into `errors`. */
export const launchBrowser = (errors: Error[] = []): Promise<Browser> => launch(findBrowser() ?? '', errors);

/** The same for what OBS loads: the old Chromium that OBS has, where this system can have it. */
export const launchObsBrowser = (errors: Error[] = [], args?: string[]): Promise<Browser> =>
  launch(findObsBrowser() ?? findBrowser() ?? '', errors, args);

/** Clicks twice in one place, as fast as a user does, with time between for what the first click begins. */
export async function clickTwice(target: Locator, between: () => Promise<unknown>): Promise<void> {
  await target.hover();
  const { mouse } = target.page();
  for (const clickCount of [1, 2]) {
    await mouse.down({ clickCount });
    await mouse.up({ clickCount });
    if (clickCount === 1) await between();
  }
}

/** A notice in the corner of a page. */
export const toast = (page: Page, text: string): Locator => page.locator('#kho-thong-bao').getByText(text);
