// The play mode, the temple's name and the Top 50 opt-in. The cloud keeps them, as one object of the donor page.
import { chon } from '../../../common/clean.ts';
import { defaultTempleName, templeName } from '../../../common/donations/merit.ts';
import { pageConfigOf } from '../../../common/donations/page-config.ts';
import { asFields } from '../../../common/fields.ts';
import { messageOf } from '../../../common/message-of.ts';
import { CHE_DO } from '../../../common/temple/tables.ts';
import type { DonateConfigAnswer } from '../../../types/donations.ts';
import type { TempleMode } from '../../../types/temple.ts';
import { Autosave } from '../../shared/lib/autosave.ts';
import { byId } from '../../shared/lib/dom.ts';
import {
  callDonate,
  choiceRow,
  field,
  notice,
  StandingFailure,
  setTextOf,
} from '../../shared/lib/setup-page/page.ts';
import { isTouched, setField } from '../../shared/lib/touched.ts';
import type { DonationState } from '../frame/donation-state.ts';
import type { TempleState } from '../frame/temple-state.ts';

/**
 * Ties the temple name, the Top 50 opt-in and the play mode on the page to what the cloud stores
 * for one account. Edits of the name and the opt-in gather in `changes` and leave through the
 * autosave, while a pressed mode is written at once; both pass through `write`, whose answer
 * becomes the new `stored`. The fields are drawn from `stored` with `changes` laid over it, so a
 * fresh answer does not wipe an unsaved edit. Nothing is written until the settings have been read
 * once.
 */
const NAME_PAUSE_MS = 800;
const OPT_IN_PAUSE_MS = 600;

const MODE_CHOSEN: Record<TempleMode, string> = {
  qua: 'Đã chọn Chỉ quà TikTok — quà tặng trong live thành công đức, không cần trang donate.',
  'qua-donate': 'Đã chọn Quà + Donate — nhớ dùng bộ Chùa ở Trang Donate và kết nối SePay.',
};

interface MeritSettings {
  /** Empty for the default name. */
  tenChua: string;
  thamGiaBxh: boolean;
  /**
   * Null when the cloud holds no known mode. `shownMode` may then show 'qua', yet pressing 'qua'
   * still saves it.
   */
  cheDo: TempleMode | null;
}

interface StoredSettings extends MeritSettings {
  /** The cloud account whose they are. */
  account: string;
  defaultName: string;
}

/**
 * A missing opt-in counts as true, since only an explicit false turns it off; a mode that is not
 * in the table falls back to null.
 */
function settingsOf(answer: DonateConfigAnswer): StoredSettings {
  const page = pageConfigOf(answer);
  const { tenChua, thamGiaBxh, cheDo } = asFields(page?.congDuc);
  return {
    account: answer.account ?? '',
    tenChua: templeName(tenChua),
    defaultName: defaultTempleName(page),
    thamGiaBxh: thamGiaBxh !== false,
    cheDo: chon(cheDo, CHE_DO, null),
  };
}

const readSettings = async () => settingsOf(await callDonate<DonateConfigAnswer>('/config'));

function showSaving(text: string, isError = false): void {
  setTextOf('tu-luu', text);
  byId('tu-luu').classList.toggle('error', isError);
}

export class MeritConfigCard {
  /** Null until they are read: defaults must never overwrite what the cloud has. */
  private stored: StoredSettings | null = null;
  /** Settles when the fields are filled, or could not be. */
  readonly firstLoad: Promise<void>;
  private isLoading = false;
  private readonly loadFailure = new StandingFailure();
  /** Name and opt-in as they were changed here and are not saved yet. */
  private changes: Partial<MeritSettings> = {};
  private modeBeingSaved: TempleMode | null = null;
  private readonly autosave = new Autosave({
    pauseMs: NAME_PAUSE_MS,
    isDirty: () => this.isDirty,
    save: () => this.saveNameAndOptIn(),
    tell: showSaving,
  });
  private readonly markMode = choiceRow('che-do', mode => void this.chooseMode(mode as TempleMode));
  private readonly temple: TempleState;
  private readonly donations: DonationState;

  constructor(temple: TempleState, donations: DonationState) {
    this.temple = temple;
    this.donations = donations;
    const [name, optIn] = [field('ten-chua'), field('tham-gia')];
    name.oninput = () => this.edit({ tenChua: templeName(name.value) }, NAME_PAUSE_MS);
    name.onblur = () => this.drawFields();
    optIn.onchange = () => this.edit({ thamGiaBxh: optIn.checked }, OPT_IN_PAUSE_MS);
    // Each temple state is a chance to catch up: settings already read are compared with the cloud
    // again, and a first read that failed is retried once somebody is logged in.
    temple.onState(({ loggedIn }) => {
      this.drawMode();
      if (this.stored) void this.follow(this.stored);
      else if (loggedIn) void this.load();
    });
    donations.onRead = () => this.drawMode();
    this.firstLoad = this.load();
  }

  /**
   * Counts keys, not values, so an emptied name or an opt-in switched to false is a change as
   * well.
   */
  private get isDirty(): boolean {
    return Object.keys(this.changes).length > 0;
  }

  private get shownMode(): TempleMode {
    return this.modeBeingSaved ?? this.temple.state?.cheDo ?? this.stored?.cheDo ?? 'qua';
  }

  private async load(): Promise<void> {
    if (this.isLoading) return;
    this.isLoading = true;
    try {
      this.take(await readSettings());
      this.loadFailure.end();
      // What was changed meanwhile waited for them.
      if (this.isDirty) this.autosave.later();
    } catch (error) {
      this.loadFailure.show(error);
    }
    this.isLoading = false;
  }

  /** Another window may have changed them. An answer that a save has overtaken tells how they were. */
  private async follow(stored: StoredSettings): Promise<void> {
    const state = await this.donations.read();
    // An answer for another account is taken only when nothing typed here would be carried over to
    // it.
    const isForUser = state?.account === stored.account || !(this.isDirty || isTouched(field('ten-chua')));
    // A finished write puts a new object in `stored`, so comparing identity shows whether the
    // settings were replaced during this read.
    if (state?.profile && isForUser && stored === this.stored) this.take(settingsOf(state));
  }

  private take(stored: StoredSettings): void {
    this.stored = stored;
    this.drawFields();
    this.drawMode();
  }

  private drawFields(): void {
    if (!this.stored) return;
    // With 'A' and true stored and only the name changed to 'B', the fields show 'B' and true.
    const { tenChua, defaultName, thamGiaBxh } = { ...this.stored, ...this.changes };
    setField(field('ten-chua'), tenChua || defaultName);
    field('tham-gia').checked = thamGiaBxh;
  }

  private drawMode(): void {
    const isReady = this.temple.state?.boDonate === 'chua' && this.donations.isWebhookVerified;
    this.markMode(this.shownMode);
    byId('che-do-sepay').hidden = this.shownMode === 'qua' || isReady;
  }

  private edit(change: Partial<MeritSettings>, pauseMs: number): void {
    // A new object for each edit, not a mutation: `saveNameAndOptIn` compares identities to notice
    // an edit made during its save.
    this.changes = { ...this.changes, ...change };
    this.autosave.noteEdit(pauseMs);
  }

  private async saveNameAndOptIn(): Promise<void> {
    if (!this.stored) return showSaving('Chưa tải xong thiết lập từ máy chủ — chưa lưu.', true);
    const { changes } = this;
    await this.write(changes);
    // If the opt-in is switched while a name is being saved, `changes` is by now another object
    // that holds both. It stays, and both go out with the next save. A failed write throws and
    // skips this line.
    if (this.changes === changes) this.changes = {};
  }

  private async chooseMode(mode: TempleMode): Promise<void> {
    if (this.stored?.cheDo && mode === this.shownMode) return;
    if (!this.stored) {
      notice('Chưa tải xong thiết lập từ máy chủ — thử lại sau giây lát.', true);
      return this.drawMode();
    }
    this.modeBeingSaved = mode;
    this.drawMode();
    try {
      await this.write({ cheDo: mode });
      notice(MODE_CHOSEN[mode]);
    } catch (error) {
      notice(`Chưa đổi được chế độ: ${messageOf(error)}`, true);
    }
    // A second press may have put its own mode here meanwhile; the end of the first save must not
    // clear that mark.
    if (this.modeBeingSaved === mode) this.modeBeingSaved = null;
    this.drawMode();
  }

  private async write(changes: Partial<MeritSettings>): Promise<void> {
    const account = this.stored?.account ?? '';
    try {
      const path = `/cong-duc?account=${encodeURIComponent(account)}`;
      this.stored = settingsOf(await callDonate<DonateConfigAnswer>(path, changes));
    } catch (error) {
      // Finishes before the error is passed on, so a caller that redraws already has the settings
      // of the right account.
      await this.followAccount(account);
      throw error;
    }
    // The server has told the temple; only the saving itself may fail here.
    await this.temple.call('').catch(() => {});
  }

  /** Somebody may have signed in as another streamer in another window; what was typed was not for that one. */
  private async followAccount(account: string): Promise<void> {
    const newest = await readSettings().catch(() => null);
    if (!newest || newest.account === account) return;
    this.changes = {};
    // The box gives up the focus after `changes` is emptied, so the redraw in its blur handler
    // cannot bring back what was typed.
    field('ten-chua').blur();
    this.take(newest);
  }
}
