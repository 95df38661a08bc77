// Scene switches that come back by themselves. A chain runs from a switch made while no return is pending until
// the return; OBS then shows again what it showed before the chain, whatever was switched to meanwhile.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Clock } from '../../common/clock.ts';
import { doc, noteSwitch, onSceneRenamed, onSceneReport, sceneKnown } from './link.ts';
import { putOnAir } from './program.ts';
import { NoAnswerError } from './requests.ts';
import { transitionOver } from './transition.ts';
import { type WayBack, WaysBack } from './ways-back.ts';

const GIAY_MAC_DINH = 10;
const TIEN_TO_FX = 'FX · ';
const KHOANG_FX_MS = 150;
const TOI_DA_FX = 20;
/** After this long a scene that comes on air is the user's own choice, and no late switch of ours. */
const LATEST_SWITCH_MS = 60_000;
/** Whoever is still on the gift's scene so long after the return was due has chosen it. */
const LATEST_RETURN_MS = 60 * 60_000;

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

interface Switch {
  scene: string;
  /** Where its chain began; null when OBS did not tell. */
  canhVe: string | null;
  /** Its holds, which a combo adds to the time that its scene has left. */
  holdsMs: number;
  noiTiep: boolean;
  longestMs: number;
}

/** A scene of the separate effect player, which plays its effects once for every switch into it. */
export const laCanhMoiFx = (ten: string): boolean => String(ten).normalize('NFC').startsWith(TIEN_TO_FX);

export class SceneSwitches {
  private readonly clock: Clock;
  private readonly ways: WaysBack;
  /** Switches that OBS has not answered yet: the chain does not end under them. */
  private dangGui = 0;
  /** Switches that OBS did not answer in time. A frozen OBS does them when it thaws. */
  private readonly unanswered = new Set<Switch>();
  private hangFx: Promise<unknown> = Promise.resolve();

  constructor(clock: Clock) {
    this.clock = clock;
    this.ways = new WaysBack(clock);
    onSceneReport(scene => this.onReport(scene));
    onSceneRenamed((oldName, newName) => this.onRenamed(oldName, newName));
  }

  /** Puts a scene on air for `giay` seconds; resolves when OBS has switched, rejects when it has not. */
  readonly chuyenCanh = async (ten: string, giay = 0, options: SwitchOptions = {}): Promise<void> => {
    const { lan = 1, noiTiep = false, tran = 0, motLan = false } = options;
    if (!ten) throw new Error('Chưa chọn cảnh');
    if (!motLan && laCanhMoiFx(ten)) return this.chuyenCanhFx(ten, giay, lan, tran);
    await sceneKnown(); // without a scene to come back to, OBS would stay on this one for good

    const { canhHienTai } = doc();
    const holdMs = 1000 * (giay > 0 && Number.isFinite(giay) ? giay : GIAY_MAC_DINH);
    const wanted: Switch = {
      scene: ten,
      canhVe: this.way?.canhVe ?? canhHienTai,
      holdsMs: holdMs * Math.max(1, Number(lan) || 1),
      noiTiep,
      longestMs: tran > 0 ? holdMs * tran : Infinity,
    };
    if (noiTiep && this.way?.henVe && canhHienTai === ten) this.stay(wanted);
    else await this.guiChuyen(wanted);
  };

  /** A combo of n is n switches; OBS would drop one that is sent while the last is still fading. */
  readonly chuyenCanhFx = (ten: string, giay = 0, lan = 1, tran = 0): Promise<void> => {
    const times = Math.max(1, Math.min(tran > 0 ? tran : TOI_DA_FX, Math.round(Number(lan)) || 1));
    const job = this.hangFx.then(() => this.chuyenNhieuLan(ten, giay, times));
    this.hangFx = job.catch(() => {});
    return job;
  };

  /** One switch that succeeded is a success: the failed ones are only skipped. */
  private async chuyenNhieuLan(ten: string, giay: number, times: number): Promise<void> {
    const failures: unknown[] = [];
    for (let count = 0; count < times; count++) {
      await this.chuyenCanh(ten, giay, { motLan: true }).catch(error => failures.push(error));
      await sleep(KHOANG_FX_MS);
    }
    if (failures.length === times) throw failures[0];
  }

  private async guiChuyen(wanted: Switch): Promise<void> {
    this.dangGui++;
    let canhVe: string | null;
    try {
      canhVe = await putOnAir(wanted.scene, this.way?.scene);
    } catch (error) {
      this.dangGui--;
      if (error instanceof NoAnswerError) this.expectLate(wanted);
      if (this.way && !this.way.henVe) void this.goBack(this.way); // it fell due while OBS made up its mind
      throw error;
    }
    this.dangGui--;
    noteSwitch(wanted.scene);
    this.takeLate(canhVe); // a frozen OBS does both at once, and never reports the first
    this.stay({ ...wanted, canhVe });
  }

  private expectLate(late: Switch): void {
    this.unanswered.add(late);
    this.clock.after(LATEST_SWITCH_MS, () => this.unanswered.delete(late));
    this.takeLate(doc().canhHienTai); // perhaps only the answer is missing
  }

  private takeLate(scene: string | null): void {
    for (const late of this.unanswered)
      if (late.scene === scene && this.unanswered.delete(late)) this.stay(late);
  }

  /** A switch has happened: its chain begins or goes on, and its stay counts from now. */
  private stay({ scene, canhVe, holdsMs, noiTiep, longestMs }: Switch): void {
    const before = this.way;
    const home = before?.canhVe ?? canhVe;
    if (home === null) return;
    const now = this.clock.steady();
    const isHeld = noiTiep && before?.henVe && (before.scene ?? home) === scene;
    const leftMs = isHeld ? Math.max(0, before.henVeLuc - now) : 0;
    const stayMs = Math.min(leftMs + holdsMs, longestMs);
    before?.henVe?.();
    const way: WayBack = {
      scene: scene === home ? (before?.scene ?? null) : scene,
      canhVe: home,
      henVeLuc: now + stayMs,
      henVe: this.clock.after(stayMs, () => this.goBack(way)),
    };
    this.ways.keep(way);
  }

  private async goBack(way: WayBack): Promise<void> {
    if (this.dangGui === 0) await transitionOver();
    way.henVe = undefined;
    if (way !== this.way) {
      way.henVeLuc = Infinity; // in another scene collection nobody can choose to stay on its scene
      return;
    }
    // Under a switch it waits: the answer either sets a new time or comes back here.
    if (way.dangVe || this.dangGui > 0) return;
    if (way.scene === null) return this.ways.keep(null);
    way.dangVe = true;
    try {
      await putOnAir(way.canhVe, way.scene);
      if (doc().canhHienTai !== way.canhVe) return; // the report is still to come
    } catch {
      way.dangVe = false;
      // Unless its scene was deleted: an OBS that closes, loads or did not answer tells later what it shows.
      const { canhHienTai, danhSach } = doc();
      if (canhHienTai === null || danhSach.includes(way.canhVe)) return;
    }
    if (this.way === way) this.ways.keep(null);
  }

  private onReport(scene: string | null): void {
    if (scene === null) {
      this.unanswered.clear();
      if (this.way) this.way.dangVe = false;
      return;
    }
    this.takeLate(scene);
    if (!this.way || this.way.henVe || this.dangGui > 0) return;
    // The return fell due while OBS or the app was away: only a scene that is still the gift's is left.
    const isRecent = this.clock.steady() - this.way.henVeLuc < LATEST_RETURN_MS;
    if (scene === this.way.scene && isRecent) void this.goBack(this.way);
    else this.ways.keep(null);
  }

  private onRenamed(oldName: string, newName: string): void {
    const { way, unanswered } = this;
    for (const known of way ? [way, ...unanswered] : unanswered) {
      if (known.scene === oldName) known.scene = newName;
      if (known.canhVe === oldName) known.canhVe = newName;
    }
    this.ways.keep(way);
  }

  private get way(): WayBack | null {
    return this.ways.current;
  }
}
