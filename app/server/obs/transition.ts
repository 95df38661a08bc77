// Whether OBS is changing the picture. It tells of the beginning before or after its answer to the switch.
import { systemClock } from '../../common/clock.ts';
import { wait } from '../../common/waiting.ts';

const LOOK_MS = 50;
/** One that was interrupted may never be told to have ended. */
const LONGEST_MS = { expected: 1000, running: 20_000 };

let state: keyof typeof LONGEST_MS | null = null;
let cancelLimit = () => {};

function enter(next: typeof state): void {
  cancelLimit();
  state = next;
  if (next) cancelLimit = systemClock.after(LONGEST_MS[next], () => enter(null));
}

export const noteTransition = (isRunning: boolean): void => enter(isRunning ? 'running' : null);

export const expectTransition = (): void => enter('expected');

/** For a switch that was refused, or to the scene that was on air anyway. */
export function expectNone(): void {
  if (state === 'expected') enter(null);
}

export async function transitionOver(): Promise<void> {
  while (state) await wait(LOOK_MS);
}
