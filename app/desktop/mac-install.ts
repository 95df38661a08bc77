// Replaces the installed app on macOS. It runs as a process of its own, which outlives the app: it fetches and checks
// the archive, waits for the end of the show, quits the app, swaps the folders and starts the new version.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  createWriteStream,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { setTimeout as sleep } from 'node:timers/promises';
import { guarded } from '../common/guarded.ts';
import { CAN_THUC } from '../common/reader-states.ts';
import { type MacOrder, ORDER_VARIABLE } from './updates/mac-order.ts';

const LONGEST_DOWNLOAD_MS = 60 * 60_000;
const LONGEST_ANSWER_MS = 5000;
const LONGEST_QUIT_MS = 30_000;
const ASK_EVERY_MS = 2000;

const { [ORDER_VARIABLE]: orderText = '', ELECTRON_RUN_AS_NODE: _, ...plainEnvironment } = process.env;
const order: MacOrder = JSON.parse(orderText);
/** Beside the app, since only a rename within one volume is done in one step. */
const workFolder = join(dirname(order.bundle), `.${basename(order.bundle)}.cap-nhat`);

const say = (text: string) => console.log(new Date().toISOString(), text);
const run = (program: string, ...args: string[]) =>
  execFileSync(program, args, { env: plainEnvironment, timeout: 600_000 });

function isRunning(pid: number): boolean {
  try {
    return pid > 0 && process.kill(pid, 0);
  } catch {
    return false;
  }
}

/** False when an earlier order is still being carried out. */
function takeWorkFolder(): boolean {
  const mark = join(workFolder, 'pid');
  if (existsSync(mark) && isRunning(Number(readFileSync(mark, 'utf8')))) return false;
  rmSync(workFolder, { recursive: true, force: true });
  mkdirSync(workFolder);
  writeFileSync(mark, String(process.pid));
  return true;
}

/** Gives the unpacked app. */
async function fetchNewApp(): Promise<string> {
  const archive = join(workFolder, 'app.zip');
  const reply = await fetch(order.archiveUrl, { signal: AbortSignal.timeout(LONGEST_DOWNLOAD_MS) });
  if (!reply.ok || !reply.body) throw new Error(`HTTP ${reply.status}`);
  await pipeline(reply.body, createWriteStream(archive));
  const sha512 = createHash('sha512').update(readFileSync(archive)).digest('base64');
  if (sha512 !== order.sha512) throw new Error('gói tải về không khớp sha512');
  const unpacked = join(workFolder, 'moi');
  run('ditto', '-x', '-k', archive, unpacked);
  const name = readdirSync(unpacked).find(entry => entry.endsWith('.app'));
  if (!name) throw new Error('gói tải về không có ứng dụng');
  return join(unpacked, name);
}

/** The event channel needs no login and greets every page with the reader's status. No answer counts as live. */
function isLive(): Promise<boolean> {
  const { promise, resolve } = Promise.withResolvers<boolean>();
  const socket = new WebSocket(
    `${order.localUrl.replace('http', 'ws')}/socket.io/?EIO=4&transport=websocket`,
  );
  socket.onmessage = ({ data }) => {
    const text = String(data);
    if (text.startsWith('0')) socket.send('40');
    if (text.startsWith('42["connection-status"')) resolve(CAN_THUC.has(JSON.parse(text.slice(2))[1].status));
  };
  socket.onerror = () => resolve(true);
  const limit = setTimeout(resolve, LONGEST_ANSWER_MS, true);
  return promise.finally(() => {
    clearTimeout(limit);
    socket.close();
  });
}

/**
 * The app in the list of `ps`, which without a locale writes "Ứng dụng" in signs of its own: any folder may stand there.
 * Scripts, such as this one, run in the same program, and have a path where the app has at most options.
 */
const appLine = new RegExp(`^ *(\\d+) ${order.executable.replace(/[^/]*[^\w ./-][^/]*/g, '.+')}( -|$)`);

/** Whichever copy runs now: the one that ordered the update may have crashed since. */
function runningApps(): number[] {
  const processes = run('ps', '-axww', '-o', 'pid=,command=').toString().split('\n');
  return processes.flatMap(line => Number(appLine.exec(line)?.[1]) || []);
}

async function quitAppAfterShow(): Promise<void> {
  while (runningApps().length > 0 && (await isLive())) await sleep(ASK_EVERY_MS);
  for (const pid of runningApps()) guarded('cap-nhat', () => process.kill(pid, 'SIGTERM'));
  const end = performance.now() + LONGEST_QUIT_MS;
  while (runningApps().length > 0) {
    if (performance.now() > end) throw new Error('app không chịu tắt');
    await sleep(100);
  }
}

function swapIn(newApp: string): void {
  const oldApp = join(workFolder, 'cu');
  renameSync(order.bundle, oldApp);
  try {
    renameSync(newApp, order.bundle);
  } catch (error) {
    renameSync(oldApp, order.bundle);
    throw error;
  }
}

async function install(): Promise<void> {
  const newApp = await fetchNewApp();
  say('đã tải xong, chờ hết live');
  await quitAppAfterShow();
  try {
    swapIn(newApp);
    say('đã cài bản mới');
  } finally {
    run('open', order.bundle);
  }
}

if (takeWorkFolder()) {
  await install().finally(() => rmSync(workFolder, { recursive: true, force: true }));
} else say('một lượt cập nhật khác đang chạy');
