// OBS loads its browser sources when it starts. Those that found no app then stay on the browser's error page for
// good; they are known by having no page connected back, and OBS is told to load them anew.
import { networkInterfaces } from 'node:os';
import { chuanHoaDuong, laTrangObs, THE_KET_NOI_PHU } from '../../common/obs-pages.ts';
import { type EventChannel, pathOfPage } from '../core/event-channel.ts';
import type { guiYeuCau } from './link.ts';

const MAY_NAY = ['127.0.0.1', 'localhost', '[::1]', '0.0.0.0'];

/** Whether a URL's host is this machine, also by an address in the local network. */
function laMayNay(host: string): boolean {
  if (MAY_NAY.includes(host)) return true;
  const own = Object.values(networkInterfaces()).flatMap(addresses => addresses ?? []);
  return own.some(({ address, family }) => host === (family === 'IPv6' ? `[${address}]` : address));
}

/** Other overlay tools run on the same machine: the port tells them apart. */
function laCuaAppNay(url: URL, port: number): boolean {
  const urlPort = url.port || (url.protocol === 'https:' ? '443' : '80');
  return urlPort === String(port) && laMayNay(url.hostname);
}

interface Options {
  io: EventChannel;
  obs: { guiYeuCau: typeof guiYeuCau };
  port: number;
  /** Whether the page of that path has something on air. */
  kenhDangBan?(path: string): boolean;
}

/** The page of the app that a browser source should have open, or null. */
async function pageOfSource({ obs, port }: Options, inputName: string): Promise<string | null> {
  const answer = await obs.guiYeuCau('GetInputSettings', { inputName }).catch(() => null);
  const { url: address = '', is_local_file: isLocalFile, shutdown } = answer?.inputSettings ?? {};
  const url = URL.parse(address);
  if (isLocalFile || !url || !laCuaAppNay(url, port) || !laTrangObs(url.pathname)) return null;
  if (shutdown && !(await isShowing(obs, inputName))) return null;
  return chuanHoaDuong(url.pathname);
}

/** OBS unloads a source that shuts down while hidden, and loads it anew when it shows it again. */
async function isShowing(obs: Options['obs'], sourceName: string): Promise<boolean> {
  const answer = await obs.guiYeuCau('GetSourceActive', { sourceName }).catch(() => null);
  return answer?.videoShowing ?? true;
}

/** The names of this app's browser sources by the page that they show. */
async function sourcesByPage(options: Options): Promise<Map<string, string[]>> {
  const { inputs = [] } = await options.obs.guiYeuCau('GetInputList', { inputKind: 'browser_source' });
  const groups = new Map<string, string[]>();
  for (const { inputName = '' } of inputs) {
    const page = await pageOfSource(options, inputName);
    if (page !== null) groups.set(page, [...(groups.get(page) ?? []), inputName]);
  }
  return groups;
}

/** How many OBS sources have each page open and connected. */
function livePages(io: EventChannel): Map<string, number> {
  const counts = new Map<string, number>();
  for (const socket of io.sockets.sockets.values()) {
    // an ordinary browser tab on the same page does not make the OBS source alive
    if (!socket.data.inObs || THE_KET_NOI_PHU in socket.handshake.auth) continue;
    const page = pathOfPage(socket);
    counts.set(page, (counts.get(page) ?? 0) + 1);
  }
  return counts;
}

/** Reloads the sources that no page connected back from; gives their names. */
export async function lamMoiTrangChet(options: Options): Promise<string[]> {
  const groups = await sourcesByPage(options);
  const live = livePages(options.io);
  const reloaded: string[] = [];
  for (const [page, names] of groups) {
    const alive = live.get(page) ?? 0;
    if (alive >= names.length) continue;
    // Which of several sources is the dead one cannot be told, and reloading the live one would cut an effect.
    if (alive > 0 && options.kenhDangBan?.(page)) continue;
    for (const inputName of names) {
      const press = options.obs.guiYeuCau('PressInputPropertiesButton', {
        inputName,
        propertyName: 'refreshnocache',
      });
      await press.then(
        () => reloaded.push(inputName),
        () => {}, // deleted meanwhile, or refused: the others must still be rescued
      );
    }
  }
  return reloaded;
}
