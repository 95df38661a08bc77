// The app's side of an update on macOS: it orders a process of its own to do the work, and hears no more of it.
import { closeSync, openSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { UpdateInfo } from 'electron-updater';
import { goiAppCua } from '../../common/mac-bundle.ts';
import { runDetached } from '../run-script.ts';

export interface MacOrder {
  archiveUrl: string;
  /** Of the archive, in base64, as the feed gives it. */
  sha512: string;
  /** The installed ".app" folder. */
  bundle: string;
  /** Its main program, under which the running app is found. */
  executable: string;
  /** The running app, which knows whether the streamer is live. */
  localUrl: string;
}

export const ORDER_VARIABLE = 'VZL_MAC_ORDER';

/** An Intel machine cannot run the archive for Apple's processors; the other way round is merely slower. */
export function archiveOf({ files }: Pick<UpdateInfo, 'files'>, feed: string, processor: string) {
  const archives = files.filter(({ url }) => url.endsWith('.zip'));
  const native = processor === 'arm64' ? archives.find(({ url }) => url.includes('arm64')) : undefined;
  const archive = native ?? archives.find(({ url }) => !url.includes('arm64'));
  if (!archive) throw new Error('Bản mới chưa có gói cho máy Mac này.');
  return { archiveUrl: new URL(archive.url, feed).href, sha512: archive.sha512 };
}

export async function orderMacInstall(script: string, localUrl: string, update: UpdateInfo, feed: string) {
  const executable = process.execPath;
  const bundle = goiAppCua(executable);
  if (!bundle) throw new Error('Không tìm thấy ứng dụng đã cài.');
  const order: MacOrder = { ...archiveOf(update, feed, process.arch), bundle, executable, localUrl };
  const log = openSync(join(tmpdir(), 'velmora-cap-nhat.log'), 'a');
  await runDetached(script, { [ORDER_VARIABLE]: JSON.stringify(order) }, log).finally(() => closeSync(log));
}
