// A call gift opens a short window for its sender, in which their next other gift starts a turn of the game.
import type { JarGameSide } from '../../types/jar.ts';
import type { LiveEvent } from '../../types/live.ts';

const WINDOW_MS = 5000;
/** A streak that begins inside the window is waited for this long. */
const HOLD_MS = 60_000;
const SWEEP_ABOVE = 300;

interface CallGiftWindow {
  phe: JarGameSide;
  /** When it expires. */
  het: number;
  /** The streak that it is held for. */
  chuoi?: string;
}

const khoaNguoiXem = ({ meta, user }: LiveEvent): string =>
  String(meta?.userId || meta?.uniqueId || user || '?');

function sweep<Entry>(entries: Map<string, Entry>, isStale: (entry: Entry) => boolean): void {
  if (entries.size <= SWEEP_ABOVE) return;
  for (const [key, entry] of entries) if (isStale(entry)) entries.delete(key);
}

/** `called` is the side whose call gift the event carries, or null for any other gift. */
export class CallWindows {
  private readonly choKich = new Map<string, CallGiftWindow>();
  /** Streaks of call gifts, by the time of their latest step. */
  private readonly chuoiKich = new Map<string, number>();

  takeStep(step: LiveEvent, called: JarGameSide | null, now: number): void {
    const viewer = khoaNguoiXem(step);
    const streak = step.meta?.chuoi;
    const window = this.choKich.get(viewer);
    const isOpen = window !== undefined && now <= window.het;
    if (called && streak) {
      sweep(this.chuoiKich, seenAt => now - seenAt > HOLD_MS);
      this.chuoiKich.set(streak, now);
    }
    if (isOpen && window.chuoi) return;
    if (called) this.choKich.set(viewer, { phe: called, het: now + WINDOW_MS });
    else if (isOpen && streak)
      this.choKich.set(viewer, { phe: window.phe, het: now + HOLD_MS, chuoi: streak });
  }

  /** The side for which this finished gift starts a turn, if it does. */
  takeGift(gift: LiveEvent, called: JarGameSide | null, now: number): JarGameSide | null {
    sweep(this.choKich, ({ het }) => het < now);
    const viewer = khoaNguoiXem(gift);
    const streak = gift.meta?.chuoi;
    if (called) {
      // The end of a streak comes late; its steps have opened the window already.
      const wasSeen = streak !== undefined && this.chuoiKich.delete(streak);
      if (!wasSeen) this.choKich.set(viewer, { phe: called, het: now + WINDOW_MS });
      return null;
    }
    const window = this.choKich.get(viewer);
    const isOpen = window !== undefined && now <= window.het;
    if (isOpen && window.chuoi && streak && streak !== window.chuoi) return null;
    this.choKich.delete(viewer);
    return isOpen ? window.phe : null;
  }
}
