import type { Clock } from '../../common/clock.ts';
import { statusOf } from '../core/http.ts';

export const GUI_MS = 5000;
const CHO_TOI_DA = 120_000;

export const NO_TEMPLE_SERVICE = 'Máy chủ chưa có Chùa Công Đức — cần triển khai phần website.';

export const sentenceOf = (error: unknown, fallback: string): string =>
  (error instanceof Error && error.message) || fallback;

/** What the streamer reads of a failed call; a 404 means that the cloud lacks the feature. */
export const failureText = (error: unknown, missing: string, fallback: string): string =>
  statusOf(error) === 404 ? missing : sentenceOf(error, fallback);

/** The cloud will never take one of the rows, however often it is offered. */
export const isRefusedRow = (error: unknown): boolean => [400, 413, 422].includes(statusOf(error) ?? 0);

/** How much a sender offers at once, and when it tries again: after 10, 20, 40, 80, then every 120 s. */
export class SendPace {
  loLon: number;
  /** Empty after a success. */
  loi = '';
  private lanLoi = 0;
  private choDen = 0;
  private readonly clock: Clock;
  private readonly largestBatch: number;

  constructor(clock: Clock, largestBatch: number) {
    this.clock = clock;
    this.largestBatch = largestBatch;
    this.loLon = largestBatch;
  }

  get isWaiting(): boolean {
    return this.clock.steady() < this.choDen;
  }

  succeeded(): void {
    this.loi = '';
    this.loLon = Math.min(this.largestBatch, this.loLon * 2);
    this.stopWaiting();
  }

  stopWaiting(): void {
    this.lanLoi = 0;
    this.choDen = 0;
  }

  halve(failedRows: number): void {
    this.loLon = Math.max(1, Math.floor(failedRows / 2));
  }

  wait(ms: number, reason: string): void {
    this.choDen = this.clock.steady() + ms;
    this.loi = reason;
  }

  choLui(reason: string): void {
    this.lanLoi++;
    this.wait(Math.min(CHO_TOI_DA, GUI_MS * 2 ** this.lanLoi), reason);
  }
}
