// Photographs of pages that move.
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, Page } from 'playwright-core';
import { standInPictureHosts } from '../../tests/stand-ins/picture-hosts.ts';
import { OBS_VIEWPORT } from '../../tests/support/every-feature.ts';

const LIMIT_MS = 120_000;
const REGISTER_MS = 3000;
const FONTS = resolve(import.meta.dirname, '../../node_modules/@fontsource/be-vietnam-pro/files');

const FACES = ['400', '600', '700'].flatMap(weight =>
  ['latin', 'vietnamese'].map(letters => ({
    weight,
    file: readFileSync(`${FONTS}/be-vietnam-pro-${letters}-${weight}-normal.woff2`, 'base64'),
  })),
);

/** Pages ask for the system's typeface; ours takes its place, so that the pictures are the same on any machine. */
function lendTypeface(faces: typeof FACES): void {
  for (const { weight, file } of faces)
    document.fonts.add(
      new FontFace(
        'Segoe UI',
        Uint8Array.from(atob(file), letter => letter.charCodeAt(0)),
        { weight },
      ),
    );
}

export class Camera {
  private readonly browser: Browser;
  private readonly url: string;
  private readonly pictureAt: (address: string) => Buffer;

  constructor(browser: Browser, url: string, pictureAt: (address: string) => Buffer) {
    this.browser = browser;
    this.url = url;
    this.pictureAt = pictureAt;
  }

  /** Without a window's size it is an OBS page, photographed 720 pixels wide. */
  async open(path: string, window?: typeof OBS_VIEWPORT): Promise<Page> {
    const size = window ? { viewport: window } : { viewport: OBS_VIEWPORT, deviceScaleFactor: 2 / 3 };
    const page = await this.browser.newPage({ ...size, locale: 'vi-VN' });
    page.setDefaultTimeout(LIMIT_MS);
    await page.addInitScript(lendTypeface, FACES);
    await standInPictureHosts(page, this.pictureAt);
    // What happens in the room before the page has joined the event channel is lost to it.
    const joined = page.waitForEvent('websocket').then(socket => socket.waitForEvent('framereceived'));
    await Promise.all([joined, page.goto(this.url + path, { waitUntil: 'networkidle' })]);
    await sleep(REGISTER_MS);
    return page;
  }
}

/** Runs in the page: on a slow machine an effect would be over before its picture is taken. */
function freeze(afterMs: number): Promise<void> {
  return new Promise(frozen => {
    setTimeout(() => {
      for (const view of [window, ...Array.from(window)]) {
        for (let timer = view.setTimeout(() => {}); timer > 0; timer--) view.clearTimeout(timer);
        view.requestAnimationFrame = () => 0;
        for (const moving of [...view.document.getAnimations(), ...view.document.querySelectorAll('video')])
          moving.pause();
      }
      frozen();
    }, afterMs);
  });
}

/** Runs every frame of so much time without waiting for the screen, which holds physics back on a slow machine. */
export const hurry = (page: Page, lengthMs: number): Promise<void> =>
  page.evaluate(async lengthMs => {
    const waiting: FrameRequestCallback[] = [];
    const onScreen = requestAnimationFrame.bind(window);
    window.requestAnimationFrame = draw => waiting.push(draw);
    const start = await new Promise(onScreen);
    for (let passed = 0; passed < lengthMs; passed += 1000 / 60)
      for (const draw of waiting.splice(0)) draw(start + passed);
    window.requestAnimationFrame = onScreen;
    for (const draw of waiting) onScreen(draw);
  }, lengthMs);

/** The page's picture `afterMs` after `selector` has appeared. Closes the page. */
export async function snapshot(page: Page, selector: string, afterMs: number): Promise<Buffer> {
  await page.waitForFunction(selector => document.querySelector(selector) !== null, selector, {
    polling: 50,
  });
  await page.evaluate(freeze, afterMs);
  const picture = await page.screenshot({ omitBackground: true });
  await page.close();
  return picture;
}
