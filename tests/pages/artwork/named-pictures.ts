// Every picture that the code can ask for, gathered from its own tables and sources.
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Box } from '../../../app/common/box.ts';
import { CONG_DUC_MAC_DINH } from '../../../app/common/donations/merit.ts';
import { TEMPLATES } from '../../../app/common/donations/themes.ts';
import { gameArtOf, type PaintedSkin, skinUrl } from '../../../app/common/jar/artwork.ts';
import { NEO, PLAQUES, TOP_FRAME_BOXES } from '../../../app/common/jar/geometry.ts';
import { DRAGON_BOXES, HEART_SHAPE, PODIUM_SLOTS } from '../../../app/common/likeboard/geometry.ts';
import { frameThumbnail, levelHeart, tierBadge, topFolder } from '../../../app/common/room-entry/artwork.ts';
import { TOP_GRID } from '../../../app/common/room-entry/geometry.ts';
import { TOP_RANKS } from '../../../app/common/room-entry/rules.ts';
import { BAC_TIM_DOI } from '../../../app/common/room-entry/tiers.ts';
import { CONG_TRINH, DANH_HIEU, DU_AN } from '../../../app/common/temple/tables.ts';
import { RESULT_SPACE, SKIN_GEOMETRY } from '../../../app/common/wheel/geometry.ts';
import { LE, MEDALS, NGHIEP } from '../../../app/public/chua-overlay/page/figures.ts';
import { parts } from '../../../app/public/likeboard/dragon/timeline.ts';
import { PARTS } from '../../../app/public/shared/lib/rank-frames/timeline.ts';
import { ANH_DUNG_CHUNG, rankLayer } from '../../../app/public/vao-phong/banner/pictures.ts';
import { TOP_SETS } from '../../../app/public/vao-phong-admin/rules/words.ts';
import { SKINS } from '../../../app/public/vong-quay/renderer/skin-files.ts';
import { APP_DIR } from '../../../app/server/core/paths.ts';
import { FRAMES_DIR, KHUNG_CO_SAN, readCatalogue } from '../../../app/server/honour/catalogue.ts';
import { listFrames } from '../../../app/server/room-entry/frames.ts';
import type { JarGameLevel } from '../../../app/types/jar.ts';
import type { TopSet } from '../../../app/types/room-entry.ts';

/**
 * Width and height serve as proportions, so tables with different units can be used side by side.
 */
type Size = Pick<Box, 'width' | 'height'>;

/** An address, and the proportions of its box where a page fixes them. */
type Named = [address: string, size?: Size | undefined];

/**
 * Stands for any square box, whatever its real size.
 */
const SQUARE = { width: 1, height: 1 };
const square = (address: string): Named => [address, SQUARE];

/** What the pattern's first group matches in the given files of app/. */
const writtenIn = (files: string, pattern: RegExp): string[] =>
  globSync(files, { cwd: APP_DIR }).flatMap(file =>
    [...readFileSync(join(APP_DIR, file), 'utf8').matchAll(pattern)].map(([, name]) => name!),
  );

/** The sidebar tries these only when it finds no logo.png. */
const OPTIONAL = ['/shared/logo.jpg', '/shared/logo.webp'];

/**
 * Finds addresses written out in full between quotes. One put together from variables does not
 * match the pattern, which is why the lists below build those from their tables. The source does
 * not tell a box here, so none is given.
 */
const SPELT_OUT = writtenIn(
  '{public,common}/**/*.{html,css,ts}',
  /["'`](\/[\w/-]+\.(?:png|webp|jpg|svg))["'`]/g,
)
  .filter(address => !OPTIONAL.includes(address))
  .map((address): Named => [address]);

export const dragonLayer = (part: string): string => `/likeboard/dragon-leaderboard/layers/${part}.png`;

/**
 * Parts of the dragon board with a box of their own; a part not named here is taken as square. The
 * nameplate follows the one of the first place.
 */
const DRAGON_SIZES: Record<string, Size> = {
  ...DRAGON_BOXES,
  ...Object.fromEntries(Object.entries(PODIUM_SLOTS).map(([rank, { frame }]) => [`podium-${rank}`, frame])),
  nameplate: PODIUM_SLOTS[1].name,
  heart: HEART_SHAPE,
};

const LIKE_BOARD = parts.map((part): Named => [dragonLayer(part), DRAGON_SIZES[part] ?? SQUARE]);

/**
 * The table of plaques has one entry for each painted skin, so its keys serve as the list of
 * skins.
 */
export const JAR_SKINS = Object.keys(PLAQUES) as PaintedSkin[];

/**
 * The skins are square, and each tier adds four pictures. The open and the closed claw share one
 * box, so they must have the same proportions.
 */
const JAR: Named[] = [
  ...JAR_SKINS.map(skinUrl).map(square),
  ...Object.entries(NEO).flatMap(([tier, { station, claw, aircraft }]): Named[] => {
    // Keys of an object are strings, so the tier is turned back into a number.
    const art = gameArtOf(Number(tier) as JarGameLevel);
    return [
      [art.station, station],
      [art.openClaw, claw],
      [art.closedClaw, claw],
      [art.aircraft, aircraft],
    ];
  }),
];

/**
 * Each ready-made rank is combined with each part; the glint alone is square and has no box in the
 * table.
 */
const RANK_FRAMES = KHUNG_CO_SAN.flatMap(({ hang }) =>
  PARTS.map((part): Named => [rankLayer(hang, part), part === 'glint' ? SQUARE : TOP_FRAME_BOXES[part]]),
);

/**
 * Here the position in a list serves as the tier or level: the hearts run from level 0 to 99. The
 * pictures shared by the banners have no fixed box and are listed without one.
 */
const ROOM_ENTRY: Named[] = [
  ...BAC_TIM_DOI.map((_, tier) => square(tierBadge(tier))),
  ...Array.from({ length: 100 }, (_, level) => square(levelHeart(level))),
  ...Object.values(ANH_DUNG_CHUNG).map((address): Named => [address]),
  ...listFrames().map((id): Named => [frameThumbnail(id), { width: 300, height: 156 }]),
  ...Object.keys(TOP_SETS).flatMap(set =>
    TOP_RANKS.map((rank): Named => [`${topFolder(set as TopSet)}/top-${rank}.png`, TOP_GRID]),
  ),
];

/**
 * Templates without a folder have no pictures of their own. For the others, the file names are
 * read from the source where they follow the id, and each name is expected in the folder of each
 * of these templates.
 */
const SWATCHES = TEMPLATES.filter(({ folder }) => folder).flatMap(({ id }) =>
  writtenIn('public/donate-admin/**/*.ts', /\/donate-overlay\/\$\{id\}\/([\w.-]+)/g).map(file =>
    square(`/donate-overlay/${id}/${file}`),
  ),
);

/**
 * Finds names passed as a plain quoted text; a call with a variable would not be seen.
 */
const TICKER = writtenIn('public/donate-overlay/**/*.ts', /\bimage\('([^']+)'/g).map(file =>
  square(`/donate-overlay/${file}`),
);

/**
 * The two temple pictures that are not square.
 */
const TEMPLE_SIZES: Record<string, Size> = {
  'mai-chua': { width: 900, height: 234 },
  'may-vang': { width: 620, height: 190 },
};

/**
 * The names come from the tables by position, with titles counted from 1 and projects, buildings
 * and milestones from 0. A name without a dot is a WebP picture; one with a dot already has its
 * ending and is used as it is.
 */
const TEMPLE = [
  ...DANH_HIEU.map((_, index) => `top-${index + 1}`),
  ...DU_AN.map((_, level) => `du-an-${level}`),
  ...CONG_TRINH.map((_, stage) => `cong-trinh-${stage}`),
  ...CONG_DUC_MAC_DINH.muc.map((_, tier) => `moc-${tier}`),
  ...[...LE, ...NGHIEP].map(({ picture }) => picture),
  ...MEDALS,
  ...writtenIn('public/chua-overlay/**/*.ts', /\b(?:art|mainPicture)\('([^']+)'/g),
].map(
  (name): Named => [
    `/donate-overlay/chua/${name.includes('.') ? name : `${name}.webp`}`,
    TEMPLE_SIZES[name] ?? SQUARE,
  ],
);

/**
 * Also used by the test of the animations, so a kind left out here is not measured there either.
 */
export const HONOUR_FRAMES = readCatalogue(FRAMES_DIR).filter(frame => frame.loai !== 'top-frames');

/**
 * Turned into text without a check: a frame with no preview would give an address that leads to no
 * file, rather than drop out unnoticed.
 */
const HONOUR = HONOUR_FRAMES.flatMap(({ anh, xemTruoc }) => [anh, String(xemTruoc)]).map(square);

export const skinPicture = (skin: string, name: string): string => `/vong-quay/skin/${skin}/${name}.png`;

/**
 * The pointer is drawn upright, so its length is the height of the picture.
 */
const WHEEL_SIZES: Record<string, Size> = {
  ornament_frame: SKIN_GEOMETRY.frame,
  pointer: { width: SKIN_GEOMETRY.pointer.width, height: SKIN_GEOMETRY.pointer.length },
  kq_frame: RESULT_SPACE,
};

/**
 * A name asked for anywhere in the wheel's source is expected in every skin, so a new skin has to
 * bring the full set.
 */
const WHEEL = writtenIn('public/vong-quay/**/*.ts', /\bpictureOf\(skin, '([^']+)'/g).flatMap(name =>
  SKINS.map((skin): Named => [skinPicture(skin, name), WHEEL_SIZES[name] ?? SQUARE]),
);

/**
 * A new list counts only once it is added here. An address may stand in several of them: its uses
 * are joined below, and those without a box add nothing, so a picture may end up with an empty
 * list of boxes.
 */
const ALL = [SPELT_OUT, LIKE_BOARD, JAR, RANK_FRAMES, ROOM_ENTRY, SWATCHES, TICKER, TEMPLE, HONOUR, WHEEL];

/** By address, with every box in which the picture is drawn. */
export const NAMED_PICTURES = new Map(
  [...Map.groupBy(ALL.flat(), ([address]) => address)].map(([address, uses]) => [
    address,
    uses.flatMap(([, size]) => size ?? []),
  ]),
);
