import { type SpawnOptions, spawn } from 'node:child_process';
import { dirname } from 'node:path';
import { taiElectron } from './desktop-shell.ts';

type Command = [program: string, args: string[], options?: SpawnOptions];

/** The program that shows this file, selected, in the system's file manager. */
export function revealCommand(path: string, platform: NodeJS.Platform = process.platform): Command {
  // The Windows file manager reads its command line by rules of its own: the argument must arrive as it is.
  if (platform === 'win32')
    return ['explorer.exe', [`/select,"${path}"`], { windowsVerbatimArguments: true }];
  if (platform === 'darwin') return ['open', ['-R', path]];
  return ['xdg-open', [dirname(path)]];
}

/** Returns at once; nothing waits for the file manager and nothing depends on it. */
export function moThuMuc(path: string): void {
  const shell = taiElectron()?.shell;
  if (shell) shell.showItemInFolder(path);
  else startFileManager(path);
}

function startFileManager(path: string): void {
  const [program, args, options] = revealCommand(path);
  const child = spawn(program, args, { stdio: 'ignore', ...options });
  // A missing program reports itself later, as an event that would end the server.
  child.on('error', error => console.error('[mo-thu-muc]', error.message));
  child.unref();
}
