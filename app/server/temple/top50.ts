// The season's ranking of all temples. It is the same for everybody, so it outlasts a change of account.
import { isDeepStrictEqual } from 'node:util';
import { asFields, asList, type Fields, isFields } from '../../common/fields.ts';
import type { RankedTemple, TempleTop50View } from '../../types/temple.ts';
import { failureText } from './cloud-failures.ts';
import type { RunOptions, Temple } from './temple-parts.ts';
import { chu, floorWithin, lowerVi } from './text.ts';

/** The cloud answers from a cache of this age. */
const TOP50_MS = 60_000;
const MOST_TEMPLES = 50;
const SLUG = /^[\w.-]{2,64}$/;
const NO_SERVICE = 'Máy chủ chưa có Top 50 chùa cho app — cần triển khai phần website.';

/**
 * Here `anh` says only whether there is a picture; its address is made in `top50View`.
 */
type ListedTemple = Omit<RankedTemple, 'anh' | 'cuaToi'> & { anh: boolean };

interface Top50List {
  mua: TempleTop50View['mua'];
  ds: ListedTemple[];
}

/**
 * Null means that the reply holds no list at all; an empty list is a valid ranking and replaces
 * the held one.
 */
function lamSachTop50(reply: unknown): Top50List | null {
  const { mua, chua } = asFields(reply);
  if (!Array.isArray(chua)) return null;
  // The order of the reply is the ranking. Places are numbered after unusable rows are dropped, so
  // if the second of three has a bad slug, the third becomes place 2.
  const ds = chua
    .map(asFields)
    .filter(({ slug }) => typeof slug === 'string' && SLUG.test(slug))
    .slice(0, MOST_TEMPLES)
    .map(({ slug, tenChua, kc, capDuAn, anh }, index) => ({
      hang: index + 1,
      slug: String(slug).toLowerCase(),
      ten: chu(tenChua, 40) || 'Chùa',
      kc: floorWithin(kc, 0),
      cap: chu(asFields(capDuAn)['ten'], 40) || null,
      anh: Boolean(anh),
    }));
  return { mua: isFields(mua) ? { ten: chu(mua['ten'], 40) || null } : null, ds };
}

/** Without a slug the name decides, but only when no other temple bears it. */
function ownTemple(temples: ListedTemple[], slug: string | null, name = ''): ListedTemple | undefined {
  // A slug that is not in the list marks no temple; the name is not tried after it.
  if (slug) return temples.find(temple => temple.slug === slug.toLowerCase());
  const namesakes = temples.filter(({ ten }) => lowerVi(ten) === lowerVi(name));
  return namesakes.length === 1 ? namesakes[0] : undefined;
}

export class Top50 {
  list: Top50List | null = null;
  loiTop50 = '';
  /**
   * On the steady clock; 0 lets the first poll go at once.
   */
  private dueAt = 0;
  private isInFlight = false;
  private readonly temple: Temple;

  constructor(temple: Temple) {
    this.temple = temple;
  }

  /** The bar shows the stored ranking until the first poll, or for as long as nobody is signed in. */
  restore(): void {
    // Only fills a gap: a list already polled is newer than the stored one and stays.
    this.list ??= lamSachTop50(this.temple.local.top50Cu);
  }

  async hoiTop50({ ep = false }: RunOptions = {}): Promise<void> {
    const { temple } = this;
    // `ep` is looked at only after these checks, so even a forced run does nothing when no overlay
    // shows the ranking.
    if (this.isInFlight || !temple.isSignedIn() || !temple.local.batTro || !this.isWatched()) return;
    if (!ep && temple.clock.steady() < this.dueAt) return;
    this.isInFlight = true;
    // Set before the call, so a failed poll also waits its full minute before the next unforced
    // one.
    this.dueAt = temple.clock.steady() + TOP50_MS;
    try {
      const answer = await temple.account.forOwner(() => temple.cloud.chua('/bxh'));
      const list = lamSachTop50(answer?.value);
      // Without an answer or a usable list, the held ranking and the last error text both stay.
      if (answer && list) this.take(list, answer.value);
    } catch (error) {
      this.loiTop50 = failureText(error, NO_SERVICE, 'Chưa hỏi được Top 50 chùa.');
    } finally {
      this.isInFlight = false;
    }
  }

  top50View(ownSlug: string | null, ownName?: string): TempleTop50View | null {
    if (!this.list) return null;
    // Without this a base address ending in a slash would give a double slash in the picture
    // addresses.
    const base = this.temple.cloud.status().baseUrl.replace(/\/+$/, '');
    const own = ownTemple(this.list.ds, ownSlug, ownName);
    const ds = this.list.ds.map(listed => ({
      ...listed,
      anh: listed.anh ? `${base}/api/chua/anh/${encodeURIComponent(listed.slug)}` : null,
      cuaToi: listed === own,
    }));
    return { mua: this.list.mua, ds };
  }

  private isWatched(): boolean {
    const { overlays, local } = this.temple;
    // While the bar is switched off by `an`, only an open preview page keeps the polling going.
    return overlays.isOpen() && (!local.khung.top50.an || overlays.hasPreview());
  }

  private take(list: Top50List, { mua, chua }: Fields): void {
    const { temple } = this;
    this.loiTop50 = '';
    // The same ranking again only clears the error; nothing is saved or broadcast.
    if (isDeepStrictEqual(list, this.list)) return;
    this.list = list;
    // The reply's own fields are stored, not the cleaned list, because `restore` passes them
    // through `lamSachTop50` again.
    temple.local.top50Cu = { mua, chua: asList(chua).slice(0, MOST_TEMPLES) };
    temple.henLuu();
    temple.broadcast();
  }
}
