import type { Temple } from './temple-parts.ts';

/** A page that is closed in mid-show never reports its end. */
const TIM_DOI_TRAN_MS = 60_000;
const PAST_EXPIRY_MS = 50;

/** While a room-entry overlay plays a fan-club level-up, the temple overlay holds its big effects. */
export class TeamHeartPause {
  /** When the report of each connection expires. */
  private readonly reports = new Map<string, number>();
  private cancelExpiry = () => {};
  private readonly temple: Temple;

  constructor(temple: Temple) {
    this.temple = temple;
  }

  dangTimDoi(): boolean {
    const now = this.temple.clock.steady();
    return this.reports.values().some(expiresAt => expiresAt > now);
  }

  timDoiDien(id: string, dang: boolean): void {
    const { temple, reports } = this;
    if (dang) reports.set(id, temple.clock.steady() + TIM_DOI_TRAN_MS);
    else if (!reports.delete(id)) return;
    if (dang || !this.dangTimDoi()) temple.broadcast();
    this.cancelExpiry();
    if (!this.dangTimDoi()) return;
    const untilLastExpiry = Math.max(...reports.values()) - temple.clock.steady();
    this.cancelExpiry = temple.clock.after(untilLastExpiry + PAST_EXPIRY_MS, () => temple.broadcast());
  }
}
