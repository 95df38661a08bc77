import type { GiftRow, LibraryVideo, ListedRule, OverlayChannel } from '../../../types/rows.ts';
import { goiApiHoacNem } from '../../shared/lib/api.ts';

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
/** The number of the newest answer that was drawn. */
const drawn: Record<keyof Caches, number> = { channels: 0, videos: 0, gifts: 0, rules: 0 };
let reads = 0;

/** Calls `draw` after every read of a list. */
export function onRead(name: keyof Caches, draw: () => void): void {
  listeners[name].push(draw);
}

/**
 * Reads one list anew and has everybody draw it; with `onlyChanges` an unchanged list is left alone. A refusal
 * throws and leaves the list as it was.
 */
export async function readAgain<Name extends keyof Caches>(name: Name, onlyChanges = false): Promise<void> {
  const turn = ++reads;
  const rows = await goiApiHoacNem<Caches[Name]>(ADDRESSES[name]);
  // two changes in a row read twice, and the older answer may come last
  if (turn < drawn[name]) return;
  const isNews = JSON.stringify(rows) !== JSON.stringify(caches[name]);
  if (onlyChanges && drawn[name] > 0 && !isNews) return;
  drawn[name] = turn;
  caches[name] = rows;
  for (const draw of listeners[name]) draw();
}

/** Shows what a change did. The change itself went well, so a list that cannot be read just now only waits. */
export async function refresh(...names: (keyof Caches)[]): Promise<void> {
  for (const name of names) await readAgain(name).catch(error => console.error(name, error));
}

/** No message tells what other windows did to these lists, so the page looks when the user comes back to it. */
export function followOtherWindows(): void {
  window.addEventListener('focus', () => {
    for (const name of ['channels', 'videos', 'rules'] as const) readAgain(name, true).catch(() => {});
  });
}
