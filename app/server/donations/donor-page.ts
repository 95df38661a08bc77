// The viewers' donor page lives at the cloud. Relay and temple go by what was last read of it.
import { EventEmitter } from 'node:events';
import { CONG_DUC_MAC_DINH, defaultTempleName, templeName } from '../../common/donations/merit.ts';
import { pageConfigOf } from '../../common/donations/page-config.ts';
import { boGiaoDien } from '../../common/donations/themes.ts';
import { asFields, asText, type Fields, isFields } from '../../common/fields.ts';
import type {
  BankAccount,
  DonateConfigAnswer,
  DonatePageConfig,
  DonateSetup,
  ThemeId,
} from '../../types/donations.ts';
import type { AccountRecord } from '../cloud/account-record.ts';
import { accountChanged, refuseOtherAccount } from '../cloud/form-account.ts';
import { UNREADABLE_REPLY } from '../cloud/service-link.ts';
import { UserError } from '../core/http.ts';
import type { DonateCloud } from './donate-cloud.ts';

const NO_BANK: BankAccount = { bankCode: '', accountNumber: '', accountName: '' };

/** A maintenance page comes with status 200, and reads as an empty answer. */
const unreadable = () => new UserError(502, UNREADABLE_REPLY);

interface DonorPageEvents {
  /** It was read or changed. */
  change: [];
  /** The temple's settings in it were saved. */
  'cong-duc': [];
}

/** What outlives a restart and a sign-out. */
export interface PageLook {
  bo: ThemeId;
  avatar: string | null;
  slug: string | null;
}

const lookIn = ({ bo, avatar, slug }: Fields): PageLook => ({
  bo: boGiaoDien(bo),
  avatar: asText(avatar),
  slug: asText(slug),
});

/** What is in memory of one account's page; a change of account replaces it whole. */
const freshCopy = () => ({
  profile: null as DonatePageConfig | null,
  setup: null as DonateSetup | null,
  /** How often the page or its key was changed at the cloud. */
  changes: 0,
  lastSave: Promise.resolve<unknown>(null),
  isAsked: false,
});

export class DonorPage extends EventEmitter<DonorPageEvents> {
  look = lookIn({});
  private copy = freshCopy();
  private readonly cloud: DonateCloud;
  private readonly account: AccountRecord;

  constructor(cloud: DonateCloud, account: AccountRecord) {
    super();
    this.cloud = cloud;
    this.account = account;
  }

  get profile(): DonatePageConfig | null {
    return this.copy.profile;
  }

  get setup(): DonateSetup | null {
    return this.copy.setup;
  }

  /** The account has changed; of its page no more is known than what was stored. */
  enter(stored: Fields): void {
    this.look = lookIn(stored);
    this.copy = freshCopy();
  }

  /** Reads the page, or with a body saves it. */
  async config(body?: unknown): Promise<DonateConfigAnswer> {
    const { answer, isOvertaken } = await this.ask('/config', body);
    if (isOvertaken) return this.config();
    const { profile, config, setup } = answer;
    if (![profile, config, setup].some(isFields)) throw unreadable();
    const page = pageConfigOf(answer);
    this.copy.profile = page;
    this.copy.setup = isFields(setup) ? setup : null;
    const { theme, avatar } = asFields(page?.appearance);
    this.look = lookIn({ bo: theme, avatar, slug: page?.slug });
    this.emit('change');
    return { ...answer, account: this.account.identity };
  }

  /**
   * Once for each account: gifts, overlays and temple go by the page, whether or not anybody opens a setup page. After
   * a failure the next call asks again.
   */
  async readOnce(): Promise<void> {
    const { copy } = this;
    if (copy.isAsked) return;
    copy.isAsked = true;
    await this.config().catch(() => {
      copy.isAsked = false;
    });
  }

  /**
   * The cloud keeps groups such as the bank account whole, while a page sends only what was changed in them: that goes
   * out on top of what the cloud has.
   */
  saveConfig(body: unknown, filledFor?: string): Promise<DonateConfigAnswer> {
    return this.saveInTurn(filledFor, async () => {
      const changes = asFields(body);
      const groups = Object.entries(changes).filter(([, value]) => isFields(value));
      const page = asFields(groups.length > 0 && pageConfigOf(await this.config()));
      const stored: Fields = { ...page, bank: { ...NO_BANK, ...asFields(page['bank']) } };
      const whole = groups.map(([name, part]) => [name, { ...asFields(stored[name]), ...asFields(part) }]);
      return this.config({ ...changes, ...Object.fromEntries(whole) });
    });
  }

  /** The cloud keeps the temple's settings as one object of the page: a change goes out on top of what it has. */
  async saveMerit(changes: Fields, filledFor?: string): Promise<DonateConfigAnswer> {
    const answer = await this.saveInTurn(filledFor, async () => {
      const page = pageConfigOf(await this.config());
      const congDuc: Fields = {
        thamGiaBxh: true,
        ...asFields(page?.congDuc),
        ...CONG_DUC_MAC_DINH,
        ...changes,
      };
      const tenChua = templeName(congDuc['tenChua']) || defaultTempleName(page);
      return this.config({ congDuc: { ...congDuc, tenChua } });
    });
    this.emit('cong-duc');
    return answer;
  }

  /** The key goes to the page that asked, and is kept nowhere. */
  async webhookSecret(filledFor?: string): Promise<Fields> {
    refuseOtherAccount(this.cloud, filledFor);
    const { answer } = await this.ask('/webhook-secret', {});
    if (typeof answer['secret'] !== 'string' || !answer['secret']) throw unreadable();
    this.copy.setup = { ...this.setup, hasWebhookSecret: true, webhookVerifiedAt: null, ready: false };
    this.emit('change');
    return answer;
  }

  /** When something was changed while the question was on its way, the answer may tell how things were before. */
  private async ask(path: string, body?: unknown): Promise<{ answer: Fields; isOvertaken: boolean }> {
    const { account, cloud } = this;
    account.syncIdentity();
    if (account.identity === null) throw new Error('Đăng nhập tài khoản VZL để thiết lập Donate.');
    const isOwner = account.noteOwner();
    const { changes } = this.copy;
    const answer = await (body === undefined
      ? cloud.donate(path)
      : cloud.donate(path, { method: 'POST', body }));
    if (!isOwner()) throw accountChanged();
    const isOvertaken = changes !== this.copy.changes;
    if (body !== undefined) this.copy.changes++;
    return { answer: asFields(answer), isOvertaken };
  }

  /** Saves go out one after another: of two at a time, the cloud may keep the older one. */
  private saveInTurn(
    filledFor: string | undefined,
    save: () => Promise<DonateConfigAnswer>,
  ): Promise<DonateConfigAnswer> {
    const { account, cloud } = this;
    account.syncIdentity();
    const isOwner = account.noteOwner();
    const turn = async () => {
      refuseOtherAccount(cloud, filledFor);
      if (!isOwner()) throw accountChanged();
      return save();
    };
    const saved = this.copy.lastSave.then(turn, turn);
    this.copy.lastSave = saved;
    return saved;
  }
}
