// obs-websocket 5, as far as the link speaks it. A request or event that is not listed here does not compile.
import { createHash } from 'node:crypto';

export const OP = { hello: 0, identify: 1, identified: 2, event: 5, request: 6, response: 7 } as const;

const CONFIG_EVENTS = 2;
const SCENE_EVENTS = 4;
const TRANSITION_EVENTS = 16;
/** The categories of events that the link asks for. */
export const SUBSCRIPTIONS = CONFIG_EVENTS | SCENE_EVENTS | TRANSITION_EVENTS;

export interface BrowserSourceSettings {
  url: string;
  width: number;
  height: number;
  shutdown: boolean;
  restart_when_active: boolean;
  reroute_audio: boolean;
}

export interface SceneItemTransform {
  positionX: number;
  positionY: number;
  rotation: number;
  alignment: number;
  boundsType: 'OBS_BOUNDS_STRETCH';
  boundsAlignment: number;
  boundsWidth: number;
  boundsHeight: number;
  cropLeft: number;
  cropRight: number;
  cropTop: number;
  cropBottom: number;
}

interface SceneItem {
  sceneName: string;
  sceneItemId: number;
}

/** What each request sends, and which fields of OBS's answer are read. Any of those may be missing. */
export interface ObsRequests {
  GetSceneList: {
    data: undefined;
    /** There is a preview only in studio mode. */
    answer: {
      scenes?: { sceneName?: string }[];
      currentProgramSceneName?: string | null;
      currentPreviewSceneName?: string | null;
    };
  };
  SetCurrentProgramScene: { data: { sceneName: string }; answer: object };
  GetCurrentProgramScene: {
    data: undefined;
    answer: { currentProgramSceneName?: string; sceneName?: string };
  };
  SetCurrentPreviewScene: { data: { sceneName: string }; answer: object };
  GetSceneCollectionList: { data: undefined; answer: { currentSceneCollectionName?: string } };
  GetVideoSettings: { data: undefined; answer: { baseWidth?: number; baseHeight?: number } };
  GetInputList: { data: { inputKind: string }; answer: { inputs?: { inputName?: string }[] } };
  GetInputSettings: {
    data: { inputName: string };
    answer: { inputSettings?: { url?: string; is_local_file?: boolean; shutdown?: boolean } };
  };
  GetSourceActive: { data: { sourceName: string }; answer: { videoShowing?: boolean } };
  SetInputSettings: {
    data: { inputName: string; inputSettings: BrowserSourceSettings; overlay: boolean };
    answer: object;
  };
  CreateInput: {
    data: {
      sceneName: string;
      inputName: string;
      inputKind: 'browser_source';
      inputSettings: BrowserSourceSettings;
      sceneItemEnabled: boolean;
    };
    answer: { sceneItemId: number };
  };
  GetSceneItemId: { data: { sceneName: string; sourceName: string }; answer: { sceneItemId: number } };
  CreateSceneItem: {
    data: { sceneName: string; sourceName: string; sceneItemEnabled: boolean };
    answer: { sceneItemId: number };
  };
  SetSceneItemEnabled: { data: SceneItem & { sceneItemEnabled: boolean }; answer: object };
  SetSceneItemTransform: { data: SceneItem & { sceneItemTransform: SceneItemTransform }; answer: object };
  GetSceneItemList: { data: { sceneName: string }; answer: { sceneItems?: unknown[] } };
  SetSceneItemIndex: { data: SceneItem & { sceneItemIndex: number }; answer: object };
  PressInputPropertiesButton: {
    data: { inputName: string; propertyName: 'refreshnocache' };
    answer: object;
  };
}

export type RequestName = keyof ObsRequests;
export type AnswerOf<Name extends RequestName> = ObsRequests[Name]['answer'];
/** The arguments after the request's name: none for a request without data. */
export type DataOf<Name extends RequestName> = ObsRequests[Name]['data'] extends undefined
  ? []
  : [data: ObsRequests[Name]['data']];

export type EventName =
  | 'CurrentProgramSceneChanged'
  | 'SceneListChanged'
  | 'SceneCreated'
  | 'SceneRemoved'
  | 'SceneNameChanged'
  | 'SceneTransitionStarted'
  | 'SceneTransitionEnded'
  | 'CurrentSceneCollectionChanging'
  | 'CurrentSceneCollectionChanged';

const digest = (text: string) => createHash('sha256').update(text).digest('base64');

/** Proves to OBS that the password is known, without sending it. */
export const answerChallenge = (password: string, salt: string, challenge: string) =>
  digest(digest(password + salt) + challenge);
