// The server for development: it starts anew when one of its files changes, and pages are rebuilt.
import { spawn } from 'node:child_process';
import { watch } from 'node:fs';
import { messageOf } from '../app/common/message-of.ts';
import { buildPages } from './build.ts';
import { passSignals } from './pass-signals.mjs';

const PAUSE_MS = 80;
/**
 * Each event cancels the waiting build and sets a new one, so events at 0, 30 and 60 ms lead to
 * one build at 140 ms.
 */
let waiting: NodeJS.Timeout | undefined;

async function rebuild(): Promise<void> {
  const start = performance.now();
  // A failed build is logged and not thrown, so a half-typed file does not end the watching.
  await buildPages().then(
    () => console.log(`[pages] built in ${Math.round(performance.now() - start)} ms`),
    error => console.error('[pages]', messageOf(error)),
  );
}

// The server starts only after this first build has settled.
await rebuild();
watch('app/public', { recursive: true }, () => {
  clearTimeout(waiting);
  waiting = setTimeout(rebuild, PAUSE_MS);
});
const server = spawn(process.execPath, ['--watch', 'app/server/index.ts'], { stdio: 'inherit' });
server.on('exit', code => process.exit(code ?? 0));
passSignals(server);
