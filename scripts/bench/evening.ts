// What hours of a busy show leave behind: thousands of gifts from hundreds of viewers, and every board full.
import { KNOWN_GIFTS } from '../../app/common/jar/game-gifts.ts';
import type { TempleAdminState } from '../../app/types/temple.ts';
import { type Gift, gift, like, type RoomMessage } from '../../tests/stand-ins/webcast-frames.ts';
import { until } from '../../tests/support/until.ts';
import { viewer } from './busy-room.ts';
import { SMALL_GIFT } from './effects.ts';
import type { Studio } from './studio.ts';

const GIFTS = 3000;
const GIVERS = 400;
const GIFTS_IN_FRAME = 50;
const DONORS = 10;

const { paperCrane } = KNOWN_GIFTS;
/** Too cheap for any effect that would still play when the evening is over. */
const MIDDLE_GIFT: Gift = {
  id: Number(paperCrane.giftId),
  name: paperCrane.ten,
  diamonds: paperCrane.kimCuong,
  image: paperCrane.anh ?? '',
};

/** Some give and tap far more than others. */
function giftAndLikes(number: number): RoomMessage[] {
  const from = viewer(100 + Math.floor(GIVERS * ((number * 0.618) % 1) ** 2));
  const count = 1 + (number % 5);
  return [gift(from, number % 10 === 0 ? MIDDLE_GIFT : SMALL_GIFT, { count }), like(from, 15, 0)];
}

/** The temple promotes viewers once their merit is booked. That shall be over before a scene begins. */
async function bookMerit({ call }: Studio): Promise<void> {
  if (!(await call<TempleAdminState>('GET /api/chua')).loggedIn) return;
  await until(async () => (await call<TempleAdminState>('POST /api/chua/sync', {})).hangDoi === 0);
}

export async function playEvening(studio: Studio): Promise<void> {
  const { cloud, send } = studio;
  for (let donor = 1; donor <= DONORS; donor++)
    cloud.donations.pay('thanks', { donorName: `Donor ${donor}`, amount: 20_000 * donor }).status =
      'completed';
  for (let first = 0; first < GIFTS; first += GIFTS_IN_FRAME)
    await send(...Array.from({ length: GIFTS_IN_FRAME }, (_, at) => giftAndLikes(first + at)).flat());
  await bookMerit(studio);
}
