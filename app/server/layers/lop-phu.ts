// The model of the screen overlay: its layout, and the totals of its gift lists and the jar, which belong to one
// show.

import { EventEmitter } from 'node:events';
import { amountOf } from '../../common/clean.ts';
import { type Clock, systemClock } from '../../common/clock.ts';
import { asFields } from '../../common/fields.ts';
import { cauHinhMacDinh } from '../../common/layers/defaults.ts';
import { clampWhole } from '../../common/numbers.ts';
import { type Coalesced, coalesce } from '../../common/timers.ts';
import type { JarContents, JarDrop, JarGameTurn } from '../../types/jar.ts';
import type { OverlayLayersState, OverlayLayoutConfig } from '../../types/layers.ts';
import type { LiveEvent, LiveStart } from '../../types/live.ts';
import { isNamedGift, type NameMatching } from '../gifts/named-gift.ts';
import { tallyGift } from '../jar/drop.ts';
import { JarGame } from '../jar/game.ts';
import { GiftJar } from '../jar/gift-jar.ts';
import type { LiveSession } from '../live/live-session.ts';
import type { SettingsStore } from '../store/settings.ts';
import { CellTotals, tatCaO } from './cell-totals.ts';
import { apDung } from './layout.ts';
import { SessionStore } from './session-store.ts';
import { loadLayout, storeLayout } from './stored-layout.ts';

const NHIP_PHAT_MS = 250;
const NHIP_GHI_MS = 3000;

export interface LopPhuOptions extends NameMatching {
  settings: SettingsStore;
  live: LiveSession;
  ngauNhien?: () => number;
  clock?: Clock;
}

interface LopPhuEvents {
  update: [OverlayLayersState];
  hu: [JarDrop];
  'hu-du': [JarContents];
  'hu-tro-choi': [JarGameTurn];
}

export class LopPhu extends EventEmitter<LopPhuEvents> {
  private config = cauHinhMacDinh();
  private readonly tong = new CellTotals();
  private readonly hu = new GiftJar();
  private readonly game: JarGame;
  private readonly options: LopPhuOptions;
  private readonly store: SessionStore;
  private readonly pendingUpdate: Coalesced;
  private readonly pendingWrite: Coalesced;

  constructor(options: LopPhuOptions) {
    super();
    const { settings, clock = systemClock, ngauNhien = Math.random } = options;
    this.options = options;
    this.store = new SessionStore(settings);
    this.game = new JarGame({
      jar: this.hu,
      config: () => this.config.hu.troChoi,
      khop: (gift, event) => isNamedGift(gift, event, this.options),
      clock,
      ngauNhien,
    });
    this.pendingUpdate = coalesce(clock, NHIP_PHAT_MS, 'lop-phu', () => this.phatNgay());
    this.pendingWrite = coalesce(clock, NHIP_GHI_MS, 'lop-phu', () => this.ghiTong());
    this.nap();
  }

  getState(): OverlayLayersState {
    return { config: this.config, tong: this.tong.byCell() };
  }

  getHu(): JarContents {
    return this.hu.contents();
  }

  setConfig(patch: unknown = {}): OverlayLayoutConfig {
    const config = apDung(this.config, patch);
    storeLayout(this.options.settings, config);
    this.tong.follow(tatCaO(this.config), tatCaO(config));
    this.config = config;
    this.announceTotals();
    return config;
  }

  /** After an import, which may come in the middle of a show. */
  napLai(): void {
    this.xaHet();
    const before = tatCaO(this.config);
    this.nap();
    this.tong.follow(before, tatCaO(this.config));
    this.announceTotals();
  }

  /** Writes what is still waiting for its turn. */
  xaHet(): void {
    this.pendingWrite.flush();
  }

  /** Every connect comes here, also the one after a short drop, which must clear nothing. */
  batDauPhien({ isNew }: LiveStart): void {
    if (isNew) this.endSession();
    this.pendingWrite.request();
  }

  /** Whether anything was cleared. */
  hetPhienNeuIm(): boolean {
    return this.options.live.isOver && this.endSession();
  }

  nhanSuKien(event: LiveEvent | undefined): void {
    if (event?.type !== 'gift') return;
    this.pendingWrite.request();
    const count = Math.max(1, amountOf(event.meta?.repeatCount));
    const price = event.meta?.diamonds;
    for (const cell of tatCaO(this.config)) {
      if (!isNamedGift(cell, event, this.options)) continue;
      this.tong.cong(cell.id, count, count * amountOf(Number.isFinite(price) ? price : cell.kimCuong));
      this.pendingUpdate.request();
    }
    this.boVaoHu(event, count);
  }

  /** A step of a running streak is no gift yet; only the jar game cares for it. */
  nhanComboBuoc(step: LiveEvent): void {
    this.game.nhanComboBuoc(step);
  }

  /** Adds to one cell and to nothing else; false when there is no such cell. */
  thu(cellId: string, soLuong: unknown = 1): boolean {
    const cell = tatCaO(this.config).find(({ id }) => id === cellId);
    if (!cell) return false;
    const count = clampWhole(soLuong, 1, 999, 1);
    this.tong.cong(cell.id, count, count * (cell.kimCuong ?? 0));
    this.announceTotals();
    return true;
  }

  datLai(): void {
    this.tong.clear();
    this.announceTotals();
  }

  doHu(caTop = false): void {
    this.hu.empty();
    if (caTop) this.hu.donors.clear();
    this.announceJar();
  }

  /** Nothing is announced: the preview that asks has dropped the same samples itself. */
  thaThuHu(samples: unknown): void {
    this.hu.addSamples(samples);
    this.pendingWrite.request();
  }

  thuTroChoi(request: unknown): JarGameTurn {
    return this.announceTurn(this.game.thuTroChoi(asFields(request)));
  }

  private boVaoHu(event: LiveEvent, count: number): void {
    if (!this.config.khoi.hu.hien) return;
    const { live } = this.options;
    const drop = tallyGift(event, count, this.hu.donors);
    const turn = this.game.play(event, drop);
    if (turn) {
      this.announceTurn(live.mark(turn, event.meta.thu));
      return;
    }
    this.hu.add({ a: drop.anh, k: drop.kimCuong }, drop.vien);
    this.emit('hu', live.mark(drop, event.meta.thu));
  }

  private nap(): void {
    this.config = loadLayout(this.options.settings) ?? this.config;
    const { totals, ...jar } = this.store.read();
    this.tong.restore(asFields(asFields(totals)['tong']), tatCaO(this.config));
    this.hu.restore(jar);
    // Last night's numbers must not stand on the overlay until the reader reaches the room.
    this.hetPhienNeuIm();
  }

  private ghiTong(): void {
    const totals = { ...this.options.live.stamp(), tong: this.tong.byCell() };
    this.store.write({ totals, ...this.hu.stored() });
  }

  /** Totals and jar go as their switches say; the donors belong to one session in any case. */
  private endSession(): boolean {
    const hadTotals = this.config.qua.tuDatLai && this.tong.clear();
    const hadBeads = this.config.hu.tuDatLai && this.hu.empty();
    const hadDonors = this.hu.donors.clear();
    if (hadTotals) this.announceTotals();
    if (hadBeads || hadDonors) this.announceJar();
    return hadTotals || hadBeads || hadDonors;
  }

  private phatNgay(): void {
    this.pendingUpdate.cancel();
    this.emit('update', this.getState());
  }

  private announceTotals(): void {
    this.pendingWrite.request();
    this.phatNgay();
  }

  private announceJar(): void {
    this.pendingWrite.request();
    this.emit('hu-du', this.getHu());
  }

  private announceTurn(turn: JarGameTurn): JarGameTurn {
    this.pendingWrite.request();
    this.emit('hu-tro-choi', turn);
    return turn;
  }
}
