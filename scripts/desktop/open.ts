// Opens the desktop app from this folder, on the data that the server alone uses too. With --or-server, a machine
// that cannot get the desktop shell runs the server alone.
import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { USER_ROOT } from '../../app/server/core/paths.ts';
import { passSignals } from '../pass-signals.mjs';
import { stageUnlessRunning } from './stage.ts';

const LONGEST_FETCH_MS = 5 * 60_000;

const require = createRequire(import.meta.url);

/** The package fetches its program when first asked; gives why it could not. */
function fetchElectron(): string | null {
  const { status, signal, stderr } = spawnSync(process.execPath, [require.resolve('electron/install.js')], {
    timeout: LONGEST_FETCH_MS,
    stdio: ['ignore', 'inherit', 'pipe'],
    encoding: 'utf8',
  });
  if (status === 0) return null;
  return signal ? 'quá lâu' : (/^.*Error.*$/m.exec(stderr)?.[0] ?? `mã ${status}`);
}

async function openApp(): Promise<void> {
  const { ELECTRON_RUN_AS_NODE: _, ...environment } = process.env;
  // Of a configuration that is refused, the app itself tells the user.
  const loaded = await import('../../app/server/core/config.ts').catch(() => null);
  const app = spawn(require('electron'), [await stageUnlessRunning(loaded?.config.PORT ?? 0)], {
    env: { ...environment, VZL_USER_DATA: USER_ROOT },
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
  });
  passSignals(app);
  app.on('exit', code => process.exit(code ?? 1));
}

const failure = fetchElectron();
if (failure === null) await openApp();
else if (process.argv.includes('--or-server')) {
  console.warn(`Không tải được Electron (${failure}), nên chỉ chạy server.`);
  await (await import('../../app/server/index.ts')).startAlone();
} else {
  console.error(`Không tải được Electron (${failure}). "npm run server" chạy không cần nó.`);
  process.exit(1);
}
