// Gifts on their way to the cloud. The cloud books each key once, so a row may be sent again without harm;
// a row that is given up is always counted under its reason.
import { randomUUID } from 'node:crypto';
import type { DropReason, MeritQueueReport } from '../../types/temple.ts';
import { statusOf } from '../core/http.ts';
import { failureText, isRefusedRow, NO_TEMPLE_SERVICE, SendPace, sentenceOf } from './cloud-failures.ts';
import { HANG_TOI_DA, type MeritQueueRow } from './local-state.ts';
import type { RunOptions, Temple } from './temple-parts.ts';

const LO_TOI_DA = 200;
const VONG_TOI_DA = 5;
const GOI_TOI_DA = 16;
const XU_TOI_DA = 1_000_000;
/** The cloud takes a row only within two days of its time. */
const TUOI_TOI_DA = 47 * 3_600_000;
const LAN_5XX_CO_LAP = 3;
const LAN_HONG_TOI_DA = 3;
const GIU_409_MS = 6 * 3_600_000;
const CHO_409_MS = 60_000;

/** What starts afresh with every account. */
class Sending extends SendPace {
  soLoOk = 0;
  /** By the first row's key alone: the batch's length changes with every new gift. */
  run5xx: { key: string; count: number } | null = null;
  /** Batches are halved until the row that breaks the cloud stands alone. */
  coLap = false;
  bi409 = false;
}

type Outcome = 'delivered' | 'go-on' | 'stop';

export class MeritQueue {
  private sending: Sending;
  private isInFlight = false;
  private guiLuc: number | null = null;
  private daGui = 0;
  private readonly boLyDo: Record<DropReason, number> = { hong: 0, doc: 0, cu: 0, day: 0, trang: 0 };
  private readonly temple: Temple;
  private readonly onNewMerit: () => void;

  constructor(temple: Temple, onNewMerit: () => void) {
    this.temple = temple;
    this.onNewMerit = onNewMerit;
    this.sending = new Sending(temple.clock, LO_TOI_DA);
  }

  private get rows(): MeritQueueRow[] {
    return this.temple.local.hangDoi;
  }

  reset(): void {
    this.sending = new Sending(this.temple.clock, LO_TOI_DA);
  }

  liftHold(): void {
    this.sending.bi409 = false;
    this.sending.stopWaiting();
  }

  add(giver: Pick<MeritQueueRow, 'tiktokId' | 'ten'>, coins: number): void {
    const { rows } = this;
    const key = `q${randomUUID().replaceAll('-', '')}`;
    const luc = this.temple.clock.now();
    const parts = Math.ceil(coins / XU_TOI_DA);
    // Parts that the queue could not hold are never made: an absurd price must not stall the process.
    const skipped = Math.max(0, parts - HANG_TOI_DA);
    for (let part = skipped; part < parts; part++) {
      const xu = Math.min(XU_TOI_DA, coins - part * XU_TOI_DA);
      rows.push({ key: part ? `${key}-${part}` : key, ...giver, xu, luc });
    }
    this.boLyDo.day += skipped + rows.splice(0, rows.length - HANG_TOI_DA).length;
    this.temple.henLuu();
  }

  async guiDi({ ep = false }: RunOptions = {}): Promise<void> {
    if (this.isInFlight || !this.temple.isSignedIn()) return;
    this.donCu();
    if (!ep && this.sending.isWaiting) return;
    this.isInFlight = true;
    try {
      let delivered = 0;
      for (let calls = 0; calls < GOI_TOI_DA && delivered < VONG_TOI_DA && this.rows.length > 0; calls++) {
        const outcome = await this.send(this.rows.slice(0, this.sending.loLon));
        if (outcome === 'stop') break;
        if (outcome === 'delivered') delivered++;
      }
    } finally {
      this.isInFlight = false;
    }
  }

  report(): MeritQueueReport {
    const { bi409: giu409, loLon, loi: loiGui } = this.sending;
    const { daGui, guiLuc, boLyDo } = this;
    const daBo = Object.values(boLyDo).reduce((sum, count) => sum + count);
    return { hangDoi: this.rows.length, daGui, daBo, boLyDo: { ...boLyDo }, giu409, loLon, guiLuc, loiGui };
  }

  private donCu(): void {
    const now = this.temple.clock.now();
    this.boLyDo.cu += this.remove(({ luc }) => now - luc > TUOI_TOI_DA);
    if (this.sending.bi409) this.boLyDo.trang += this.remove(({ luc }) => now - luc > GIU_409_MS);
  }

  /** Never by position: gifts arrive while a call is on its way. */
  private remove(isLeaving: (row: MeritQueueRow) => boolean): number {
    const staying = this.rows.filter(row => !isLeaving(row));
    const count = this.rows.length - staying.length;
    if (count === 0) return 0;
    this.temple.local.hangDoi = staying;
    this.temple.henLuu();
    return count;
  }

  private boLo(batch: MeritQueueRow[]): number {
    const keys = new Set(batch.map(({ key }) => key));
    return this.remove(({ key }) => keys.has(key));
  }

  private async send(batch: MeritQueueRow[]): Promise<Outcome> {
    const { account, cloud } = this.temple;
    const qua = batch.map(({ key, tiktokId, ten, xu, luc }) => ({ key, tiktokId, ten, xu, luc }));
    try {
      const answer = await account.forOwner(() => cloud.chua('/qua', { method: 'POST', body: { qua } }));
      if (!answer) return 'stop';
      this.delivered(batch);
      if (Number(answer.value['nhan']) > 0) this.onNewMerit();
      return 'delivered';
    } catch (error) {
      return this.failed(batch, error);
    }
  }

  private delivered(batch: MeritQueueRow[]): void {
    const { sending } = this;
    this.boLo(batch);
    this.daGui += batch.length;
    this.guiLuc = this.temple.clock.now();
    sending.succeeded();
    sending.soLoOk++;
    sending.run5xx = null;
    sending.coLap = false;
    sending.bi409 = false;
  }

  private failed(batch: MeritQueueRow[], error: unknown): Outcome {
    const status = statusOf(error) ?? 0;
    if (status === 409) return this.hold(error);
    const isIsolating = status >= 500 && this.count5xx(batch[0]!);
    if (batch.length > 1 && (isIsolating || isRefusedRow(error))) {
      this.sending.halve(batch.length);
      return 'go-on';
    }
    if (isRefusedRow(error)) return this.dropRefused(batch);
    if (isIsolating) this.strike(batch[0]!);
    this.sending.choLui(failureText(error, NO_TEMPLE_SERVICE, 'Chưa gửi được quà lên máy chủ.'));
    return 'stop';
  }

  private hold(error: unknown): Outcome {
    const reason = sentenceOf(error, 'Trang donate chưa dùng bộ Chùa.');
    this.sending.bi409 = true;
    this.sending.wait(CHO_409_MS, `${reason} Đang giữ ${this.rows.length} món (tối đa 6 giờ).`);
    return 'stop';
  }

  private dropRefused(batch: MeritQueueRow[]): Outcome {
    this.boLyDo.hong += this.boLo(batch);
    this.sending.loi = `Máy chủ từ chối ${this.boLyDo.hong} món quà sai dữ liệu — đã bỏ riêng các món đó.`;
    return 'go-on';
  }

  /** True once the row that breaks the cloud is being looked for. */
  private count5xx({ key }: MeritQueueRow): boolean {
    const { sending } = this;
    const count = sending.run5xx?.key === key ? sending.run5xx.count + 1 : 1;
    sending.coLap ||= count >= LAN_5XX_CO_LAP;
    sending.run5xx = sending.coLap ? null : { key, count };
    return sending.coLap;
  }

  /** A second strike needs a success in between: a cloud that is down altogether costs no row. */
  private strike(row: MeritQueueRow): void {
    const { soLoOk } = this.sending;
    if (row.hongMoc === undefined || soLoOk > row.hongMoc) row.hong = (row.hong ?? 0) + 1;
    row.hongMoc = soLoOk;
    if (this.boLo([row]) === 0) return;
    if ((row.hong ?? 0) >= LAN_HONG_TOI_DA) this.boLyDo.doc++;
    else this.rows.push(row);
  }
}
