// The shipped artwork as OBS gets it: from the real server, in its Chromium, on a page that can read pixels.
import type { Box } from '../../app/common/box.ts';
import { FRAME_SIZE } from '../../app/common/room-entry/geometry.ts';
import { launchObsBrowser } from './browser.ts';
import { RunningServer } from './running-server.ts';

/**
 * The functions stand at the top level of a plain script, so that `page.evaluate` can call them by
 * name. `alphas` keeps each fourth byte of the RGBA data. An area is "clear" with all alphas below
 * 40 and "solid" with all above 230, so one pixel of 100 makes it "partly covered". The canvas in
 * `draw` ends where the picture does, and what lies beyond reads as clear.
 */
const PAGE = `<!doctype html>
  <div id="host" style="width: ${FRAME_SIZE.width}px; height: ${FRAME_SIZE.height}px"></div>
  <script src="/vao-phong/vendor/svga.min.js"></script>
  <script>
    const player = new SVGA.Player('#host');
    const loadMovie = address => new Promise((resolve, reject) => new SVGA.Parser().load(address, resolve, reject));
    const alphas = (context, ...box) => context.getImageData(...box).data.filter((_, at) => at % 4 === 3);
    const isClear = (context, ...box) => alphas(context, ...box).every(alpha => alpha < 40);
    const isSolid = (context, ...box) => alphas(context, ...box).every(alpha => alpha > 230);
    const edgesOf = (width, height) =>
      [0, 1].flatMap(far => [[far * (width - 1), 0, 1, height], [0, far * (height - 1), width, 1]]);
    const hasClearEdge = (context, width, height) => edgesOf(width, height).every(edge => isClear(context, ...edge));

    async function draw(src, place) {
      const image = Object.assign(new Image(), { src });
      await image.decode().catch(() => Promise.reject(new Error(src + ' is no picture')));
      const { x = 0, y = 0, width, height } = place ?? { width: image.width, height: image.height };
      const context = new OffscreenCanvas(x + width, y + height).getContext('2d', { willReadFrequently: true });
      context.drawImage(image, x, y, width, height);
      return context;
    }

    async function measure(src) {
      const context = await draw(src);
      const { width, height } = context.canvas;
      const isPainted = alpha => alpha > 127;
      const lowestRow = Math.floor(alphas(context, 0, 0, width, height).findLastIndex(isPainted) / width);
      const onEdges = edgesOf(width, height).map(edge => alphas(context, ...edge).filter(isPainted).length);
      return { width, height, lowestRow, paintedOnEdge: Math.max(...onEdges) };
    }

    async function cover(src, place, { x, y, width, height }) {
      const [context, area] = [await draw(src, place), [x, y, width, height]];
      if (isClear(context, ...area)) return 'clear';
      return isSolid(context, ...area) ? 'solid' : 'partly covered';
    }
  </script>`;

/**
 * A pixel counts as painted from alpha 128 on. In a picture 10 wide whose last painted pixel has
 * index 57, `lowestRow` is 5, counted from 0 at the top.
 */
export interface Measures {
  width: number;
  height: number;
  /** Below 0 when nothing is painted. */
  lowestRow: number;
  /** The painted pixels of the edge that has most. */
  paintedOnEdge: number;
}

/**
 * Starts a server and a browser of its own; whoever opens the bench has to close it.
 */
export async function openArtworkBench() {
  const [server, browser] = await Promise.all([RunningServer.start(), launchObsBrowser()]);
  const page = await browser.newPage();
  // No such page needs to exist on the server. Served under its origin, the bench can load artwork
  // by path and read the pixels, which a canvas refuses for pictures of a foreign origin.
  await page.route('**/bench', route => route.fulfill({ contentType: 'text/html', body: PAGE }));
  await page.goto(`${server.url}/bench`);
  // `goto` has waited for the scripts to load; from here on nothing is intercepted.
  await page.unrouteAll();
  // The arguments travel as JSON inside the source text: `measure` with "/a.png" becomes
  // `measure(...["/a.png"])`. The promise is awaited in the page, and its rejection, as for a file
  // that is no picture, fails the call.
  const call = <Result>(name: string, ...args: unknown[]) =>
    page.evaluate<Result>(`${name}(...${JSON.stringify(args)})`);

  return {
    page,
    measure: (address: string) => call<Measures>('measure', address),
    /** Whether an area is "clear" or "solid" when the picture is drawn into `place`. */
    cover: (address: string, place: Box, area: Box) => call<string>('cover', address, place, area),
    readJson: async (address: string) => (await server.request(address)).json(),
    // The browser goes first, so that its page holds no connection when the server stops.
    async close() {
      await browser.close();
      await server.stop();
    },
  };
}
