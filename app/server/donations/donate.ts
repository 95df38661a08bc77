// The only road of a confirmed donation to the stream: one at a time, under the cloud's lease, on one overlay.
import { randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { type Clock, systemClock } from '../../common/clock.ts';
import { congDucCua } from '../../common/donations/merit.ts';
import { isFrameOver, isPastReveal, playedMs } from '../../common/donations/play-time.ts';
import { asFields, type Fields } from '../../common/fields.ts';
import { every } from '../../common/timers.ts';
import type * as Types from '../../types/donations.ts';
import { AccountRecord, type RecordStore } from '../cloud/account-record.ts';
import { hearPage, type PageSocket } from '../core/event-channel.ts';
import { UserError } from '../core/http.ts';
import { OverlayRegistry } from '../core/overlay-registry.ts';
import type { PagePlace } from '../core/page-standing.ts';
import { ClaimCycle } from './claim-cycle.ts';
import type { DonateCloud } from './donate-cloud.ts';
import { DonorPage } from './donor-page.ts';
import { isStale } from './events.ts';
import { type ActiveDonation, applyControls, book, lookOf, playingIn, readRecord } from './record.ts';
import { type AccountMemory, freshMemory, type Relay } from './relay-parts.ts';
import { TestItem } from './test-item.ts';
import { BAN_CHAY, packagesOf, snapshotOf, type TempleTop } from './views.ts';
import { Voices } from './voices.ts';

const WATCH_MS = 750;
/** How long past its frame an item waits for the report of its end: a voice may still be reading. */
const GIU_DOC_MS = 35_000;
/** The card of an item stands still during a pause, and one that was forgotten would stay on the picture. */
const LONGEST_PAUSE_MS = 600_000;

export interface DonateOptions {
  settings: RecordStore;
  cloud: DonateCloud;
  clock?: Clock;
  pollMs?: number;
  /** Without timers the owner drives `cycle` and `watch`. */
  timers?: boolean;
  /** Turns donations on whenever an account's record is loaded. */
  batKhiMo?: boolean;
}

type Send = (playback: Types.DonatePlayback) => void;

export class Donate extends EventEmitter<{ change: [] }> implements Relay {
  /** The temple's season board, which the ticker shows in the temple theme. */
  topChua: TempleTop | undefined;
  readonly cloud: DonateCloud;
  readonly account: AccountRecord;
  readonly page: DonorPage;
  memory: AccountMemory = freshMemory(readRecord(null));
  private readonly clock: Clock;
  private readonly overlays = new OverlayRegistry<{ place: PagePlace; send: Send }>(
    () => this.steady(),
    id => playingIn(this.memory.record)?.audioOutputId === id,
  );
  private readonly testItem: TestItem;
  private readonly voices: Voices;
  private readonly stops: (() => void)[] = [];
  private announcedOutput: string | null = null;
  /** The item whose answers the pages were sent. */
  private lastReveal: ActiveDonation | null = null;
  private syncing = false;
  private closed = false;

  constructor(options: DonateOptions) {
    super();
    const { settings, cloud, clock = systemClock, pollMs = 4000, timers = true, batKhiMo = false } = options;
    if (!settings || !cloud) throw new Error('Donate cần kho cấu hình và kết nối cloud.');
    this.cloud = cloud;
    this.clock = clock;
    this.testItem = new TestItem(clock, () => this.broadcast());
    this.voices = new Voices(cloud);
    const onEnter = () => this.loadAccount(batKhiMo);
    this.account = new AccountRecord({ settings, cloud, prefix: 'donate_v1_', onEnter });
    this.page = new DonorPage(cloud, this.account);
    this.page.on('change', () => this.takePage());
    this.account.syncIdentity();
    if (!timers) return;
    this.stops.push(every(clock, pollMs, 'donate', () => this.cycle()));
    this.stops.push(every(clock, WATCH_MS, 'donate', () => this.watch()));
  }

  get viewers(): ReadonlyMap<string, unknown> {
    return this.overlays.viewers;
  }

  get enabled(): boolean {
    return this.memory.record.enabled;
  }

  now(): number {
    return this.clock.now();
  }

  steady(): number {
    return this.clock.steady();
  }

  isStale(event: Types.DonationEvent): boolean {
    return isStale(event, this.cloud.now());
  }

  close(): void {
    this.closed = true;
    for (const stop of this.stops) stop();
    this.testItem.drop();
    this.overlays.clear();
  }

  // The account's record

  private loadAccount(switchOn: boolean): void {
    this.testItem.drop();
    this.voices.forget();
    const isSignedIn = this.account.identity !== null;
    this.memory = freshMemory(readRecord(null));
    try {
      const stored = this.account.read();
      this.page.enter(asFields(stored));
      this.memory.record = readRecord(isSignedIn ? stored : lookOf(stored));
    } catch {
      this.page.enter({});
      this.memory.error = 'Không đọc được lịch sử donate cục bộ.';
    }
    const { record } = this.memory;
    // What had started is never played again.
    const interrupted = playingIn(record);
    if (interrupted) {
      book(record, interrupted, 'expired', this.now());
      record.active = null;
    }
    const turnsOn = switchOn && !record.enabled && isSignedIn;
    if (turnsOn) record.enabled = true;
    if (interrupted || turnsOn) this.persist();
    this.broadcast();
  }

  /** A full disk must not take a paid donation off the air: the show goes on from memory. */
  persist(): void {
    try {
      this.account.write({ ...this.memory.record, ...this.page.look });
    } catch (error) {
      console.error('[donate]', error);
      this.memory.error = 'Không ghi được lịch sử donate cục bộ.';
    }
  }

  commit(): void {
    this.persist();
    this.broadcast();
  }

  // The held donation

  async cycle(): Promise<void> {
    if (this.closed || this.syncing) return;
    this.account.syncIdentity();
    if (this.account.identity === null) return;
    this.syncing = true;
    await new ClaimCycle(this).run();
    this.syncing = false;
    this.emit('change');
  }

  watch(): void {
    this.account.syncIdentity();
    if (this.alive() !== this.announcedOutput) this.broadcast();
    const { record } = this.memory;
    const item = playingIn(record);
    if (!item) return;
    const now = this.steady();
    if (this.lastReveal !== item && isPastReveal(item, now)) {
      this.lastReveal = item;
      this.broadcast();
    }
    // A hidden page draws nothing, and reports only the end of what it reads out: that is still heard.
    const reportMs = this.overlays.isCutOff() && !item.event.tts ? 0 : GIU_DOC_MS;
    const isOverdue = record.paused
      ? now - (item.pausedAt ?? now) > LONGEST_PAUSE_MS
      : playedMs(item, now) > item.durationMs + reportMs;
    if (isOverdue) this.finish('expired');
  }

  /** An overlay's report of the end; true when it finished the item. */
  ended(pageId: string, { eventId, playbackToken }: Fields): boolean {
    this.account.syncIdentity();
    const { record } = this.memory;
    const item = playingIn(record);
    if (!item || record.paused || pageId !== this.alive()) return false;
    const isThisPlay = eventId === item.event.id && playbackToken === item.playbackToken;
    return isThisPlay && isFrameOver(item, this.steady()) && this.finish();
  }

  finish(status: Types.DonationOutcome = 'completed'): boolean {
    const { record } = this.memory;
    if (!record.active) return false;
    book(record, record.active, status, this.now());
    record.active = null;
    this.commit();
    void this.cycle();
    return true;
  }

  // The overlays

  attachSocket(socket: PageSocket): void {
    const send: Send = playback => socket.emit('donate-playback', playback);
    hearPage(socket, 'donate-register', ({ preview, ban = BAN_CHAY }) => {
      // A page of an earlier start is about to reload: what began on it would go on without sound.
      socket.data.xemTruoc = preview === true || ban !== BAN_CHAY;
      this.register(socket.id, socket.data, send);
    });
    hearPage(socket, 'donate-heartbeat', () => this.heartbeat(socket.id));
    hearPage(socket, 'page-shown', () => this.sceneChanged(socket.id));
    hearPage(socket, 'donate-ended', report => this.ended(socket.id, report));
    hearPage(socket, 'donate-thu-xong', ({ id }) => this.thuXong(id));
    hearPage(socket, 'disconnect', () => this.unregister(socket.id));
  }

  register(pageId: string, place: PagePlace, send: Send): void {
    this.account.syncIdentity();
    this.overlays.register(pageId, { place, send });
    this.welcome();
  }

  heartbeat(pageId: string): void {
    if (this.overlays.heartbeat(pageId)) this.welcome();
  }

  /** What was paid while nobody could see it begins as soon as the scene is back. */
  sceneChanged(pageId: string): void {
    if (!this.overlays.has(pageId)) return;
    this.overlays.heartbeat(pageId);
    this.welcome();
  }

  private welcome(): void {
    this.broadcast();
    void this.cycle();
  }

  unregister(pageId: string): void {
    if (this.overlays.unregister(pageId)) this.broadcast();
  }

  alive(): string | null {
    return this.overlays.alive();
  }

  isOnAir(): boolean {
    return this.overlays.isOnAir();
  }

  broadcast(): void {
    const outputId = this.alive();
    const held = this.memory.record.active;
    if (held && outputId !== this.announcedOutput) {
      held.playbackToken = randomUUID();
      this.persist();
    }
    this.announcedOutput = outputId;
    const moment = { now: this.steady(), outputId, testItem: this.testItem.living, topChua: this.topChua };
    const packageFor = packagesOf(this, moment);
    this.overlays.sendEach(({ send }, pageId) => send(packageFor(pageId)));
    this.emit('change');
  }

  private takePage(): void {
    this.memory.error = '';
    this.memory.lastSyncAt = this.now();
    this.commit();
  }

  thuXong(id: unknown): boolean {
    return this.testItem.reportEnd(id);
  }

  tiengDoc(id: string): Promise<Uint8Array> {
    return this.voices.of(id, this, this.testItem.living);
  }

  // The streamer

  state(): Types.DonateState {
    this.account.syncIdentity();
    return snapshotOf(this);
  }

  controls(patch: Fields): Types.DonateState {
    this.account.syncIdentity();
    applyControls(this.memory.record, patch, this.steady());
    this.commit();
    void this.cycle();
    return this.state();
  }

  /** Ends what is held; with an id only that donation, since the page that was pressed may be seconds old. */
  skip(id?: string): Types.DonateState {
    this.account.syncIdentity();
    if (id && id !== this.memory.record.active?.event.id)
      throw new UserError(409, 'Lượt donate đó vừa phát xong, nên không có lượt nào bị bỏ qua.');
    this.finish('skipped');
    return this.state();
  }

  thu(sampleType = ''): Types.DonateTestAnswer {
    if (this.state().active)
      throw new UserError(400, 'Đang phát một lượt donate thật — thử lại sau khi phát xong.');
    const { look, profile } = this.page;
    const merit = look.bo === 'chua' ? congDucCua(profile?.congDuc) : null;
    const { type, durationMs } = this.testItem.fire(sampleType, merit);
    this.broadcast();
    const state = this.state();
    return { ...state, thu: { type, giay: Math.round(durationMs / 1000), daiBat: state.ticker.enabled } };
  }
}
