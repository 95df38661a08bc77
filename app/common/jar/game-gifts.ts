/*
 * Keeps a table of known TikTok gifts and derives the jar game's default settings from it. The
 * default lists of the two sides share their entries with that table, and the function that builds
 * a configuration copies them, so each caller owns what it gets. A key function decides when two
 * entries are one gift: by id if there is one, otherwise by lower-cased name.
 */
import type { JarGameConfig, JarGameGift } from '../../types/jar.ts';

/**
 * `picture` is the path between the image host's "/img/" and the size suffix, which is appended
 * even when the path already ends in ".png".
 */
const gift = (giftId: string, ten: string, kimCuong: number, picture: string): Readonly<JarGameGift> => ({
  giftId,
  ten,
  anh: `https://p16-webcast.tiktokcdn.com/img/${picture}~tplv-obj.webp`,
  kimCuong,
});

/** The TikTok gifts that default settings and samples use. */
export const KNOWN_GIFTS = {
  tikTok: gift('5269', 'TikTok', 1, 'maliva/webcast-va/802a21ae29f9fae5abe3693de9f874bd'),
  rose: gift('5655', 'Rose', 1, 'maliva/webcast-va/eba3a9bb85c33e017f3648eaf88d7189'),
  gg: gift('6064', 'GG', 1, 'maliva/webcast-va/3f02fa9594bd1495ff4e8aa5ae265eef'),
  hatAndMustache: gift('6427', 'Hat and Mustache', 99, 'maliva/webcast-va/2f1e4f3f5c728ffbfa35705b480fdc92'),
  sunglasses: gift('5509', 'Sunglasses', 199, 'alisg/webcast-sg/08af67ab13a8053269bf539fd27f3873.png'),
  moneyGun: gift('7168', 'Money Gun', 500, 'maliva/webcast-va/e0589e95a2b41970f0f30f6202f5fce6'),
  heartMe: gift('7934', 'Heart Me', 1, 'maliva/webcast-va/d56945782445b0b8c8658ed44f894c7b'),
  paperCrane: gift('5659', 'Paper Crane', 99, 'alisg/webcast-sg/0f158a08f7886189cdabf496e8a07c21'),
  corgi: gift('6267', 'Corgi', 299, 'maliva/webcast-va/148eef0884fdb12058d1c6897d1e02b9'),
  swan: gift('5897', 'Swan', 699, 'maliva/webcast-va/97a26919dbf6afe262c97e22a83f4bf1'),
  leonAndLion: gift('7823', 'Leon and Lion', 34_000, 'maliva/webcast-va/a291aedacf27d22c3fd2d83575d2bee9'),
  firePhoenix: gift(
    '9092',
    'Fire Phoenix',
    41_999,
    'maliva/webcast-va/resource/bfb8425a7e8fa03f9fec05a973a4a506.png',
  ),
};

const { tikTok, rose, gg, hatAndMustache, sunglasses, moneyGun, heartMe, paperCrane, corgi, swan } =
  KNOWN_GIFTS;

export const TRO_CHOI_MAC_DINH = {
  trom: [gg, hatAndMustache, sunglasses, moneyGun],
  cuu: [heartMe, paperCrane, corgi, swan],
} as const;

/** Most gifts on the list of one side. */
export const MOST_GAME_GIFTS = 24;

/**
 * Every gift is spread into a new object because the originals are shared with `KNOWN_GIFTS`;
 * without the copies, editing one configuration would alter the table and all later defaults.
 */
export const defaultJarGame = (): JarGameConfig => ({
  bat: true,
  cheDo: 'chuyen-nghiep',
  kichTrom: { ...tikTok },
  kichCuu: { ...rose },
  trom: TRO_CHOI_MAC_DINH.trom.map(entry => ({ ...entry })),
  cuu: TRO_CHOI_MAC_DINH.cuu.map(entry => ({ ...entry })),
});

/** Two entries with one key are the same gift. */
export const gameGiftKey = ({ giftId, ten }: Pick<JarGameGift, 'giftId' | 'ten'>): string =>
  giftId ? `id:${giftId}` : `ten:${ten.toLowerCase()}`;
