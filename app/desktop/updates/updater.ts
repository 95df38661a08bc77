// Looks for a newer version, offers it, downloads it once the user agrees and restarts into the installer. What
// it does by itself is silent when it fails, and waits while a show runs.
import { app, dialog } from 'electron';
import type { AppUpdater, ProgressInfo, UpdateInfo } from 'electron-updater';
import type { Clock } from '../../common/clock.ts';
import { MAKER_DOWNLOADS_URL } from '../../common/cloud/addresses.ts';
import { asFields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { messageOf } from '../../common/message-of.ts';
import { CAN_THUC as BUSY_STATES } from '../../common/reader-states.ts';
import { every } from '../../common/timers.ts';
import * as capNhat from '../../server/cap-nhat.ts';
import type { UpdateFeed } from '../../types/desktop.ts';
import type { ReaderStatusName } from '../../types/live.ts';
import { RUNNING_TIP } from '../tray.ts';
import { docGhiChu, isNewer, withoutQueries } from './release-texts.ts';

const FIRST_CHECK_MS = 10_000;
const RECHECK_MS = 6 * 60 * 60_000;
const BUSY_RETRY_MS = 10 * 60_000;
/** Time for the page to say that the app restarts. */
const INSTALL_DELAY_MS = 1400;

const FEED_CHINH_THUC = MAKER_DOWNLOADS_URL;
const DOWNLOADING_TIP = 'Velmora — đang tải bản mới';
const FRESH = { phanTram: 0, daTai: 0, tong: 0, tocDo: 0, loi: null };

export interface UpdaterSetting {
  client: AppUpdater;
  platform: NodeJS.Platform;
  clock: Clock;
  cloud: { isLoggedIn(): boolean; veKenhSom(): Promise<unknown> };
  reader: { getStatus(): { status: ReaderStatusName } };
  officialFeed?: string;
  /** On macOS a process of its own replaces the app. */
  startMacInstall(update: UpdateInfo, feed: string): Promise<void>;
  /** The coming quit is real, and for an update. */
  prepareQuit(): void;
  setTrayTip(text: string): void;
  /** Gives the update window, or nothing when none could be opened. */
  moCuaSo(): unknown;
  dongCuaSo(): void;
  baoKhay(version: string): void;
}

const failureText = (error: unknown): string => withoutQueries(messageOf(error));

export class Updater {
  private readonly setting: UpdaterSetting;
  private readonly officialFeed: string;
  /** From the user's yes until the download fails or the app ends; nothing else is written meanwhile. */
  private downloading = false;
  private banMoi: UpdateInfo | null = null;
  private kenhDangDung: UpdateFeed = 'chinh-thuc';
  /** The offer came with a ticket, which runs out. */
  private isOfferEarly = false;

  constructor(setting: UpdaterSetting) {
    this.setting = setting;
    this.officialFeed = setting.officialFeed ?? FEED_CHINH_THUC;
  }

  initUpdater(): void {
    const { client, clock, dongCuaSo } = this.setting;
    client.autoDownload = false;
    client.autoInstallOnAppQuit = false;
    client.disableWebInstaller = true;
    client.logger = null; // it would print the early feed's ticket
    client.on('error', error => console.warn('[cap-nhat]', failureText(error).split('\n')[0]));
    client.on('download-progress', progress => this.showProgress(progress));
    client.on('update-downloaded', () => this.install());
    capNhat.dangKy({ tai: () => this.batDauTai(), deSau: dongCuaSo, kiemTra: () => this.checkNow() });
    if (!app.isPackaged) return;
    clock.after(FIRST_CHECK_MS, () => this.checkUnasked());
    every(clock, RECHECK_MS, 'cap-nhat', () => this.checkUnasked());
  }

  checkNow(): void {
    guarded('cap-nhat', () => {
      if (app.isPackaged) return this.runCheck(false);
      const message = 'Chức năng cập nhật chỉ hoạt động ở bản đã cài đặt.';
      return dialog.showMessageBox({ type: 'info', title: 'Bản chạy từ mã nguồn', message });
    });
  }

  /** One offer in a run is enough. */
  private checkUnasked(): void {
    if (this.banMoi) return;
    const { reader, clock } = this.setting;
    if (BUSY_STATES.has(reader.getStatus().status)) clock.after(BUSY_RETRY_MS, () => this.checkUnasked());
    else guarded('cap-nhat', () => this.runCheck(true));
  }

  private async runCheck(isAutomatic: boolean): Promise<void> {
    const outcome = await this.lookUnlessDownloading().catch(error => ({ loi: failureText(error) }));
    if (!this.downloading && 'update' in outcome && outcome.update) return this.moiCapNhat(outcome.update);
    if (isAutomatic) return;
    if (!this.downloading) {
      const running = { phienBan: null, phienBanHienTai: app.getVersion() };
      if ('loi' in outcome) capNhat.dat({ giaiDoan: 'loi', ...running, loi: outcome.loi });
      else capNhat.dat({ giaiDoan: 'moi-nhat', ...running, ghiChu: '', loi: null });
    }
    this.setting.moCuaSo();
  }

  /** The user may accept an earlier offer while the cloud is asked. */
  private async lookUnlessDownloading(): Promise<{ update: UpdateInfo | null }> {
    const earlyFeed = this.downloading ? null : await this.askForEarlyFeed();
    return { update: this.downloading ? null : await this.findNewer(earlyFeed) };
  }

  /** Asked at every check, so that a new partner gets it at once. */
  private async askForEarlyFeed(): Promise<string | null> {
    const { cloud, platform } = this.setting;
    if (platform === 'darwin' || !cloud.isLoggedIn()) return null;
    const { feed } = asFields(await cloud.veKenhSom().catch(() => null)); // refused to all but partners
    return typeof feed === 'string' && feed ? feed : null;
  }

  private chonKenh(earlyFeed: string | null): void {
    this.setting.client.setFeedURL({
      provider: 'generic',
      url: earlyFeed ?? this.officialFeed,
      channel: 'latest',
    });
    this.kenhDangDung = earlyFeed ? 'ban-som' : 'chinh-thuc';
    capNhat.dat({ kenh: this.kenhDangDung });
  }

  private async findNewer(earlyFeed: string | null): Promise<UpdateInfo | null> {
    this.chonKenh(earlyFeed);
    const result = await this.setting.client.checkForUpdates();
    return result?.isUpdateAvailable && isNewer(result.updateInfo.version, app.getVersion())
      ? result.updateInfo
      : null;
  }

  private async moiCapNhat(update: UpdateInfo): Promise<void> {
    this.keepOffer(update);
    capNhat.dat({ giaiDoan: 'co-ban-moi', ...this.offerTexts(update), ...FRESH });
    this.setting.baoKhay(update.version); // all that a user in a full-screen OBS sees
    if (this.setting.moCuaSo()) return;
    const { response } = await dialog.showMessageBox({
      type: 'question',
      title: 'Có bản mới',
      message: `Velmora ${update.version} đã sẵn sàng.`,
      buttons: ['Cập nhật ngay', 'Để sau'],
      defaultId: 0,
      cancelId: 1,
    });
    if (response === 0) await this.batDauTai();
  }

  private keepOffer(update: UpdateInfo): void {
    this.banMoi = update;
    this.isOfferEarly = this.kenhDangDung === 'ban-som';
  }

  private offerTexts({ version, releaseNotes }: UpdateInfo) {
    return { phienBan: version, phienBanHienTai: app.getVersion(), ghiChu: docGhiChu(releaseNotes) };
  }

  private async batDauTai(): Promise<void> {
    const { banMoi } = this;
    if (!banMoi || this.downloading) return;
    const { platform, startMacInstall, setTrayTip } = this.setting;
    this.downloading = platform !== 'darwin';
    capNhat.dat({ giaiDoan: 'dang-tai', ...this.offerTexts(banMoi), ...FRESH });
    setTrayTip(`${DOWNLOADING_TIP}…`);
    try {
      await (platform === 'darwin' ? startMacInstall(banMoi, this.officialFeed) : this.download());
    } catch (error) {
      this.downloading = false;
      setTrayTip(RUNNING_TIP);
      capNhat.dat({ giaiDoan: 'loi', loi: failureText(error) });
    }
  }

  private async download(): Promise<void> {
    if (this.isOfferEarly) {
      const update = await this.findNewer(await this.askForEarlyFeed());
      if (!update) throw new Error('Bản sớm này hiện không tải được.');
      this.keepOffer(update);
      capNhat.dat(this.offerTexts(update));
    }
    await this.setting.client.downloadUpdate();
  }

  private showProgress({ percent = 0, transferred = 0, total = 0, bytesPerSecond = 0 }: ProgressInfo): void {
    if (capNhat.doc().giaiDoan !== 'dang-tai') return;
    this.setting.setTrayTip(`${DOWNLOADING_TIP} ${Math.round(percent)}%`);
    capNhat.dat({ phanTram: percent, daTai: transferred, tong: total, tocDo: bytesPerSecond });
  }

  private install(): void {
    const { client, clock, prepareQuit } = this.setting;
    capNhat.dat({ giaiDoan: 'xong', phanTram: 100 });
    prepareQuit();
    clock.after(INSTALL_DELAY_MS, () => client.quitAndInstall(true, true));
  }
}
