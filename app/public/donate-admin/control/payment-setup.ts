// The five steps that connect the payment service, and the warning for banks that need a virtual account.
import type { BankAccount, DonateSetup } from '../../../types/donations.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { field, setTextOf } from '../../shared/lib/setup-page/page.ts';

/** By the short codes that people type, and the number that a QR code brings. */
const VIRTUAL_ACCOUNT_BANKS = {
  Vietcombank: ['vcb', 'vietcombank', '970436'],
  MSB: ['msb', '970426'],
  OCB: ['ocb', '970448'],
  KienlongBank: ['klb', 'kienlongbank', '970452'],
  BIDV: ['bidv', '970418'],
};

const INSTRUCTIONS =
  'Hãy tạo một VA tại my.sepay.vn, nhập số VA vào ô Số tài khoản (mã QR sẽ chuyển tiền vào VA) và tick VA đó khi tạo webhook.';

/**
 * Vietcombank has a text of its own because personal accounts there cannot be connected at all;
 * the other banks share one sentence, and BIDV adds a note on which accounts it concerns.
 */
function warningFor(bank: string): (Node | string)[] {
  if (bank === 'Vietcombank')
    return [
      el('b', {}, 'Vietcombank + SePay chỉ nhận tiền vào tài khoản ảo (VA)'),
      '. Chỉ tài khoản doanh nghiệp / hộ kinh doanh kết nối được; tài khoản Vietcombank cá nhân thì không — có thể dùng MB, ACB, TPBank, VietinBank hoặc Sacombank. ',
      INSTRUCTIONS,
    ];
  const note =
    bank === 'BIDV' ? ' (BIDV cá nhân / hộ kinh doanh; BIDV doanh nghiệp nhận được cả tài khoản chính)' : '';
  return [el('b', {}, `${bank} + SePay chỉ báo tiền vào tài khoản ảo (VA)`), `${note}. `, INSTRUCTIONS];
}

/**
 * Reads the fields anew at each call, so it gives what is typed now, saved or not. The order of
 * the keys matters: paintSteps joins the values in this order for display.
 */
export const bankInForm = (): BankAccount => ({
  bankCode: field('bank-code').value.trim(),
  accountNumber: field('account-number').value.trim(),
  accountName: field('account-name').value.trim(),
});

export class PaymentSetup {
  setup: DonateSetup = {};
  private hasHistory = false;
  /**
   * The block is unfolded by take only once, so a user who folds it while the webhook is
   * unverified does not see it spring open at the next state.
   */
  private wasOpened = false;
  private readonly block = byId<HTMLDetailsElement>('sepay-setup');

  constructor() {
    if (location.hash === '#sepay-setup') this.block.open = true;
    this.paintSteps();
  }

  take(setup: DonateSetup, hasHistory: boolean): void {
    this.setup = setup;
    this.hasHistory = hasHistory;
    // A setup without an address leaves the field as it is instead of emptying it.
    if (setup.webhookUrl) field('webhook-url').value = setup.webhookUrl;
    byId('setup-issues').replaceChildren(...(setup.issues ?? []).map(issue => el('p', {}, issue)));
    // Used only when the setup is not ready: a verified webhook can still lack other settings, and
    // the two cases get different words.
    const unfinished = setup.webhookVerifiedAt
      ? 'Đã xác minh, cần hoàn tất cấu hình'
      : 'Chưa xác minh webhook';
    setTextOf('status-payments', setup.ready ? 'Đã sẵn sàng' : unfinished);
    if (!setup.webhookVerifiedAt && !this.wasOpened) {
      this.wasOpened = true;
      this.block.open = true;
    }
    this.paintSteps();
  }

  /** Also follows the bank fields while they are typed. */
  paintSteps(): void {
    const { hasWebhookSecret, webhookVerifiedAt: verified, ready } = this.setup;
    const account = Object.values(bankInForm());
    const isWhole = account.every(Boolean);
    // The keys are the endings of the element ids, as in step-account. Webhook and verify are
    // ticked together, since both follow the verification time; real also needs a donation in the
    // history.
    const steps = {
      account: isWhole && verified,
      key: hasWebhookSecret,
      webhook: verified,
      verify: verified,
      real: ready && this.hasHistory,
    };
    for (const [step, isDone] of Object.entries(steps))
      byId(`step-${step}`).classList.toggle('xong', Boolean(isDone));
    // With code MB, number 123 and name AN this shows "MB · 123 · AN"; one empty field is enough
    // for the hint instead.
    setTextOf('sepay-account', isWhole ? account.join(' · ') : 'chưa nhập — điền mục 02 trước');
    setTextOf(
      'sepay-summary',
      verified ? 'Đã kết nối — tiền về là tự lên sóng' : 'Chưa kết nối · làm một lần, khoảng 5 phút',
    );
    this.paintBankWarning();
  }

  private paintBankWarning(): void {
    // Case and spaces are ignored, so "Vietcom Bank" becomes "vietcombank" and matches. The whole
    // code has to match: "vc" finds nothing.
    const code = bankInForm().bankCode.toLowerCase().replace(/\s/g, '');
    // Without a match the empty array leaves bank undefined, which hides the hint below.
    const [bank] = Object.entries(VIRTUAL_ACCOUNT_BANKS).find(([, codes]) => codes.includes(code)) ?? [];
    byId('va-hint').hidden = !bank;
    if (bank) byId('va-hint').replaceChildren(...warningFor(bank));
  }
}
