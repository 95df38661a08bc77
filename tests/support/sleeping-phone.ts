import { connect, createServer, type Socket } from 'node:net';
import type { Page } from 'playwright-core';
import { listen } from './ports.ts';

/** A way to a server that can grow slow, or die in silence: what was connected hears nothing more, not even an end. */
export async function openSilentLine(port: number) {
  const ends = new Set<Socket>();
  let delayMs = 0;
  const carry = (from: Socket, to: Socket) => {
    ends.add(from.on('error', () => {}));
    from.on('data', bytes => setTimeout(() => to.write(bytes), delayMs));
    from.on('end', () => setTimeout(() => to.end(), delayMs));
  };
  const line = createServer(near => {
    const far = connect(port, '127.0.0.1');
    carry(near, far);
    carry(far, near);
  });
  const url = `http://127.0.0.1:${await listen(line)}`;
  return {
    url,
    /** From now on an answer takes so long. */
    slowDown(answerMs: number): void {
      delayMs = answerMs / 2;
    },
    /** New connections work. */
    die(): void {
      for (const end of ends) end.removeAllListeners('data').removeAllListeners('end').resume();
    },
    close(): void {
      line.close();
      for (const end of ends) end.destroy();
    },
  };
}

/** As a phone tells its page that the screen went dark, or is on again: ten seconds later. */
export const setScreen = (page: Page, isOn: boolean): Promise<void> =>
  page.evaluate(isOn => {
    const { now } = Date;
    if (isOn) Date.now = () => now() + 10_000;
    Object.defineProperty(document, 'hidden', { value: !isOn, configurable: true });
    Object.defineProperty(document, 'visibilityState', {
      value: isOn ? 'visible' : 'hidden',
      configurable: true,
    });
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  }, isOn);
