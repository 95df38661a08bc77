import { TIKTOK_RE } from '../../../common/tiktok-id.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId } from '../../shared/lib/dom.ts';
import { button, field, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { markChanged } from './changed.ts';
import { normalizeSlug, RANDOM_SLUG, SLUG_RE } from './rules.ts';

/** The TikTok ID of the connection, else of the account in the app's Chrome; empty when there is none. */
async function detectTiktokId(): Promise<string> {
  for (const route of ['/api/connection', '/api/controls/account']) {
    const { data } = await callApi<{ username?: string; savedUsername?: string }>(route);
    const id = normalizeSlug(data.username || data.savedUsername);
    if (TIKTOK_RE.test(id)) return id;
  }
  return '';
}

/** The streamer's TikTok ID, which is also the end of the donor link. */
export class SlugField {
  private readonly input = field('slug');
  private readonly host: () => string;
  private detected = '';

  constructor(host: () => string) {
    this.host = host;
    this.input.oninput = () => this.render();
    this.input.onblur = () => this.input.value !== this.slug && this.change(this.slug);
    onPress('use-tiktok', () => this.change(this.detected));
    this.render();
  }

  get slug(): string {
    return normalizeSlug(this.input.value);
  }

  get tiktokId(): string {
    return TIKTOK_RE.test(this.slug) ? this.slug : '';
  }

  set(slug: unknown): void {
    this.input.value = normalizeSlug(slug);
    this.render();
  }

  /** Offers the ID that the app knows, and puts it in place of a new page's random address. */
  async detect(): Promise<void> {
    const detected = this.detected || (await detectTiktokId());
    this.detected ||= detected;
    if (this.detected && RANDOM_SLUG.test(this.slug)) this.change(this.detected);
    else this.render();
  }

  render(): void {
    const { slug, detected } = this;
    const isBroken = slug !== '' && !SLUG_RE.test(slug);
    const rule = 'ID chỉ gồm chữ thường không dấu, số, dấu chấm, gạch dưới (2–48 ký tự).';
    setTextOf(
      'slug-hint',
      isBroken ? `${rule} Link: ${slug}` : `Link: ${this.host()}/u/${slug || 'id_tiktok'}`,
    );
    byId('slug-hint').className = isBroken ? 'warning' : 'hint';
    setTextOf('use-tiktok', `Dùng kênh đang kết nối: @${detected}`);
    button('use-tiktok').hidden = !detected || detected === slug;
  }

  private change(slug: string): void {
    this.set(slug);
    markChanged();
  }
}
