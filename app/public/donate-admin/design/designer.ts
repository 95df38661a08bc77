// Edits how the viewers' donor page looks and what it offers, and shows the draft in the cloud's own page.
// It never saves: the form around it does.
import { MAKER_SITE_URL } from '../../../common/cloud/addresses.ts';
import { type Fields, isFields } from '../../../common/fields.ts';
import type { DonatePageConfig, DonorPageDraft } from '../../../types/donations.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { byId } from '../../shared/lib/dom.ts';
import { DonorPreview } from '../../shared/lib/donor-preview.ts';
import { choiceRow, field, fillField, notice, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { bankInForm } from '../control/payment-setup.ts';
import { QrImport } from '../qr/qr-import.ts';
import { Avatar } from './avatar.ts';
import { announce } from './changed.ts';
import { checkedGames, drawGames } from './games.ts';
import { checkBlockedWords, checkSlug, wordsIn } from './rules.ts';
import { SlugField } from './slug-field.ts';
import { ThemeGrid } from './theme-grid.ts';

/**
 * Typing sends one draft after a pause of this length instead of one for each key.
 */
const SEND_AFTER_MS = 80;

/**
 * The fields that set compares. A configuration that differs only in others is not drawn again.
 */
const SHOWN_FIELDS = [
  'slug',
  'displayName',
  'appearance',
  'enabledGames',
  'minimums',
  'ttsEnabled',
  'bank',
  'blockedWords',
  'congDuc',
] as const;

function offlineNote(host: string): string {
  // The leading dots make the comparison stop at a label. With m.vn as the maker's host, m.vn and
  // x.m.vn match but xm.vn does not.
  const isMakers = `.${host}`.endsWith(`.${new URL(MAKER_SITE_URL).host}`);
  const advice = isMakers
    ? 'Bản web Donate mới chưa lên máy chủ — cần triển khai web trước, rồi bấm Kiểm tra lại.'
    : 'Kiểm tra web đang chạy và mạng, rồi bấm Kiểm tra lại.';
  return `Chưa tải được khung xem trước từ ${host}.\n${advice}`;
}

export class Designer {
  private readonly preview: DonorPreview = new DonorPreview({
    frame: byId('page-preview'),
    onReady: () => {
      byId('preview-offline').hidden = true;
      this.send();
    },
    onOffline: () => {
      setTextOf('preview-offline', offlineNote(this.preview.host));
      byId('preview-offline').hidden = false;
    },
    // The preview can change the screen by itself. The tab is only marked here and nothing is sent
    // back, whereas a press on a tab also sends the draft.
    onScreen: screen => {
      this.screen = screen;
      this.markScreen(screen);
    },
  });
  private readonly markScreen = choiceRow('screen-tabs', screen => {
    this.screen = screen;
    this.sendSoon();
  });
  private readonly sendSoon = afterPause(SEND_AFTER_MS, () => this.send());
  private readonly themes = new ThemeGrid();
  private readonly slugField = new SlugField(() => this.preview.host);
  private readonly avatar = new Avatar(() => this.slugField.tiktokId);
  private readonly qrImport = new QrImport();
  private screen = 'choose';
  /** Kept by the cloud, and only passed on to the preview. */
  private minimums: Record<string, number> = {};
  private congDuc: Fields | null = null;
  private received = '';
  /** The designer's part of the configuration as it was last drawn, without what the cloud has no value for yet. */
  saved: DonatePageConfig = {};
  private savedSignature = '';

  constructor() {
    // Both typing and markChanged arrive here. The avatar is drawn again because its fallback
    // letters come from the display name.
    byId('config-form').addEventListener('input', () => {
      this.avatar.render();
      this.sendSoon();
    });
    onPress('reload-preview', () => {
      this.taiLai();
      notice('Đã tải lại khung người xem.');
    });
    drawGames([], {});
    this.preview.load();
    void this.slugField.detect();
  }

  /** Safe to call every few seconds: only a configuration that differs from the last one is drawn. */
  set(config: DonatePageConfig): void {
    const received = JSON.stringify(SHOWN_FIELDS.map(name => config[name]));
    // Returning here keeps the user's unsaved edits: the same configuration arriving again does
    // not refill the form.
    if (received === this.received) return;
    this.received = received;
    this.fill(config);
    // Read back from the form after fill, not copied from the configuration, so the saved values
    // have been through the same defaults and trimming as the ones get returns later.
    this.saved = Object.fromEntries(Object.entries(this.values()).filter(([name]) => name in config));
    // StreamerView listens for this and passes it to the overlay frame.
    announce('vzl-congduc-doi', { congDuc: this.congDuc });
    // Taken after fill, or the badge would compare against the old form. It also comes before the
    // two calls below, so a picture fetched from TikTok counts as an unsaved change.
    this.savedSignature = this.signature();
    this.send();
    this.themes.followTempleLink();
    this.avatar.fetchIfMissing();
    void this.slugField.detect();
  }

  /** The designer's part of what is saved; throws the sentence for the user when that cannot be saved. */
  get(): DonatePageConfig {
    // A picture still being read is not in the form yet, so saving now would leave it out.
    if (this.avatar.isBusy || this.qrImport.isBusy) throw new Error('Đang đọc ảnh, vui lòng chờ một chút.');
    checkSlug(this.slugField.slug);
    checkBlockedWords(field('blocked-words').value);
    return this.values();
  }

  /**
   * Narrower than draft: the display name and the bank go to the preview but are not part of what
   * this class returns for saving.
   */
  private values(): DonatePageConfig {
    const { appearance, enabledGames, ttsEnabled } = this.draft();
    const blockedWords = wordsIn(field('blocked-words').value);
    return { slug: this.slugField.slug, appearance, enabledGames, ttsEnabled, blockedWords };
  }

  /**
   * The order matters: the slug field shows the preview's host, which setOrigin has to change
   * first.
   */
  setOrigin(donorLink: string): void {
    this.preview.setOrigin(donorLink);
    this.slugField.render();
  }

  reload(): void {
    // A preview that already works is left alone; the button for reloading calls taiLai directly
    // and has no such condition.
    if (!this.preview.isReady) this.taiLai();
  }

  taiLai(): void {
    this.preview.load();
  }

  private fill({
    slug,
    appearance,
    enabledGames,
    minimums,
    ttsEnabled,
    blockedWords,
    congDuc,
  }: DonatePageConfig): void {
    this.minimums = minimums ?? {};
    this.congDuc = isFields(congDuc) ? congDuc : null;
    this.slugField.set(slug);
    this.themes.set(appearance?.theme, appearance?.accent);
    // Set directly and not through a change, so that drawing a received configuration does not
    // fire the input event as if the user had edited it.
    this.avatar.url = appearance?.avatar ?? '';
    this.avatar.render();
    fillField('headline', appearance?.headline);
    fillField('bio', appearance?.bio);
    drawGames(enabledGames ?? [], this.minimums);
    // Only an explicit false switches speech off; a missing value counts as on.
    field('tts-enabled').checked = ttsEnabled !== false;
    // The same words keep the line that the user has just begun.
    const words = (blockedWords ?? []).join('\n');
    if (wordsIn(field('blocked-words').value).join('\n') !== words) field('blocked-words').value = words;
  }

  /**
   * Built from the form at each call. When congDuc is null the spread adds nothing, so the key is
   * absent and not null.
   */
  private draft(): DonorPageDraft {
    return {
      displayName: field('display-name').value.trim(),
      appearance: {
        theme: this.themes.theme.id,
        accent: this.themes.accent,
        headline: field('headline').value.trim(),
        bio: field('bio').value.trim(),
        avatar: this.avatar.url,
        tiktok: this.slugField.tiktokId,
      },
      enabledGames: checkedGames(),
      minimums: this.minimums,
      ttsEnabled: field('tts-enabled').checked,
      bank: bankInForm(),
      ...(this.congDuc && { congDuc: this.congDuc }),
    };
  }

  /**
   * Adds the slug and the blocked words, which the draft lacks; without them an edit to either
   * would not bring up the draft badge.
   */
  private signature(): string {
    return JSON.stringify([this.draft(), this.slugField.slug, wordsIn(field('blocked-words').value)]);
  }

  private send(): void {
    // An empty saved signature means that no configuration has arrived yet, and the badge stays
    // hidden. Typing a change and undoing it hides the badge again, since the texts are then
    // equal.
    byId('draft-badge').hidden = !this.savedSignature || this.signature() === this.savedSignature;
    this.preview.show(this.screen, this.draft());
  }
}
