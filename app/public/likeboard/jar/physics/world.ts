import { MOST_BEADS } from '../../../../common/jar/defaults.ts';
import { clamp } from '../../../../common/numbers.ts';
import type { JarBead, JarConfig } from '../../../../types/jar.ts';
import { isSameFrame, type JarFrame, type Point, toJar, toScreen } from '../shape/frame.ts';
import { radius } from '../shape/gift-size.ts';
import { type JarGeometry, OUTLINES } from '../shape/outlines.ts';
import { type BeadGift, HANG_SECONDS, JarScreenBead } from './bead.ts';
import type { Moment } from './carrying.ts';
import { countSurplus, lowerHeap } from './heap.ts';
import { fadeBeyond, releasePoint } from './release.ts';
import { type PageSize, Scene } from './scene.ts';
import { DT, step } from './step.ts';

const GAP_SECONDS = 0.055;
const REFILL_GAP_SECONDS = 0.008;
/** New gifts fall even into a full jar, unless the stream is a minute late: OBS may have hidden the page for hours. */
const MOST_IN_TURN = 1000;
const LONGEST_FRAME_SECONDS = 0.1;
const MOST_STEPS_A_FRAME = 3;
/** A display frame that comes a little early still gets its step. */
const EARLY_SECONDS = 0.002;
const STILL_PIXELS = 0.04;
const QUIET_STEPS = 90;
/** A deep pile would tremble for ever, so it is eased to a stand. */
const CALM_AFTER_SECONDS = 5;
const CALMING_SECONDS = 3;

export type WorldRules = Pick<JarConfig, 'coQua' | 'chenh' | 'tran' | 'toiDa'>;

interface WaitingBead extends BeadGift {
  /** Of a refill: it comes in a quick stream and does not hang. */
  nhanh: boolean;
}

/** The beads on the screen, those that wait for their turn, and what the jar is known to hold. */
export class JarWorld {
  vien: JarScreenBead[] = [];
  /** Mirrors the server's jar; every rebuild fills from it. */
  huDu: JarBead[] = [];
  rules: WorldRules = { coQua: 1, chenh: 1, tran: true, toiDa: MOST_BEADS };
  geometry = OUTLINES.classic;
  /** Null until the jar has been seen in its present shape. */
  scene: Scene | null = null;
  readonly random: () => number;
  private hangCho: WaitingBead[] = [];
  private yenKhung = 0;
  private releaseInSeconds = 0;
  private owedSeconds = 0;
  private undisturbedSeconds = 0;

  constructor(random: () => number) {
    this.random = random;
  }

  get isAtRest(): boolean {
    return this.yenKhung >= QUIET_STEPS;
  }

  private get liveliness(): number {
    return clamp(1 - (this.undisturbedSeconds - CALM_AFTER_SECONDS) / CALMING_SECONDS, 0, 1);
  }

  wake(): void {
    this.undisturbedSeconds = 0;
    this.yenKhung = 0;
  }

  /** New gifts, which fall in one by one. */
  drop(gift: BeadGift, count: number): void {
    const gifts = Array.from({ length: count }, () => ({ ...gift, nhanh: false }));
    this.remember(gifts);
    this.hangCho.push(...gifts);
    this.hangCho.splice(0, this.hangCho.length - this.rules.toiDa);
    this.skipSurplus(MOST_IN_TURN);
    this.wake();
  }

  remember(gifts: readonly BeadGift[]): void {
    this.huDu.push(...gifts.map(({ url, k }) => ({ a: url, k })));
    this.huDu.splice(0, this.huDu.length - this.rules.toiDa);
  }

  /** One bead of this picture, or else one that is no dearer. */
  forget({ url, k }: BeadGift): void {
    const known = this.huDu.findIndex(({ a }) => a === url);
    const index = known < 0 ? this.huDu.findIndex(bead => bead.k <= k) : known;
    if (index >= 0) this.huDu.splice(index, 1);
  }

  /** Lets beads go, waiting or shown, until they are no more than the jar is known to hold. */
  dropForgotten(): void {
    const shown = this.vien.filter(bead => bead.mo === 0 && !bead.keoTrom);
    const all = [...shown, ...this.hangCho];
    if (all.length <= this.huDu.length) return;
    const known = new Map<string | null, number>();
    for (const { a } of this.huDu) known.set(a, (known.get(a) ?? 0) + 1);
    const unknown = all.filter(({ url }) => {
      const left = known.get(url) ?? 0;
      known.set(url, left - 1);
      return left <= 0;
    });
    const leaving = new Set(unknown.slice(this.huDu.length - all.length));
    for (const bead of shown) if (leaving.has(bead)) bead.startFading();
    this.hangCho = this.hangCho.filter(waiting => !leaving.has(waiting));
  }

  /** Clears the screen and lets these beads, or the remembered ones, fall in again. */
  refill(contents: readonly JarBead[] = this.huDu): void {
    this.huDu = [...contents];
    this.vien = [];
    this.hangCho = contents.map(({ a, k }) => ({ url: a, k, nhanh: true }));
    this.skipSurplus();
    this.wake();
  }

  reshape(geometry: JarGeometry): void {
    this.geometry = geometry;
    this.scene = null;
    this.refill();
  }

  private gocOf({ k }: BeadGift): number {
    return radius(k, this.rules.coQua, this.geometry, this.rules.chenh);
  }

  /** Lets the first of the waiting go that others would only push out again, but none of the newest. */
  private skipSurplus(newest = 0): void {
    const { scene } = this;
    if (!scene) return;
    const radii = this.hangCho.map(waiting => scene.radiusOnScreen(this.gocOf(waiting)));
    this.hangCho.splice(0, Math.min(countSurplus(radii, scene), radii.length - newest));
  }

  /** Puts a bead on the screen, at the point that is chosen for its radius there. */
  add(gift: BeadGift, scene: Scene, pointFor: (r: number) => Point): JarScreenBead {
    const goc = this.gocOf(gift);
    const r = scene.radiusOnScreen(goc);
    const bead = new JarScreenBead(gift, goc, r, pointFor(r));
    this.vien.push(bead);
    this.wake();
    return bead;
  }

  /** Tells where the jar is now. What lies in it goes with it; what has spilled stays. */
  follow(frame: JarFrame, page: PageSize): void {
    const old = this.scene;
    if (
      old &&
      isSameFrame(frame, old.frame) &&
      page.width === old.page.width &&
      page.height === old.page.height
    )
      return;
    this.scene = new Scene(this.geometry, frame, page);
    if (!old) this.skipSurplus();
    this.wake();
    for (const bead of this.vien) {
      bead.r = this.scene.radiusOnScreen(bead.goc);
      if (!old || !bead.trong) continue;
      [bead.x, bead.y] = toScreen(frame, toJar(old.frame, [bead.x, bead.y]));
      [bead.px, bead.py] = toScreen(frame, toJar(old.frame, [bead.px, bead.py]));
    }
  }

  /** Lets the time of one display frame pass. A slow machine runs the jar slower instead of catching up. */
  advance(seconds: number, moment: Moment): void {
    const { scene } = this;
    if (!scene || this.isAtRest) return;
    const elapsed = Math.min(LONGEST_FRAME_SECONDS, seconds);
    this.release(scene, elapsed);
    this.owedSeconds += elapsed;
    for (let steps = 0; steps < MOST_STEPS_A_FRAME && this.owedSeconds >= DT - EARLY_SECONDS; steps++) {
      const motion = step(this.vien, scene, {
        ...moment,
        tran: this.rules.tran,
        liveliness: this.liveliness,
      });
      this.yenKhung = motion < STILL_PIXELS && this.hangCho.length === 0 ? this.yenKhung + 1 : 0;
      this.owedSeconds -= DT;
      this.undisturbedSeconds += DT;
    }
    if (this.owedSeconds > DT) this.owedSeconds = 0;
    lowerHeap(this.vien, scene);
  }

  private release(scene: Scene, elapsed: number): void {
    this.releaseInSeconds -= elapsed;
    while (this.releaseInSeconds <= 0 && this.hangCho.length > 0) {
      const waiting = this.hangCho.shift()!;
      const bead = this.add(waiting, scene, r => releasePoint(this.vien, scene, r, this.random));
      bead.px -= (2 * this.random() - 1) * 0.25 * scene.frame.s;
      bead.treo = waiting.nhanh ? 0 : HANG_SECONDS;
      fadeBeyond(this.vien, this.rules.toiDa);
      this.releaseInSeconds += waiting.nhanh ? REFILL_GAP_SECONDS : GAP_SECONDS;
    }
    this.releaseInSeconds = Math.max(0, this.releaseInSeconds);
  }
}
