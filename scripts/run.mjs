// The one door for every npm script. It runs on any Node.js from 20 on, installs the packages when
// package-lock.json has changed since the last install, and hands over to the project's own Node.js.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { makeWayForInstall } from './make-way.mjs';
import { passSignals } from './pass-signals.mjs';

const ROOT = fileURLToPath(new URL('..', import.meta.url));
/** The shell that npm runs this script in. */
const NPM_SHELL = process.env.npm_lifecycle_event && process.ppid;
const NODE = `${ROOT}node_modules/node/bin/node${process.platform === 'win32' ? '.exe' : ''}`;

// Compiled modules are kept, since compiling takes half of a start.
process.env.NODE_COMPILE_CACHE ??= `${ROOT}build/compiled`;

const PREPARE = [['scripts/first-env.ts'], ['scripts/build.ts']];
const SERVER = ['app/server/index.ts'];
const HAS_DESKTOP = ['win32', 'darwin'].includes(process.platform);

/** Each task is a list of scripts run one after the other; the last one stays in the foreground. */
const TASKS = {
  start: [...PREPARE, HAS_DESKTOP ? ['scripts/desktop/open.ts', '--or-server'] : SERVER],
  server: [...PREPARE, SERVER],
  desktop: [...PREPARE, ['scripts/desktop/open.ts']],
  stage: [['scripts/build.ts'], ['scripts/desktop/stage.ts']],
  dist: [['scripts/build.ts'], ['scripts/desktop/dist.ts']],
  dev: [['scripts/first-env.ts'], ['scripts/dev.ts']],
  artwork: [['artwork/studio/main.ts']],
  screenshots: [['scripts/build.ts'], ['artwork/screenshots/main.ts']],
  build: [['scripts/build.ts']],
  bench: [['scripts/build.ts'], ['scripts/bench/main.ts']],
  soak: [['scripts/build.ts'], ['scripts/soak/main.ts']],
  test: [['scripts/test.ts']],
  'try-start': [['scripts/try-start.ts']],
  check: [['scripts/check.ts']],
  'fake-cloud': [['tests/stand-ins/cloud/by-hand.ts']],
  'fake-obs': [['tests/stand-ins/obs.ts']],
  format: [['scripts/check.ts', '--write']],
  'live-room': [['tests/stand-ins/live-room-by-hand.ts']],
};

function install(folder) {
  const stamp = `${folder}node_modules/.installed`;
  const wanted = createHash('sha256')
    .update(readFileSync(`${folder}package-lock.json`))
    .digest('hex');
  if (existsSync(stamp) && existsSync(NODE) && readFileSync(stamp, 'utf8') === wanted) return;
  if (folder === ROOT) makeWayForInstall(ROOT);
  const npm = spawnSync('npm', ['ci', '--include=dev', '--no-audit', '--no-fund'], {
    cwd: folder,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (npm.status !== 0) process.exit(npm.status ?? 1);
  writeFileSync(stamp, wanted);
}

function runToEnd(args) {
  const { status } = spawnSync(NODE, args, { cwd: ROOT, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

function runInForeground(args) {
  const child = spawn(NODE, args, { cwd: ROOT, stdio: 'inherit' });
  // The child ends by itself; this process only waits for it, so that its last words are seen.
  passSignals(child);
  // A stopped npm stops its shell, and that shell tells nobody: the server would go on and hold its port.
  if (NPM_SHELL) setInterval(() => process.ppid !== NPM_SHELL && child.kill(), 500);
  child.on('exit', (code, signal) => process.exit(code ?? (signal ? 1 : 0)));
}

const [task, ...extra] = process.argv.slice(2);
const steps = TASKS[task];
if (!steps) {
  console.error(`Unknown task "${task}". Known: ${Object.keys(TASKS).join(', ')}`);
  process.exit(2);
}
install(ROOT);
if (task === 'artwork' || task === 'screenshots') install(`${ROOT}artwork/`);
if (task === 'dist') install(`${ROOT}installer/`);
for (const step of steps.slice(0, -1)) runToEnd(step);
runInForeground([...steps.at(-1), ...extra]);
