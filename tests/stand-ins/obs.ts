// A small OBS Studio: scenes, browser sources and the obs-websocket 5 server in front of them, with faults on
// demand. By hand: npm run fake-obs -- [port] [password]; a typed line puts the scene of that name on air.
import { randomBytes } from 'node:crypto';
import type { AddressInfo } from 'node:net';
import { createInterface } from 'node:readline';
import { type WebSocket, WebSocketServer } from 'ws';
import {
  type AnswerOf,
  answerChallenge,
  type EventName,
  type ObsRequests,
  OP,
  type RequestName,
} from '../../app/server/obs/protocol.ts';

interface Item {
  sceneItemId: number;
  sourceName: string;
  enabled: boolean;
  transform?: ObsRequests['SetSceneItemTransform']['data']['sceneItemTransform'];
}

type Handlers = { [Name in RequestName]: (data: NonNullable<ObsRequests[Name]['data']>) => AnswerOf<Name> };
type Fields = Record<string, unknown>;

/** An OBS answers a refused request with a comment. */
function found<Value>(value: Value | undefined, name: string): Value {
  if (value === undefined) throw new Error(`No source was found by the name of \`${name}\`.`);
  return value;
}

export class FakeObs {
  /** Scenes and their items, both from the bottom up, as OBS lists them. */
  readonly scenes = new Map<string, Item[]>([
    ['Nghỉ', []],
    ['Game', []],
    ['Chính', []],
  ]);
  readonly inputs = new Map<string, Fields>();
  readonly requests: { type: RequestName; data: unknown }[] = [];
  canvas: AnswerOf<'GetVideoSettings'> = { baseWidth: 1080, baseHeight: 1920 };
  /** What viewers see. */
  onAir: string | null = 'Chính';
  /** What OBS names as its program: in studio mode also a scene that it does not show. */
  private program = this.onAir;
  /** What stands ready in studio mode; null outside of it. */
  preview: string | null = null;
  collection = 'Chung';
  /** OBS reports a switch at the end of its fade, and none that another switch has cut short. */
  fadeMs = 0;
  private fade: NodeJS.Timeout | undefined;
  /** Requests that are refused, with OBS's comment. */
  readonly refused: Partial<Record<RequestName, string>> = {};
  /** Requests whose answer comes later; Infinity for never. */
  readonly delaysMs: Partial<Record<RequestName, number>> = {};

  readonly password: string;
  private readonly server: WebSocketServer;
  private lastItemId = 0;

  private constructor(server: WebSocketServer, password: string) {
    this.server = server;
    this.password = password;
    server.on('connection', socket => this.greet(socket));
  }

  static async start({ port = 0, password = '' } = {}): Promise<FakeObs> {
    const server = new WebSocketServer({ port, host: '127.0.0.1' });
    const fake = new FakeObs(server, password);
    await new Promise(resolve => server.once('listening', resolve));
    return fake;
  }

  get port(): number {
    return (this.server.address() as AddressInfo).port;
  }

  get url(): string {
    return `ws://127.0.0.1:${this.port}`;
  }

  get connections(): number {
    return this.server.clients.size;
  }

  /** Cuts every connection, as when OBS crashes; it goes on listening. */
  crash(): void {
    for (const client of this.server.clients) client.terminate();
  }

  async stop(): Promise<void> {
    this.crash();
    await new Promise(resolve => this.server.close(resolve));
  }

  /** What somebody does by hand in OBS, and what a request does. */
  putOnAir(scene: string): void {
    found(this.scenes.get(scene), scene);
    this.program = scene;
    const { onAir, preview } = this;
    if (this.fade && preview !== null) return; // in studio mode OBS drops what falls into a fade
    if (this.fade) this.endFade();
    if (scene === onAir) return;
    this.onAir = scene;
    this.announce('SceneTransitionStarted');
    const end = () => {
      if (preview !== onAir && this.preview !== null) this.preview = onAir;
      this.announce('CurrentProgramSceneChanged', { sceneName: this.program });
      this.endFade();
    };
    if (this.fadeMs) this.fade = setTimeout(end, this.fadeMs);
    else end();
  }

  private endFade(): void {
    clearTimeout(this.fade);
    this.fade = undefined;
    this.announce('SceneTransitionEnded');
  }

  /** OBS tells nothing of the scenes that come and go with a collection. */
  openCollection(collection: string, scenes: string[], onAir: string): void {
    this.announce('CurrentSceneCollectionChanging');
    this.scenes.clear();
    for (const scene of scenes) this.scenes.set(scene, []);
    this.onAir = this.program = onAir;
    this.collection = collection;
    this.announce('CurrentSceneCollectionChanged');
  }

  rename(oldSceneName: string, sceneName: string): void {
    this.scenes.set(sceneName, this.itemsOf(oldSceneName)).delete(oldSceneName);
    if (this.onAir === oldSceneName) this.onAir = this.program = sceneName;
    this.announce('SceneNameChanged', { oldSceneName, sceneName });
  }

  /** In studio mode OBS puts nothing in the place of the scene on air. */
  remove(scene: string): void {
    this.scenes.delete(scene);
    if (this.onAir === scene) this.onAir = this.program = null;
    this.announce('SceneRemoved', { sceneName: scene });
  }

  /** Takes no request until the returned function is called, and then all that have come. */
  freeze(): () => void {
    const clients = [...this.server.clients];
    for (const client of clients) client.pause();
    return () => {
      for (const client of clients) client.resume();
    };
  }

  announce(eventType: EventName, eventData?: Fields): void {
    this.sendToAll({ op: OP.event, d: { eventType, eventIntent: 4, eventData } });
  }

  sendToAll(message: unknown): void {
    for (const client of this.server.clients) client.send(JSON.stringify(message));
  }

  private greet(socket: WebSocket): void {
    const [salt, challenge] = [randomBytes(32).toString('base64'), randomBytes(32).toString('base64')];
    const authentication = this.password ? { salt, challenge } : undefined;
    const send = (op: number, d: Fields) => socket.send(JSON.stringify({ op, d }));
    let identified = false;
    socket.on('error', () => {});
    socket.on('message', text => {
      if (socket.readyState !== socket.OPEN) return; // it has crashed
      const { op, d } = JSON.parse(String(text));
      if (op === OP.identify) {
        const expected = authentication && answerChallenge(this.password, salt, challenge);
        if (d.authentication !== expected) return socket.close(4009, 'Authentication failed.');
        identified = true;
        send(OP.identified, { negotiatedRpcVersion: 1 });
      } else if (op === OP.request && identified) {
        this.answer(d, answer => send(OP.response, answer));
      }
    });
    send(OP.hello, { obsWebSocketVersion: '5.1.0', rpcVersion: 1, authentication });
  }

  private answer({ requestType, requestId, requestData }: Fields, reply: (answer: Fields) => void): void {
    const type = requestType as RequestName;
    const data = requestData as never;
    this.requests.push({ type, data });
    const answer: Fields = { requestType, requestId };
    try {
      if (this.refused[type]) throw new Error(this.refused[type]);
      answer['responseData'] = this.handlers[type](data);
      answer['requestStatus'] = { result: true, code: 100 };
    } catch (error) {
      answer['requestStatus'] = { result: false, code: 600, comment: (error as Error).message };
    }
    const delay = this.delaysMs[type] ?? 0;
    if (delay === 0) reply(answer);
    else if (delay < Infinity) setTimeout(reply, delay, answer);
  }

  private itemsOf(scene: string): Item[] {
    return found(this.scenes.get(scene), scene);
  }

  private item(scene: string, id: number): Item {
    return found(
      this.itemsOf(scene).find(item => item.sceneItemId === id),
      String(id),
    );
  }

  private addItem(scene: string, sourceName: string, enabled: boolean): { sceneItemId: number } {
    const items = this.itemsOf(scene);
    const sceneItemId = ++this.lastItemId;
    items.push({ sceneItemId, sourceName, enabled });
    return { sceneItemId };
  }

  private readonly handlers: Handlers = {
    GetSceneList: () => ({
      scenes: [...this.scenes.keys()].map(sceneName => ({ sceneName })),
      currentProgramSceneName: this.program,
      currentPreviewSceneName: this.preview,
    }),
    SetCurrentProgramScene: ({ sceneName }) => {
      this.putOnAir(sceneName);
      return {};
    },
    GetCurrentProgramScene: () => {
      if (this.program === null) this.crash(); // so does the real one
      return { currentProgramSceneName: this.program! };
    },
    SetCurrentPreviewScene: ({ sceneName }) => {
      setTimeout(() => {
        this.preview = sceneName;
      }, 50); // OBS answers first
      return {};
    },
    GetSceneCollectionList: () => ({ currentSceneCollectionName: this.collection }),
    GetVideoSettings: () => this.canvas,
    GetInputList: () => ({ inputs: [...this.inputs.keys()].map(inputName => ({ inputName })) }),
    GetInputSettings: ({ inputName }) => ({ inputSettings: found(this.inputs.get(inputName), inputName) }),
    GetSourceActive: ({ sourceName }) => ({
      videoShowing: this.itemsOf(this.onAir ?? '').some(
        item => item.sourceName === sourceName && item.enabled,
      ),
    }),
    SetInputSettings: ({ inputName, inputSettings, overlay }) => {
      const old = found(this.inputs.get(inputName), inputName);
      this.inputs.set(inputName, { ...(overlay && old), ...inputSettings });
      return {};
    },
    CreateInput: ({ sceneName, inputName, inputSettings, sceneItemEnabled }) => {
      if (this.inputs.has(inputName)) throw new Error('A source already exists by that input name.');
      this.inputs.set(inputName, { ...inputSettings });
      return this.addItem(sceneName, inputName, sceneItemEnabled);
    },
    GetSceneItemId: ({ sceneName, sourceName }) =>
      found(
        this.itemsOf(sceneName).find(item => item.sourceName === sourceName),
        sourceName,
      ),
    CreateSceneItem: ({ sceneName, sourceName, sceneItemEnabled }) =>
      this.addItem(sceneName, sourceName, sceneItemEnabled),
    SetSceneItemEnabled: ({ sceneName, sceneItemId, sceneItemEnabled }) => {
      this.item(sceneName, sceneItemId).enabled = sceneItemEnabled;
      return {};
    },
    SetSceneItemTransform: ({ sceneName, sceneItemId, sceneItemTransform }) => {
      this.item(sceneName, sceneItemId).transform = sceneItemTransform;
      return {};
    },
    GetSceneItemList: ({ sceneName }) => ({ sceneItems: this.itemsOf(sceneName) }),
    SetSceneItemIndex: ({ sceneName, sceneItemId, sceneItemIndex }) => {
      const items = this.itemsOf(sceneName);
      const item = this.item(sceneName, sceneItemId);
      items.splice(items.indexOf(item), 1);
      items.splice(sceneItemIndex, 0, item);
      return {};
    },
    PressInputPropertiesButton: ({ inputName }) => {
      found(this.inputs.get(inputName), inputName);
      return {};
    },
  };
}

if (import.meta.main) {
  const [port = '4455', password = ''] = process.argv.slice(2);
  const fake = await FakeObs.start({ port: Number(port), password });
  fake.requests.push = (...requests) => {
    for (const { type, data } of requests) console.log(type, JSON.stringify(data));
    return requests.length;
  };
  console.log(`OBS stand-in on ${fake.url}. Scenes: ${[...fake.scenes.keys()].join(', ')}`);
  createInterface(process.stdin).on('line', scene => {
    if (fake.scenes.has(scene)) fake.putOnAir(scene);
    else console.log(`No scene "${scene}"`);
  });
}
