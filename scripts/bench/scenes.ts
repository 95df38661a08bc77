// The moving scenes of the pages in OBS, each with a server and a browser of its own.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { DonationType } from '../../app/types/donations.ts';
import type { LibraryVideo } from '../../app/types/rows.ts';
import { GAME_CONTENT } from '../../tests/stand-ins/cloud/donations.ts';
import { follow, GIFTS, gift, like } from '../../tests/stand-ins/webcast-frames.ts';
import { makeClip } from '../../tests/support/clips.ts';
import { OBS_VIEWPORT, type ObsPageName } from '../../tests/support/every-feature.ts';
import { formOf } from '../../tests/support/requests.ts';
import { viewer } from './busy-room.ts';
import { SMALL_GIFT } from './effects.ts';
import type { Features, Studio } from './studio.ts';

export interface Scene {
  page: ObsPageName;
  features?: Features;
  /** Before the page opens. */
  prepare?(studio: Studio): Promise<unknown>;
  /** Sets the scene off on the open page. */
  start?(studio: Studio): Promise<unknown>;
  /** Matches once the scene is on air. */
  onAir?: string;
  /** What happens five times a second while the scene is measured. */
  meanwhile?(studio: Studio, number: number): Promise<unknown>;
  /** Then what it costs counts as well as its frames. */
  runsForHours?: true;
}

const CLIP_SECONDS = 12;
/**
 * `showOnly` sends a setting for each of these, so a block that is not listed here keeps whatever
 * visibility it has.
 */
const BLOCKS = ['likeboard', 'hu', 'vongquay', 'tramgap', 'maybay', 'vinhdanh', 'ds1'];
/**
 * These share the default selector of `templeScene`. `den` and `combo-mo` show up in other
 * elements and so have entries of their own in `SCENES`.
 */
const TEMPLE_SCENES = [
  'cong-trinh',
  'xin-xam',
  'nang-cap',
  'danh-hieu',
  'loi-hua',
  'xong-hua',
  'nghi-le',
  'tao-nghiep',
];
/** The card and the band of top donors look the same in the others, apart from the pictures. */
const DONATION_THEMES = ['noel', 'chua'];

/**
 * The order matters: the file is made under the server's root, then uploaded, and only the
 * upload's answer gives the id that the rule needs.
 */
async function addClip({ server, call }: Studio): Promise<void> {
  const path = makeClip(join(server.root, 'clip.webm'), {
    seconds: CLIP_SECONDS,
    framesPerSecond: 30,
    ...OBS_VIEWPORT,
  });
  await sleep(100); // making it held this process up, which must first notice the connections closed meanwhile
  const video = new File([readFileSync(path)], 'clip.webm', { type: 'video/webm' });
  const { id } = await call<LibraryVideo>('POST /api/videos', formOf({ video }));
  // The value must name the gift that `galaxy` sends, or the start of `CLIP` would not set the
  // video off.
  const rule = { event_type: 'gift', event_value: 'Galaxy', hanh_dong: 'video', video_id: id, channel_id: 1 };
  await call('POST /api/triggers', rule);
}

const galaxy = ({ send }: Studio) => send(gift(viewer(9), GIFTS.galaxy));

/** Whoever tops a board has a frame that moves for as long as the show lasts. */
const threeGivers = ({ send }: Studio) =>
  send(
    ...[3, 2, 1].flatMap(from => [
      gift(viewer(from), SMALL_GIFT, { count: 10 * from }),
      like(viewer(from), 50 * from, 0),
    ]),
  );

/**
 * The parity of the number decides: 4 sends a gift from viewer 4, and 5 sends likes from viewer 5.
 */
const giftOrLike = ({ send }: Studio, number: number) =>
  send(number % 2 === 0 ? gift(viewer(number), SMALL_GIFT) : like(viewer(number), 15, 0));

/**
 * Each id in `BLOCKS` gets an explicit true or false, so `showOnly(studio, 'hu')` shows one block
 * and hides the other six. An id that is not in `BLOCKS` raises no error here; alone, it would
 * hide them all.
 */
const showOnly = ({ call }: Studio, ...shown: string[]) =>
  call('POST /api/lop-phu/config', {
    khoi: Object.fromEntries(BLOCKS.map(id => [id, { hien: shown.includes(id) }])),
  });

/**
 * Beads go in as entries of ten: 300 make 30 entries and 1,500 make 150. The number should be a
 * multiple of ten, since a remainder is dropped: 105 would give ten entries, thus 100 beads.
 */
async function fillJar({ call }: Studio, beads: number): Promise<void> {
  const qua = Array.from({ length: beads / 10 }, () => ({ anh: SMALL_GIFT.image, k: 1, so: 10 }));
  await call('POST /api/lop-phu/hu-tha-thu', { qua });
}

/**
 * The jar is filled before the page opens, so the scene needs no start. The gifts of two that
 * follow keep beads falling on a full load.
 */
const jarInRain = (beads: number): Scene => ({
  page: 'screen',
  features: 'as shipped',
  async prepare(studio) {
    await showOnly(studio, 'hu');
    await fillJar(studio, beads);
  },
  meanwhile: ({ send }, number) => send(gift(viewer(number), SMALL_GIFT, { count: 2 })),
});

/** Likes keep its numbers and ranks changing. */
const likeBoard = (theme: string): Scene => ({
  page: 'screen',
  features: 'as shipped',
  async prepare(studio) {
    await showOnly(studio, 'likeboard');
    await threeGivers(studio);
    await studio.call('POST /api/likeboard/config', { theme });
  },
  // The remainder keeps the likes among viewers 0 to 8, so numbers 1 and 10 both add to viewer 1.
  // Viewers 1 to 3 already have likes from `threeGivers`.
  meanwhile: ({ send }, number) => send(like(viewer(number % 9), 15, 0)),
});

const jarGame = (phe: 'trom' | 'cuu'): Scene => ({
  page: 'screen',
  features: 'as shipped',
  // The beads are in before the gifts of the three givers arrive, as the second call waits for the
  // first.
  prepare: studio => fillJar(studio, 100).then(() => threeGivers(studio)),
  start: ({ call }) => call('POST /api/lop-phu/tro-choi-thu', { phe, cap: 3 }),
});

/**
 * The style is stored before the page opens, so the spin request itself carries no settings.
 */
const wheelSpin = (kieu: string): Scene => ({
  page: 'wheel',
  prepare: ({ call }) => call('POST /api/vong-quay/config', { kieu }),
  start: ({ call }) => call('POST /api/vong-quay/quay', {}),
  onAir: '#vq-san:not([hidden])',
});

const levelUp = (capMoi: number): Scene => ({
  page: 'entry',
  start: ({ call }) => call('POST /api/vao-phong/len-cap/gia-lap', { capMoi, diem: 5000 }),
  onAir: '#tc-san-khau:not([hidden])',
});

/**
 * The guest's fields are spread last and add to the common ones. `box` only says where to look, as
 * in `#vp-top.hien`; it is not sent, so it must be the element that the page uses for such a
 * guest.
 */
const greeting = (guest: { hangTop?: number; capTimDoi?: number }, box: string): Scene => ({
  page: 'entry',
  start: ({ call }) =>
    call('POST /api/vao-phong/gia-lap', { ten: 'Nguyễn Hường', hoVe: true, superFan: true, ...guest }),
  onAir: `${box}.hien`,
});

const donation = (type: DonationType): Scene => ({
  page: 'donations',
  start({ cloud, call }) {
    // The payment must lie in the cloud before the sync is requested, because the sync is what
    // makes the server look for it.
    cloud.donations.pay(type, { donorName: 'Minh Anh', amount: 200_000, message: 'Chúc cả nhà vui vẻ!' });
    return call('POST /api/donate/sync', {});
  },
  onAir: '#effect-shell:not([hidden])',
});

/**
 * Start and selector come from `donation('thanks')`; only the preparation is added, so the themes
 * differ in nothing else.
 */
const inTheme = (theme: string): Scene => ({
  ...donation('thanks'),
  prepare({ cloud, call }) {
    cloud.donations.of().page.appearance = { theme };
    return call('GET /api/donate/config');
  },
});

const templeScene = (loai: string, onAir = '#san-khau .scene'): Scene => ({
  page: 'temple',
  start: ({ call }) => call('POST /api/chua/thu', { loai }),
  onAir,
});

/**
 * Prefix and name make the key, as in `temple xin-xam`. Keys must differ across the whole table,
 * since a later spread replaces an earlier entry of the same key without a word.
 */
const named = <Name extends string>(prefix: string, names: Name[], sceneOf: (name: Name) => Scene) =>
  Object.fromEntries(names.map(name => [`${prefix} ${name}`, sceneOf(name)]));

/** What all others are divided by. */
export const CLIP: Scene = { page: 'effects', prepare: addClip, start: galaxy, onAir: '#player.visible' };

export const SCENES: Record<string, Scene> = {
  'screen at rest': { page: 'screen', features: 'as shipped', prepare: threeGivers, runsForHours: true },
  'screen, 5 gifts or likes a second': {
    page: 'screen',
    features: 'as shipped',
    prepare: threeGivers,
    meanwhile: giftOrLike,
  },
  'screen, spin with confetti': {
    page: 'screen',
    features: 'as shipped',
    // The wheel's style is set here as in `wheelSpin`, but the spin runs on the `screen` page,
    // with gifts and likes coming in meanwhile.
    async prepare(studio) {
      await threeGivers(studio);
      await studio.call('POST /api/vong-quay/config', { kieu: 'thien-than' });
    },
    start: ({ call }) => call('POST /api/vong-quay/quay', { nhanh: true }),
    onAir: '#vq-san:not([hidden])',
    meanwhile: giftOrLike,
  },
  'jar, 300 beads in a rain': jarInRain(300),
  'jar, 1,500 beads in a rain': jarInRain(1500),
  'jar game, claw': jarGame('trom'),
  'jar game, aircraft': jarGame('cuu'),
  'like board, dragon': likeBoard('rongvang'),
  'like board, halloween': likeBoard('halloween'),
  'honour cards': { page: 'honour', prepare: threeGivers },
  'wheel, classic': wheelSpin('1'),
  'wheel, angel': wheelSpin('thien-than'),
  'banner, joining the club': levelUp(1),
  'banner, level 20': levelUp(20),
  'banner, level 50': levelUp(50),
  'greeting in a name frame': greeting({}, '#vp-khung'),
  'greeting, the highest plate': greeting({ capTimDoi: 50 }, '#vp-khung'),
  'greeting in a Top clip': greeting({ hangTop: 1, capTimDoi: 50 }, '#vp-top'),
  ...named('temple', TEMPLE_SCENES, templeScene),
  'temple den': templeScene('den', '.lantern.drifting'),
  'temple combo-mo': templeScene('combo-mo', '#mo-combo:not([hidden])'),
  'temple, likes and follows': {
    page: 'temple',
    // Every fifth number adds a follow by the same viewer. Both messages go into one `send` and so
    // into one frame; at five calls a second, that is one follow a second.
    meanwhile: ({ send }, number) =>
      send(like(viewer(number), 15, 0), ...(number % 5 === 0 ? [follow(viewer(number))] : [])),
  },
  ...named('donation', Object.keys(GAME_CONTENT) as DonationType[], donation),
  ...named('donation in theme', DONATION_THEMES, inTheme),
};
