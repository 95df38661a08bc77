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
    window.addEventListener('online', this.wake);
    setInterval(look, BEAT_MS); // some wake without any event
  }

  /** Before anything is asked of the server: settles once the connections live, or cannot be had just now. */
  async whenAwake(): Promise<void> {
    this.look();
    while (this.check) await this.check;
  }

  readonly wake = (): void => {
    const check: Promise<void> = this.revive(this.checks.next()).finally(() => {
      if (this.check === check) this.check = undefined;
    });
    this.check = check;
  };

  private look(): void {
    if (this.channels.size === 0 || document.hidden) return;
    const unseenMs = Date.now() - this.seenAt;
    this.seenAt = Date.now();
    if (unseenMs > SLEEP_MS) this.wake();
  }

  private async revive(isCurrent: IsCurrent): Promise<void> {
    const open = [...this.channels].filter(({ active }) => active); // the others are opened by their owners
    const lives = await Promise.all(open.map(answers));
    const dead = open.filter((_, index) => !lives[index]);
    if (dead.length === 0 || !isCurrent()) return;
    await dropDeadConnections();
    if (isCurrent()) await within(CONNECT_MS, Promise.all(dead.map(connectAnew)));
  }
}

const answers = (channel: Channel): Promise<boolean> =>
  new Promise(resolve => {
    if (!channel.connected) return resolve(false);
    // after a long sleep the client itself gives up at the first word
    const lose = () => resolve(false);
    channel.once('disconnect', lose);
    channel.timeout(ANSWER_MS).emit('still-there', (error: Error | null) => {
      channel.off('disconnect', lose);
      resolve(!error);
    });
  });

const connectAnew = (channel: Channel): Promise<void> =>
  new Promise(resolve => {
    const end = () => {
      channel.off('connect', end).off('connect_error', end);
      resolve();
    };
    channel.disconnect().on('connect', end).on('connect_error', end).connect();
  });

declare global {
  var __waking: Waking | undefined;
}

/** One for all scripts of a page: they are built apart, and each has modules of its own. */
export const pageWaking = (): Waking => {
  globalThis.__waking ??= new Waking();
  return globalThis.__waking;
};
