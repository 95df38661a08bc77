// The course of the spins on a page: they wait their turn, slow down on the slot that the server drew, and keep
// their result for a while. It draws nothing.
import type { Clock } from '../../../common/clock.ts';
import { clamp } from '../../../common/numbers.ts';
import { filledSlots, GIOI_HAN, setNumbered } from '../../../common/wheel/sets.ts';
import type { WheelConfig, WheelSpin, WheelState } from '../../../types/wheel.ts';
import { gocDich, oDuoiKim, pointerAngle, TURN } from '../renderer/angles.ts';
import type { WheelFrame } from '../renderer/face.ts';

const MOST_WAITING = 41;
const NORMAL = { turns: 7, durationMs: 7200 };
const FAST = { turns: 3, durationMs: 2600 };
/** A spin waits for the stage's entrance. */
const ENTRANCE_MS = 450;
/** In slots from the winner's middle. */
const WIDEST_OFFSET = 0.35;
const RECOIL = -0.22;
/** What is left of the recoil after a sixtieth of a second. */
const RECOIL_LEFT = 0.82;
const DRIFT_PER_SECOND = 0.08;

interface RunningSpin {
  spin: WheelSpin;
  from: number;
  to: number;
  startsAt: number;
  durationMs: number;
  slotSeen: number;
}

export interface ShowOptions {
  clock: Clock;
  random: () => number;
  /** In a preview the wheel is always shown. */
  editing: boolean;
  /** Title, result, waiting count or visibility may be different now. */
  onChange(): void;
  /** The first frame of a spin is drawn. */
  onBegin(spin: WheelSpin): void;
  /** Another slot has come under the pointer. */
  onTick(): void;
  onWin(): void;
}

export class WheelShow {
  readonly frame: Omit<WheelFrame, 'anhNguoi'> = {
    kieu: '1',
    kim: 'tren',
    goc: -TURN / 4,
    o: [],
    oSang: null,
    rung: 0,
    dangQuay: false,
    thoiGian: 0,
  };
  config: WheelConfig | undefined;
  title = '';
  avatar: string | null = null;
  isShown = false;
  result: { spin: WheelSpin; cancel(): void } | undefined;
  private isPaused = false;
  private queue: WheelSpin[] = [];
  private running: RunningSpin | undefined;
  /** The newest spin of which a frame was drawn. */
  private begun: WheelSpin | undefined;
  private readonly options: ShowOptions;

  constructor(options: ShowOptions) {
    this.options = options;
  }

  get waiting(): number {
    return this.queue.length;
  }

  takeState({ config, tamDung }: WheelState): void {
    this.config = config;
    this.isPaused = tamDung;
    // The wheel goes with the pointer, or the pointer would name another prize than the one announced.
    if (this.isBusy) this.turnBy(pointerAngle(config.kim) - pointerAngle(this.frame.kim));
    this.frame.kieu = config.kieu;
    this.frame.kim = config.kim;
    this.chayTiep();
  }

  nhanLuot(spin: WheelSpin): void {
    if (!Array.isArray(spin?.o) || spin.o.length < GIOI_HAN.TOI_THIEU_O) return;
    if (this.waiting >= MOST_WAITING) return;
    this.queue.push(spin);
    // A pause holds the spin without bringing a hidden wheel on air.
    if (this.isPaused) this.options.onChange();
    else this.chayTiep();
  }

  /** Also the spin that runs, or whose result shows. */
  drop(isDropped: (spin: WheelSpin) => boolean): void {
    this.queue = this.queue.filter(spin => !isDropped(spin));
    const shown = this.running?.spin ?? this.result?.spin;
    if (shown && isDropped(shown)) this.cut();
    else this.chayTiep();
  }

  /** What another page has shown while none of this page's frames was drawn. */
  dropSeen(ids: readonly string[]): void {
    this.drop(spin => ids.includes(spin.id) && spin !== this.begun);
  }

  endNow(): void {
    this.queue = [];
    this.cut();
  }

  /** One animation frame. A spin follows the clock, so that a late frame still lands on the target. */
  advance(stepSeconds: number): void {
    this.frame.thoiGian += stepSeconds;
    if (this.running) this.turn(this.running, stepSeconds);
    else if (this.config?.hienKhi === 'luon' && !this.result) this.turnBy(DRIFT_PER_SECOND * stepSeconds);
    this.frame.rung *= RECOIL_LEFT ** (stepSeconds * 60);
  }

  /** A spin is running, or its result shows. */
  get isBusy(): boolean {
    return Boolean(this.running ?? this.result);
  }

  private cut(): void {
    this.running = undefined;
    this.frame.dangQuay = false;
    this.endResult();
  }

  /** Before the first state nothing starts: style and pointer side are not known yet. */
  private chayTiep(): void {
    const { config } = this;
    if (!config) return;
    if (!this.isBusy) {
      const next = this.isPaused ? undefined : this.queue.shift();
      if (next) this.start(next);
      else this.veDungYen(config);
    }
    this.isShown = this.options.editing || config.hienKhi === 'luon' || this.isBusy || this.waiting > 0;
    this.options.onChange();
  }

  private veDungYen(config: WheelConfig): void {
    const set = setNumbered(config, config.cauHinhDang);
    this.frame.o = filledSlots(set);
    this.title = set.tieuDe;
    this.avatar = null;
  }

  private start(spin: WheelSpin): void {
    const { goc, kim } = this.frame;
    const { turns, durationMs } = spin.nhanh ? FAST : NORMAL;
    const offset = (2 * this.options.random() - 1) * WIDEST_OFFSET;
    this.running = {
      spin,
      from: goc,
      to: gocDich(goc, spin.o.length, spin.trung, kim, turns, offset),
      startsAt: this.options.clock.steady() + (this.isShown ? 0 : ENTRANCE_MS),
      durationMs,
      slotSeen: oDuoiKim(goc, spin.o.length, kim),
    };
    this.frame.o = spin.o;
    this.frame.dangQuay = true;
    this.title = spin.tieuDe;
    this.avatar = spin.avatar;
  }

  private turnBy(angle: number): void {
    this.frame.goc += angle;
    if (!this.running) return;
    this.running.from += angle;
    this.running.to += angle;
  }

  private turn(running: RunningSpin, stepSeconds: number): void {
    const { spin, from, to, durationMs } = running;
    const now = this.options.clock.steady();
    if (spin !== this.begun) {
      this.begun = spin;
      // It may have waited for its scene.
      running.startsAt = Math.max(running.startsAt, now - stepSeconds * 1000);
      this.options.onBegin(spin);
    }
    const progress = clamp((now - running.startsAt) / durationMs, 0, 1);
    this.frame.goc = to - (to - from) * (1 - progress) ** 4;
    const slot = oDuoiKim(this.frame.goc, spin.o.length, this.frame.kim);
    if (slot !== running.slotSeen) {
      running.slotSeen = slot;
      this.frame.rung = RECOIL;
      this.options.onTick();
    }
    if (progress === 1) this.xongLuot(spin);
  }

  private xongLuot(spin: WheelSpin): void {
    this.running = undefined;
    // A canvas reckons in single precision: after a night of spins a growing angle would make the wheel judder.
    this.frame.goc %= TURN;
    this.frame.dangQuay = false;
    this.frame.oSang = spin.trung;
    const cancel = this.options.clock.after((this.config?.giayKetQua ?? 6) * 1000, () => this.endResult());
    this.result = { spin, cancel };
    this.options.onChange();
    this.options.onWin();
  }

  private endResult(): void {
    this.result?.cancel();
    this.result = undefined;
    this.frame.oSang = null;
    this.chayTiep();
  }
}
