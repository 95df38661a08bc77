// The honour cards: their configuration, and the state that says who stands on each. Pages only draw it.
import { EventEmitter } from 'node:events';
import { taoMa } from '../../common/clean.ts';
import { type Clock, systemClock } from '../../common/clock.ts';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { MOST_CARDS } from '../../common/honour/cards.ts';
import { parseJson } from '../../common/parse-json.ts';
import { type Coalesced, coalesce } from '../../common/timers.ts';
import type { FrameCatalogueEntry, HonourCard, HonourConfig, HonourState } from '../../types/honour.ts';
import type { LiveEvent, LiveStart, ViewerInfo } from '../../types/live.ts';
import { type LiveSession, PHIEN_MOI_SAU_MS } from '../live/live-session.ts';
import type { SettingsStore } from '../store/settings.ts';
import { FRAMES_DIR, KHUNG_CO_SAN, readCatalogue } from './catalogue.ts';
import { type Cleaning, defaultConfig, lamSach, lamSachThe, theMacDinh } from './config.ts';
import { type Ledger, nguoiCua } from './people.ts';
import { readViewer, SessionTally, type Viewer } from './tally.ts';

const CONFIG_KEY = 'vinh_danh';
const TALLY_KEY = 'vinh_danh_phien';
const UPDATE_DELAY_MS = 1000;
const WRITE_DELAY_MS = 3000;

export interface HonourOptions {
  settings: SettingsStore;
  live: LiveSession;
  soXu?: Ledger;
  /** The time in ms; the clock's unless given. */
  bayGio?: () => number;
  clock?: Clock;
  framesDir?: string;
}

/** The new state, or the user's sentence for a refusal. */
export type HonourAnswer = HonourState | { loi: string };

/**
 * Gifts and entries change the tally and ask for a delayed update; changes to the configuration
 * are stored and sent at once. Both ways end in phatNgay, which works out the whole state anew for
 * the listeners of 'update'.
 */
export class VinhDanh extends EventEmitter<{ update: [HonourState] }> {
  static readonly KHUNG_CO_SAN = KHUNG_CO_SAN;
  static readonly PHIEN_MOI_SAU_MS = PHIEN_MOI_SAU_MS;

  private readonly settings: SettingsStore;
  private readonly soXu: Ledger | undefined;
  private readonly bayGio: () => number;
  private readonly framesDir: string;
  private readonly tally: SessionTally;
  /**
   * Joins the updates of a burst of gifts into one.
   */
  private readonly update: Coalesced;
  private readonly tallyWrite: Coalesced;
  private config: HonourConfig;

  constructor({
    settings,
    live,
    soXu,
    clock = systemClock,
    bayGio = () => clock.now(),
    framesDir = FRAMES_DIR,
  }: HonourOptions) {
    super();
    this.settings = settings;
    this.soXu = soXu;
    this.bayGio = bayGio;
    this.framesDir = framesDir;
    this.update = coalesce(clock, UPDATE_DELAY_MS, 'vinh-danh', () => this.phatNgay());
    // The rows are read when the write runs, not when it is requested, so one write covers the
    // gifts that came in between. The session's stamp is stored beside them.
    this.tallyWrite = coalesce(clock, WRITE_DELAY_MS, 'vinh-danh', () =>
      settings.set(TALLY_KEY, JSON.stringify({ ...live.stamp(), nguoi: this.tally.richestRows() })),
    );

    const stored = parseJson(settings.get(CONFIG_KEY) ?? '');
    // cleaning() reads framesDir and bayGio, so both must be set before this line.
    this.config = isFields(stored) ? lamSach(stored, this.cleaning()) : defaultConfig();
    this.tally = new SessionTally(parseJson(settings.get(TALLY_KEY) ?? ''));
    // Clearing after the load, rather than skipping the load, drops the coins of a finished
    // session but keeps its viewers' names and pictures for cards that name a person.
    if (live.isOver) this.tally.clear();
  }

  dsKhung(): FrameCatalogueEntry[] {
    return readCatalogue(this.framesDir);
  }

  /**
   * People are looked up at each call and put on copies of the cards, so they do not get into the
   * stored configuration. The config in the result is the live object, which callers must not
   * change.
   */
  getState(): HonourState {
    const { config, tally, soXu } = this;
    const the = config.the.map(card => ({ ...card, nguoi: nguoiCua(card, { tally, soXu }) }));
    return { config, khung: this.dsKhung(), the };
  }

  nhanSuKien(event: LiveEvent): void {
    // Test gifts do not count towards the session.
    if (event.type !== 'gift' || event.meta.thu) return;
    if (this.tally.count(event, this.bayGio())) this.henPhatDoi();
  }

  nhanVaoPhong(entrant: Pick<ViewerInfo, keyof Viewer>): void {
    const viewer = readViewer(entrant);
    if (!viewer.id) return;
    // Recorded even when no card names this viewer now, so that a card set to them later can show
    // their name and picture.
    this.tally.ghiDaThay(viewer);
    // a card that is switched off may still be on air, in a source of its own
    if (this.config.the.some(card => card.cheDo === 'tay' && card.tiktokId === viewer.id)) this.henPhatDoi();
  }

  /** Comes with every connect; a reconnect to the same room soon after the last activity goes on with its session. */
  batDauPhien({ isNew }: LiveStart): void {
    // With an empty tally there is nothing to clear, so no update is sent.
    if (!isNew || this.tally.isEmpty) return;
    this.tally.clear();
    this.henPhatDoi();
  }

  /** A `the` that is one card edits that card; anything else is laid over the whole configuration. */
  setConfig(change: Fields): HonourAnswer {
    // Without a `the` the present cards stay. A list replaces them all, and its cards are cleaned
    // without their previous versions: a field left out falls back to the default card, not to its
    // old value.
    if (change['the'] == null || Array.isArray(change['the']))
      return this.store(lamSach({ ...this.config, ...change }, this.cleaning()));
    const fields = asFields(change['the']);
    const index = this.config.the.findIndex(card => card.id === fields['id']);
    if (index < 0) return { loi: 'Không có thẻ này' };
    // Here the old card is passed along, so fields left out keep their values. with() copies the
    // list, which leaves the current configuration as it is until store replaces it.
    return this.storeCards(
      this.config.the.with(index, lamSachThe(fields, this.cleaning(), this.config.the[index])),
    );
  }

  themThe(): HonourAnswer {
    const rank = this.config.the.length + 1;
    if (rank > MOST_CARDS) return { loi: `Tối đa ${MOST_CARDS} thẻ` };
    const cleaning = this.cleaning();
    // The new id is given outright because the default one may be taken: after top1 is deleted
    // from three cards, the next card has rank 3 and would be a second top3.
    const card = lamSachThe({ id: cleaning.newId(), ten: `Thẻ ${rank}` }, cleaning, theMacDinh(rank));
    return this.storeCards([...this.config.the, card]);
  }

  /**
   * An unknown id removes nothing, yet the configuration is still stored and sent.
   */
  xoaThe(id: string): HonourState {
    return this.storeCards(this.config.the.filter(card => card.id !== id));
  }

  datLaiPhien(): HonourState {
    this.tally.clear();
    return this.phatNgay();
  }

  /** Writes a tally that still waits; for the end of the process. */
  flush(): void {
    this.tallyWrite.flush();
  }

  private cleaning(): Cleaning {
    // The frame codes are asked for at each cleaning, so they come from the same catalogue call as
    // the list in the state.
    return { frameCodes: this.dsKhung().map(frame => frame.ma), newId: () => taoMa('vd', this.bayGio()) };
  }

  private storeCards(the: HonourCard[]): HonourState {
    return this.store({ ...this.config, the });
  }

  private store(config: HonourConfig): HonourState {
    // Written before it is taken over: if the write throws, the configuration in memory stays the
    // old one.
    this.settings.set(CONFIG_KEY, JSON.stringify(config));
    this.config = config;
    return this.phatNgay();
  }

  private henPhatDoi(): void {
    this.update.request();
    this.tallyWrite.request();
  }

  private phatNgay(): HonourState {
    // This state already holds what a waiting update would have sent, so that one is dropped.
    this.update.cancel();
    // Needed for datLaiPhien, whose emptied tally must replace the stored one.
    this.tallyWrite.request();
    const state = this.getState();
    this.emit('update', state);
    return state;
  }
}
