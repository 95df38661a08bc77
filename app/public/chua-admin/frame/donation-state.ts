import type { DonateState } from '../../../types/donations.ts';
import { callDonate } from '../../shared/lib/setup-page/page.ts';

/** What the temple needs to know of the donations. */
export class DonationState {
  /** An unanswered question counts as yes: the hint must not nag without reason. */
  isWebhookVerified = true;
  onRead = () => {};

  /** Null without an answer. */
  async read(): Promise<DonateState | null> {
    const state = await callDonate<DonateState>('').catch(() => null);
    if (state?.setup) this.isWebhookVerified = Boolean(state.setup.webhookVerifiedAt);
    this.onRead();
    return state;
  }
}
