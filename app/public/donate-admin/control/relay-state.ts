/*
 * Names the polled donation state and creates it, with callDonate as the function that carries its
 * requests.
 */
import type { DonateState } from '../../../types/donations.ts';
import { callDonate } from '../../shared/lib/setup-page/page.ts';
import { PolledState } from '../../shared/lib/setup-page/polled-state.ts';

export type RelayState = PolledState<DonateState>;

export const relayState = (): RelayState => new PolledState(callDonate);
