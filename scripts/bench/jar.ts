// The heaviest thing that the screen overlay draws: a full jar into which gifts keep falling.
import { within } from '../../app/common/waiting.ts';
import { gift } from '../../tests/stand-ins/webcast-frames.ts';
import { OBS_PAGES, OBS_VIEWPORT } from '../../tests/support/every-feature.ts';
import { until } from '../../tests/support/until.ts';
import { viewer } from './busy-room.ts';
import { type Comparison, compare } from './compare.ts';
import { SMALL_GIFT } from './effects.ts';
import { inObsBrowser, ObsSource, PICTURE } from './obs-source.ts';
import { openStudio, type Studio } from './studio.ts';

/** Of the smallest gifts; the jar as it ships then runs over. */
const FULL_JAR = 400;
const LONGEST_WAIT_MS = 180_000;
/** One round is a second with ten gifts. */
const RAIN = { gifts: 10, framesApart: 6 };
const ROUNDS = 3;

/**
 * Counts the frames that a page draws, and tells it that each comes a sixtieth of a second after the last: a
 * machine that draws fewer would otherwise put several steps of the beads and several gifts into one.
 */
const FRAME_COUNTER = `{
  const ask = requestAnimationFrame;
  let last, tell;
  window.drawnFrames = 0;
  window.requestAnimationFrame = run => ask(now => {
    if (now !== last) drawnFrames++;
    last = now;
    run((drawnFrames * 1000) / 60);
    tell?.();
  });
  window.afterFrames = (count, last = drawnFrames + count) => new Promise(resolve => {
    tell = () => drawnFrames >= last && resolve();
  });
}`;

/** Beads, glass and the animated frames. Counting costs time, so it is done apart from what is timed. */
const PICTURES_IN_FRAME = `(async () => {
  const pen = OffscreenCanvasRenderingContext2D.prototype; // the jar hands its pictures over
  const { drawImage } = pen;
  const firstFrame = drawnFrames;
  let pictures = 0;
  pen.drawImage = function (...where) {
    pictures++;
    drawImage.apply(this, where);
  };
  await afterFrames(${RAIN.framesApart});
  pen.drawImage = drawImage;
  return Math.round(pictures / (drawnFrames - firstFrame));
})()`;

/** Draws so many small pictures in every frame, each at a place that changes. */
const BARE_CANVAS = `(async () => {
  const [canvas, sprite] = [document.createElement('canvas'), document.createElement('canvas')];
  document.body.append(Object.assign(canvas, ${JSON.stringify(OBS_VIEWPORT)}));
  const image = Object.assign(new Image(), { src: 'data:image/png;base64,${PICTURE}' });
  await image.decode();
  Object.assign(sprite, { width: 32, height: 32 }).getContext('2d').drawImage(image, 0, 0, 32, 32);
  const pen = canvas.getContext('2d');
  let pictures = 0;
  function frame(now) {
    pen.clearRect(0, 0, canvas.width, canvas.height);
    for (let i = 0; i < pictures; i++) pen.drawImage(sprite, (i * 37.3) % 500, 900 + ((i * 11.7 + now / 20) % 600), 30, 30);
    if (pictures > 0) requestAnimationFrame(frame);
  }
  window.draw = count => {
    pictures = count;
    if (count > 0) requestAnimationFrame(frame);
  };
})()`;

async function scriptMsPerFrame(source: ObsSource, drop: (number: number) => unknown): Promise<number> {
  const frames = () => source.page.evaluate<number>('drawnFrames');
  const [before, firstFrame] = [await source.workedMs(), await frames()];
  for (let number = 0; number < RAIN.gifts; number++) {
    await drop(number);
    const drawn = source.page.evaluate(`afterFrames(${RAIN.framesApart})`).then(() => true);
    if (!(await within(LONGEST_WAIT_MS, drawn))) throw new Error('The page has stopped drawing');
  }
  const [after, lastFrame] = [await source.workedMs(), await frames()];
  return (after.script - before.script) / (lastFrame - firstFrame);
}

/** The page gets the jar's contents when it connects. */
async function fillJar({ call }: Studio): Promise<void> {
  const qua = Array.from({ length: FULL_JAR / 10 }, () => ({ anh: SMALL_GIFT.image, k: 1, so: 10 }));
  await call('POST /api/lop-phu/hu-tha-thu', { qua });
}

export const jarInRain = (): Promise<Comparison> =>
  inObsBrowser(async browser => {
    const studio = await openStudio('on');
    await fillJar(studio);
    const overlay = await ObsSource.open(browser, studio.server.url + OBS_PAGES.screen, FRAME_COUNTER);
    const beads = () => overlay.page.evaluate<number>('HuQua.soVien()');
    await until(async () => (await beads()) >= FULL_JAR, LONGEST_WAIT_MS);
    const bare = await ObsSource.open(browser, 'data:text/html,<body>', FRAME_COUNTER);
    await bare.page.evaluate(BARE_CANVAS);
    const onOverlay = () =>
      scriptMsPerFrame(overlay, number => studio.send(gift(viewer(number), SMALL_GIFT)));
    const onBareCanvas = async () => {
      await bare.page.evaluate(`draw(${await overlay.page.evaluate(PICTURES_IN_FRAME)})`);
      const ms = await scriptMsPerFrame(bare, () => {});
      await bare.page.evaluate('draw(0)');
      return ms;
    };
    await compare(onOverlay, onBareCanvas, 1); // to warm up
    return compare(onOverlay, onBareCanvas, ROUNDS).finally(studio.close);
  });
