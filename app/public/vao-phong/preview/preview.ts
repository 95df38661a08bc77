/*
 * Runs the edit mode beside the stage. While nothing plays it draws a still sample, chosen from
 * the banner bench, the last entry or a rule; while entries play it keeps the outlines in place by
 * a timer. Messages from the parent window change what is chosen, and drags come back through
 * show, then go to the parent to be saved. giveWay and resume have to frame the playing in turn,
 * because stopMeasuring both ends the timer and tells the other methods that something plays.
 */
import { systemClock } from '../../../common/clock.ts';
import { parseJson } from '../../../common/parse-json.ts';
import { every } from '../../../common/timers.ts';
import { Generations, type IsCurrent } from '../../../common/waiting.ts';
import type {
  PoolClip,
  RoomEntryPatch,
  RoomEntryPayload,
  RoomEntryState,
  RoomEntryTurn,
} from '../../../types/room-entry.ts';
import type {
  FromEntryPreview,
  LevelUpBannerTurn,
  LevelUpSample,
  ToEntryPreview,
} from '../../../types/room-entry-preview.ts';
import { linkToParent } from '../../shared/lib/frame-link.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import type { Greeting } from '../frames/choice.ts';
import type { ClipStill } from '../stage/clip-band.ts';
import { XEM_TRUOC } from '../stage/modes.ts';
import type { Stage } from '../stage/stage.ts';
import { Gestures } from './gestures.ts';
import { placeOutlines } from './outlines.ts';
import { benchBanner, sampleClip, sampleGreeting, sampleRule, tierBanner } from './samples.ts';

const LAST_ENTRY_KEY = 'vp-luot-gan-nhat';
const MEASURE_MS = 200;

function recallEntry(): RoomEntryPayload | null {
  const entry = parseJson(recall(LAST_ENTRY_KEY, 'sessionStorage') ?? '');
  return entry && typeof entry === 'object' ? (entry as RoomEntryPayload) : null;
}

/** The edit mode: a still sample while nothing plays, and outlines to drag things by. */
export class Preview {
  private readonly stage: Stage;
  private readonly parent = linkToParent<ToEntryPreview, FromEntryPreview>();
  /**
   * A new sample and giveWay each take the next number, which tells a sample still loading that it
   * is out of date.
   */
  private readonly mauLuot = new Generations();
  private readonly gestures: Gestures;
  private khoVideo: PoolClip[] = [];
  private hienGioi = !XEM_TRUOC;
  private luatMau: string | null = null;
  private luotGanNhat = recallEntry();
  private mauTheo: 'luot' | 'luat' = this.luotGanNhat ? 'luot' : 'luat';
  private suaTc = false;
  private mauTc: LevelUpSample | null = null;
  private isBannerSample = false;
  /** Set while entries play. */
  private stopMeasuring: (() => void) | null = null;

  constructor(stage: Stage) {
    this.stage = stage;
    this.gestures = new Gestures({
      config: () => stage.config,
      show: change => this.show(change),
      save: thay => this.parent.post('vzl-vp-sua', { thay }),
    });
    addEventListener('resize', () => this.measure());
    this.parent.on('vzl-vp-gioi', ({ hien }) => {
      this.hienGioi = Boolean(hien);
      this.veMau();
    });
    this.parent.on('vzl-vp-mau', ({ id, mau }) => {
      this.luatMau = id ?? null;
      this.mauTc = mau ?? this.mauTc;
      // Without an open rule the sample goes back to the last entry, if there is one.
      this.mauTheo = id || !this.luotGanNhat ? 'luat' : 'luot';
      this.veMau();
    });
    this.parent.on('vzl-tc-sua', ({ bat, mau }) => {
      this.suaTc = Boolean(bat);
      this.mauTc = mau ?? this.mauTc;
      this.veMau();
    });
  }

  takeState({ khoVideo }: RoomEntryState): void {
    this.khoVideo = khoVideo ?? [];
    // Goes before veMau, so that the sample is drawn from a configuration that has the dragged
    // values in it.
    if (this.gestures.held) this.show(this.gestures.held);
    this.veMau();
  }

  nhoLuot(turn: RoomEntryTurn): void {
    if (turn.loai === 'len-cap') return;
    this.luotGanNhat = turn;
    this.mauTheo = 'luot';
    remember(LAST_ENTRY_KEY, JSON.stringify(turn), 'sessionStorage');
  }

  /** Entries are about to play. */
  giveWay(): void {
    this.mauLuot.next();
    this.isBannerSample = false;
    // Another giveWay before resume would overwrite the function that stops this timer.
    this.stopMeasuring = every(systemClock, MEASURE_MS, 'outlines', () => this.measure());
    this.measure();
  }

  /** The last entry has played. */
  resume(): void {
    this.stopMeasuring?.();
    // Has to be null before veMau, which draws no sample while a timer is set.
    this.stopMeasuring = null;
    this.veMau();
  }

  private show(change: Omit<RoomEntryPatch, 'quyTac'>): void {
    const { config } = this.stage;
    if (!config) return;
    // thangCap is merged by itself, since the outer spread would replace the whole object and lose
    // the fields that the change leaves out.
    this.stage.configure({ ...config, ...change, thangCap: { ...config.thangCap, ...change.thangCap } });
    this.measure();
  }

  /**
   * The classes are set first because placeOutlines reads sizes from the layout, which they can
   * alter.
   */
  private measure(): void {
    const { classList } = document.documentElement;
    classList.toggle('vp-sua', this.hienGioi);
    classList.toggle('vp-sua-tc', this.suaTc);
    classList.toggle('vp-tinh', !this.stopMeasuring);
    const isBannerUp = this.suaTc || this.isBannerSample || this.stage.luotDangDien?.loai === 'len-cap';
    placeOutlines(this.stage, this.hienGioi && this.stage.config !== null, isBannerUp);
  }

  /**
   * Measures at once for the switches that have just changed, and again after the drawing, which
   * may give the boxes another size.
   */
  private veMau(): void {
    if (!this.stopMeasuring)
      guarded('sample', () => this.drawSample(this.mauLuot.next()).then(() => this.measure()));
    this.measure();
  }

  /**
   * The first case that applies wins: outlines off or no configuration clears the sample, then
   * come the bench, the last entry and a rule.
   */
  private async drawSample(isCurrent: IsCurrent): Promise<unknown> {
    const { config } = this.stage;
    this.isBannerSample = false;
    if (!this.hienGioi || !config) return this.stage.boMau();
    if (this.suaTc) return this.drawBanner(benchBanner(this.mauTc), null, isCurrent);
    const last = this.mauTheo === 'luot' && this.luotGanNhat;
    if (last) return this.drawEntry(last, last.video, isCurrent);
    const rule = sampleRule(config.quyTac, this.luatMau);
    if (!rule) return this.stage.boMau();
    const clip = sampleClip(rule, this.khoVideo);
    if (rule.loai === 'len-cap')
      return this.drawBanner(tierBanner(rule.tu ?? 0, this.mauTc), clip, isCurrent);
    return this.drawEntry(sampleGreeting(rule, config), clip, isCurrent);
  }

  private drawBanner(
    turn: LevelUpBannerTurn,
    clip: ClipStill | null,
    isCurrent: IsCurrent,
  ): Promise<unknown> {
    this.stage.hideFrames();
    // Set before the waiting starts, so that a measure in the meantime already outlines the
    // banner.
    this.isBannerSample = true;
    return Promise.all([this.stage.banner.mau(turn), this.stage.band.showStill(clip, isCurrent)]);
  }

  private drawEntry(entry: Greeting, clip: ClipStill | null, isCurrent: IsCurrent): Promise<unknown> {
    const { banner, nameFrame, topFrame, band } = this.stage;
    banner.boMau();
    // The frame that isn't used has to go, as placeOutlines takes the top frame whenever that one
    // is shown.
    if (entry.khungTop) nameFrame.hide();
    else topFrame.tatTop();
    const frame = entry.khungTop ? topFrame.mauTop(entry, isCurrent) : nameFrame.showStill(entry, isCurrent);
    return Promise.all([frame, band.showStill(clip, isCurrent)]);
  }
}
