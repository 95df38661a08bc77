// The server's one connection to OBS Studio. OBS may be closed, locked or gone at any time, and the show goes
// on: the link keeps a sentence for the pages, tries again later and never throws at those who handle gifts.
import { setTimeout as sleep } from 'node:timers/promises';
import WebSocket, { type RawData } from 'ws';
import { asFields, type Fields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import { parseJson } from '../../common/parse-json.ts';
import type { ObsState } from '../../types/obs.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { inTime } from '../core/in-time.ts';
import {
  type AnswerOf,
  answerChallenge,
  type DataOf,
  type EventName,
  OP,
  type RequestName,
  SUBSCRIPTIONS,
} from './protocol.ts';
import { failAll, HET_GIO_YEU_CAU, NoAnswerError, send, settle } from './requests.ts';
import { docCauHinh, ghiCauHinh, type ObsSettings, type ObsSettingsChange } from './settings.ts';
import { noteTransition } from './transition.ts';

const CHO_NOI_LAI = [3000, 6000, 12_000, 30_000];
const HANDSHAKE_LIMIT_MS = 10_000;

const ASK_AGAIN_MS = 1000;

const state: ObsState = { bat: false, noi: false, loi: null, canhHienTai: null, danhSach: [] };
const connectListeners: (() => void)[] = [];
const sceneListeners: ((scene: string | null) => void)[] = [];
const renameListeners: ((oldName: string, newName: string) => void)[] = [];

let io: EventChannel | undefined;
/** Kept after it has closed, until the next attempt or `ngat`. */
let socket: WebSocket | undefined;
let firstSceneRead: Promise<void> = Promise.resolve();
/** Null while OBS switches it. */
let collection: string | null = null;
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
export function onSceneReport(listener: (scene: string | null) => void): void {
  sceneListeners.push(listener);
}

export function onSceneRenamed(listener: (oldName: string, newName: string) => void): void {
  renameListeners.push(listener);
}

export const doc = (): ObsState => ({ ...state, danhSach: [...state.danhSach] });

const announce = () => io?.emit('obs-state', doc());

const textOrNull = (value: unknown) => (typeof value === 'string' && value ? value : null);

function reportScene(scene: unknown): void {
  state.canhHienTai = textOrNull(scene);
  if (state.canhHienTai === null) noteTransition(false);
  for (const listener of sceneListeners) listener(state.canhHienTai);
}

/** The one that OBS has open: the names of scenes have a meaning only in theirs. */
export const sceneCollection = (): string | null => collection;

/** OBS has accepted a switch, which it reports itself only at the end of the fade. */
export function noteSwitch(scene: string): void {
  state.canhHienTai = scene;
  announce();
}

export async function guiYeuCau<Name extends RequestName>(
  requestType: Name,
  ...[requestData]: DataOf<Name>
): Promise<AnswerOf<Name>> {
  if (!state.noi || !socket) throw new Error('Chưa kết nối OBS');
  return (await send(socket, requestType, requestData ?? {})) as AnswerOf<Name>;
}

async function readScenes(): Promise<boolean> {
  const asked = collection;
  try {
    const { scenes = [], currentProgramSceneName } = await guiYeuCau('GetSceneList');
    if (collection !== asked) return false; // these are the scenes of the one before
    const names = scenes.map(scene => textOrNull(scene.sceneName)).filter(name => name !== null);
    state.danhSach = names.reverse(); // OBS counts from the bottom of its panel
    reportScene(currentProgramSceneName);
    announce();
    return true;
  } catch {
    return false; // the list stays as it was
  }
}

/** Never fails: the rule editor also takes a scene name that is typed. */
export async function docDanhSachCanh(): Promise<void> {
  await readScenes();
}

async function readCollection(): Promise<boolean> {
  const answer = await guiYeuCau('GetSceneCollectionList').catch(() => null);
  if (answer) collection = textOrNull(answer.currentSceneCollectionName);
  return answer !== null;
}

/** OBS refuses while it is still loading. */
async function readFirstScenes(): Promise<void> {
  const asked = socket;
  while (socket === asked && state.noi && !((await readCollection()) && (await readScenes())))
    await sleep(ASK_AGAIN_MS, null, { ref: false });
}

/** Right after the handshake the scene on air is not known yet; rejects when OBS does not tell it in time. */
export async function sceneKnown(): Promise<void> {
  if (!state.noi || state.canhHienTai !== null) return;
  await inTime(HET_GIO_YEU_CAU, firstSceneRead).catch(() => {
    throw new NoAnswerError();
  });
}

function scheduleRetry(): void {
  if (!state.bat) return;
  clearTimeout(retryTimer);
  retryTimer = setTimeout(connect, CHO_NOI_LAI[Math.min(failures, CHO_NOI_LAI.length - 1)]);
  failures++;
}

/** A dropped socket must neither report anything any more nor end the process with an unheard error. */
function dropSocket(): void {
  clearTimeout(handshakeTimer);
  socket
    ?.removeAllListeners()
    .on('error', () => {})
    .close();
  socket = undefined;
}

function connect(): void {
  clearTimeout(retryTimer);
  dropSocket();
  const { url, matKhau, bat } = docCauHinh();
  state.bat = bat;
  if (!bat) return;
  try {
    socket = new WebSocket(url, { perMessageDeflate: false });
  } catch (error) {
    state.loi = messageOf(error);
    announce();
    scheduleRetry();
    return;
  }
  listenTo(socket, matKhau);
}

function listenTo(opened: WebSocket, matKhau: string): void {
  handshakeTimer = setTimeout(() => opened.terminate(), HANDSHAKE_LIMIT_MS);
  opened.on('open', () => {
    state.loi = null;
  });
  opened.on('message', data => onMessage(data, matKhau));
  opened.on('error', () => {}); // the close that follows decides the text
  opened.on('close', onClose);
}

function onClose(): void {
  clearTimeout(handshakeTimer);
  state.loi ??= state.noi
    ? 'Mất kết nối OBS — đang thử nối lại.'
    : 'Chưa nối được tới OBS. Kiểm tra OBS đã bật WebSocket Server chưa.';
  state.noi = false;
  reportScene(null);
  announce();
  scheduleRetry();
}

function onMessage(data: RawData, matKhau: string): void {
  const { op, d } = asFields(parseJson(data.toString()));
  const content = asFields(d);
  if (op === OP.hello) identify(content, matKhau);
  else if (op === OP.identified) onIdentified();
  else if (op === OP.event) onEvent(content);
  else if (op === OP.response) settle(content);
}

function identify(hello: Fields, matKhau: string): void {
  const answer: Fields = { rpcVersion: 1, eventSubscriptions: SUBSCRIPTIONS };
  if (hello['authentication']) {
    if (!matKhau) {
      state.loi = 'OBS đang bật mật khẩu WebSocket mà ở đây chưa nhập.';
      announce();
      socket?.close();
      return;
    }
    const { salt, challenge } = asFields(hello['authentication']);
    answer['authentication'] = answerChallenge(matKhau, String(salt), String(challenge));
  }
  socket?.send(JSON.stringify({ op: OP.identify, d: answer }));
}

function onIdentified(): void {
  clearTimeout(handshakeTimer);
  failures = 0;
  state.noi = true;
  state.loi = null;
  announce();
  firstSceneRead = readFirstScenes();
  for (const listener of connectListeners) {
    (async () => listener())().catch(error => console.error('[obs] sau khi nối:', error));
  }
}

const EVENTS: Record<EventName, (data: Fields) => void> = {
  CurrentProgramSceneChanged: ({ sceneName }) => {
    reportScene(sceneName);
    announce();
  },
  SceneListChanged: () => void docDanhSachCanh(),
  SceneCreated: () => void docDanhSachCanh(),
  SceneRemoved: () => void docDanhSachCanh(),
  SceneNameChanged: ({ oldSceneName, sceneName }) => followRename(String(oldSceneName), String(sceneName)),
  SceneTransitionStarted: () => noteTransition(true),
  SceneTransitionEnded: () => {
    noteTransition(false);
    void docDanhSachCanh(); // OBS reports no scene that was chosen twice
  },
  CurrentSceneCollectionChanging: () => {
    reportScene(null);
    collection = null;
  },
  CurrentSceneCollectionChanged: () => {
    firstSceneRead = readFirstScenes();
  },
};

function followRename(oldName: string, newName: string): void {
  state.danhSach = state.danhSach.map(name => (name === oldName ? newName : name));
  if (state.canhHienTai === oldName) state.canhHienTai = newName;
  for (const listener of renameListeners) listener(oldName, newName);
  announce();
}

function onEvent({ eventType, eventData }: Fields): void {
  const name = String(eventType);
  if (Object.hasOwn(EVENTS, name)) EVENTS[name as EventName](asFields(eventData));
}

/** Starts the link as the settings say. */
export function khoiDong(): void {
  state.bat = docCauHinh().bat;
  if (state.bat) {
    connectNow();
    return;
  }
  state.loi = null;
  announce();
}

/** Connects without waiting for the next retry. */
function connectNow(): void {
  failures = 0;
  connect();
}

/** Drops the connection without a retry. */
export function ngat(): void {
  clearTimeout(retryTimer);
  failAll('Mất kết nối OBS');
  dropSocket();
  Object.assign(state, { noi: false, danhSach: [] });
  reportScene(null);
}

/** Reconnects also when nothing changed: an old connection left open would seem to prove the new settings. */
export function luuCauHinh(change: ObsSettingsChange): ObsSettings {
  ghiCauHinh(change);
  ngat();
  khoiDong();
  return docCauHinh();
}

/** For a press that needs OBS now: switches the link on for good, and leaves a running attempt alone. */
export function switchLinkOn(): void {
  if (!docCauHinh().bat) luuCauHinh({ bat: true });
  else if (!socket) connectNow();
}
