// The donor page's form and every call about the cloud's configuration. The server's copy never replaces what
// is being typed, and a form that was never filled never replaces the server's copy. A save carries only what was
// changed here, and what was typed for one cloud account is never saved to another.
import { pageConfigOf } from '../../../common/donations/page-config.ts';
import type { DonateConfigAnswer, DonatePageConfig } from '../../../types/donations.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { Autosave } from '../../shared/lib/autosave.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { ChangedFields } from '../../shared/lib/changed-fields.ts';
import { byId } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import {
  button,
  callDonate,
  field,
  fillField,
  notice,
  noticeFailure,
  onPress,
  pollWhileVisible,
  StandingFailure,
} from '../../shared/lib/setup-page/page.ts';
import type { Designer } from '../design/designer.ts';
import { showDonorLink } from './addresses.ts';
import { bankInForm, PaymentSetup } from './payment-setup.ts';
import type { RelayState } from './relay-state.ts';

const AUTOSAVE_MS = 1500;
const POLL_MS = 25_000;

function tellAutosave(text: string, isError = false): void {
  byId('autosave').textContent = text;
  byId('autosave').className = isError ? 'error-text' : 'hint';
}

/**
 * Answers from the server pass through saved to paint(), which fills the form only when nothing
 * unsaved is in it. Edits take the other way: they are counted, then saved by Autosave or by the
 * submit button, and the answer to the save is painted like any other.
 */
export class ConfigForm {
  private readonly calls = new Autosave({
    pauseMs: AUTOSAVE_MS,
    isDirty: () => this.isDirty,
    save: byHand => this.save(byHand),
    tell: tellAutosave,
  });
  private readonly saved = new Announced<DonateConfigAnswer>(answer => this.paint(answer));
  private readonly payments = new PaymentSetup();
  private readonly relay: RelayState;
  private readonly designer: Designer;
  /**
   * Until the first answer fills the form, it is neither dirty nor allowed to be saved, since its
   * empty fields say nothing about the real configuration.
   */
  private wasFilled = false;
  private readonly changed = new ChangedFields<DonatePageConfig>();
  /** The cloud account for which the form was filled. */
  private account = '';
  private readonly readFailure = new StandingFailure();
  /**
   * Counters, not a flag, so that typing during a save is noticed: a save begun at edit 5 sets
   * savedEdits to 5, and if edits has reached 6 the form stays dirty.
   */
  private edits = 0;
  private savedEdits = 0;
  /**
   * Negative infinity makes a read due as soon as the page becomes visible.
   */
  private askedAt = Number.NEGATIVE_INFINITY;

  constructor(relay: RelayState, designer: Designer) {
    this.relay = relay;
    this.designer = designer;
  }

  start(): void {
    const form = byId<HTMLFormElement>('config-form');
    form.addEventListener('input', () => this.noteEdit());
    // Typing is only counted on input; the autosave is asked for on change, and not for a form
    // that has yet to be filled.
    form.addEventListener('change', () => this.isDirty && this.calls.later());
    form.onsubmit = event => {
      event.preventDefault();
      this.calls.save().catch(noticeFailure);
    };
    onPress('recheck', () => this.recheck());
    onPress('make-key', () => this.makeKey());
    onPress('check-webhook', () => whileBusy(button('check-webhook'), () => this.checkWebhook()));
    // The relay's answers may carry the configuration as well. The ask is registered when the
    // question goes out and its taker used when the answer is in. Without a profile there is
    // nothing to paint, but a different account still calls for a full read.
    this.relay.onAsked(() => {
      const take = this.saved.ask();
      return ({ account, profile, setup }) => {
        if (profile) take({ account, profile, setup });
        else if (this.isOtherAccount(account)) this.read().catch(this.readFailure.show);
      };
    });
    this.read().catch(this.readFailure.show);
    pollWhileVisible(POLL_MS, () => this.poll());
    document.addEventListener('visibilitychange', () => {
      // A page coming back into view reads at once if the last read is 25 seconds old or more,
      // without waiting for the next poll.
      if (!document.hidden && performance.now() - this.askedAt >= POLL_MS) this.poll();
    });
  }

  private get isDirty(): boolean {
    return this.wasFilled && this.edits !== this.savedEdits;
  }

  /** Somebody may have signed in as another streamer in another window. */
  private isOtherAccount(account: string | null | undefined): boolean {
    // An answer that names no account is not taken for a change of account.
    return this.wasFilled && Boolean(account) && account !== this.account;
  }

  /** The server refuses what was meant for another account. */
  private forAccount(): string {
    return `?account=${encodeURIComponent(this.account)}`;
  }

  /** Drops what was typed, and the key that is shown. */
  private leaveAccount(): void {
    // Clearing wasFilled makes the form clean, so the fill that follows in paint() may replace
    // what was typed.
    this.wasFilled = false;
    field('webhook-key').value = '';
    byId('key-box').hidden = true;
    notice('Tài khoản VZL đã đổi — trang vừa đọc lại thiết lập của tài khoản mới.', true);
  }

  private noteEdit(): void {
    this.edits++;
    this.payments.paintSteps();
    this.calls.noteEdit();
  }

  private paint(answer: DonateConfigAnswer): void {
    this.readFailure.end();
    const config = pageConfigOf(answer) ?? {};
    // The comparison must come before this.account is overwritten, and leaving the old account
    // before the dirty check, or the old account's typing would be kept under the new one.
    if (this.isOtherAccount(answer.account)) this.leaveAccount();
    this.account = answer.account ?? '';
    if (!this.isDirty) this.fill(config);
    const link = config.donateUrl || config.url || answer.setup?.donateUrl || '';
    showDonorLink(link);
    this.designer.setOrigin(link);
    this.payments.take(answer.setup ?? {}, Boolean(this.relay.state?.history.length));
  }

  private fill(config: DonatePageConfig): void {
    if (!this.wasFilled) {
      // An autosave still waiting from before this fill would concern values that are about to be
      // replaced.
      this.calls.cancel();
      tellAutosave('');
    }
    this.wasFilled = true;
    this.savedEdits = this.edits;
    fillField('display-name', config.displayName);
    fillField('bank-code', config.bank?.bankCode);
    fillField('account-number', config.bank?.accountNumber);
    fillField('account-name', config.bank?.accountName);
    field('page-enabled').checked = config.enabled === true;
    const ownFields = this.ownFields();
    this.designer.set(config);
    // The baseline is read back from the form rather than taken from the answer, so trimming and
    // missing values do not count as changes in the next save.
    this.changed.agree({ ...this.designer.saved, ...ownFields });
  }

  private ownFields(): DonatePageConfig {
    const displayName = field('display-name').value.trim();
    return { displayName, enabled: field('page-enabled').checked, bank: bankInForm() };
  }

  /** False when another call was under way. */
  private async read(): Promise<boolean> {
    // The callback returns true, so any other result means that it did not run to its end here.
    const wasRead = await this.calls.alone(async () => {
      this.askedAt = performance.now();
      this.saved.hear(
        await whileBusy(button('save-config'), () => callDonate<DonateConfigAnswer>('/config')),
      );
      void this.relay.refresh();
      return true;
    });
    return wasRead === true;
  }

  private poll(): void {
    // Unsaved typing holds polls back, and a failed poll stays silent.
    if (!this.isDirty) this.read().catch(() => {}); // the next poll tries again
  }

  private async save(byHand: boolean): Promise<void> {
    const changes = this.changesToSave();
    // The edit count and the account are both fixed before the call, so later typing stays unsaved
    // and a change of account cannot redirect this save.
    const { edits } = this;
    const path = `/config${this.forAccount()}`;
    const answer = await whileBusy(button('save-config'), () =>
      this.changed.send(changes, () => callDonate<DonateConfigAnswer>(path, changes)),
    );
    // Must come before hear(), because paint() checks for unsaved edits: with none made meanwhile
    // the form takes the server's copy, otherwise it keeps the typing.
    this.savedEdits = edits;
    if (byHand) notice('Đã lưu. Trang người xem đã cập nhật theo bản bạn thấy ở khung xem trước.');
    this.saved.hear(answer);
    void this.relay.refresh();
  }

  private changesToSave(): DonatePageConfig {
    const form = { ...this.designer.get(), ...this.ownFields() };
    // Throwing here stops the save before any request is sent. A sign-in is asked for only if the
    // relay has plainly said so; an unknown state gives the loading message.
    if (!this.wasFilled) {
      const isSignedOut = this.relay.state?.loggedIn === false;
      throw new Error(
        isSignedOut
          ? 'Đăng nhập tài khoản VZL để thiết lập Donate.'
          : 'Chưa tải xong thiết lập từ máy chủ — chưa lưu.',
      );
    }
    return this.changed.in(form);
  }

  private async recheck(): Promise<void> {
    if (this.calls.isBusy) return;
    this.designer.reload();
    // The saved configuration is read before the sync is asked for, and a failure in either skips
    // the success notice.
    await this.read();
    await this.relay.call('/sync', {});
    notice('Đã kiểm tra kết nối Donate.');
  }

  private async checkWebhook(): Promise<void> {
    // The verdict rests on the setup that this read brings, so without a fresh read none is given.
    if (!(await this.read())) return;
    if (this.payments.setup.webhookVerifiedAt) notice('SePay đã kết nối. Tiền về là hiệu ứng tự lên sóng.');
    else
      notice(
        'Chưa nhận được “Gửi thử” từ SePay. Kiểm tra lại URL, khoá và tài khoản đã chọn rồi gửi thử lần nữa.',
        true,
      );
  }

  private makeKey(): Promise<void> {
    const question =
      'Đổi khóa sẽ làm webhook đang cấu hình hết hiệu lực cho đến khi cập nhật khóa mới. Tiếp tục?';
    // The question is asked inside alone(), so the form's other calls are held off until it is
    // answered and the new key is shown.
    return this.calls.alone(async () => {
      // Without the cloud's word, a key may well exist.
      const mayHaveKey = this.payments.setup.hasWebhookSecret || !this.wasFilled;
      if (mayHaveKey && !(await hoiDialog(question, 'Đổi khoá', true))) return;
      const { secret, webhookUrl } = await callDonate<{ secret: string; webhookUrl?: string }>(
        `/webhook-secret${this.forAccount()}`,
        {},
      );
      field('webhook-key').value = secret;
      if (webhookUrl) field('webhook-url').value = webhookUrl;
      byId('key-box').hidden = false;
      // The user now goes to another page to enter the key; on return, the visibility check reads
      // the setup without waiting.
      this.askedAt = Number.NEGATIVE_INFINITY;
      notice('Đã tạo khoá. Chép khoá sang SePay (bước 3) — khoá chỉ hiện lần này.');
      await this.relay.refresh();
    });
  }
}
