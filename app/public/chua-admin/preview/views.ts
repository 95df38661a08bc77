// The two views of the right column: the overlay, and the viewers' donor page in the temple theme.
import { themeOf } from '../../../common/donations/themes.ts';
import { Generations } from '../../../common/waiting.ts';
import type { DonatePageConfig, DonorPageDraft } from '../../../types/donations.ts';
import { byId } from '../../shared/lib/dom.ts';
import { DonorPreview, previewOriginOf } from '../../shared/lib/donor-preview.ts';
import { keepTrying } from '../../shared/lib/keep-trying.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { choiceRow, onPress } from '../../shared/lib/setup-page/page.ts';
import type { DonationState } from '../frame/donation-state.ts';

/**
 * Switches the right column between the overlay and a preview of the donor page, and remembers the
 * choice. The donor page is asked for only when its view is shown or the reload button is pressed.
 * Each request turns the saved config into a draft in the temple theme and hands it to the
 * preview; the last draft is kept, so that a frame which becomes ready later still gets it.
 */
const VIEW_KEY = 'vzl-chua-view';

/**
 * Defaults come first, saved values go over them, and theme and accent come last, so the preview
 * wears the temple theme even when another one is saved.
 */
function draftOf(config: DonatePageConfig): DonorPageDraft {
  const { id: theme, accent } = themeOf('chua');
  const { displayName = '', enabledGames = [], minimums = {}, congDuc } = config;
  return {
    displayName,
    appearance: { headline: '', bio: '', avatar: '', tiktok: '', ...config.appearance, theme, accent },
    enabledGames,
    minimums,
    ttsEnabled: config.ttsEnabled !== false,
    bank: { bankCode: '', accountNumber: '', accountName: '', ...config.bank },
    ...(congDuc && { congDuc }),
  };
}

const showOffline = (isOffline: boolean) => {
  byId('preview-offline').hidden = !isOffline;
};

/** Gives the way to show the saved donor page; a forced call loads the frame anew. */
function donorPage(donations: DonationState): (isForced?: boolean) => Promise<void> {
  let draft = draftOf({});
  const preview = new DonorPreview({
    frame: byId('page-preview'),
    onReady: () => send(),
    onOffline: () => showOffline(true),
  });
  function send(): void {
    if (preview.isReady) showOffline(false);
    preview.show('choose', draft);
  }
  const calls = new Generations();
  return (isForced = false) => {
    const isNewest = calls.next();
    return keepTrying(async () => {
      const state = await donations.read();
      const origin = previewOriginOf(state?.profile?.donateUrl || state?.setup?.donateUrl || '');
      // A newer call may have started during the read; the older one stops here, before it can
      // replace the draft.
      if (!isNewest()) return;
      if (!origin) {
        showOffline(true);
        // Thrown so that `keepTrying` sees a failed attempt; the offline hint is already up by
        // then.
        throw new Error('The address of the donor page is not known yet');
      }
      draft = draftOf(state?.profile ?? {});
      if (isForced) {
        preview.origin = origin;
        preview.load();
      } else preview.setOrigin(origin);
      send();
    }, isNewest);
  };
}

export function startViews(donations: DonationState): void {
  const showDonorPage = donorPage(donations);
  const show = (view: string) => {
    remember(VIEW_KEY, view);
    byId('viewer-view').hidden = view !== 'viewer';
    byId('idol-view').hidden = view === 'viewer';
    if (view === 'viewer') void showDonorPage();
  };
  // Only 'viewer' is recognised; with nothing remembered, or any other value, the overlay opens.
  const view = recall(VIEW_KEY) === 'viewer' ? 'viewer' : 'idol';
  choiceRow('view-modes', show)(view);
  show(view);
  onPress('tai-lai-khung', () => showDonorPage(true));
}
