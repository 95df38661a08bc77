import { timeLimit } from './time-limit.ts';

/** As many as a browser keeps for one address. */
const MOST_KEPT = 6;
/** Enough for a request to be on its way. */
const ON_ITS_WAY_MS = 100;

const giveOneUp = () =>
  fetch('/__vzl/song', { cache: 'no-store', signal: timeLimit(ON_ITS_WAY_MS) }).catch(() => {});

/**
 * While a phone sleeps, the connections that its browser keeps for later requests die in silence, and what goes out on
 * one of them is never answered. A request that is given up ends its connection; a living one answers before.
 */
export const dropDeadConnections = (): Promise<unknown> =>
  Promise.all(Array.from({ length: MOST_KEPT }, giveOneUp));
