/*
 * Turns viewers who enter and fan-club level-ups into turns that a player can show, and keeps the
 * configuration they depend on. An entry passes through coins and rank, the choice of a rule, the
 * list of recent viewers and the cooldown before its turn is built and emitted; a level-up takes a
 * similar path with a rule per tier. Both share one memory of viewers, and the order in which it
 * is read and written matters. Changes of the configuration are stored first, then announced with
 * the whole state. Rehearsals emit their turns through the same event as real ones.
 */
import { EventEmitter } from 'node:events';
import { soNguyen } from '../../common/clean.ts';
import { type Clock, systemClock } from '../../common/clock.ts';
import type { Fields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { TOP_RANKS } from '../../common/room-entry/rules.ts';
import { maLuatLenCap } from '../../common/room-entry/tiers.ts';
import type { FanLevelUp, LedgerPeriod, LedgerPeriodKind, RoomOwner } from '../../types/live.ts';
import type {
  EntryTestReply,
  LevelUpPayload,
  LevelUpTestReply,
  PoolClip,
  RankedViewer,
  RecentViewerRow,
  RoomEntryConfig,
  RoomEntryPayload,
  RoomEntryState,
  RoomEntryTurn,
  RoomHost,
  TopCoinBoard,
} from '../../types/room-entry.ts';
import type { SoXu } from '../gifts/coin-ledger.ts';
import { timLuat, uuTienLuat } from './choice.ts';
import { apDung } from './config.ts';
import { ViewerMemory } from './memory.ts';
import type { VideoLookup } from './migrations.ts';
import { entryRow, levelUpRow, taoLuot, taoLuotLenCap } from './payloads.ts';
import { rehearseEntry, rehearseLevelUp, rehearseRule } from './rehearsals.ts';
import { chuanId } from './rule.ts';
import { HOST_KEY, KHOA, loadConfig, readHost, type Settings } from './stored.ts';

const RECENT_ROWS = 30;

export interface RoomEntryOptions {
  /**
   * The only option that is required; it holds both the configuration and the streamer's stored
   * record.
   */
  settings: Settings;
  /** Without the coin ledger nobody has coins or a rank. */
  soXu?: Pick<SoXu, 'ky' | 'tong' | 'hang' | 'top'> | null;
  /** The ids of the name frames on disk. */
  dsKhung?: () => string[];
  /**
   * An empty result means that the clip is gone, which readPool and khoVideo rely on.
   */
  layVideo?: VideoLookup;
  /** The streamer's @ID as saved on the connection page. */
  idKetNoi?: () => string;
  /**
   * Its steady time measures cooldowns; its date goes into rows and stored records.
   */
  clock?: Clock;
}

interface RoomEntryEvents {
  update: [RoomEntryState];
  vao: [RoomEntryTurn];
  'gan-day': [RecentViewerRow[]];
}

/** A failing ledger must not cost anybody their greeting. */
function fromLedger<Value>(read: () => Value, fallback: Value): Value {
  // The read comes as a callback so that whatever it throws is caught here. This holds for
  // synchronous reads only.
  try {
    return read();
  } catch (error) {
    console.error('[vao-phong] coin ledger:', error);
    return fallback;
  }
}

/** Decides how entering viewers and fan-club level-ups are shown, and emits each as "vao", ready to play. */
export class VaoPhong extends EventEmitter<RoomEntryEvents> {
  static readonly KHOA = KHOA;
  static readonly chuanId = chuanId;

  /**
   * Replaced as a whole on every change, never edited in place here.
   */
  config: RoomEntryConfig;
  /** Newest first. */
  ganDay: RecentViewerRow[] = [];
  readonly layVideo: VideoLookup;
  private readonly options: Required<Omit<RoomEntryOptions, 'layVideo'>>;
  private readonly memory = new ViewerMemory();

  constructor({ layVideo = () => null, ...options }: RoomEntryOptions) {
    super();
    this.layVideo = layVideo;
    // The given options come last and win over the defaults. Leave an option out to get its
    // default, since a key that is present with undefined would overwrite it. Loading needs both
    // fields, so it follows them.
    this.options = { soXu: null, dsKhung: () => [], idKetNoi: () => '', clock: systemClock, ...options };
    this.config = this.load();
  }

  /** For when somebody else has written the stored configuration: an import. */
  reload(): void {
    this.config = this.load();
    this.emit('update', this.getState());
  }

  setConfig(patch: Fields = {}): RoomEntryConfig {
    // The pool learns from the clip lookup which ids are gone.
    const config = apDung(patch, this.config, this.options.dsKhung(), id => !this.layVideo(id));
    // Stored before it takes effect: if the store throws, the old configuration stays in force and
    // no update goes out.
    this.options.settings.set(KHOA, JSON.stringify(config));
    this.config = config;
    this.emit('update', this.getState());
    return this.config;
  }

  getState(): RoomEntryState {
    return {
      config: this.config,
      chuPhong: this.chuPhong(),
      khung: this.options.dsKhung(),
      ganDay: this.ganDay,
      khoVideo: this.khoVideo(),
      topXu: this.topXu(),
    };
  }

  nhanVaoPhong(viewer: RankedViewer): RoomEntryPayload | null {
    // Noted even when nobody is greeted, so that a later level-up can tell which level came
    // before.
    this.memory.noteLevel(viewer, viewer.capTimDoi);
    // Must come before the choice of a rule, since the top rules compare hangTop.
    this.ganXu(viewer);
    const rule = this.config.bat ? timLuat(this.config.quyTac, viewer) : null;
    // The row is added before any early return, so viewers without a greeting are listed too.
    this.noteRecent(entryRow(viewer, rule));
    if (!rule) return null;
    const greeting = { at: this.options.clock.steady(), ruleId: rule.id, uuTien: uuTienLuat(rule, viewer) };
    // The setting is in minutes: 10 become 600000 ms.
    if (!this.memory.mayGreet(viewer, greeting, this.config.choLaiPhut * 60_000)) return null;
    const entry = taoLuot(rule, viewer, this);
    // Noted only when a turn came about; otherwise a greeting that was never shown would count
    // against the viewer's next entry.
    if (entry) this.memory.noteGreeting(viewer, greeting);
    return this.play(entry);
  }

  nhanLenCap({ nx: viewer, ...reported }: FanLevelUp): LevelUpPayload | null {
    // An unreadable level becomes 0 and is ignored on the next line.
    const capMoi = soNguyen(reported.capMoi, 0, 100, 0);
    if (capMoi < 1) return null;
    // The earlier level has to be looked up before noteLevel below records the new one.
    const rise = { capMoi, capCu: this.memory.levelBefore(viewer, capMoi, reported.capCu) };
    const now = this.options.clock.steady();
    this.memory.noteLevel(viewer, capMoi);
    // A repeated report of the same level ends here, before it can add a second row.
    if (this.memory.wasCongratulated(viewer, capMoi, now)) return null;
    const tierRule = this.config.quyTac.find(({ id }) => id === maLuatLenCap(capMoi));
    // Both the general switch for level-ups and the tier's own rule must be on. If not, the row is
    // still listed, without a rule.
    const rule = this.config.thangCap.bat && tierRule?.bat ? tierRule : null;
    this.noteRecent(levelUpRow(viewer, rise, rule));
    if (!rule) return null;
    this.memory.noteCongratulation(viewer, capMoi, now);
    return this.play(taoLuotLenCap(rule, viewer, rise, this));
  }

  /** Writes into the record itself: the modules that get it next read coins and rank from it. */
  ganXu(viewer: RankedViewer): RankedViewer {
    const { soXu } = this.options;
    // A rank that is already set, even 0, means that the record was filled before, so the ledger
    // is asked once per record.
    if (!soXu || viewer.hangTop !== undefined) return viewer;
    const period = this.config.kyTop;
    const read = () => ({ xu: soXu.tong(viewer, period), hangTop: soXu.hang(viewer, period) });
    // If either read fails, both values become 0, and the viewer then matches no top rule.
    return Object.assign(viewer, fromLedger(read, { xu: 0, hangTop: 0 }));
  }

  datChuPhong({ id, ten, avatar }: RoomOwner): void {
    if (!avatar) return;
    // The date and not the steady time, because this record is stored.
    const host = JSON.stringify({ id, ten, avatar, luc: this.options.clock.now() });
    guarded(`store ${HOST_KEY}`, () => this.options.settings.set(HOST_KEY, host));
    this.emit('update', this.getState());
  }

  chuPhong(): RoomHost | null {
    return readHost(this.options.settings, chuanId(this.options.idKetNoi()));
  }

  kyTop(): { loai: LedgerPeriodKind } & Partial<LedgerPeriod> {
    // Without a ledger the spread adds nothing and only loai is left, hence the empty defaults in
    // topXu.
    return { loai: this.config.kyTop, ...this.options.soXu?.ky(this.config.kyTop) };
  }

  topXu(): TopCoinBoard {
    const { loai: ky, nhan = '', ngan = '' } = this.kyTop();
    return { ky, nhan, ngan, ds: fromLedger(() => this.options.soXu?.top(ky, TOP_RANKS.length) ?? [], []) };
  }

  khoVideo(): PoolClip[] {
    // A clip that the lookup does not find is left out of the list, though its id stays in the
    // configuration.
    return this.config.kho.flatMap(id => {
      const row = this.layVideo(id);
      if (!row) return [];
      const { filename, display_name, original_name, kho } = row;
      return { id, filename, ten: display_name || original_name, rieng: kho === 'vao-phong' };
    });
  }

  /** Plays one rule for a made-up viewer. */
  thu(ruleId: string): RoomEntryTurn | null {
    // The rule's own switch is not asked, so a rule can be tried while it is off.
    const rule = this.config.quyTac.find(({ id }) => id === ruleId);
    return rule ? this.play(rehearseRule(rule, this)) : null;
  }

  giaLap(typed: Fields): EntryTestReply {
    const reply = rehearseEntry(typed, this);
    // Goes straight to play, with no cooldown check here; a reply without a turn emits nothing.
    this.play(reply.luot);
    return reply;
  }

  giaLapLenCap(typed: Fields): LevelUpTestReply {
    const reply = rehearseLevelUp(typed, this);
    this.play(reply.luot);
    return reply;
  }

  private load(): RoomEntryConfig {
    return loadConfig(this.options.settings, this.options.dsKhung(), this.layVideo);
  }

  /**
   * Null passes through, so callers can hand over whatever the builders return. Listeners run
   * before this returns.
   */
  private play<Turn extends RoomEntryTurn>(turn: Turn | null): Turn | null {
    if (turn) this.emit('vao', turn);
    return turn;
  }

  private noteRecent(row: Omit<RecentViewerRow, 'luc'>): void {
    // Makes a new array each time, so a list already handed out with an event or a state does not
    // change afterwards.
    this.ganDay = [{ luc: this.options.clock.now(), ...row }, ...this.ganDay].slice(0, RECENT_ROWS);
    this.emit('gan-day', this.ganDay);
  }
}
