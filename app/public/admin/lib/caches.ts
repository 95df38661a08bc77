import type { GiftRow, LibraryVideo, ListedRule, OverlayChannel } from '../../../types/rows.ts';
import { callApiOrThrow } from '../../shared/lib/api.ts';

interface Caches {
  /** The effect overlays, the oldest first. */
  channels: OverlayChannel[];
  /** The main library, the newest first. */
  videos: LibraryVideo[];
  /** The gift catalogue, the cheapest first. */
  gifts: GiftRow[];
  /** The newest first. */
  rules: ListedRule[];
}

const ADDRESSES: Record<keyof Caches, string> = {
  channels: '/api/channels?kind=effect',
  videos: '/api/videos',
  gifts: '/api/gifts',
  rules: '/api/triggers',
};

/** The server's lists that several cards draw from. Each is replaced whole by `readAgain`, never edited. */
export const caches: Caches = { channels: [], videos: [], gifts: [], rules: [] };

const listeners: Record<keyof Caches, (() => void)[]> = { channels: [], videos: [], gifts: [], rules: [] };
/** The number of the newest answer that came. */
const newest: Record<keyof Caches, number> = { channels: 0, videos: 0, gifts: 0, rules: 0 };
let reads = 0;

/** Calls `draw` after the first read of a list and after every one that brings a change. */
export function onRead(name: keyof Caches, draw: () => void): void {
  listeners[name].push(draw);
}

/** Reads one list anew. A refusal throws and leaves the list as it was. */
export async function readAgain<Name extends keyof Caches>(name: Name): Promise<void> {
  const turn = ++reads;
  const rows = await callApiOrThrow<Caches[Name]>(ADDRESSES[name]);
  // two changes in a row read twice, and the older answer may come last
  if (turn < newest[name]) return;
  const isFirst = newest[name] === 0;
  newest[name] = turn;
  const isChanged = isFirst || shownOf(rows) !== shownOf(caches[name]);
  caches[name] = rows;
  if (isChanged) for (const draw of listeners[name]) draw();
}

/** When a rule last fired shows nowhere, and rows drawn anew under a pressed button would lose the press. */
export const shownOf = (rows: unknown): string =>
  JSON.stringify(rows, (key, value) => (key === 'last_triggered_at' ? undefined : value));

/** Shows what was changed here or elsewhere. A list that cannot be read just now stays until the next time. */
export async function refresh(...names: (keyof Caches)[]): Promise<void> {
  for (const name of names) await readAgain(name).catch(error => console.error(name, error));
}

/** No message tells what other windows did to these lists, so the page looks when the user comes back to it. */
export function followOtherWindows(): void {
  window.addEventListener('focus', () => void refresh('channels', 'videos', 'rules'));
}
