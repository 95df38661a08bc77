// A short show with everything switched on: a real Chromium reads the stand-in LIVE room, the stand-in cloud keeps
// donations and merit, and every OBS page is open in the browser that OBS has.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import type { DonateState } from '../../app/types/donations.ts';
import type { HonourState } from '../../app/types/honour.ts';
import type { JarCounts } from '../../app/types/jar.ts';
import type { LibraryVideo } from '../../app/types/rows.ts';
import type { TempleAdminState } from '../../app/types/temple.ts';
import type { WheelState } from '../../app/types/wheel.ts';
import { shownTexts } from '../pages/likeboard/board-page.ts';
import { barrage, GIFTS, LAN, like, member, streak } from '../stand-ins/webcast-frames.ts';
import { launchObsBrowser } from '../support/browser.ts';
import { makeClip } from '../support/clips.ts';
import { OBS_PAGES, type ObsPageName } from '../support/every-feature.ts';
import { formOf } from '../support/requests.ts';
import { openShow, type Show } from '../support/show.ts';
import { sightingsOf } from '../support/sightings.ts';
import { realWait, until } from '../support/until.ts';
import { watchedPage } from '../support/watched-page.ts';

/** The list of donors is fetched only once a minute. */
const LIMIT_MS = 120_000;
/**
 * The pause before each look, since one look reads all the pages and several routes.
 */
const LOOK_MS = 250;
/**
 * One level below the 30 that the level-up later announces.
 */
const FAN = { ...LAN, fanClubLevel: 29 };
/** Dear enough for the wheel. */
const GALAXY = { ...GIFTS.galaxy, streaks: true };

/**
 * The scenes in the order in which they must play. Their texts run together because the page's
 * elements have no space between them. Three gifts at 1,000 each give the 3,000.
 */
const TEMPLE_SCENES = [
  'CÔNG TRÌNH 3/6🏗️ Chùa hoàn thành Chính điện!Nhờ thí chủ Lan · cả phòng 3.000 xu',
  'ĐẠI LỄ CÚNG DƯỜNG🙏 Thí chủ Lan mở đại lễ cúng dường!3 × Thiên hà · +3.000',
  '✦ SẮC PHONG ✦Thí chủ LanthăngPhật tổTop 1 bảng công đức · 3.000TikTok',
];

/**
 * The page that shows something and the selector that finds it there; `eachOf` spreads the pair
 * into its reader.
 */
type Spots = Record<string, [page: ObsPageName, selector: string]>;

/** What comes and goes. */
const EFFECTS = {
  clip: ['effects', '#player.visible'],
  greeting: ['entry', '#vp-khung.hien .vp-td.hien .td-cap'],
  levelUp: ['entry', '#tc-san-khau:not([hidden]) #tc-ten-thanh-vien'],
  jarNotice: ['screen', '#hu-thong-bao.hien :is(#hu-tb-ten, #hu-tb-so)'],
  wheel: ['wheel', '#vq-san:not([hidden]) #vq-kq:not([hidden]) #vq-kq-chu'],
  wheelOnScreen: ['screen', '#vq-san:not([hidden]) #vq-kq:not([hidden]) #vq-kq-chu'],
  temple: ['temple', '.scene :is(.plaque, .scroll)'],
  donation: ['donations', '#effect:not([hidden]) :is(#donor-name, #donor-amount)'],
} satisfies Spots;

/** What stays. */
const BOARDS = {
  likes: ['screen', '.podium-slot:not(.empty), #total'],
  giftList: ['screen', '.qo-so'],
  jar: ['screen', '.hu-top-ten, .hu-top-xu'],
  honour: ['honour', '.vd-xu'],
  honourOnScreen: ['screen', '.vd-xu'],
  merit: ['temple', '.merit-row'],
  construction: ['temple', '.site-figures'],
  donors: ['donations', '#ticker-track > :first-child'],
} satisfies Spots;

/**
 * Prepares what the pages need before they open: a clip with a rule for the gift, a list with a
 * single cell for it, and the board of the temple. The upload comes first because the rule needs
 * its id.
 */
async function setUp({ server, ask }: Show): Promise<void> {
  const path = makeClip(join(server.root, 'clip.webm'), { seconds: 1, width: 180, height: 320 });
  const video = new File([readFileSync(path)], 'clip.webm', { type: 'video/webm' });
  const { id: video_id } = await ask<LibraryVideo>('POST /api/videos', formOf({ video }));
  // There is no `repeat_combo` here, and the streak of three is expected to show the clip once.
  await ask('POST /api/triggers', {
    event_type: 'gift',
    event_value: 'Galaxy',
    hanh_dong: 'video',
    video_id,
  });
  const o = [{ id: 'galaxy', giftId: String(GALAXY.id), ten: GALAXY.name }];
  await ask('POST /api/lop-phu/config', { danhSach: [{ id: 'ds1', cot: 1, hang: 1, o }] });
  await ask('POST /api/chua/controls', { khung: { bang: { noiDung: 'cong-duc' } } });
}

/**
 * Reads all spots at the same time and returns the results under the same names, so that a whole
 * set can be compared with one object of expected values.
 */
async function eachOf<Value>(spots: Spots, read: (page: ObsPageName, selector: string) => Promise<Value>) {
  const entries = Object.entries(spots).map(async ([name, spot]) => [name, await read(...spot)] as const);
  return Object.fromEntries(await Promise.all(entries));
}

/** Waits for the expected value, and fails with the difference when it never comes. */
async function settlesAt(read: () => unknown, expected: unknown): Promise<void> {
  // A comparison that gives true or false keeps the wait going where an assertion would end it.
  // After the time limit the value is read once more and asserted, which either passes at the last
  // moment or throws with a readable difference.
  await until(
    () => realWait(LOOK_MS).then(async () => isDeepStrictEqual(await read(), expected)),
    LIMIT_MS,
  ).catch(async () => assert.deepEqual(await read(), expected));
}

test('one viewer’s evening shows once on every page, in the same figures, also after a restart', async t => {
  const [show, browser] = await Promise.all([openShow('idol'), launchObsBrowser()]);
  t.after(async () => {
    await browser.close();
    await show.close();
  });
  const { room, cloud, server, ask } = show;
  await setUp(show);

  const faults: string[] = [];
  const names = Object.keys(OBS_PAGES) as ObsPageName[];
  const pages = {} as Record<ObsPageName, Page>;
  for (const name of names) pages[name] = await watchedPage(browser, faults);
  // The watching starts before the pages are opened, so nothing early is lost. The lists keep
  // growing through the restart and the second opening, so an effect that plays again would
  // lengthen its list and fail the comparison.
  const effects = await eachOf(EFFECTS, (name, selector) => sightingsOf(pages[name], selector));
  const onAir = () => eachOf(EFFECTS, (name, selector) => pages[name].locator(selector).count());
  // Calm means that none of the effects is on any page at this moment.
  const isCalm = async () => Object.values(await onAir()).every(count => count === 0);
  const boards = () => eachOf(BOARDS, (name, selector) => shownTexts(pages[name], selector));
  const openPages = () =>
    Promise.all(
      names.map(name =>
        pages[name].goto(server.url + OBS_PAGES[name], { waitUntil: 'networkidle', timeout: LIMIT_MS }),
      ),
    );
  // The waits for the sockets are set up before the pages load, or a quick connection would be
  // missed. The show goes live only when every page has opened one.
  const joined = names.map(name => pages[name].waitForEvent('websocket', { timeout: LIMIT_MS }));
  await Promise.all([...joined, openPages()]);
  await show.goLive();

  // The presses are built once, so that sending one twice really repeats the same message.
  const galaxies = streak(FAN, GALAXY, 3, 77);
  room.send(member(FAN));
  // The entry has to be greeted before the likes and gifts follow.
  await until(() => effects['greeting']?.length, LIMIT_MS);
  room.send(like(FAN, 15, 15));
  // The room repeats messages now and then.
  for (const press of galaxies) room.send(press, press);
  // A level-up would send the temple's scene off the stage, to play again afterwards.
  await until(async () => effects['temple']?.length === TEMPLE_SCENES.length && (await isCalm()), LIMIT_MS);
  room.send(barrage(FAN, { msgType: 10, fanClubLevel: 30 }));
  // The donation is kept because the cloud's own view of its status is checked later.
  const donation = cloud.donations.pay('thanks', { donorName: 'Lan', amount: 50_000, durationMs: 5000 });

  // The wheel's result is not known beforehand, so it is read from the server and then expected on
  // both pages that show the wheel. Until the first spin `lichSu[0]` is undefined and the wait
  // goes on.
  const spin = await until(async () => (await ask<WheelState>('GET /api/vong-quay')).lichSu[0], LIMIT_MS);
  // Each list holds all sightings of the evening, so a single entry also means that nothing came
  // twice. The clip's text is empty because a video has none; the jar's notice gives two, the name
  // and the number.
  const shownOnce = {
    clip: [''],
    greeting: ['LV29'],
    levelUp: ['Lan'],
    jarNotice: ['Lan', '×3'],
    wheel: [spin.ketQua],
    wheelOnScreen: [spin.ketQua],
    temple: TEMPLE_SCENES,
    donation: ['Lan', '50.000đ'],
  };
  // The same gifts must give the same sum everywhere: 3 × 1,000 = 3,000 on the list, the jar, the
  // honour cards and the temple.
  const figures = {
    likes: ['🥇Lan15', '15'],
    giftList: ['3.000'],
    jar: ['Lan', '3.000'],
    honour: ['3.000'],
    honourOnScreen: ['3.000'],
    merit: ['1LanPhật tổ3.000'],
    construction: ['3.000 / 4.000 xu → Tháp chuông'],
    donors: ['👑Lan50.000'],
  };
  const books = async () => ({
    beads: (await ask<JarCounts>('GET /api/lop-phu/hu')).soVien,
    // The card's name is drawn into its animated frame.
    honoured: (await ask<HonourState>('GET /api/vinh-danh')).the.flatMap(({ nguoi }) => nguoi?.ten ?? []),
    meritInCloud: [...cloud.temples.of().rows.values()].map(({ ten, xu }) => [ten, xu]),
    meritWaiting: (await ask<TempleAdminState>('GET /api/chua')).hangDoi,
    donations: (await ask<DonateState>('GET /api/donate')).history.map(({ amount, status }) => [
      amount,
      status,
    ]),
    donationInCloud: donation.status,
  });
  // Three beads for three gifts, although each message was sent twice. A `meritWaiting` of 0 means
  // that nothing is still queued for the cloud.
  const booked = {
    beads: 3,
    honoured: ['Lan'],
    meritInCloud: [['Lan', 3000]],
    meritWaiting: 0,
    donations: [[50_000, 'completed']],
    donationInCloud: 'completed',
  };
  // `effects` is the growing object itself and not a copy, so each look sees the newest sightings.
  const everything = async () => ({
    effects,
    boards: await boards(),
    books: await books(),
    isCalm: await isCalm(),
  });
  // All parts are compared in one look, since they must hold together and not merely one after
  // another.
  await settlesAt(everything, { effects: shownOnce, boards: figures, books: booked, isCalm: true });

  // The pages stay open while the server goes away and have to find it again by themselves.
  await server.kill('SIGTERM');
  await server.start();
  await show.goLive();
  // The like board lives in memory; the room's total is back with the next like.
  room.send(like(FAN, 5, 20));
  // Only the likes differ: Lan's own count starts again at 5, while the room's total is 15 + 5 =
  // 20. This also keeps the comparison from passing before the new like has arrived.
  const afterRestart = {
    effects: shownOnce,
    boards: { ...figures, likes: ['🥇Lan5', '20'] },
    books: booked,
    isCalm: true,
  };
  await settlesAt(everything, afterRestart);
  // Pages that stayed open might only be remembering.
  await openPages();
  // The boards must now come from the restarted server alone, and loading the pages again must not
  // replay any effect.
  await settlesAt(everything, afterRestart);
  assert.deepEqual(faults, []);
});
