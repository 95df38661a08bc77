// Draws the images that the pages need as pixels from their vector sources beside this file.
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import type { Page } from 'playwright-core';
import { buildPages } from '../../../scripts/build.ts';
import { launchBrowser } from '../../../tests/support/browser.ts';

const SOURCES = import.meta.dirname;
const SHARED = resolve(import.meta.dirname, '../../../app/public/shared');
const BUILT = resolve(import.meta.dirname, '../../../build/pages/shared');

/** Target file → source, width and height in pixels. */
const IMAGES = {
  'logo.png': ['../../../app/public/shared/logo', 256, 256],
  '../../../installer/icon.png': ['../../../app/public/shared/logo', 512, 512],
  'logo-layers-v3/base.png': ['base', 1254, 1254],
  'logo-layers-v3/note.png': ['note', 1230, 1278],
  'logo-layers-v3/name.png': ['name', 2172, 724],
  'logo-layers-v3/live.png': ['live', 1774, 887],
  'logo-layers-v3/person.png': ['person', 1313, 1198],
} as const;

const FLAT_LOGO_SIZE = 512;

/**
 * The source path is joined to this folder, so entries that climb out with "../" work too. The SVG
 * is put straight into the page and stretched to the viewport, so the screenshot has exactly the
 * width and height asked for.
 */
async function draw(page: Page, source: string, width: number, height: number): Promise<Buffer> {
  const svg = await readFile(`${SOURCES}/${source}.svg`, 'utf8');
  await page.setViewportSize({ width, height });
  await page.setContent(
    `<style>body { margin: 0 } svg { display: block; width: 100vw; height: 100vh }</style>${svg}`,
  );
  // Without omitBackground the browser would paint white behind the drawing and the transparency
  // would be lost.
  return page.screenshot({ omitBackground: true });
}

/** The flat logo is the animated one, standing still. */
async function drawFlatLogo(page: Page): Promise<Buffer> {
  // Requests to this made-up host are answered from disk, and no server is needed. Files starting
  // with brand-loading come from the build, the others from the app's shared folder. The route has
  // to exist before goto asks for the page.
  await page.route('http://artwork/**', async route => {
    const { pathname } = new URL(route.request().url());
    const name = pathname.replace('/shared/', '');
    if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: '<!doctype html>' });
    return route.fulfill({ path: `${name.startsWith('brand-loading') ? BUILT : SHARED}/${name}` });
  });
  // Asks for reduced motion before the loader's styles and script run, so that they can take it
  // into account.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.setViewportSize({ width: FLAT_LOGO_SIZE, height: FLAT_LOGO_SIZE });
  // Opening the blank page first gives the document an address, against which the "/shared/" links
  // in the content below are resolved.
  await page.goto('http://artwork/');
  await page.setContent(
    `<style>body { margin: 0 } .vzl-brand-loader { --vzl-co: ${FLAT_LOGO_SIZE}px !important }</style>
     <link rel="stylesheet" href="/shared/brand-loading.css"><script src="/shared/brand-loading.js"></script>
     <div class="vzl-brand-loader"></div>`,
    { waitUntil: 'networkidle' },
  );
  return page.screenshot({ omitBackground: true });
}

const browser = await launchBrowser();
const page = await browser.newPage();
// writeFile doesn't create folders, so this one is made first. The installer folder is not made
// here and has to exist already.
await mkdir(`${SHARED}/logo-layers-v3`, { recursive: true });
for (const [file, [source, width, height]] of Object.entries(IMAGES)) {
  await writeFile(`${SHARED}/${file}`, await draw(page, source, width, height));
}
// The build must finish before the flat logo is drawn, since the loader's script and styles are
// read from its output. It also runs after the images above are written.
await buildPages();
await writeFile(`${SHARED}/loading-logo.png`, await drawFlatLogo(page));
await browser.close();
