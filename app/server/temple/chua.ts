// The temple of merit: gifts become merit that the cloud keeps, and the room builds a temple together.
// What comes from the room only touches memory; the cloud is reached from the two ticks.

import { EventEmitter } from 'node:events';
import { type Clock, systemClock } from '../../common/clock.ts';
import type { Fields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { congTrinhView } from '../../common/temple/construction.ts';
import { CONG_TRINH, DOC_TU, DU_AN } from '../../common/temple/tables.ts';
import { withoutAt } from '../../common/tiktok-id.ts';
import { every } from '../../common/timers.ts';
import type { LiveComment, LiveEvent } from '../../types/live.ts';
import type * as Types from '../../types/temple.ts';
import { AccountRecord, type RecordStore } from '../cloud/account-record.ts';
import { hearPage, type PageSocket } from '../core/event-channel.ts';
import { UserError } from '../core/http.ts';
import type { DonorPage } from '../donations/donor-page.ts';
import type { LiveSession } from '../live/live-session.ts';
import { GUI_MS } from './cloud-failures.ts';
import { Construction } from './construction.ts';
import { applyControls } from './controls.ts';
import { FreeGames, isGameRequest } from './free-games.ts';
import { GiftVoices } from './gift-voices.ts';
import { giftNameOf, laQuaNghiep } from './karma.ts';
import type { TempleLocalState } from './local-state.ts';
import { LocalStore } from './local-store.ts';
import { MeritQueue } from './merit-queue.ts';
import { TempleOverlays, type TempleOverlayViewer } from './overlays.ts';
import { anhChua, anhView } from './picture.ts';
import { ritualFor, xuCua } from './rituals.ts';
import { HOI_MS, Season } from './season.ts';
import { TeamHeartPause } from './team-heart-pause.ts';
import type { Temple, TempleCloud } from './temple-parts.ts';
import { TestEffects } from './test-effects.ts';
import { chu, floorWithin, tiktokIdCua, webPicture } from './text.ts';
import { Top50 } from './top50.ts';
import { Verification } from './verification.ts';
import { tapBoardOf, WoodenFish } from './wooden-fish.ts';

/**
 * Upper bound of the poll timer's interval; a smaller hoiMs shortens it.
 */
const POLL_TICK_MS = 2000;
const LONGEST_COMMENT = 500;

export interface ChuaOptions {
  settings: RecordStore;
  cloud: TempleCloud;
  live: Pick<LiveSession, 'mark'>;
  clock?: Clock;
  random?: () => number;
  /** Without timers the owner drives the senders and the polls. */
  timers?: boolean;
  guiMs?: number;
  hoiMs?: number;
  /** Without one, its theme counts as the temple's. */
  donorPage?: Pick<DonorPage, 'look'>;
  /** The donation overlay shows the temple's board. */
  coLopPhuKhac?: () => boolean;
  /** The room owner's picture. */
  anhTiktok?: () => string | null | undefined;
}

/** Not the streamer's own doing, and no donation. */
const isOfRoom = (effect: Types.TempleEffect): boolean =>
  !effect.thu && effect.loai !== 'xong-hua' && !(effect.loai === 'danh-hieu' && effect.nguoi === 'thi-chu');

/**
 * Joins the parts of the temple and passes live events, page messages and the streamer's commands
 * to them. A gift changes the merit queue and the construction in memory, and overlays learn of it
 * through effects and state packages. Most parts hold this object and reach each other, the clock
 * and the local state through it.
 */
export class Chua extends EventEmitter<{ bxh: []; 'su-phu': [Types.TempleMasterPackage] }> implements Temple {
  /** The like leaderboard's state, from which the tap board is drawn. */
  layTim: (() => unknown) | undefined;
  readonly clock: Clock;
  readonly cloud: TempleCloud;
  readonly account: AccountRecord;
  readonly voices: GiftVoices;
  /**
   * The arrows look up clock and voices when they are called; neither is set yet when this field
   * is initialised.
   */
  readonly overlays = new TempleOverlays(
    () => this.clock.steady(),
    effect => this.voices.note(effect),
  );
  readonly season: Season;
  /**
   * Built by a field initialiser, as are construction and pause, so before the constructor body
   * sets clock, cloud and account. Their constructors may keep the reference to the temple but
   * must not read those fields from it.
   */
  readonly top50 = new Top50(this);
  readonly merit: MeritQueue;
  readonly verification: Verification;
  private readonly store: LocalStore;
  private readonly construction = new Construction(this);
  private readonly pause = new TeamHeartPause(this);
  private readonly games: FreeGames;
  private readonly fish: WoodenFish;
  private readonly tests: TestEffects;
  private readonly options: ChuaOptions;
  /**
   * The tap board as JSON, as doiTim last saw it. The empty start value equals no JSON text, so
   * the first call broadcasts.
   */
  private lastTapBoard = '';
  private closed = false;

  constructor(options: ChuaOptions) {
    super();
    const { settings, cloud, clock = systemClock, random = Math.random, timers = true } = options;
    const { guiMs = GUI_MS, hoiMs = HOI_MS, coLopPhuKhac = () => false } = options;
    if (!settings || !cloud) throw new Error('Chùa Công Đức cần kho cấu hình và kết nối cloud.');
    this.options = options;
    this.cloud = cloud;
    // Parts schedule through this wrapper, so a callback that comes due after close does nothing,
    // and the others run inside guarded.
    this.clock = {
      now: () => clock.now(),
      steady: () => clock.steady(),
      after: (delayMs, run) => clock.after(delayMs, () => this.closed || guarded('chua', run)),
    };
    // Run when the account changes: the old account's state is flushed before the new one's is
    // loaded. Both use parts that are created further down.
    const [onLeave, onEnter] = [() => this.flush(), () => this.loadAccount()];
    this.account = new AccountRecord({ settings, cloud, prefix: 'chua_v1_', onLeave, onEnter });
    this.store = new LocalStore(this.account, this.clock);
    this.voices = new GiftVoices(this, settings);
    this.season = new Season(this, { hoiMs, coLopPhuKhac, onBoardChange: () => this.emit('bxh') });
    this.merit = new MeritQueue(this, () => this.season.makeDue());
    this.verification = new Verification(this);
    this.games = new FreeGames(this, random);
    this.fish = new WoodenFish(this, () => this.bangTim());
    this.tests = new TestEffects(this, random);
    // Must come after all parts exist, because entering an account runs loadAccount, which resets
    // the season, the merit queue and the verification.
    this.account.syncIdentity();
    if (!timers) return;
    every(this.clock, guiMs, 'chua', () => Promise.all([this.merit.guiDi(), this.verification.guiXacMinh()]));
    // Ticks at the shorter of the two intervals: a hoiMs of 10000 ticks every 2000 ms, one of 500
    // every 500 ms. Season gets the full hoiMs as well.
    every(this.clock, Math.min(hoiMs, POLL_TICK_MS), 'chua', () =>
      Promise.all([this.season.hoiTrangThai(), this.top50.hoiTop50()]),
    );
  }

  close(): void {
    // Set before the flush, so that callbacks still scheduled can no longer run behind it.
    this.closed = true;
    this.flush();
    this.overlays.clear();
  }

  private flush(): void {
    // Comes before the save, so that whatever the season leaves in the local state is part of it.
    this.season.keepNewest();
    this.store.luuNgay();
  }

  // The account

  get local(): TempleLocalState {
    // Looked up on each access. A reference held across syncIdentity may belong to the account
    // that was just left.
    return this.store.state;
  }

  /**
   * Has a side effect: it follows a changed login first, which can flush, load and broadcast.
   * After close it answers false without touching the account.
   */
  isSignedIn(): boolean {
    if (this.closed) return false;
    this.account.syncIdentity();
    return this.account.identity !== null;
  }

  henLuu(): void {
    this.store.henLuu();
  }

  /**
   * The cloud's answer wins over the locally stored mode, and that over a guess from the donation
   * page. With neither known, the theme 'chua' gives 'qua-donate' and another theme gives 'qua'.
   */
  cheDo(): Types.TempleMode {
    return (
      this.season.trangThai?.cheDo ?? this.local.cheDo ?? (this.boDonate === 'chua' ? 'qua-donate' : 'qua')
    );
  }

  /** With donations the cloud takes merit only while the donation page wears the temple theme. */
  dangChay(): boolean {
    // Reads the identity as it stands, without following the login, so goi can use it. Callers
    // that need the current account sync first.
    if (this.account.identity === null || !this.local.batTro) return false;
    return this.cheDo() === 'qua' || this.boDonate === 'chua';
  }

  private get boDonate(): string {
    return this.options.donorPage?.look.bo ?? 'chua';
  }

  private loadAccount(): void {
    // The store loads first, so the parts start again from the new account's state; the broadcast
    // comes last, so pages see the finished change.
    this.store.load();
    for (const part of [this.season, this.merit, this.verification]) part.reset();
    this.top50.restore();
    this.broadcast();
  }

  // The live room

  /** Gives the coins that count for merit. */
  nhanQua(gift: LiveEvent): number {
    const { type, user, meta } = gift;
    // Test gifts and events other than gifts count as 0 coins and leave before the account is
    // touched.
    const xu = type === 'gift' && !meta.thu ? xuCua(gift) : 0;
    // The order matters: isSignedIn follows the login, and only then do dangChay and the local
    // state below speak of the right account.
    if (xu === 0 || !this.isSignedIn() || !this.dangChay()) return 0;
    const { nghiep, nghiLe, docTu } = this.local;
    const tiktokId = tiktokIdCua(meta.uniqueId);
    const ten = withoutAt(chu(user, 60)) || tiktokId || 'Người xem TikTok';
    const avatar = webPicture(meta.avatar);
    // Such a gift works against the construction. It earns no merit and gets no ritual, hence the
    // 0.
    if (laQuaNghiep(nghiep, gift)) {
      this.construction.taoNghiep(xu, chu(ten, 30), avatar);
      return 0;
    }
    // Merit and construction are counted even with rituals switched off. A new stage plays its
    // effect from xayCongTrinh, so it is handed to the overlays ahead of the giver's ritual.
    this.merit.add({ tiktokId, ten }, xu);
    this.construction.xayCongTrinh(xu, ten);
    const offering = {
      qua: giftNameOf(gift),
      so: floorWithin(meta.repeatCount, 1),
      anh: webPicture(meta.giftImage),
    };
    if (nghiLe) this.overlays.phat(ritualFor({ ten, xu, avatar, ...offering }, docTu));
    return xu;
  }

  /** True when a game took the comment or its code was queued. */
  nhanBinhLuan(comment: LiveComment): boolean {
    const { text, uniqueId } = comment;
    // The length is checked before normalising, so an overlong comment costs nothing more.
    if (!text || text.length > LONGEST_COMMENT) return false;
    const composed = text.normalize('NFC');
    // With an overlay open, a game request ends here even if the game turns it down. Anything else
    // goes to the verification in its original, uncomposed text.
    if (this.overlays.isOpen() && isGameRequest(composed)) return this.games.choiBinhLuan(comment, composed);
    return this.verification.takeComment(text, uniqueId);
  }

  nhanSuKien(followOrShare: LiveEvent): boolean {
    return this.games.nhanSuKien(followOrShare);
  }

  nhanTim(like: LiveEvent): void {
    this.fish.nhanTim(like);
  }

  /** The like leaderboard may have changed. */
  doiTim(): void {
    // Compares content, so a call that leaves the board as it was sends nothing to the pages.
    const board = JSON.stringify(this.bangTim());
    if (board === this.lastTapBoard) return;
    this.lastTapBoard = board;
    this.broadcast();
  }

  private bangTim(): Types.TempleTapBoard {
    // A leaderboard that throws is logged and counts as an empty board; otherwise its error would
    // stop each state package, since goi builds on this.
    try {
      return tapBoardOf(this.layTim?.());
    } catch (error) {
      console.error('[chua-tim]', error);
      return tapBoardOf(null);
    }
  }

  // The overlays

  attachSocket(socket: PageSocket): void {
    hearPage(socket, 'chua-register', ({ preview }) => {
      // Stored before registering, because socket.data itself is handed over as the page's place.
      socket.data.xemTruoc = preview === true;
      this.register(socket.id, {
        place: socket.data,
        send: state => socket.emit('chua-trang-thai', state),
        sendHieuUng: effect =>
          socket.emit('chua-hieu-ung', this.options.live.mark(effect, !isOfRoom(effect))),
        sendGoMo: stroke => socket.emit('chua-go-mo', stroke),
      });
    });
    hearPage(socket, 'chua-heartbeat', () => this.heartbeat(socket.id));
    hearPage(socket, 'page-shown', () => {
      this.heartbeat(socket.id);
      if (socket.data.isHidden) this.timDoiDien(socket.id, false);
    });
    hearPage(socket, 'tim-doi-dien', ({ dang }) => {
      // A page can claim the state only while it counts as seen, but its release is accepted at
      // any time.
      const isSeen = this.overlays.isSeenBeside(socket.data);
      this.timDoiDien(socket.id, dang === true && isSeen);
    });
    hearPage(socket, 'disconnect', () => {
      this.overlays.unregister(socket.id);
      // A page that disconnects must release its claim here, as it can no longer send the message
      // itself.
      this.timDoiDien(socket.id, false);
    });
  }

  register(pageId: string, page: TempleOverlayViewer): void {
    // Follows the login before the page is listed. A change of account broadcasts, and the new
    // page would otherwise receive that package and then its welcome too.
    this.account.syncIdentity();
    this.overlays.register(pageId, page);
    this.welcome(pageId);
  }

  heartbeat(pageId: string): void {
    if (this.overlays.heartbeat(pageId)) this.welcome(pageId);
  }

  private welcome(pageId: string): void {
    // The page gets what is known at once. Missing cloud data is requested without waiting, so a
    // slow cloud does not hold up the first picture.
    this.overlays.viewers.get(pageId)?.send(this.goi());
    if (!this.season.trangThai) void this.season.hoiTrangThai({ ep: true });
    if (!this.top50.list) void this.top50.hoiTop50({ ep: true });
  }

  timDoiDien(pageId: string, dang: boolean): void {
    this.pause.timDoiDien(pageId, dang);
  }

  broadcast(): void {
    // Building a package is skipped when nobody watches; otherwise one package is built and shared
    // by all pages.
    if (this.overlays.viewers.size === 0) return;
    const state = this.goi();
    this.overlays.sendEach(page => page.send(state));
  }

  /** Must not follow the login: a change of account broadcasts. */
  goi(): Types.TempleOverlayPackage {
    const bangTim = this.bangTim();
    return {
      ...this.sharedState(),
      timDoi: this.pause.dangTimDoi(),
      tim: bangTim.top.slice(0, 10).map(({ ten, avatar, tim }) => ({ ten, avatar, tim })),
      bangTim,
      loiHua: this.construction.loiHuaView(),
      top50: this.top50.top50View(this.options.donorPage?.look.slug ?? null, this.season.trangThai?.tenChua),
    };
  }

  anhChua(): string | null {
    const { donorPage, anhTiktok } = this.options;
    return anhChua(this.local, [donorPage?.look.avatar, anhTiktok?.()]);
  }

  private sharedState(): Types.TempleSharedState {
    const { batTro, khung, amLuong, coHieuUng, buoi } = this.local;
    return {
      batTro,
      dangChay: this.dangChay(),
      cheDo: this.cheDo(),
      trangThai: this.season.trangThai,
      khung,
      amLuong,
      coHieuUng,
      congTrinh: congTrinhView(buoi),
      anh: anhView(this.anhChua()),
    };
  }

  // The streamer

  state(): Types.TempleAdminState {
    // Must run before the local state is read, since following the login can replace it.
    const loggedIn = this.isSignedIn();
    const { docTu, nghiLe, xinXam, denHoa, anhNguon, anhRieng, nghiep, loiHua } = this.local;
    return {
      loggedIn,
      ...this.sharedState(),
      ...this.merit.report(),
      boDonate: this.boDonate,
      docTu,
      docTuDs: DOC_TU,
      nghiLe,
      xinXam,
      denHoa,
      congTrinhMoc: CONG_TRINH,
      anhNguon,
      coAnhRieng: anhRieng !== null,
      nghiep,
      loiHua,
      hua: this.construction.loiHuaView(),
      xacMinh: this.verification.report(),
      hoiLuc: this.season.hoiXongLuc,
      loiHoi: this.season.loiHoi,
      obs: this.overlays.alive() !== null,
      duAnCoDinh: DU_AN,
      top50: this.top50.list?.ds.length ?? null,
      loiTop50: this.top50.loiTop50,
    };
  }

  suPhu(): Types.TempleMasterPackage {
    this.account.syncIdentity();
    return { dangChay: this.dangChay(), hua: this.construction.loiHuaView() };
  }

  announcePromises(): void {
    this.emit('su-phu', this.suPhu());
  }

  controls(patch: Fields): Types.TempleAdminState {
    if (!this.isSignedIn()) throw new UserError(400, 'Đăng nhập tài khoản VZL để dùng Chùa Công Đức.');
    // Asked for before the patch is applied, so if applyControls throws halfway, the save has
    // already been requested. On success luuNgay follows directly.
    this.henLuu();
    applyControls(this, patch);
    this.store.luuNgay();
    this.broadcast();
    this.emit('bxh');
    this.announcePromises();
    return this.state();
  }

  xongHua(id: string): Types.TempleAdminState {
    this.account.syncIdentity();
    this.construction.xongHua(id);
    return this.state();
  }

  thu(kind: string, { chiXemTruoc = false } = {}): Types.TempleTestAnswer {
    this.account.syncIdentity();
    const thu = this.tests.play(kind, this.season.trangThai, chiXemTruoc);
    // The key thu is left out entirely when the test gave no answer.
    return { ...this.state(), ...(thu && { thu }) };
  }

  xacNhan(donorId: string): Promise<Types.WaitingDonorsAnswer> {
    return this.verification.xacNhan(donorId, () => this.season.hoiTrangThai({ ep: true }));
  }

  async sync(): Promise<Types.TempleAdminState> {
    // Sends before it asks, one after the other, so the state polled last can already reflect the
    // merit and verifications just delivered.
    await this.merit.guiDi({ ep: true });
    await this.verification.guiXacMinh({ ep: true });
    await this.season.hoiTrangThai({ ep: true });
    return this.state();
  }
}
