// Scene switches that come back by themselves. A chain runs from a switch made while no return is pending until
// the return; OBS then shows again what it showed before the chain, whatever was switched to meanwhile.
import { setTimeout as sleep } from 'node:timers/promises';
import { systemClock } from '../../common/clock.ts';
import { doc, guiYeuCau, noteSwitch, onSceneRenamed, onSceneReport, sceneKnown } from './link.ts';
import { NoAnswerError } from './requests.ts';
import { keepWayBack, keptWayBack } from './way-back.ts';

const GIAY_MAC_DINH = 10;
const TIEN_TO_FX = 'FX · ';
const KHOANG_FX_MS = 150;
const TOI_DA_FX = 20;
/** After this long a scene that comes on air is the user's own choice, and no late switch of ours. */
const LATEST_SWITCH_MS = 60_000;

export interface SwitchOptions {
  /** Number of holds. */
  lan?: number;
  /** Continues a combo that already switched to this scene. */
  noiTiep?: boolean;
  /** Cap on the stay still ahead, counted in holds; 0 = none. */
  tran?: number;
  /** Switches exactly once, also into a trigger scene. */
  motLan?: boolean;
}

interface Chain {
  /** On air before the chain's first switch; null when the link did not know it yet. */
  canhDau: string | null;
  /** Where to return to, once a switch has left the first scene. */
  canhVe: string | null;
}

interface Switch {
  scene: string;
  /** Where its chain began. */
  home: string | null;
  stayMs: number;
  /** The longest stay that may lie ahead. */
  capMs: number;
}

/** Switches that OBS did not answer in time. A frozen OBS does them when it thaws. */
const unanswered = new Set<Switch>();
let chain: Chain | undefined;
let huyHenVe: (() => void) | undefined;
let henVeLuc = 0;
/** Switches that OBS has not answered yet: the chain does not end under them. */
let dangGui = 0;
/** The return that OBS has not reported yet: from which scene to which. */
let dangVe: { tu: string | null; ve: string } | undefined;

onSceneReport(scene => {
  // A report of the scene that is being left only ends the fade into it.
  if (scene === null || scene !== dangVe?.tu) dangVe = undefined;
  if (scene === null) unanswered.clear();
  for (const late of unanswered)
    if (late.scene === scene && unanswered.delete(late)) stay(late, systemClock.steady());
  if (scene !== null && !chain && !dangVe) takeMissedReturn(scene);
});

onSceneRenamed((oldName, newName) => {
  const follow = <Name extends string | null>(name: Name) => (name === oldName ? newName : name);
  if (chain) chain = { canhDau: follow(chain.canhDau), canhVe: follow(chain.canhVe) };
  if (dangVe) Object.assign(dangVe, { tu: follow(dangVe.tu), ve: follow(dangVe.ve) });
  for (const late of unanswered) Object.assign(late, { scene: follow(late.scene), home: follow(late.home) });
  const kept = keptWayBack();
  if (kept) keepWayBack({ tu: follow(kept.tu), ve: follow(kept.ve) });
});

/** The return fell due while OBS or the app was away: only a scene that is still the gift's is left. */
function takeMissedReturn(scene: string): void {
  const missed = keptWayBack();
  if (!missed) return;
  if (missed.tu === scene) {
    chain = { canhDau: missed.ve, canhVe: missed.ve };
    henTroVe(systemClock.steady());
  } else keepWayBack(null);
}

async function veCanhCu(): Promise<void> {
  huyHenVe = undefined;
  if (dangGui > 0) return; // the last answer either sets a new time or comes back here
  const ve = chain?.canhVe;
  chain = undefined;
  if (!ve) return;
  const returning = { tu: doc().canhHienTai, ve };
  dangVe = returning;
  try {
    await guiYeuCau('SetCurrentProgramScene', { sceneName: ve });
    if (!chain) keepWayBack(null);
  } catch (error) {
    if (dangVe === returning) dangVe = undefined;
    const isRefused = doc().noi && !(error instanceof NoAnswerError);
    if (isRefused && !chain) keepWayBack(null);
  }
}

function expectLate(late: Switch): void {
  if (doc().canhHienTai === late.scene) {
    stay(late, systemClock.steady()); // only the answer is missing
    return;
  }
  unanswered.add(late);
  systemClock.after(LATEST_SWITCH_MS, () => unanswered.delete(late));
}

async function guiChuyen(wanted: Switch): Promise<void> {
  dangGui++;
  try {
    await guiYeuCau('SetCurrentProgramScene', { sceneName: wanted.scene });
  } catch (error) {
    dangGui--;
    if (error instanceof NoAnswerError) expectLate(wanted);
    if (chain && !huyHenVe) void veCanhCu(); // the return fell due while OBS made up its mind
    throw error;
  }
}

function henTroVe(due: number): void {
  huyHenVe?.();
  henVeLuc = due;
  huyHenVe = systemClock.after(Math.max(0, due - systemClock.steady()), veCanhCu);
}

/** A switch has happened: its chain begins or goes on, and its stay counts from the given time. */
function stay({ scene, home, stayMs, capMs }: Switch, from: number): void {
  dangVe = undefined;
  chain ??= { canhDau: home, canhVe: null };
  if (scene !== chain.canhDau) chain.canhVe = chain.canhDau;
  keepWayBack(chain.canhVe === null ? null : { tu: scene, ve: chain.canhVe });
  henTroVe(Math.min(from + stayMs, systemClock.steady() + capMs));
}

/** Puts a scene on air for `giay` seconds; resolves when OBS has switched, rejects when it has not. */
export async function chuyenCanh(ten: string, giay = 0, options: SwitchOptions = {}): Promise<void> {
  const { lan = 1, noiTiep = false, tran = 0, motLan = false } = options;
  if (!ten) throw new Error('Chưa chọn cảnh');
  if (!motLan && laCanhMoiFx(ten)) return chuyenCanhFx(ten, giay, lan, tran);
  await sceneKnown(); // without a scene to come back to, OBS would stay on this one for good

  const { canhHienTai } = doc();
  const holdMs = 1000 * (giay > 0 && Number.isFinite(giay) ? giay : GIAY_MAC_DINH);
  const wanted: Switch = {
    scene: ten,
    home: chain?.canhDau ?? dangVe?.ve ?? canhHienTai,
    stayMs: holdMs * Math.max(1, Number(lan) || 1),
    capMs: tran > 0 ? holdMs * tran : Infinity,
  };
  const dangGiu = noiTiep && huyHenVe !== undefined && canhHienTai === ten;
  if (dangGiu) return stay(wanted, Math.max(systemClock.steady(), henVeLuc));
  await guiChuyen(wanted);
  dangGui--; // not before: a refusal that came with this answer would end the chain
  noteSwitch(ten);
  stay(wanted, systemClock.steady());
}

/** A scene of the separate effect player, which plays its effects once for every switch into it. */
export const laCanhMoiFx = (ten: string): boolean => String(ten).normalize('NFC').startsWith(TIEN_TO_FX);

let hangFx: Promise<unknown> = Promise.resolve();

/** A combo of n is n switches; OBS would drop one that is sent while the last is still fading. */
export function chuyenCanhFx(ten: string, giay = 0, lan = 1, tran = 0): Promise<void> {
  const times = Math.max(1, Math.min(tran > 0 ? tran : TOI_DA_FX, Math.round(Number(lan)) || 1));
  const job = hangFx.then(() => chuyenNhieuLan(ten, giay, times));
  hangFx = job.catch(() => {});
  return job;
}

/** One switch that succeeded is a success: the failed ones are only skipped. */
async function chuyenNhieuLan(ten: string, giay: number, times: number): Promise<void> {
  const failures: unknown[] = [];
  for (let count = 0; count < times; count++) {
    await chuyenCanh(ten, giay, { motLan: true }).catch(error => failures.push(error));
    await sleep(KHOANG_FX_MS);
  }
  if (failures.length === times) throw failures[0];
}
