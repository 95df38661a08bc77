// This page's part in playing a donation: which item it shows, how far that has come, and the report of its end.
import { playedMs } from '../../../common/donations/play-time.ts';
import { clamp } from '../../../common/numbers.ts';
import type { DonatePlayback, DonationItem, DonationsToServer } from '../../../types/donations.ts';

export interface PlaybackOptions {
  preview: boolean;
  /** A steady clock of the page's own. */
  now(): number;
  ended(report: DonationsToServer['donate-ended']): void;
  testEnded(report: DonationsToServer['donate-thu-xong']): void;
}

export const frameMs = ({ durationMs }: DonationItem): number => Math.max(1, durationMs || 10_000);

/** The amount that counts: what was really paid. */
export const soTienCua = ({ amount, paidAmount }: DonationItem): number =>
  Math.max(Number(amount) || 0, Number(paidAmount) || 0);

export class Playback {
  lastState: Partial<DonatePlayback> = {};
  /** The server's item, when this page is to show it. */
  item: DonationItem | null = null;
  private readonly options: PlaybackOptions;
  private serverAheadMs = 0;
  /** A package has come since the connection opened: the server knows this page, and the token is current. */
  private isKnown = false;
  private completedId: string | null = null;

  constructor(options: PlaybackOptions) {
    this.options = options;
  }

  take(state: Partial<DonatePlayback>): void {
    const hasNewToken = Boolean(state.playbackToken) && state.playbackToken !== this.lastState.playbackToken;
    this.lastState = state;
    this.isKnown = true;
    if (typeof state.serverNow === 'number') this.serverAheadMs = state.serverNow - this.options.now();
    const shows = state.allowed === true || state.thu === true || this.options.preview;
    this.item = (shows && state.active) || null;
    // A report that crossed a pause or a new election on its way was refused.
    if (this.item?.paused || (hasNewToken && !state.thu)) this.completedId = null;
  }

  connectionLost(): void {
    this.isKnown = false;
  }

  get maySpeak(): boolean {
    const { allowed, audioAllowed, thuTieng } = this.lastState;
    return (allowed === true && audioAllowed === true) || thuTieng === true;
  }

  serverNow(): number {
    return this.options.now() + this.serverAheadMs;
  }

  /** Goes on past the end of the frame, and stands still during a pause. */
  played(item: DonationItem): number {
    return playedMs(item, this.serverNow());
  }

  progress(item: DonationItem): number {
    return clamp(this.played(item) / frameMs(item), 0, 1);
  }

  /** Reports the item once, when its frame has run out. */
  reportIfOver(): void {
    const { item } = this;
    if (!item || item.paused || item.id === this.completedId || this.progress(item) < 1) return;
    if (!this.isKnown || this.options.preview) return;
    const { allowed, thuTieng, playbackToken = null } = this.lastState;
    if (allowed !== true && thuTieng !== true) return;
    this.completedId = item.id;
    if (allowed) this.options.ended({ eventId: item.id, playbackToken });
    else this.options.testEnded({ id: item.id });
  }
}
