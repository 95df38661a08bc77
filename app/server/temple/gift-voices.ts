import { fromDate, toDate } from '../../common/clock.ts';
import { asList, type Fields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { parseJson } from '../../common/parse-json.ts';
import type { TempleEffectBody } from '../../types/temple.ts';
import type { RecordStore } from '../cloud/account-record.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { UserError } from '../core/http.ts';
import type { Temple } from './temple-parts.ts';
import { chu, floorWithin } from './text.ts';

/** A ritual may wait behind others on the overlay before its giver is thanked. */
const JUST_SHOWN_MS = 10 * 60_000;
const MOST_SHOWN = 1000;
const KHOA = 'chua_cam_on';
/** More than an overlay can have waiting when the server starts anew under it. */
const MOST_STORED = 20;

function pathOf({ ten, xu, qua, so }: Fields): string {
  const query = new URLSearchParams({
    ten: chu(ten, 40) || 'Ẩn danh',
    xu: String(floorWithin(xu, 0, 10_000_000)),
    qua: chu(qua, 40),
    so: String(floorWithin(so, 1, 9999)),
  });
  return `/tieng-qua?${query}`;
}

/** The cloud's thank-you voices for gifts, as MP3. */
export class GiftVoices {
  /** When the overlays were last told to thank for a gift, by the voice's path. */
  private readonly shown = new BoundedMap<string, number>(MOST_SHOWN);
  private readonly temple: Temple;
  private readonly settings: RecordStore;

  constructor(temple: Temple, settings: RecordStore) {
    this.temple = temple;
    this.settings = settings;
    for (const [path, date] of asList(parseJson(settings.get(KHOA) ?? '')).map(asList))
      if (typeof path === 'string') this.shown.set(path, fromDate(temple.clock, Number(date)));
  }

  note(effect: TempleEffectBody): void {
    if (effect.loai !== 'nghi-le' || !effect.doc) return;
    const { clock } = this.temple;
    this.shown.renew(pathOf(effect), clock.steady());
    const latest = [...this.shown].slice(-MOST_STORED).map(([path, at]) => [path, toDate(clock, at)]);
    guarded('chua', () => this.settings.set(KHOA, JSON.stringify(latest)));
  }

  /** For the overlay, which cannot log in: anybody may ask, so only what was just shown is spoken. */
  async ofShown(query: Fields): Promise<Uint8Array> {
    const path = this.checked(query);
    const shownAt = this.shown.get(path) ?? Number.NEGATIVE_INFINITY;
    if (this.temple.clock.steady() - shownAt > JUST_SHOWN_MS)
      throw new UserError(404, 'Lượt này không có giọng đọc.');
    return this.temple.cloud.chuaAmThanh(path);
  }

  async of(query: Fields): Promise<Uint8Array> {
    return this.temple.cloud.chuaAmThanh(this.checked(query));
  }

  private checked(query: Fields): string {
    this.temple.account.syncIdentity();
    if (query['thu'] !== '1' && !this.temple.dangChay()) throw new UserError(409, 'Trò chơi chưa chạy.');
    if (floorWithin(query['xu'], 0) < 1) throw new UserError(400, 'Quà không hợp lệ.');
    return pathOf(query);
  }
}
