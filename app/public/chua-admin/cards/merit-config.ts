// The play mode, the temple's name and the Top 50 opt-in. The cloud keeps them, as one object of the donor page.
import { catChu, chon } from '../../../common/clean.ts';
import { systemClock } from '../../../common/clock.ts';
import { CONG_DUC_MAC_DINH } from '../../../common/donations/merit.ts';
import { pageConfigOf } from '../../../common/donations/page-config.ts';
import { asFields } from '../../../common/fields.ts';
import { messageOf } from '../../../common/message-of.ts';
import { CHE_DO } from '../../../common/temple/tables.ts';
import type { CloudStatus } from '../../../types/cloud.ts';
import type { DonateConfigAnswer } from '../../../types/donations.ts';
import type { TempleMode } from '../../../types/temple.ts';
import { Autosave } from '../../shared/lib/autosave.ts';
import { byId } from '../../shared/lib/dom.ts';
import {
  callDonate,
  callerOf,
  choiceRow,
  field,
  notice,
  noticeFailure,
  setTextOf,
} from '../../shared/lib/setup-page/page.ts';
import { setField } from '../../shared/lib/touched.ts';
import { formatTime } from '../../shared/lib/vietnamese.ts';
import type { DonationState } from '../frame/donation-state.ts';
import type { TempleState } from '../frame/temple-state.ts';

const LONGEST_NAME = 40;
const NAME_PAUSE_MS = 800;
const OPT_IN_PAUSE_MS = 600;

const MODE_CHOSEN: Record<TempleMode, string> = {
  qua: 'Đã chọn Chỉ quà TikTok — quà tặng trong live thành công đức, không cần trang donate.',
  'qua-donate': 'Đã chọn Quà + Donate — nhớ dùng bộ Chùa ở Trang Donate và kết nối SePay.',
};

interface MeritSettings {
  /** The cloud account that they were read for. */
  account: string | null;
  ownName: string;
  defaultName: string;
  thamGiaBxh: boolean;
  cheDo: TempleMode | null;
}

const callCloud = callerOf('/api/cloud', 'Chưa thực hiện được.');
const accountName = async () => (await callCloud<CloudStatus>('/status')).username;

const nameOf = (text: unknown): string =>
  typeof text === 'string' ? catChu(text.trim().replace(/\s+/g, ' '), LONGEST_NAME) : '';

async function readSettings(): Promise<MeritSettings> {
  const account = await accountName();
  const config = pageConfigOf(await callDonate<DonateConfigAnswer>('/config'));
  const { tenChua, thamGiaBxh, cheDo } = asFields(config?.congDuc);
  return {
    account,
    ownName: nameOf(tenChua),
    defaultName: nameOf(`Chùa ${config?.displayName ?? ''}`),
    thamGiaBxh: thamGiaBxh !== false,
    cheDo: chon(cheDo, CHE_DO, null),
  };
}

function showSaving(text: string, isError = false): void {
  setTextOf('tu-luu', text);
  byId('tu-luu').classList.toggle('error', isError);
}

export class MeritConfigCard {
  /** Null until they are read: defaults must never overwrite what the cloud has. */
  private settings: MeritSettings | null = null;
  private modeBeingSaved: TempleMode | null = null;
  private lastWrite: Promise<unknown> = Promise.resolve();
  private readonly autosave = new Autosave(systemClock, NAME_PAUSE_MS, () => this.saveNameAndOptIn());
  private readonly markMode = choiceRow('che-do', mode => void this.chooseMode(mode as TempleMode));
  private readonly temple: TempleState;
  private readonly donations: DonationState;

  constructor(temple: TempleState, donations: DonationState) {
    this.temple = temple;
    this.donations = donations;
    const [name, optIn] = [field('ten-chua'), field('tham-gia')];
    name.oninput = () => this.edit({ ownName: nameOf(name.value) }, NAME_PAUSE_MS);
    name.onblur = () => this.drawFields();
    optIn.onchange = () => this.edit({ thamGiaBxh: optIn.checked }, OPT_IN_PAUSE_MS);
    temple.onState(() => this.drawMode());
    donations.onRead = () => this.drawMode();
    void this.load();
  }

  private get shownMode(): TempleMode {
    return this.modeBeingSaved ?? this.temple.state?.cheDo ?? this.settings?.cheDo ?? 'qua';
  }

  private async load(): Promise<void> {
    this.settings = null;
    try {
      this.settings = await readSettings();
    } catch (error) {
      noticeFailure(error);
    }
    this.drawFields();
    this.drawMode();
  }

  private drawFields(): void {
    if (!this.settings) return;
    setField(field('ten-chua'), this.settings.ownName || this.settings.defaultName);
    field('tham-gia').checked = this.settings.thamGiaBxh;
  }

  private drawMode(): void {
    const isReady = this.temple.state?.boDonate === 'chua' && this.donations.isWebhookVerified;
    this.markMode(this.shownMode);
    byId('che-do-sepay').hidden = this.shownMode === 'qua' || isReady;
  }

  private edit(change: Partial<MeritSettings>, pauseMs: number): void {
    if (this.settings) Object.assign(this.settings, change);
    showSaving('Đang chờ tự lưu…');
    this.autosave.later(pauseMs);
  }

  private async saveNameAndOptIn(): Promise<void> {
    if (!this.settings) return showSaving('Chưa tải xong thiết lập từ máy chủ — chưa lưu.', true);
    showSaving('Đang tự lưu…');
    try {
      await this.write(this.settings);
      showSaving(`✓ Đã tự lưu lúc ${formatTime(Date.now())}`);
    } catch (error) {
      showSaving(`Chưa tự lưu: ${messageOf(error)}`, true);
    }
  }

  private async chooseMode(mode: TempleMode): Promise<void> {
    const { settings } = this;
    if (settings?.cheDo && mode === this.shownMode) return;
    if (!settings) {
      notice('Chưa tải xong thiết lập từ máy chủ — thử lại sau giây lát.', true);
      return this.drawMode();
    }
    this.modeBeingSaved = mode;
    this.drawMode();
    try {
      await this.write(settings, mode);
      notice(MODE_CHOSEN[mode]);
    } catch (error) {
      notice(`Chưa đổi được chế độ: ${messageOf(error)}`, true);
    }
    if (this.modeBeingSaved === mode) this.modeBeingSaved = null;
    this.drawMode();
  }

  /** Every write carries the whole object, so writes take turns, and each is built when its turn has come. */
  private write(settings: MeritSettings, newMode?: TempleMode): Promise<void> {
    const send = async () => {
      await this.checkAccount(settings);
      const cheDo = newMode ?? settings.cheDo;
      const tenChua = settings.ownName || settings.defaultName;
      const congDuc = {
        ...CONG_DUC_MAC_DINH,
        tenChua,
        thamGiaBxh: settings.thamGiaBxh,
        ...(cheDo && { cheDo }),
      };
      await callDonate('/config', { congDuc });
      settings.cheDo = cheDo;
      await this.temple.call('/controls', { tenChua, cheDo: newMode });
    };
    const written = this.lastWrite.then(send, send);
    this.lastWrite = written;
    return written;
  }

  /** Somebody may have signed in as another streamer in another window. */
  private async checkAccount({ account }: MeritSettings): Promise<void> {
    if ((await accountName()) === account) return;
    field('ten-chua').blur();
    await this.load();
    throw new Error('Tài khoản VZL đã đổi — trang vừa đọc lại thiết lập, hãy chỉnh lại.');
  }
}
