// A stand-in for TikTok's picture servers, so that no page asks the real ones.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';

const PORTRAIT = readFileSync(join(import.meta.dirname, '../../app/public/vao-phong/avt-mau.png'));

/** Also answers what the page asks of them through the app's own origin. `pictureAt` gives a PNG. */
export async function standInPictureHosts(
  page: Page,
  pictureAt: (address: string) => Buffer | undefined = () => undefined,
): Promise<void> {
  await page.route(/^https:|\/anh-ngoai\?/, route => {
    const url = new URL(route.request().url());
    const body = pictureAt(url.searchParams.get('u') ?? url.href) ?? PORTRAIT;
    return route.fulfill({ body, contentType: 'image/png', headers: { 'access-control-allow-origin': '*' } });
  });
}
