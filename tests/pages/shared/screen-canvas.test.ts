// The graphics process of the browser takes with it what it shows and keeps.
import '../../support/data-folder.ts';
import { test } from 'node:test';
import { launchObsBrowser } from '../../support/browser.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';

/** Canvases then lie in the graphics process, as with a real graphics card. */
const GRAPHICS = ['--use-gl=angle', '--use-angle=swiftshader', '--ignore-gpu-blocklist'];
const JAR = { x: 30, y: 980, width: 460, height: 560 };

const { server, browser } = await startServerAndBrowser(errors => launchObsBrowser(errors, GRAPHICS));

test('glass and gifts of the jar are back after a restart of the graphics process', async () => {
  await server.call('POST /api/lop-phu/config', {
    khoi: { likeboard: { hien: false }, ds1: { hien: false } },
  });
  await server.call('POST /api/lop-phu/hu-tha-thu', { qua: [{ anh: null, k: 100, so: 40 }] });
  const page = await browser.newPage({ viewport: { width: 1080, height: 1920 } });
  await page.goto(`${server.url}/morvantine/lopphu.live`);
  const paintedShare = async () => {
    const png = (await page.screenshot({ clip: JAR, omitBackground: true })).toString('base64');
    return page.evaluate(async png => {
      const image = Object.assign(new Image(), { src: `data:image/png;base64,${png}` });
      await image.decode();
      const pen = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
      pen.drawImage(image, 0, 0);
      const { data } = pen.getImageData(0, 0, image.width, image.height);
      return data.filter((alpha, at) => at % 4 === 3 && alpha > 0).length / (data.length / 4);
    }, png);
  };
  await until(async () => (await paintedShare()) > 0.5);
  const before = await paintedShare();
  const devTools = await browser.newBrowserCDPSession();
  await devTools.send('Browser.crashGpuProcess' as 'Browser.getVersion');
  await until(async () => (await paintedShare()) < before / 2);
  await until(async () => (await paintedShare()) > 0.95 * before);
});
