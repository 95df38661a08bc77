/*
 * Holds an account's cleaned state in memory and writes it back after a delay. Code that changes
 * `state` calls `henLuu`, which marks it unsaved and starts a timer; `luuNgay` then writes, or
 * does so at once when called directly. The mark falls after a successful write or when `load`
 * replaces the state.
 */
import { type Clock, toDate } from '../../common/clock.ts';
import { asFields, type Fields } from '../../common/fields.ts';
import type { AccountRecord } from '../cloud/account-record.ts';
import { readLocalState } from './local-state.ts';

/** The account's state in memory and its writes. A full queue is megabytes of JSON, so a burst costs one write. */
export class LocalStore {
  state = readLocalState({});
  private ban = false;
  private cancelWrite: (() => void) | undefined;
  private readonly account: AccountRecord;
  private readonly clock: Clock;

  constructor(account: AccountRecord, clock: Clock) {
    this.account = account;
    this.clock = clock;
  }

  load(): void {
    const stored = this.read();
    this.state = readLocalState(stored);
    this.ban = false;
    const { bang } = this.state.khung;
    // Must look at the stored record, since the cleaned state always carries the marker.
    if (stored['bangTimMd'] || bang.noiDung !== 'tu-dong') return;
    bang.noiDung = 'tim';
    this.henLuu();
  }

  henLuu(): void {
    this.ban = true;
    // A pending timer is kept, so steady changes cannot postpone the write forever.
    this.cancelWrite ??= this.clock.after(this.nhipLuu(), () => this.luuNgay());
  }

  luuNgay(): void {
    this.cancelWrite?.();
    this.cancelWrite = undefined;
    if (!this.ban) return;
    try {
      // A steady-clock reading means nothing after a restart, so it is stored as a date.
      const { lastGiftAt, ...buoi } = this.state.buoi;
      if (lastGiftAt !== undefined) buoi.luc = toDate(this.clock, lastGiftAt);
      this.account.write({ ...this.state, buoi });
      this.ban = false;
    } catch (error) {
      // The show goes on from memory, and the next write tries again.
      console.error('[chua]', error);
    }
  }

  private nhipLuu(): number {
    const rows = this.state.hangDoi.length + this.state.xacMinh.length;
    if (rows < 1000) return 1500;
    return rows < 5000 ? 5000 : 15_000;
  }

  private read(): Fields {
    try {
      return asFields(this.account.read());
    } catch (error) {
      console.error('[chua]', error);
      return {};
    }
  }
}
