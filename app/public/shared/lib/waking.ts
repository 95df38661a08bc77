// While a phone sleeps, its connections die without a word, and the page would notice only when a ping is overdue. So
// a page that wakes asks whether the server still answers, and connects anew if not. A good connection stays.
import { Generations, type IsCurrent, within } from '../../../common/waiting.ts';
import type { Channel } from './channel.ts';
import { dropDeadConnections } from './idle-connections.ts';

/** More than a weak Wi-Fi needs. */
const ANSWER_MS = 1500;
/** More than a slow line needs. One that dies again while it connects would be noticed only when a ping is overdue. */
const CONNECT_MS = 8000;
const BEAT_MS = 1000;
/** Who only looks at another tab for a moment has nothing to fear. */
const SLEEP_MS = 5000;

class Waking {
  private readonly channels = new Set<Channel>();
  private readonly checks = new Generations();
  private seenAt = Date.now();
  private check: Promise<void> | undefined;

  watchOver(channel: Channel): void {
    this.channels.add(channel);
    if (this.channels.size > 1) return;
    const look = () => this.look();
    document.addEventListener('visibilitychange', look);
    window.addEventListener('online', () => this.wake());
    setInterval(look, BEAT_MS); // some wake without any event
  }

  /** Before anything is asked of the server: settles once the connections live, or cannot be had just now. */
  async whenAwake(): Promise<void> {
    this.look();
    while (this.check) await this.check;
  }

  /** For whoever gets no answer: the line may have died while the page was awake. */
  makeSure(): void {
    if (!this.check) this.wake();
  }

  private wake(): void {
    const check: Promise<void> = this.revive(this.checks.next()).finally(() => {
      if (this.check === check) this.check = undefined;
    });
    this.check = check;
  }

  private look(): void {
    if (this.channels.size === 0 || document.hidden) return;
    const unseenMs = Date.now() - this.seenAt;
    this.seenAt = Date.now();
    if (unseenMs > SLEEP_MS) this.wake();
  }

  private async revive(isCurrent: IsCurrent): Promise<void> {
    const open = [...this.channels].filter(({ active }) => active); // the others are opened by their owners
    const renewals = open.map(channel => renewIfDead(channel, isCurrent));
    await within(ANSWER_MS + CONNECT_MS, Promise.all(renewals));
  }
}

async function renewIfDead(channel: Channel, isCurrent: IsCurrent): Promise<void> {
  const lives = isHeard(channel);
  if (!(await within(ANSWER_MS, lives))) await replaceUnlessHeard(channel, lives, isCurrent);
  if (!channel.connected) await isSettled(channel);
}

/** Whether a connection answers, or one that is being built gets on: on a slow line after a while. */
const isHeard = (channel: Channel): Promise<boolean> =>
  new Promise(resolve => {
    const hear = () => resolve(true);
    const lose = () => resolve(false);
    const { io } = channel;
    if (channel.connected) {
      // after a long sleep the client itself gives up at the first word
      channel.once('disconnect', lose);
      channel.timeout(ANSWER_MS + CONNECT_MS).emit('still-there', (error: Error | null) => {
        channel.off('disconnect', lose);
        resolve(!error);
      });
    } else if (io._readyState === 'opening') io.once('open', hear).once('error', lose);
    else if (io._readyState === 'open') channel.once('connect', hear);
    else lose();
  });

/** A slow line looks like a dead one until a new connection is open before the old one is heard; then that takes over. */
async function replaceUnlessHeard(
  channel: Channel,
  lives: Promise<boolean>,
  isCurrent: IsCurrent,
): Promise<void> {
  await dropDeadConnections(); // the new one begins with a request
  const spare = globalThis.io!({ ...channel.io.opts, forceNew: true, autoConnect: false });
  const opened = new Promise<false>(resolve => spare.io.open(() => resolve(false)));
  const isAlive = await Promise.race([opened, lives.then(isHeard => isHeard || opened)]);
  if (isAlive || !isCurrent()) spare.disconnect();
  else Object.assign(channel.disconnect(), { io: spare.io }).connect();
}

const isSettled = (channel: Channel): Promise<void> =>
  new Promise(resolve => {
    const end = () => {
      channel.off('connect', end).off('connect_error', end);
      resolve();
    };
    channel.on('connect', end).on('connect_error', end);
  });

declare global {
  var __waking: Waking | undefined;
}

/** One for all scripts of a page: they are built apart, and each has modules of its own. */
export const pageWaking = (): Waking => {
  globalThis.__waking ??= new Waking();
  return globalThis.__waking;
};
