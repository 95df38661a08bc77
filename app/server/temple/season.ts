// The season's merit lives at the cloud. It is polled while somebody looks, and what changed is announced.
import { isDeepStrictEqual } from 'node:util';
import type { TempleTopRow } from '../../types/donations.ts';
import type { TempleMode, TempleWebState } from '../../types/temple.ts';
import { failureText, NO_TEMPLE_SERVICE } from './cloud-failures.ts';
import type { RunOptions, Temple } from './temple-parts.ts';
import { lamSachTrangThai, soSanh } from './web-state.ts';

export const HOI_MS = 10_000;
/** What changed while nobody watched for this long is not announced. */
const QUEN_SAU = 2 * 60_000;
const COPY_EVERY_MS = 60_000;
const COPY_LASTS_MS = 24 * 3_600_000;

export interface SeasonOptions {
  hoiMs: number;
  coLopPhuKhac: () => boolean;
  onBoardChange: () => void;
}

export class Season {
  trangThai: TempleWebState | null = null;
  /** The date of the last good poll. */
  hoiXongLuc: number | null = null;
  /** The same moment on the steady clock. */
  private polledAt = Number.NEGATIVE_INFINITY;
  loiHoi = '';
  private dueAt = 0;
  private isInFlight = false;
  /** What the streamer has changed; an answer that was asked for before says how things were. */
  private changes = 0;
  private readonly temple: Temple;
  private readonly options: SeasonOptions;

  constructor(temple: Temple, options: SeasonOptions) {
    this.temple = temple;
    this.options = options;
  }

  /** The account's stored copy lets the overlay show its board before the first poll. */
  reset(): void {
    const { local, clock, account } = this.temple;
    const isFresh = local.ttCu && clock.now() - local.ttCu.luc < COPY_LASTS_MS;
    // After a sign-out the board stays as it stands.
    const stays = account.identity === null && this.trangThai !== null;
    if (!stays) this.trangThai = isFresh ? lamSachTrangThai(local.ttCu?.tt) : null;
    this.hoiXongLuc = null;
    this.polledAt = Number.NEGATIVE_INFINITY;
    this.loiHoi = '';
    this.makeDue();
  }

  /** Before the account is left or the app ends: the copy may be a minute old. */
  keepNewest(): void {
    const { local } = this.temple;
    if (!this.trangThai || this.hoiXongLuc === null) return;
    local.ttCu = { luc: this.hoiXongLuc, tt: { ...this.trangThai } };
    this.temple.henLuu();
  }

  makeDue(): void {
    this.dueAt = 0;
  }

  /** Shows a mode that was just saved at the cloud, before the next poll confirms it. */
  assumeMode(cheDo: TempleMode): void {
    this.changes++;
    this.trangThai &&= { ...this.trangThai, cheDo, chay: cheDo === 'qua' || this.trangThai.boChua };
    if (this.trangThai) this.keepCopy(this.trangThai, this.temple.clock.now());
    this.makeDue();
  }

  assumeName(tenChua: string): void {
    this.changes++;
    if (tenChua) this.trangThai &&= { ...this.trangThai, tenChua };
    this.makeDue();
  }

  async hoiTrangThai({ ep = false }: RunOptions = {}): Promise<void> {
    const { temple } = this;
    if (this.isInFlight || !temple.isSignedIn() || !temple.local.batTro) return;
    if (!ep && !(this.isWatched() && temple.clock.steady() >= this.dueAt)) return;
    this.isInFlight = true;
    this.dueAt = temple.clock.steady() + this.options.hoiMs;
    const { changes } = this;
    try {
      const answer = await temple.account.forOwner(() => temple.cloud.chua('/trang-thai'));
      if (!answer || changes !== this.changes) return;
      const state = lamSachTrangThai(answer.value);
      if (state) this.nhanTrangThai(state);
      this.loiHoi = state ? '' : 'Máy chủ trả trạng thái chùa không hợp lệ.';
    } catch (error) {
      this.loiHoi = failureText(error, NO_TEMPLE_SERVICE, 'Chưa hỏi được bảng công đức.');
    } finally {
      this.isInFlight = false;
    }
  }

  /** The rows of the donation overlay's Top strip. */
  topChoDonate(): TempleTopRow[] | null {
    if (!this.temple.local.batTro || !this.trangThai?.boChua) return null;
    return this.trangThai.bxh.map(({ ten, kc, chucVu, loai }) => ({
      name: ten,
      kc,
      ...(chucVu && { chucVu }),
      ...(loai === 'tiktok' && { tiktok: true }),
    }));
  }

  private isWatched(): boolean {
    return this.temple.overlays.isOpen() || this.options.coLopPhuKhac();
  }

  private nhanTrangThai(state: TempleWebState): void {
    const { temple, trangThai: held } = this;
    const now = temple.clock.now();
    this.keepCopy(state, now);
    const wasWatched = temple.clock.steady() - this.polledAt <= QUEN_SAU;
    this.trangThai = state;
    this.hoiXongLuc = now;
    this.polledAt = temple.clock.steady();
    temple.broadcast();
    for (const effect of soSanh(wasWatched ? held : null, state)) temple.overlays.phat(effect);
    if (!isDeepStrictEqual(held?.bxh, state.bxh)) this.options.onBoardChange();
  }

  private keepCopy(state: TempleWebState, now: number): void {
    const { local } = this.temple;
    const isNewMode = state.cheDo !== null && state.cheDo !== local.cheDo;
    if (isNewMode) local.cheDo = state.cheDo;
    // The copy's mode counts first after a restart, so it must never be older than the stored mode.
    const isCurrent = local.ttCu && local.ttCu.tt['cheDo'] === state.cheDo;
    if (!isNewMode && isCurrent && Math.abs(now - local.ttCu!.luc) <= COPY_EVERY_MS) return;
    local.ttCu = { luc: now, tt: { ...state } };
    this.temple.henLuu();
  }
}
