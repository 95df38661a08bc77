import { type Browser, chromium, type Locator, type Page } from 'playwright-core';
import { findProgram } from '../../scripts/programs.ts';

/** The browser for pages of the app. What a page throws and nobody catches goes into `errors`. */
export async function launchBrowser(errors: Error[] = []): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: process.env['CHROME_PATH'] || findProgram('chromium') || '',
    // As in OBS: clips with sound start by themselves.
    args: ['--autoplay-policy=no-user-gesture-required'],
  });
  browser.on('context', context => context.on('weberror', thrown => errors.push(thrown.error())));
  return browser;
}

/** A notice in the corner of a page. */
export const toast = (page: Page, text: string): Locator => page.locator('#kho-thong-bao').getByText(text);
