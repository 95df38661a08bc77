// Karma gifts knock the session's construction back by their coins, and earn no merit.
import { chon, toNumber } from '../../common/clean.ts';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { bacNghiep, congTrinhView } from '../../common/temple/construction.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { KarmaForm, KarmaGift, TempleEffectBody, TempleKarmaSettings } from '../../types/temple.ts';
import { chu, labelOf, lowerVi } from './text.ts';

const FORMS: KarmaForm[] = ['qua', 'muc', 'ca-hai'];
const DEFAULT_GIFTS: KarmaGift[] = [{ id: '6064', ten: 'GG' }];
const DEFAULT_RANGE = { bat: false, tu: 1, den: 9 };
const MOST_GIFTS = 60;
const HIGHEST_PRICE = 10_000_000;

/** Older settings name one gift by `id` and `ten`. */
function giftListOf({ qua, id, ten }: Fields): unknown[] | undefined {
  // An empty array is still a list, so it clears the gifts; undefined tells the caller that none
  // were named.
  if (Array.isArray(qua)) return qua;
  return id === undefined && ten === undefined ? undefined : [{ id, ten }];
}

function cleanGifts(entries: unknown[]): KarmaGift[] {
  const gifts = new Map<string, KarmaGift>();
  for (const entry of entries.map(asFields)) {
    const id = /^\d{1,20}$/.exec(labelOf(entry['id'], 21))?.[0] ?? null;
    const ten = labelOf(entry['ten'], 40);
    // The first entry of a key wins. An id is digits only, so the "#" keeps a gift known by name
    // apart from one whose id looks the same.
    const key = id ?? `#${lowerVi(ten)}`;
    if ((id || ten) && !gifts.has(key)) gifts.set(key, { id, ten });
  }
  return [...gifts.values()].slice(0, MOST_GIFTS);
}

/**
 * Null and the empty string mean "no bound", and an unusable value such as -5 gives the fallback.
 * 12.9 becomes 12.
 */
function boundOf(value: unknown, fallback: number | null): number | null {
  if (value === null || value === '') return null;
  const price = toNumber(value);
  return Number.isFinite(price) && price >= 0 ? Math.min(HIGHEST_PRICE, Math.floor(price)) : fallback;
}

export function lamSachNghiep(value: unknown): TempleKarmaSettings {
  const given = asFields(value);
  const { bat = true, khoang } = given;
  const range: Fields = isFields(khoang) ? khoang : DEFAULT_RANGE;
  // Settings without a valid form get it from the range's switch. From here on the form decides,
  // and `khoang.bat` below is derived from it.
  const hinhThuc = chon<KarmaForm>(given['hinhThuc'], FORMS, range['bat'] === true ? 'ca-hai' : 'qua');
  const tu = boundOf(range['tu'], DEFAULT_RANGE.tu) ?? 0;
  // Null leaves the range open at the top. A bound under `tu` is raised to it: 50 to 9 becomes 50
  // to 50.
  const den = boundOf(range['den'], null);
  return {
    bat: bat === true,
    hinhThuc,
    qua: cleanGifts(giftListOf(given) ?? DEFAULT_GIFTS),
    khoang: { bat: hinhThuc !== 'qua', tu, den: den === null ? null : Math.max(tu, den) },
  };
}

export function patchKarma(current: TempleKarmaSettings, patch: Fields): TempleKarmaSettings {
  // Older callers choose the form by switching the range.
  const { bat } = asFields(patch['khoang']);
  const form = typeof bat === 'boolean' && { hinhThuc: bat ? 'ca-hai' : 'qua' };
  // The order matters: a form named in the patch beats the one derived from the range, and the
  // gift list comes last so that the older single-gift fields also land in `qua`. A patched
  // `khoang` replaces the current one whole.
  return lamSachNghiep({ ...current, ...form, ...patch, qua: giftListOf(patch) ?? current.qua });
}

export const giftNameOf = ({ value, meta }: LiveEvent): string =>
  chu(value, 40) || chu(asFields(meta)['giftName'], 40);

/** By the price of one item: a kind of gift always builds or always breaks, however many are sent. */
export function laQuaNghiep({ bat, hinhThuc, qua, khoang }: TempleKarmaSettings, gift: LiveEvent): boolean {
  if (!bat) return false;
  const giftId = labelOf(gift.meta.giftId, 40);
  const name = lowerVi(giftNameOf(gift));
  // When both sides have an id, the ids alone decide and the names are ignored. Otherwise the
  // names must be equal apart from case, and a gift without a name matches nothing.
  const isChosen = ({ id, ten }: KarmaGift) => (id && giftId ? id === giftId : name && lowerVi(ten) === name);
  if (hinhThuc !== 'muc' && qua.some(isChosen)) return true;
  const price = Number(gift.meta.diamonds);
  // Both bounds are inclusive. A price that is missing or 0 never matches, even if the range
  // starts at 0.
  return khoang.bat && price > 0 && price >= khoang.tu && price <= (khoang.den ?? Number.MAX_VALUE);
}

export function goiNghiep(
  strike: { xu: number; ten: string; avatar: string | null },
  coinsBefore: number,
): TempleEffectBody<'tao-nghiep'> {
  const truoc = congTrinhView({ xu: coinsBefore });
  const sau = congTrinhView({ xu: coinsBefore - strike.xu });
  // Filled in only when the strike costs a stage: a fall from 3 to 1 gives `tu` 3 and `ve` 1, with
  // the name of the stage that was lost.
  const sap = sau.chiSo < truoc.chiSo ? { tu: truoc.chiSo, ve: sau.chiSo, ten: truoc.ten } : null;
  const bac = bacNghiep(strike.xu);
  return { loai: 'tao-nghiep', bac, ...strike, conLai: sau.xu, chiSo: sau.chiSo, truoc, sau, sap };
}
