// Waiting for a condition, also while a test has put a clock of its own in place of the real one.
const realTimeout = globalThis.setTimeout;

export const realWait = (ms: number) => new Promise<void>(resolve => realTimeout(resolve, ms));

/** Gives the condition's first true value; a condition that never comes true fails the test. */
export async function until<Value>(
  condition: () => Value | Promise<Value>,
  timeoutMs = 20_000,
): Promise<NonNullable<Value>> {
  const end = performance.now() + timeoutMs;
  while (performance.now() < end) {
    const value = await condition();
    if (value) return value;
    await realWait(5);
  }
  throw new Error(`Not true within ${timeoutMs} ms: ${condition}`);
}
