// Loaded with "node --import", or first in a test: from then on "electron" is the stand-in beside this file, and
// the app's real entry runs on it. A parent process can look into it (see support/desktop-app.ts).
import { registerHooks } from 'node:module';
import { Server } from 'node:net';
import * as electron from './index.ts';

const STAND_IN = new URL('index.ts', import.meta.url).href;

/** Every module that came from the disk. */
const loadedUrls: string[] = [];

registerHooks({
  resolve: (specifier, context, next) =>
    specifier === 'electron' ? { url: STAND_IN, shortCircuit: true } : next(specifier, context),
  load(url, context, next) {
    loadedUrls.push(url);
    return next(url, context);
  },
});
Object.defineProperty(process.versions, 'electron', { value: 'stand-in' });
Object.defineProperty(process, 'platform', { value: process.env['STAND_IN_PLATFORM'] ?? process.platform });
if (process.env['STAND_IN_RESERVED_PORT']) {
  // As Windows answers for a port that it keeps for its virtual machines.
  Server.prototype.listen = function () {
    const refusal = new Error('listen EACCES: permission denied');
    process.nextTick(() => this.emit('error', Object.assign(refusal, { code: 'EACCES', syscall: 'listen' })));
    return this;
  };
}

const inside = { ...electron, loadedUrls };
export type Inside = typeof inside;

process.on('message', async ({ source, given }: { source: string; given: unknown }) => {
  try {
    process.send?.({ result: await new Function(`return ${source}`)()(inside, given) });
  } catch (error) {
    process.send?.({ error: String(error) });
  }
});
