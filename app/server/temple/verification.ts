// A donor proves a TikTok ID by writing the cloud's code in a comment; the cloud then joins the two on its board.
import { asList } from '../../common/fields.ts';
import type { VerificationReport, WaitingDonor, WaitingDonorsAnswer } from '../../types/temple.ts';
import { UserError } from '../core/http.ts';
import { failureText, isRefusedRow, SendPace } from './cloud-failures.ts';
import { MA_XM_RE, type VerificationRow, XM_HANG_TOI_DA } from './local-state.ts';
import type { RunOptions, Temple } from './temple-parts.ts';
import { floorWithin, tiktokIdCua } from './text.ts';

const XM_LO_TOI_DA = 100;
const XM_TUOI_TOI_DA = 24 * 3_600_000;
const XM_LAP_MS = 10 * 60_000;
const CALLS_PER_RUN = 8;
const RECENT_MATCHES = 5;
const NO_SERVICE = 'Máy chủ chưa có xác minh TikTok — cần triển khai phần website.';

/**
 * The same person with another code, or the same code from another person, counts as a separate
 * report.
 */
const keyOf = ({ tiktokId, ma }: VerificationRow): string => `${tiktokId}|${ma}`;

export class Verification {
  private pace: SendPace;
  private isInFlight = false;
  /**
   * Rows delivered and matches reported, added up batch by batch in `delivered`.
   */
  private daGui = 0;
  private daXacMinh = 0;
  private luc: number | null = null;
  private ganDay: VerificationReport['ganDay'] = [];
  /** When each report of the last minutes was sent, on the steady clock. */
  private readonly xmDaGui = new Map<string, number>();
  private readonly temple: Temple;

  constructor(temple: Temple) {
    this.temple = temple;
    this.pace = new SendPace(temple.clock, XM_LO_TOI_DA);
  }

  private get rows(): VerificationRow[] {
    return this.temple.local.xacMinh;
  }

  /**
   * The new pace drops the waiting time and error of the old one. The queue is not touched, since
   * it belongs to `local`, which is replaced with the account.
   */
  reset(): void {
    this.pace = new SendPace(this.temple.clock, XM_LO_TOI_DA);
    this.ganDay = [];
    this.xmDaGui.clear();
  }

  /** True when the comment carried a code that is now queued. */
  takeComment(text: string, uniqueId: unknown): boolean {
    const { temple } = this;
    // Only the first code in a comment is taken.
    const code = MA_XM_RE.exec(text)?.[0];
    const tiktokId = code && tiktokIdCua(uniqueId);
    if (!code || !tiktokId || !temple.isSignedIn() || !temple.dangChay()) return false;
    const row = { tiktokId, ma: code.toUpperCase(), luc: temple.clock.now() };
    const key = keyOf(row);
    // A report delivered less than ten minutes ago is not queued again. One that was never sent
    // counts as infinitely old and passes.
    const isRepeated =
      temple.clock.steady() - (this.xmDaGui.get(key) ?? Number.NEGATIVE_INFINITY) < XM_LAP_MS;
    if (isRepeated || this.rows.some(queued => keyOf(queued) === key)) return false;
    this.rows.push(row);
    // Drops the oldest rows beyond the limit. For a shorter queue the count is negative, which
    // `splice` treats as 0, so nothing is removed.
    this.rows.splice(0, this.rows.length - XM_HANG_TOI_DA);
    temple.henLuu();
    return true;
  }

  async guiXacMinh({ ep = false }: RunOptions = {}): Promise<void> {
    if (this.isInFlight || !this.temple.isSignedIn()) return;
    // Comes before the check of the pace, so outdated rows leave the queue even while sending has
    // to wait.
    this.donCu();
    if (!ep && this.pace.isWaiting) return;
    this.isInFlight = true;
    try {
      // The batch is cut anew on each round: delivered rows are gone from the front by then, and
      // the size may have shrunk after a refusal. Whatever eight calls do not clear stays queued
      // for the next run.
      for (let calls = 0; calls < CALLS_PER_RUN && this.rows.length > 0; calls++)
        if (!(await this.send(this.rows.slice(0, this.pace.loLon)))) break;
    } finally {
      this.isInFlight = false;
    }
  }

  async choXacMinh(): Promise<WaitingDonorsAnswer> {
    this.temple.account.syncIdentity();
    const { ds } = await this.temple.cloud.chua('/cho-xac-minh');
    return { ds: asList(ds) as WaitingDonor[] };
  }

  /** Links a donor who forgot to write the code. */
  async xacNhan(donorId: string, refreshBoard: () => Promise<void>): Promise<WaitingDonorsAnswer> {
    const { account, cloud } = this.temple;
    account.syncIdentity();
    // Checked before anything is sent, so a malformed id costs no call.
    if (!/^[a-z0-9]{10,40}$/i.test(donorId)) throw new UserError(400, 'Thí chủ không hợp lệ.');
    const reply = await cloud.chua('/xac-nhan', { method: 'POST', body: { donorId } });
    await refreshBoard();
    // The link is made, whether or not the list can be read.
    return { ...reply, ...(await this.choXacMinh().catch(() => ({ ds: [] }))) };
  }

  report(): VerificationReport {
    const { daGui, daXacMinh, ganDay, luc } = this;
    return { cho: this.rows.length, daGui, daXacMinh, ganDay, luc, loi: this.pace.loi };
  }

  private donCu(): void {
    const { clock } = this.temple;
    // Rows are dated by the calendar because they are stored with the account; sending times live
    // only in memory and use the steady clock, which `takeComment` compares them with.
    const [date, now] = [clock.now(), clock.steady()];
    this.remove(this.rows.filter(({ luc }) => date - luc > XM_TUOI_TOI_DA));
    // The limit matches the one in `takeComment`, so an entry leaves just when it stops blocking a
    // repeat.
    for (const [key, sentAt] of this.xmDaGui) if (now - sentAt >= XM_LAP_MS) this.xmDaGui.delete(key);
  }

  private remove(leaving: VerificationRow[]): void {
    if (leaving.length === 0) return;
    // Matches by object identity, so callers must pass the queued rows themselves and not copies.
    // Rows that arrived while a call was under way are kept.
    this.temple.local.xacMinh = this.rows.filter(row => !leaving.includes(row));
    this.temple.henLuu();
  }

  /** True when the run goes on. */
  private async send(batch: VerificationRow[]): Promise<boolean> {
    const { account, cloud } = this.temple;
    // The time of the comment stays here; the cloud gets only the ID and the code.
    const ds = batch.map(({ tiktokId, ma }) => ({ tiktokId, ma }));
    try {
      const answer = await account.forOwner(() => cloud.chua('/xac-minh', { method: 'POST', body: { ds } }));
      if (answer) this.delivered(batch, floorWithin(answer.value['xacMinh'], 0));
      // Without an answer the rows stay queued and the run ends.
      return answer !== null;
    } catch (error) {
      // A failure that is not about the rows keeps them, makes the pace back off and ends the run.
      // A refused batch is retried in smaller ones, until a bad row stands alone and is removed,
      // so that it cannot block the rows behind it.
      if (!isRefusedRow(error))
        this.pace.choLui(failureText(error, NO_SERVICE, 'Chưa gửi được mã xác minh.'));
      else if (batch.length > 1) this.pace.halve(batch.length);
      else this.remove(batch);
      return isRefusedRow(error);
    }
  }

  private delivered(batch: VerificationRow[], matched: number): void {
    const { clock } = this.temple;
    const luc = clock.now();
    this.remove(batch);
    // Remembers the delivery, so that the same comment written again is not queued while the entry
    // lasts.
    for (const row of batch) this.xmDaGui.set(keyOf(row), clock.steady());
    this.daGui += batch.length;
    this.daXacMinh += matched;
    this.luc = luc;
    this.pace.succeeded();
    // The cloud gives only a count, so only a batch of one tells who was verified.
    if (matched > 0 && batch.length === 1)
      this.ganDay = [{ id: batch[0]!.tiktokId, luc }, ...this.ganDay].slice(0, RECENT_MATCHES);
  }
}
