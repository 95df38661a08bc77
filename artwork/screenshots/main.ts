// npm run screenshots: plays a show on the stand-ins and photographs it for the README, into docs/.
import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import sharp from 'sharp';
import type { JarCounts } from '../../app/types/jar.ts';
import type { GiftRow } from '../../app/types/rows.ts';
import { avatarOf } from '../../tests/stand-ins/live-room-pages.ts';
import { FakeObs } from '../../tests/stand-ins/obs.ts';
import { follow, like, member } from '../../tests/stand-ins/webcast-frames.ts';
import { launchBrowser } from '../../tests/support/browser.ts';
import { OBS_PAGES } from '../../tests/support/every-feature.ts';
import { openShow } from '../../tests/support/show.ts';
import { until } from '../../tests/support/until.ts';
import { runInStudio } from '../studio/run.ts';
import { Camera, hurry, snapshot } from './camera.ts';
import { GIFTS, STREAMER, VIEWERS } from './cast.ts';
import { setUp } from './set-up.ts';

const DOCS = resolve(import.meta.dirname, '../../docs');
const DESK = { width: 1440, height: 1000 };
const PANEL = { width: 460, height: 1000 };

const props = await runInStudio<Record<string, string>>("export { run } from './screenshots/props.ts';");
/**
 * A name without a prop gets the present instead, so `present` itself must be among the props.
 */
const prop = (name: string) => Buffer.from(props[name] ?? props['present']!, 'base64');
/** The props behind addresses that are not of our choosing. */
const propNames = new Map([[avatarOf(STREAMER), 'streamer']]);
/**
 * Numbers wrap round the cast, so callers may add offsets freely: with ten viewers, 12 is viewer
 * 2.
 */
const viewer = (number: number) => VIEWERS[number % VIEWERS.length]!;

const [show, obs, browser] = await Promise.all([openShow(STREAMER), FakeObs.start(), launchBrowser()]);
const { room, cloud, ask } = show;
/**
 * The map is read when a picture is asked for, so addresses that crowdArrives adds later count as
 * well. An address that is not in the map is itself used as the prop's name.
 */
const camera = new Camera(browser, show.server.url, address => prop(propNames.get(address) ?? address));

async function save(name: string, picture: Buffer): Promise<void> {
  const { size } = await sharp(picture)
    .webp({ quality: 84, smartSubsample: true })
    .toFile(join(DOCS, `${name}.webp`));
  console.log(`${String(Math.ceil(size / 1024)).padStart(6)} KB  docs/${name}.webp`);
}

/** Lays pages over the streamer's picture, as OBS does. */
async function saveScene(name: string, ...layers: Buffer[]): Promise<void> {
  // The first layer sets the width of the scene, so there must be at least one. Later layers cover
  // earlier ones.
  const { width } = await sharp(layers[0]).metadata();
  const scene = sharp(prop('studio')).resize({ width });
  await save(name, await scene.composite(layers.map(input => ({ input }))).toBuffer());
}

async function crowdArrives(): Promise<void> {
  for (const [index, amount] of [500_000, 300_000, 100_000].entries())
    cloud.donations.pay('thanks', { donorName: viewer(index).nickname, amount }).status = 'completed';
  let likes = 0;
  for (const index of VIEWERS.keys()) {
    // Likes fall off from viewer to viewer, 5294 for the first and 3333 for the second, and each
    // message also carries the running total. The offset of 3 keeps the biggest liker from being
    // the biggest donor too.
    const count = Math.round(9000 / (index + 1.7));
    likes += count;
    room.send(like(viewer(index + 3), count, likes));
  }
  // The galaxy is kept apart so that just the first three viewers give it, 5, 3 and 2 times. The
  // other gifts go round three times, with a shifted start so that the givers vary.
  const { galaxy, ...others } = GIFTS;
  const gifts = [
    ...[5, 3, 2].map((count, from) => ({ gift: galaxy, count, from })),
    ...[0, 4, 7].flatMap(round =>
      Object.values(others).map((gift, index) => ({
        gift,
        count: gift.diamonds > 100 ? 1 : 3,
        from: index + round,
      })),
    ),
  ];
  for (const { gift, count, from } of gifts) room.sendGift(gift, count, viewer(from));
  const beads = gifts.reduce((sum, { count }) => sum + count, 0);
  // The jar must hold exactly one bead for each gift counted here. Any other gift sent before this
  // point would make the numbers differ, and the wait would not be met.
  await until(async () => (await ask<JarCounts>('GET /api/lop-phu/hu')).soVien === beads);
  await ask('POST /api/vong-quay/ket-thuc');
  for (const { id, image_url } of await ask<GiftRow[]>('GET /api/gifts')) {
    // Both ids are turned into strings because a row may hold its id as another type than the cast
    // does. The row's picture address then leads to the prop drawn for that gift.
    const gift = Object.values(GIFTS).find(gift => String(gift.id) === String(id));
    if (gift && image_url) propNames.set(image_url, gift.image);
  }
}

/**
 * All the blocks named go into one request with the same setting: false with `hu` and `ds1` sends
 * { hu: { hien: false }, ds1: { hien: false } } as `khoi`.
 */
const showBlocks = (hien: boolean, ...ids: string[]) =>
  ask('POST /api/lop-phu/config', { khoi: Object.fromEntries(ids.map(id => [id, { hien }])) });

/** The jar fills alone, since the boards would draw each of its frames too. */
async function screenSnapshot(): Promise<Buffer> {
  // The boards are hidden before the page opens and come back once six seconds of frames, about
  // 360, have been run. The picture is taken ten seconds after the first `.vd-xu` appears.
  await showBlocks(false, 'vinhdanh', 'likeboard');
  const page = await camera.open(OBS_PAGES.screen);
  await page.waitForSelector('#hu-top:not([hidden])');
  await hurry(page, 6000);
  await showBlocks(true, 'vinhdanh', 'likeboard');
  return snapshot(page, '.vd-xu', 10_000);
}

async function giftScene(): Promise<void> {
  // The page must be open before the viewer comes in, because it would miss an event sent earlier.
  // The other scenes open their pages first for the same reason.
  const entry = await camera.open(OBS_PAGES.entry);
  room.send(member(viewer(0)));
  const greeting = await snapshot(entry, '#vp-top.dung-yen', 1000);
  await saveScene('show-gifts', await screenSnapshot(), greeting);
}

async function setupPages(): Promise<void> {
  const admin = await camera.open('/admin/', DESK);
  await admin.click('[data-kho="may"]');
  await admin.locator('#the-thu-vien').evaluate(card => card.scrollIntoView());
  // A picture with a blob address shows that the library has begun to load, and the eight seconds
  // after it leave time for the rest.
  await save('admin', await snapshot(admin, '#the-thu-vien img[src^="blob:"]', 8000));
  const panel = await camera.open('/deck/pad.html?cheDo=app', PANEL);
  await save('control-panel', await snapshot(panel, 'img[src^="blob:"]', 8000));
}

async function gameScene(): Promise<void> {
  // These blocks stay hidden from here on, since nothing shows them again, so this scene has to
  // come after the one with the gifts.
  await showBlocks(false, 'vinhdanh', 'likeboard', 'hu', 'ds1');
  const wheel = await camera.open(OBS_PAGES.screen);
  room.sendGift(GIFTS.galaxy, 1, viewer(1));
  const spin = await snapshot(wheel, '#vq-kq-khung:not([hidden])', 1200);
  const donations = await camera.open(OBS_PAGES.donations);
  cloud.donations.pay('duck', { donorName: 'Bảo Ngọc', amount: 200_000, message: 'Vịt nhà em thắng chắc!' });
  await saveScene('show-games', spin, await snapshot(donations, '#effect:not([hidden])', 4000));
}

async function templeScene(): Promise<void> {
  await ask('POST /api/chua/sync', {});
  const temple = await camera.open(OBS_PAGES.temple);
  room.send(...[4, 6, 7].map(number => follow(viewer(number))));
  await saveScene('show-temple', await snapshot(temple, '.lantern', 11_000));
}

// The order matters: the folder must exist before the first save, the show must be live before the
// crowd arrives, and the gift scene needs what the crowd gave. The temple and the setup pages can
// run side by side because neither switches blocks on or off.
try {
  mkdirSync(DOCS, { recursive: true });
  await setUp(show, obs.url, prop);
  await show.goLive();
  await crowdArrives();
  await giftScene();
  await Promise.all([templeScene(), setupPages()]);
  await gameScene();
} finally {
  // This runs after a failed scene too, so no browser or server is left behind. The browser goes
  // first, while the servers its pages talk to are still up.
  await browser.close();
  await show.close();
  await obs.stop();
}
