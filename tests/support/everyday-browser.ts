// A browser whose tabs hide each other, as people's do: a page that Playwright drives counts as seen wherever it lies.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { findBrowser } from '../../scripts/programs.ts';
import { temporaryFolder } from './temporary-folder.ts';

const OPTIONS = ['--headless', '--no-sandbox', '--no-first-run', '--remote-debugging-port=0'];

/** Makes it the browser inside OBS, whose scenes are its tabs. */
export const AS_OBS = [
  '--user-agent=Mozilla/5.0 Chrome/103.0.5060.134 Safari/537.36 OBS/30.2.2',
  '--autoplay-policy=no-user-gesture-required',
];

export interface Tab {
  evaluate(expression: string): Promise<unknown>;
  click(x: number, y: number): Promise<void>;
  /** Brings it in front of the others, as a scene change does with a page in OBS. */
  show(): Promise<void>;
}

export async function openEverydayBrowser(
  options: readonly string[] = [],
  profile = temporaryFolder('browser'),
) {
  const program = spawn(findBrowser() ?? '', [...OPTIONS, ...options, `--user-data-dir=${profile}`], {
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  const { promise: address, resolve } = Promise.withResolvers<string>();
  createInterface(program.stderr).on('line', line => line.startsWith('DevTools') && resolve(line.slice(22)));
  const line = new WebSocket(await address);
  await new Promise(onopen => Object.assign(line, { onopen }));

  const waiting: ((result: Record<string, string>) => void)[] = [];
  line.onmessage = ({ data }) => {
    const { id, result } = JSON.parse(data);
    waiting[id]?.(result);
  };
  const send = (method: string, params: object, sessionId?: string) =>
    new Promise<Record<string, string>>(resolve => {
      const id = waiting.push(resolve) - 1;
      line.send(JSON.stringify({ id, method, params, sessionId }));
    });

  return {
    /** In front of all others, or in the background, where nobody has seen it yet. */
    async open(url: string, { background = false } = {}): Promise<Tab> {
      const { targetId } = await send('Target.createTarget', { url, background });
      const { sessionId } = await send('Target.attachToTarget', { targetId, flatten: true });
      return {
        async evaluate(expression) {
          const { result } = await send('Runtime.evaluate', { expression, returnByValue: true }, sessionId);
          return (result as unknown as { value: unknown }).value;
        },
        async click(x, y) {
          for (const type of ['mousePressed', 'mouseReleased'])
            await send('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1 }, sessionId);
        },
        async show() {
          await send('Target.activateTarget', { targetId });
        },
      };
    },
    /** As people close it: the tabs are remembered. */
    async close(): Promise<void> {
      const gone = once(program, 'exit');
      void send('Browser.close', {});
      await gone;
    },
  };
}
