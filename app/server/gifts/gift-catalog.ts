// Reads TikTok's gift data: the gift list that the LIVE page loads, and the gift object of a message.
import { asFields } from '../../common/fields.ts';
import { firstOf } from '../../common/first-of.ts';
import { readNumber } from '../../common/numbers.ts';
import type { GiftRecord } from '../store/gifts.ts';

const ID_KEYS = ['id', 'gift_id', 'giftId'];
const NAME_KEYS = ['name', 'gift_name', 'giftName'];
const PRICE_KEYS = ['diamond_count', 'diamondCount', 'coins', 'gift_price'];
const IMAGE_KEYS = ['image', 'icon', 'gift_image', 'giftImage'];
const TYPE_KEYS = ['type', 'giftType', 'gift_type'];

/** The id of a raw gift entry. */
export const giftIdIn = (gift: unknown): unknown => firstOf(asFields(gift), ID_KEYS);

const isFilledList = (value: unknown): value is unknown[] => Array.isArray(value) && value.length > 0;

/** The raw gift entries of a gift-list response. */
export function findGiftArray(body: unknown): unknown[] {
  const response = asFields(body);
  const data = asFields(response['data']);
  const whole = [data['gifts'], response['gifts'], data['gift_list'], data['giftList']].find(isFilledList);
  if (whole) return whole;
  const pages = Array.isArray(data['pages']) ? data['pages'] : [];
  return pages.flatMap(page => {
    const { gifts } = asFields(page);
    return Array.isArray(gifts) ? gifts : [];
  });
}

/** The address of a gift's picture, best quality first. */
export function pickImage(gift: unknown): string | null {
  for (const key of IMAGE_KEYS) {
    const image = asFields(gift)[key];
    if (typeof image === 'string' && image !== '') return image;
    const { url_list, urlList } = asFields(image);
    const addresses = [url_list, urlList].find(isFilledList);
    if (typeof addresses?.[0] === 'string') return addresses[0];
  }
  return null;
}

function readGift(entry: unknown): GiftRecord | null {
  const gift = asFields(entry);
  const [id, name] = [giftIdIn(gift), firstOf(gift, NAME_KEYS)];
  if (id === undefined || name === undefined) return null;
  const price = readNumber(firstOf(gift, PRICE_KEYS));
  return {
    id: String(id),
    name: String(name),
    diamond_count: Number.isFinite(price) ? price : null,
    image_url: pickImage(gift),
  };
}

/** The catalogue rows of a gift-list response; an entry without an id or a name is passed over. */
export const extractGifts = (body: unknown): GiftRecord[] =>
  findGiftArray(body)
    .map(readGift)
    .filter(gift => gift !== null);

/**
 * Whether a gift streaks: one message for each press and one at the end; null when the object does not say.
 * A false `combo` says nothing, since an absent field reads as false.
 */
export function noiChuoi(gift: unknown): boolean | null {
  const fields = asFields(gift);
  if (fields['combo'] === true) return true;
  const type = readNumber(firstOf(fields, TYPE_KEYS));
  return type > 0 ? type === 1 : null;
}
