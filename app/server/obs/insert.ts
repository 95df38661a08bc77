// One press puts a page of the app into the scene on air: as a browser source over the whole canvas, on top.
import { setTimeout as sleep } from 'node:timers/promises';
import type { InsertedSource } from '../../types/obs.ts';
import { UserError } from '../core/http.ts';
import { doc, guiYeuCau, switchLinkOn } from './link.ts';
import type { BrowserSourceSettings, SceneItemTransform } from './protocol.ts';

/**
 * Counted in whole pauses of `POLL_MS`, so the longest wait is 27 pauses, about 4050 ms, plus
 * timer delays.
 */
const CHO_NOI_CHEN_MS = 4000;
const POLL_MS = 150;

interface Size {
  width: number;
  height: number;
}

/** The pages are drawn for this canvas. */
const PORTRAIT: Size = { width: 1080, height: 1920 };

const ignore = () => null;

/**
 * Returns at once when the link is up. Otherwise it polls the state, as a connection attempt has
 * no promise to wait for. If OBS was switched off in the settings, it stays switched on
 * afterwards, even when this wait fails.
 */
async function choNoi(): Promise<void> {
  switchLinkOn();
  for (let waited = 0; !doc().noi && waited < CHO_NOI_CHEN_MS; waited += POLL_MS) await sleep(POLL_MS);
  const { noi, loi } = doc();
  // The link's own sentence goes first, since it can name the cause, such as a password that was
  // not entered.
  if (!noi) throw new UserError(409, loi || 'Chưa nối được tới OBS.', { canCaiDat: true });
}

async function canhDangPhat(): Promise<string> {
  const { currentProgramSceneName, sceneName } = await guiYeuCau('GetCurrentProgramScene');
  const scene = currentProgramSceneName ?? sceneName;
  if (!scene) throw new UserError(409, 'OBS chưa có cảnh nào đang phát.');
  return scene;
}

async function canvasSize(): Promise<Size> {
  const video = await guiYeuCau('GetVideoSettings').catch(ignore);
  // `||` also replaces a 0, so a failed or incomplete answer still gives a usable size, 1080 by
  // 1920.
  return { width: video?.baseWidth || PORTRAIT.width, height: video?.baseHeight || PORTRAIT.height };
}

/**
 * With `shutdown` false, OBS keeps the page loaded while the source is hidden, so it stays
 * connected between shows.
 */
const sourceSettings = (url: string, { width, height }: Size): BrowserSourceSettings => ({
  url,
  width,
  height,
  shutdown: false,
  restart_when_active: false,
  reroute_audio: false,
});

/**
 * The bounds decide the size on screen, not the page's own: a 1080×1920 page on a 720×1280 canvas
 * is drawn at two thirds. The zeros undo any rotation or cropping that an existing item had.
 */
const stretchedOver = ({ width, height }: Size): SceneItemTransform => ({
  positionX: 0,
  positionY: 0,
  rotation: 0,
  alignment: 5, // top left
  boundsType: 'OBS_BOUNDS_STRETCH',
  boundsAlignment: 0,
  boundsWidth: width,
  boundsHeight: height,
  cropLeft: 0,
  cropRight: 0,
  cropTop: 0,
  cropBottom: 0,
});

async function createSource(
  sceneName: string,
  inputName: string,
  inputSettings: BrowserSourceSettings,
): Promise<number> {
  const { sceneItemId } = await guiYeuCau('CreateInput', {
    sceneName,
    inputName,
    inputKind: 'browser_source',
    inputSettings,
    sceneItemEnabled: true,
  });
  return sceneItemId;
}

/** Gives an existing source its new page and makes sure that the scene shows it. */
async function updateSource(
  sceneName: string,
  inputName: string,
  inputSettings: BrowserSourceSettings,
): Promise<number> {
  // `overlay: true` merges these into the stored settings, so fields not named here keep their
  // values.
  await guiYeuCau('SetInputSettings', { inputName, inputSettings, overlay: true });
  // The source may exist only in another scene. The lookup then fails, and an item for the same
  // source is created in this one.
  const inScene = { sceneName, sourceName: inputName };
  const item =
    (await guiYeuCau('GetSceneItemId', inScene).catch(ignore)) ??
    (await guiYeuCau('CreateSceneItem', { ...inScene, sceneItemEnabled: true }));
  // Loads the page anew even if its URL is unchanged. A refusal does not matter, since the source
  // is already in place.
  await guiYeuCau('PressInputPropertiesButton', { inputName, propertyName: 'refreshnocache' }).catch(ignore);
  return item.sceneItemId;
}

/** Below the camera an overlay would be as good as none. */
async function raiseToTop(sceneName: string, sceneItemId: number): Promise<void> {
  const list = await guiYeuCau('GetSceneItemList', { sceneName }).catch(ignore);
  const count = list?.sceneItems?.length ?? 0;
  // Index 0 is the bottom, so with five items the new one goes to 4. Without a list the index
  // would be -1.
  if (count === 0) return;
  await guiYeuCau('SetSceneItemIndex', { sceneName, sceneItemId, sceneItemIndex: count - 1 }).catch(ignore);
}

export async function chenNguon({ url, ten }: { url: string; ten: string }): Promise<InsertedSource> {
  await choNoi();
  const sceneName = await canhDangPhat();
  const canvas = await canvasSize();
  // A portrait page is scaled to any portrait canvas, but from 9:16 to 16:9 it would be distorted.
  const size = canvas.height >= canvas.width ? PORTRAIT : canvas;

  // Any failure counts as "no such source". If the name is taken after all, `CreateInput` fails
  // and the caller hears of it.
  const capNhat = (await guiYeuCau('GetInputSettings', { inputName: ten }).catch(ignore)) !== null;
  const put = capNhat ? updateSource : createSource;
  const sceneItemId = await put(sceneName, ten, sourceSettings(url, size));

  const item = { sceneName, sceneItemId };
  // An existing item may have been hidden by hand. Showing and raising it may fail quietly, but a
  // failed transform below ends the whole insertion with an error.
  await guiYeuCau('SetSceneItemEnabled', { ...item, sceneItemEnabled: true }).catch(ignore);
  await guiYeuCau('SetSceneItemTransform', { ...item, sceneItemTransform: stretchedOver(canvas) });
  await raiseToTop(sceneName, sceneItemId);
  return {
    canh: sceneName,
    ten,
    rong: size.width,
    cao: size.height,
    manRong: canvas.width,
    manCao: canvas.height,
    capNhat,
  };
}
