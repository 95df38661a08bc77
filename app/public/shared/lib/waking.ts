import type { Channel } from './channel.ts';
import { dropDeadConnections } from './idle-connections.ts';

/** Longer than a weak Wi-Fi needs for an answer. */
const ANSWER_MS = 800;
const BEAT_MS = 1000;
/** A page in view that did nothing for so long has slept. */
const SLEEP_MS = 5000;

/**
 * While a phone sleeps, its connection dies without a word, and the page would notice only when a ping is overdue. So
 * it asks as it wakes whether the server still answers, and connects anew if not. A good connection stays.
 */
export class Waking {
  private readonly channel: Channel;
  private check: Promise<void> | undefined;
  private lastBeat = Date.now();

  constructor(channel: Channel) {
    this.channel = channel;
    const look = () => void this.revive();
    document.addEventListener('visibilitychange', look);
    window.addEventListener('online', look);
    window.addEventListener('pageshow', ({ persisted }) => persisted && look());
    // some wake without any event
    setInterval(() => this.hasSlept() && look(), BEAT_MS);
  }

  /** Settles once the connection is known to live, or cannot be had just now. */
  async whenHeard(): Promise<void> {
    await (this.hasSlept() || !this.channel.connected ? this.revive() : this.check);
  }

  private hasSlept(): boolean {
    const since = this.lastBeat;
    this.lastBeat = Date.now();
    return this.lastBeat - since > SLEEP_MS;
  }

  private async revive(): Promise<void> {
    // one that has not begun yet is opened by its owner
    if (document.hidden || !this.channel.active) return;
    this.check ??= this.answerOrConnect().finally(() => {
      this.check = undefined;
    });
    await this.check;
  }

  private async answerOrConnect(): Promise<void> {
    const { channel } = this;
    if (channel.connected && (await answers(channel))) return;
    const outcome = nextOutcome(channel);
    void dropDeadConnections(); // what is read on the new connection comes behind
    channel.disconnect().connect();
    await outcome;
  }
}

const answers = (channel: Channel): Promise<boolean> =>
  channel
    .timeout(ANSWER_MS)
    .emitWithAck('still-there')
    .then(
      () => true,
      () => false,
    );

const nextOutcome = (channel: Channel): Promise<void> =>
  new Promise(resolve => {
    const end = () => {
      channel.off('connect', end).off('connect_error', end);
      resolve();
    };
    channel.on('connect', end).on('connect_error', end);
  });
