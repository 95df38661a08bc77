// How long the voice keeps a card on air. Times are played time, so a pause takes nothing from them.
import type { DonationItem } from '../../../types/donations.ts';
import { REVEAL_AT } from '../card/games.ts';
import { frameMs } from '../play/playback.ts';

/** The time to guess, once the question has been read. */
const TRA_LOI_MS = 5000;
/** The time that the answer stays. */
const SAU_LO_MS = 3500;
/** The server gives an item up 35 s after its frame. */
const GIU_THEM_MS = 30_000;

export class VoiceHold {
  /** An `untilMs` of 0 says that there is no voice. */
  doiGiong = { id: '', untilMs: 0 };

  /** When a quiz shows its answer. */
  lucLo(item: DonationItem): number {
    return this.coGiong(item) ? this.doiGiong.untilMs + TRA_LOI_MS : frameMs(item) * REVEAL_AT;
  }

  choGiong(item: DonationItem, playedMs: number): boolean {
    if (!this.coGiong(item)) return false;
    const untilMs = item.type === 'quiz' ? this.lucLo(item) + SAU_LO_MS : this.doiGiong.untilMs;
    return playedMs < Math.min(untilMs, frameMs(item) + GIU_THEM_MS);
  }

  private coGiong({ id }: DonationItem): boolean {
    return this.doiGiong.id === id && this.doiGiong.untilMs > 0;
  }
}
