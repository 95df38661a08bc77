// While a phone sleeps, its connections die without a word, and the page would notice only when a ping is overdue. So
// a page that wakes asks whether the server still answers, and connects anew if not. A good connection stays.
import { Generations, type IsCurrent } from '../../../common/waiting.ts';
import type { Channel } from './channel.ts';
import { dropDeadConnections } from './idle-connections.ts';

/** More than a weak Wi-Fi needs. */
const ANSWER_MS = 1500;
const BEAT_MS = 1000;
/** Who only looks at another tab for a moment has nothing to fear. */
const SLEEP_MS = 5000;

const channels = new Set<Channel>();
const checks = new Generations();
let seenAt = Date.now();
let waking: Promise<void> | undefined;

export function watchOver(channel: Channel): void {
  channels.add(channel);
  if (channels.size > 1) return;
  document.addEventListener('visibilitychange', look);
  window.addEventListener('online', wake);
  setInterval(look, BEAT_MS); // some wake without any event
}

/** Before anything is asked of the server: settles once the connections live, or cannot be had just now. */
export async function whenAwake(): Promise<void> {
  look();
  while (waking) await waking;
}

export function wake(): void {
  const check: Promise<void> = revive(checks.next()).finally(() => {
    if (waking === check) waking = undefined;
  });
  waking = check;
}

function look(): void {
  if (channels.size === 0 || document.hidden) return;
  const unseenMs = Date.now() - seenAt;
  seenAt = Date.now();
  if (unseenMs > SLEEP_MS) wake();
}

async function revive(isCurrent: IsCurrent): Promise<void> {
  const open = [...channels].filter(({ active }) => active); // the others are opened by their owners
  const lives = await Promise.all(open.map(answers));
  const dead = open.filter((_, index) => !lives[index]);
  if (dead.length === 0 || !isCurrent()) return;
  await dropDeadConnections();
  if (isCurrent()) await Promise.all(dead.map(connectAnew));
}

async function answers(channel: Channel): Promise<boolean> {
  if (!channel.connected) return false;
  const answer = channel.timeout(ANSWER_MS).emitWithAck('still-there');
  // after a long sleep the client itself gives up at the first word
  const end = new Promise<never>((_, reject) => channel.once('disconnect', reject));
  return Promise.race([answer, end]).then(
    () => true,
    () => false,
  );
}

const connectAnew = (channel: Channel): Promise<void> =>
  new Promise(resolve => {
    const end = () => {
      channel.off('connect', end).off('connect_error', end);
      resolve();
    };
    channel.disconnect().on('connect', end).on('connect_error', end).connect();
  });
