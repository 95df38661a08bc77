// Puts scenes on air. OBS drops a switch that falls into a running transition, or freezes the picture for good, and
// calls it done: each switch waits for its turn. All that wait for one scene are one switch.
import { wait } from '../../common/waiting.ts';
import { doc, guiYeuCau } from './link.ts';
import { expectNone, expectTransition, transitionOver } from './transition.ts';

const LOOK_MS = 100;
const MOST_LOOKS = 3;

interface Wanted {
  scene: string;
  /** The scene of an earlier gift: the preview holds it only if the streamer has replaced it by hand. */
  guest: string | null | undefined;
  resolve(replaced: string | null): void;
  reject(error: unknown): void;
}

const ignore = () => null;

let waiting: Wanted[] = [];
let isSwitching = false;

/** Resolves when OBS has switched, to what was on air until then; null when OBS did not tell. */
export function putOnAir(scene: string, guest?: string | null): Promise<string | null> {
  const { promise, resolve, reject } = Promise.withResolvers<string | null>();
  waiting.push({ scene, guest, resolve, reject });
  if (!isSwitching) void switchInTurn();
  return promise;
}

async function switchInTurn(): Promise<void> {
  isSwitching = true;
  while (waiting.length > 0) {
    await transitionOver();
    const { scene, guest } = waiting[0]!;
    const served = waiting.filter(wanted => wanted.scene === scene);
    waiting = waiting.filter(wanted => wanted.scene !== scene);
    try {
      const { replaced, prepared } = await switchTo(scene);
      for (const { resolve } of served) resolve(replaced);
      if (prepared && replaced && prepared !== guest) await keepPreview(prepared, replaced);
    } catch (error) {
      for (const { reject } of served) reject(error);
    }
  }
  isSwitching = false;
}

async function switchTo(sceneName: string): Promise<{ replaced: string | null; prepared: string | null }> {
  const { canhHienTai } = doc();
  // Asked ahead of the switch, which does not wait for the answer. An OBS that has nothing on air, since its scene was
  // deleted in studio mode, would crash at GetCurrentProgramScene.
  const asked = guiYeuCau('GetSceneList').catch(ignore);
  expectTransition();
  try {
    await guiYeuCau('SetCurrentProgramScene', { sceneName });
  } catch (error) {
    expectNone();
    throw error;
  }
  const before = await asked;
  const told = before?.currentProgramSceneName ?? sceneName;
  // OBS works on several requests at once, and may name the new scene already.
  const replaced = told === sceneName ? canhHienTai : told;
  if (replaced === sceneName) expectNone();
  return { replaced, prepared: before?.currentPreviewSceneName ?? null };
}

/** At the end of a transition studio mode puts into the preview what was on air, in place of what stands ready there. */
async function keepPreview(prepared: string, replaced: string): Promise<void> {
  await transitionOver();
  for (let looks = 0; looks < MOST_LOOKS; looks++) {
    const scenes = await guiYeuCau('GetSceneList').catch(ignore);
    const isSwapped = scenes?.currentPreviewSceneName === replaced;
    if (isSwapped) await guiYeuCau('SetCurrentPreviewScene', { sceneName: prepared }).catch(ignore);
    await wait(LOOK_MS); // OBS answers before it names the new one, which the next switch asks for
    if (isSwapped) return;
  }
}
