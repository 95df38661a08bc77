// Who watches the show in the screenshots, and what they give.
import { KNOWN_GIFTS } from '../../app/common/jar/game-gifts.ts';
import type { Gift, Viewer } from '../../tests/stand-ins/webcast-frames.ts';

const addressOf = (name: string) => `https://p16-webcast.tiktokcdn.com/${encodeURIComponent(name)}.png`;

const NAMES = {
  RABBIT: 'Thỏ Ngọc',
  TIGER: 'Anh Hổ',
  PANDA: 'Gấu Trúc',
  UNICORN: 'Bảo Ngọc',
  PUPPY: 'Minh Khôi',
  PENGUIN: 'Cánh Cụt',
  HAMSTER: 'Bé Na',
  CAT: 'Mèo Mun',
  PIG: 'Heo Sữa',
  CHICK: 'Gà Bông',
} as const;

export const VIEWERS = Object.entries(NAMES).map(([animal, nickname], index) => ({
  animal: animal as keyof typeof NAMES,
  id: String(7_100_000_000 + index),
  nickname,
  displayId: animal.toLowerCase(),
  avatar: addressOf(animal),
})) satisfies Viewer[];

/** TikTok's pictures are not ours to show, so each gift is drawn as an emoji. */
const giftOf = (id: number, name: string, diamonds: number, icon: string, image = addressOf(icon)) =>
  ({ id, name, diamonds, icon, image, streaks: true }) satisfies Gift & { icon: string };

function known(key: keyof typeof KNOWN_GIFTS, icon: string) {
  const { giftId, ten, kimCuong, anh } = KNOWN_GIFTS[key];
  return giftOf(Number(giftId), ten, kimCuong, icon, anh!);
}

export const GIFTS = {
  rose: known('rose', 'rose'),
  heart: known('heartMe', 'heart-with-ribbon'),
  hat: known('hatAndMustache', 'top-hat'),
  sunglasses: known('sunglasses', 'sunglasses'),
  corgi: known('corgi', 'dog-face'),
  swan: known('swan', 'swan'),
  iceCream: giftOf(5827, 'Ice Cream Cone', 1, 'soft-ice-cream'),
  doughnut: giftOf(5879, 'Doughnut', 30, 'doughnut'),
  crown: giftOf(6097, 'Little Crown', 99, 'crown'),
  galaxy: giftOf(11046, 'Galaxy', 1000, 'ringed-planet'),
};

/** The streamer's own clips, each named with the emoji that stands for it. */
export const CLIPS = {
  'Tên lửa': 'rocket',
  'Kỳ lân': 'unicorn',
  'Rồng bay': 'dragon',
  'Chào bạn mới': 'party-popper',
  'Siêu xe': 'racing-car',
  'Bánh kem': 'birthday-cake',
  'Kim cương': 'gem-stone',
  'Thả tim': 'sparkling-heart',
  'Lâu đài': 'castle',
};

export const STREAMER = 'cao.cam';
