// Which feature pages in OBS are showing something that a reload would cut. The pages queue and time their effects
// themselves, so the server goes by what it has sent them.
import { systemClock } from '../../common/clock.ts';
import type { ServerToPage } from '../../types/channel.ts';
import { type EventChannel, pathOfPage } from '../core/event-channel.ts';

/** Also for several spins in a row, and for a long thank-you voice. */
const LONGEST_EFFECT_MS = 2 * 60_000;

/** The messages that start an effect, and the pages that show it. */
const EFFECTS: Partial<Record<keyof ServerToPage, RegExp>> = {
  'vong-quay-quay': /\/(lopphu|likeboard|vongquay)$/,
  'hu-tro-choi': /\/(lopphu|likeboard)$/,
  'vao-phong-luot': /\/vaophong$/,
  'chua-hieu-ung': /\/chua$/,
  'donate-playback': /\/donate$/,
};

/** Gives the question whether a page, by its path, has such an effect on air. */
export function watchEffects(io: EventChannel, clock = systemClock): (path: string) => boolean {
  const startedAt = new Map<string, number>();
  io.on('connection', page => {
    const path = pathOfPage(page);
    page.onAnyOutgoing((message: keyof ServerToPage, payload?: { active?: unknown }) => {
      // Of the donations the page is told the whole state, also when none is on air.
      if (EFFECTS[message]?.test(path) && payload?.active !== null) startedAt.set(path, clock.steady());
    });
  });
  return path => clock.steady() - (startedAt.get(path) ?? Number.NEGATIVE_INFINITY) < LONGEST_EFFECT_MS;
}
