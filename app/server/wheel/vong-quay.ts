// The lucky wheel's engine. The winning slot is drawn here, before any page turns, so that every page stops on
// the same slot and the history is the real one.
import { randomInt } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { chuoi, lamSachAnh, soNguyen, taoMa } from '../../common/clean.ts';
import { type Clock, systemClock } from '../../common/clock.ts';
import { asFields, isFields } from '../../common/fields.ts';
import { readNumber } from '../../common/numbers.ts';
import { parseJson } from '../../common/parse-json.ts';
import { filledSlots, GIOI_HAN, setNumbered } from '../../common/wheel/sets.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { WheelConfig, WheelHistoryEntry, WheelRule, WheelSpin, WheelState } from '../../types/wheel.ts';
import { isNamedGift, type NameMatching } from '../gifts/named-gift.ts';
import type { SettingsStore } from '../store/settings.ts';
import { cauHinhMacDinh, KIEU, mergeConfig, setNumber } from './config.ts';

const SO_LICH_SU = 30;
const LONGEST_NAME = 60;

export interface VongQuayOptions extends NameMatching {
  settings: Pick<SettingsStore, 'get' | 'set'>;
  /** A whole number from 0 to below `count`, each equally likely. */
  ngauNhien?: (count: number) => number;
  clock?: Clock;
}

/**
 * The loosely typed fields may hold anything; `quay` cleans them.
 */
interface SpinRequest {
  /** The open set when absent. */
  cauHinh?: unknown;
  nhanh?: boolean;
  nguoi?: unknown;
  avatar?: unknown;
  qua?: unknown;
  nguon?: WheelSpin['nguon'];
}

interface VongQuayEvents {
  update: [WheelState];
  quay: [WheelSpin];
  'lich-su': [WheelHistoryEntry[]];
  'ket-thuc': [];
}

export class VongQuay extends EventEmitter<VongQuayEvents> {
  static readonly KHOA = 'vong_quay';
  static readonly GIOI_HAN = GIOI_HAN;
  static readonly KIEU = KIEU;

  private config = cauHinhMacDinh();
  private lichSu: WheelHistoryEntry[] = [];
  /** Never stored: yesterday's pause must not leave the wheel dead. The pages hold the spins, not the engine. */
  private tamDung = false;
  private readonly options: Required<VongQuayOptions>;

  /**
   * The options must be in place before `nap`, which reads the settings through them.
   */
  constructor(options: VongQuayOptions) {
    super();
    this.options = { ngauNhien: count => randomInt(count), clock: systemClock, ...options };
    this.nap();
  }

  /**
   * Hands out the engine's own objects, not copies. Changes here replace the configuration and the
   * history instead of editing them, so a state given out earlier stays as it was; keep it that
   * way.
   */
  getState(): WheelState {
    return { config: this.config, lichSu: this.lichSu, tamDung: this.tamDung };
  }

  /**
   * Fields that are missing or bad keep their values, so a patch that is no object changes
   * nothing, yet it is still stored and announced.
   */
  setConfig(patch: unknown): WheelConfig {
    this.store(mergeConfig(this.config, asFields(patch)));
    this.announce();
    return this.config;
  }

  napLai(): void {
    // `nap` merges over the configuration in memory, so without this reset a field that the stored
    // one lacks would keep its old value.
    this.config = cauHinhMacDinh();
    this.nap();
    this.announce();
  }

  /**
   * Only records and announces the pause; `quay` goes on drawing while it lasts.
   */
  datTamDung(isPaused: boolean): boolean {
    this.tamDung = isPaused;
    this.announce();
    return isPaused;
  }

  ketThuc(): void {
    this.tamDung = false;
    this.emit('ket-thuc');
    this.announce();
  }

  oCua(number: unknown): string[] {
    return filledSlots(setNumbered(this.config, setNumber(number)));
  }

  /**
   * Too few filled slots give an error as a return value, with no history entry and no event.
   */
  quay(request: SpinRequest = {}): WheelSpin | { loi: string } {
    const so = setNumber(request.cauHinh ?? this.config.cauHinhDang);
    const o = this.oCua(so);
    if (o.length < GIOI_HAN.TOI_THIEU_O) return { loi: `Cấu hình ${so} cần ít nhất 2 ô có chữ.` };
    // The index counts within the filled slots, not within the whole set: with 4 of 6 filled it
    // runs from 0 to 3. The spin carries that same list, so the pages can use the index directly.
    const trung = this.options.ngauNhien(o.length);
    const luc = this.options.clock.now();
    const spin: WheelSpin = {
      id: taoMa('k', luc),
      so,
      tieuDe: setNumbered(this.config, so).tieuDe,
      o,
      trung,
      ketQua: o[trung]!,
      nguoi: chuoi(request.nguoi, LONGEST_NAME) || null,
      avatar: lamSachAnh(request.avatar),
      qua: chuoi(request.qua, LONGEST_NAME) || null,
      nhanh: request.nhanh ?? false,
      nguon: request.nguon ?? 'tay',
      luc,
    };
    const { nguoi, qua, ketQua, nguon } = spin;
    // Newest first, cut to `SO_LICH_SU`, and built as a new array because the old one may be in
    // use outside.
    this.lichSu = [{ luc, so, nguoi, qua, ketQua, nguon }, ...this.lichSu].slice(0, SO_LICH_SU);
    this.emit('quay', spin);
    this.emit('lich-su', this.lichSu);
    return spin;
  }

  /** A rule for the very gift goes before any rule for its value, wherever they stand. */
  timLuat(event: LiveEvent): WheelRule | null {
    const rules = this.config.kichHoat.filter(rule => rule.bat);
    // An unknown value is NaN, which lies in no range.
    const value = readNumber(event.meta?.diamonds);
    // Within each kind the first match in list order wins. With ranges 30 to 98 and 50 upwards, a
    // gift of 60 takes the first and one of 500 the second. A null `den` is replaced by the value
    // itself, so the upper test always holds for a known value.
    return (
      rules.find(rule => rule.loai === 'qua' && isNamedGift(rule, event, this.options)) ??
      rules.find(rule => rule.loai === 'gia' && rule.tu <= value && value <= (rule.den ?? value)) ??
      null
    );
  }

  /**
   * Turns a gift into spins by the rule that `timLuat` finds; other events and gifts without a
   * rule do nothing.
   */
  nhanSuKien(event: LiveEvent): void {
    const rule = event.type === 'gift' && this.timLuat(event);
    if (!rule) return;
    const { user: nguoi, value: qua, meta } = event;
    if (meta?.countedBefore && !rule.moiMon) return; // the streak has had its spin
    const nguon = meta?.thu ? 'thu' : 'qua';
    // With `moiMon` a gift of 5 pieces spins 5 times, up to `LUOT_MOT_LAN`; otherwise it spins
    // once whatever its count.
    const spins = rule.moiMon ? soNguyen(meta?.repeatCount, 1, GIOI_HAN.LUOT_MOT_LAN, 1) : 1;
    // The first refusal ends the loop, since the same set would refuse the remaining spins too.
    for (let spun = 0; spun < spins; spun++)
      if ('loi' in this.quay({ cauHinh: rule.cauHinh, nguoi, avatar: meta?.avatar, qua, nguon })) return;
  }

  /**
   * Lays the stored configuration over the one in memory; with nothing readable stored, that one
   * stays. It announces nothing, which is left to the caller.
   */
  private nap(): void {
    const stored = parseJson(this.options.settings.get(VongQuay.KHOA) ?? '');
    if (!isFields(stored)) return;
    this.config = mergeConfig(this.config, stored);
    // A stored configuration without the flag and without rules gets the default rule once.
    // Merging has set the flag, and it is stored along, so a list the user empties later stays
    // empty.
    if (stored['goiYKichHoat'] || this.config.kichHoat.length > 0) return;
    this.store({ ...this.config, kichHoat: cauHinhMacDinh().kichHoat });
  }

  private store(config: WheelConfig): void {
    // Written before it is adopted: if the write throws, the engine keeps its former
    // configuration.
    this.options.settings.set(VongQuay.KHOA, JSON.stringify(config));
    this.config = config;
  }

  private announce(): void {
    this.emit('update', this.getState());
  }
}
