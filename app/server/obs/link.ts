// The server's one connection to OBS Studio. OBS may be closed, locked or gone at any time, and the show goes
// on: the link keeps a sentence for the pages, tries again later and never throws at those who handle gifts.
import WebSocket, { type RawData } from 'ws';
import { asFields, type Fields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import { parseJson } from '../../common/parse-json.ts';
import type { ObsState } from '../../types/obs.ts';
import type { EventChannel } from '../core/event-channel.ts';
import {
  type AnswerOf,
  answerChallenge,
  type DataOf,
  type EventName,
  OP,
  type RequestName,
  SCENE_EVENTS,
} from './protocol.ts';
import { failAll, send, settle } from './requests.ts';
import { docCauHinh, ghiCauHinh, type ObsSettings, type ObsSettingsChange } from './settings.ts';

const CHO_NOI_LAI = [3000, 6000, 12_000, 30_000];
const HET_GIO_BAT_TAY = 10_000;

const state: ObsState = { bat: false, noi: false, loi: null, canhHienTai: null, danhSach: [] };
const connectListeners: (() => void)[] = [];
const sceneListeners: ((scene: string | null) => void)[] = [];

let io: EventChannel | undefined;
/** Kept after it has closed, until the next attempt or `ngat`. */
let socket: WebSocket | undefined;
let firstSceneRead: Promise<void> = Promise.resolve();
let failures = 0;
let retryTimer: NodeJS.Timeout | undefined;
let handshakeTimer: NodeJS.Timeout | undefined;

export function datIo(channel: EventChannel): void {
  io = channel;
}

/** Runs after every completed handshake, reconnects included. */
export function khiNoiDuoc(listener: () => void): void {
  connectListeners.push(listener);
}

/** Hears every report about the scene on air: its name, or null when OBS is gone. */
export function khiBietCanh(listener: (scene: string | null) => void): void {
  sceneListeners.push(listener);
}

export const doc = (): ObsState => ({ ...state, danhSach: [...state.danhSach] });

const phatTrangThai = () => io?.emit('obs-state', doc());

const textOrNull = (value: unknown) => (typeof value === 'string' && value ? value : null);

function bietCanh(scene: unknown): void {
  state.canhHienTai = textOrNull(scene);
  for (const listener of sceneListeners) listener(state.canhHienTai);
}

/** OBS has accepted a switch, which it reports itself only at the end of the fade. */
export function datCanhHienTai(scene: string): void {
  state.canhHienTai = scene;
  phatTrangThai();
}

export async function guiYeuCau<Name extends RequestName>(
  requestType: Name,
  ...[requestData]: DataOf<Name>
): Promise<AnswerOf<Name>> {
  if (!state.noi || !socket) throw new Error('Chưa kết nối OBS');
  return (await send(socket, requestType, requestData ?? {})) as AnswerOf<Name>;
}

/** Never fails: the rule editor also takes a scene name that is typed. */
export async function docDanhSachCanh(): Promise<void> {
  try {
    const { scenes = [], currentProgramSceneName } = await guiYeuCau('GetSceneList');
    const names = scenes.map(scene => textOrNull(scene.sceneName)).filter(name => name !== null);
    state.danhSach = names.reverse(); // OBS counts from the bottom of its panel
    bietCanh(currentProgramSceneName);
    phatTrangThai();
  } catch {
    // The list stays as it was.
  }
}

/** Right after the handshake the scene on air is not known yet; resolves when OBS has told it, or will not. */
export async function choBietCanh(): Promise<void> {
  if (state.noi && state.canhHienTai === null) await firstSceneRead;
}

function henNoiLai(): void {
  if (!state.bat) return;
  clearTimeout(retryTimer);
  retryTimer = setTimeout(moKetNoi, CHO_NOI_LAI[Math.min(failures, CHO_NOI_LAI.length - 1)]);
  failures++;
}

/** A dropped socket must neither report anything any more nor end the process with an unheard error. */
function boSocket(): void {
  clearTimeout(handshakeTimer);
  socket
    ?.removeAllListeners()
    .on('error', () => {})
    .close();
  socket = undefined;
}

function moKetNoi(): void {
  clearTimeout(retryTimer);
  boSocket();
  const { url, matKhau, bat } = docCauHinh();
  state.bat = bat;
  if (!bat) return;
  try {
    socket = new WebSocket(url, { perMessageDeflate: false });
  } catch (error) {
    state.loi = messageOf(error);
    phatTrangThai();
    henNoiLai();
    return;
  }
  nghe(socket, matKhau);
}

function nghe(opened: WebSocket, matKhau: string): void {
  handshakeTimer = setTimeout(() => opened.terminate(), HET_GIO_BAT_TAY);
  opened.on('open', () => {
    state.loi = null;
  });
  opened.on('message', data => nhanTin(data, matKhau));
  opened.on('error', () => {}); // the close that follows decides the text
  opened.on('close', khiDong);
}

function khiDong(): void {
  clearTimeout(handshakeTimer);
  state.loi ??= state.noi
    ? 'Mất kết nối OBS — đang thử nối lại.'
    : 'Chưa nối được tới OBS. Kiểm tra OBS đã bật WebSocket Server chưa.';
  state.noi = false;
  bietCanh(null);
  phatTrangThai();
  henNoiLai();
}

function nhanTin(data: RawData, matKhau: string): void {
  const { op, d } = asFields(parseJson(data.toString()));
  const content = asFields(d);
  if (op === OP.hello) chao(content, matKhau);
  else if (op === OP.identified) khiNhanRa();
  else if (op === OP.event) khiCoSuKien(content);
  else if (op === OP.response) settle(content);
}

function chao(hello: Fields, matKhau: string): void {
  const identify: Fields = { rpcVersion: 1, eventSubscriptions: SCENE_EVENTS };
  if (hello['authentication']) {
    if (!matKhau) {
      state.loi = 'OBS đang bật mật khẩu WebSocket mà ở đây chưa nhập.';
      phatTrangThai();
      socket?.close();
      return;
    }
    const { salt, challenge } = asFields(hello['authentication']);
    identify['authentication'] = answerChallenge(matKhau, String(salt), String(challenge));
  }
  socket?.send(JSON.stringify({ op: OP.identify, d: identify }));
}

function khiNhanRa(): void {
  clearTimeout(handshakeTimer);
  failures = 0;
  state.noi = true;
  state.loi = null;
  phatTrangThai();
  firstSceneRead = docDanhSachCanh();
  for (const listener of connectListeners) {
    (async () => listener())().catch(error => console.error('[obs] sau khi nối:', error));
  }
}

const SU_KIEN: Record<EventName, (data: Fields) => void> = {
  CurrentProgramSceneChanged: ({ sceneName }) => {
    bietCanh(sceneName);
    phatTrangThai();
  },
  SceneListChanged: () => void docDanhSachCanh(),
  SceneCreated: () => void docDanhSachCanh(),
  SceneRemoved: () => void docDanhSachCanh(),
};

function khiCoSuKien({ eventType, eventData }: Fields): void {
  const name = String(eventType);
  if (Object.hasOwn(SU_KIEN, name)) SU_KIEN[name as EventName](asFields(eventData));
}

/** Starts the link as the settings say. */
export function khoiDong(): void {
  state.bat = docCauHinh().bat;
  if (state.bat) {
    noiNgay();
    return;
  }
  state.loi = null;
  phatTrangThai();
}

/** Connects without waiting for the next retry. */
function noiNgay(): void {
  failures = 0;
  moKetNoi();
}

/** Drops the connection without a retry. */
export function ngat(): void {
  clearTimeout(retryTimer);
  failAll('Mất kết nối OBS');
  boSocket();
  Object.assign(state, { noi: false, danhSach: [] });
  bietCanh(null);
}

/** Reconnects also when nothing changed: an old connection left open would seem to prove the new settings. */
export function luuCauHinh(change: ObsSettingsChange): ObsSettings {
  ghiCauHinh(change);
  ngat();
  khoiDong();
  return docCauHinh();
}

/** For a press that needs OBS now: switches the link on for good, and leaves a running attempt alone. */
export function batLienKet(): void {
  if (!docCauHinh().bat) luuCauHinh({ bat: true });
  else if (!socket) noiNgay();
}
