// The pictures on the like board's theme cards are photographs of the board itself, with its sample viewers.
import { mkdir } from 'node:fs/promises';
import { resolve } from 'node:path';
import sharp from 'sharp';
import { buildPages } from '../../../scripts/build.ts';
import { launchBrowser } from '../../../tests/support/browser.ts';
import { RunningServer } from '../../../tests/support/running-server.ts';

const TARGET = resolve(import.meta.dirname, '../../../app/public/likeboard-admin/goi');
/**
 * Keys are the values of the page's `theme` parameter, and values are the names of the saved
 * pictures.
 */
const FILES = { tim: 'bxh-tim', hong: 'bxh-hong', hoangkim: 'bxh-hoangkim', rongvang: 'bxh-rong-vang' };

/** Room for glow and ornaments. */
const MARGIN = 16;
const HEIGHT = 372;

await buildPages();
await mkdir(TARGET, { recursive: true });
const server = await RunningServer.start();
const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: { width: 1080, height: 1920 }, deviceScaleFactor: 2 });
  for (const [theme, name] of Object.entries(FILES)) {
    await page.goto(`${server.url}/morvantine/lopphu?theme=${theme}`, { waitUntil: 'networkidle' });
    // Measured anew for each theme, as the board's size may differ. A board that is not visible
    // has no box, and the run then fails on this line, with the browser and server still closed
    // below.
    const { x, y, width, height } = (await page.locator('#khoi-likeboard').boundingBox())!;
    const clip = { x: x - MARGIN, y: y - MARGIN, width: width + 2 * MARGIN, height: height + 2 * MARGIN };
    // Taken at two device pixels per CSS pixel, then resized to `HEIGHT`; the width follows from
    // the proportions. The transparent background survives into the WebP.
    const photo = await page.screenshot({ clip, omitBackground: true, animations: 'disabled' });
    await sharp(photo).resize({ height: HEIGHT }).webp({ quality: 88 }).toFile(`${TARGET}/${name}.webp`);
  }
} finally {
  await browser.close();
  await server.stop();
}
