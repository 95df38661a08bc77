// A steal: the station appears, its claw swings to the jar, drops, closes and is pulled back.
import type { Box } from '../../../../common/box.ts';
import { NEO } from '../../../../common/jar/geometry.ts';
import { clamp } from '../../../../common/numbers.ts';
import { type JarFrame, type Point, toScreen } from '../shape/frame.ts';
import type { TurnScript } from './beads-of-turn.ts';
import type { Run, Scenery } from './run.ts';
import { chuKetQua } from './texts.ts';

export interface ArmPose {
  origin: Point;
  /** 0 hangs straight down; more turns to the left. */
  angle: number;
  /**
   * Without the claw: the grip point lies a further `depth` beyond the rope's end.
   */
  ropeLength: number;
  clawWidth: number;
  isClosed: boolean;
  opacity: number;
}

export interface ClawScenery extends Scenery {
  /** Shows the station, and tells where it is: the streamer may be dragging it. */
  station(opacity: number, lift: number): Box;
  arm(pose: ArmPose): void;
  shakeJar(): void;
}

/**
 * In jar units like `gap`, which it replaces when the turn names no point.
 */
const EMPTY_HANDED: Point = [220, 300];
const FADE_MS = 360;

/** When each phase ends. */
function timesOf(tier: number) {
  // Milliseconds from the start of the run, each built on the one before. Tier 1 gives 380, 1140,
  // 1900, 2160, 3310, 4410 and 4790; at tier 3 the claw is down at 1800 and home at 3030, because
  // higher tiers lower and return faster.
  const appeared = 380;
  const swung = appeared + 760;
  const lowered = swung + 760 - 50 * (tier - 1);
  const gripped = lowered + 260;
  const home = gripped + 1150 - 90 * (tier - 1);
  const told = home + 1100;
  return { appeared, swung, lowered, gripped, home, told, end: told + 380 };
}

const progress = (ms: number, from: number, to: number) => clamp((ms - from) / (to - from), 0, 1);
const easeOut = (share: number) => 1 - (1 - share) ** 2;
const heave = (share: number) => share * share * (3 - 2 * share);

export class ClawRun implements Run {
  grip: Point | undefined;
  private readonly turn: TurnScript;
  private readonly scenery: ClawScenery;
  private readonly target: Point;
  private readonly times: ReturnType<typeof timesOf>;
  private readonly hasLoot: boolean;
  private shownMs = -1;

  constructor(turn: TurnScript, jar: JarFrame, scenery: ClawScenery) {
    this.turn = turn;
    this.scenery = scenery;
    // Fixed for the whole run, whereas the station is asked for its place on every call of `show`.
    this.target = toScreen(jar, turn.gap ?? EMPTY_HANDED);
    this.times = timesOf(turn.cap);
    this.hasLoot = turn.ketQua === 'thanh-cong';
  }

  /**
   * Draws the moment `ms` and returns whether the run goes on. The pose depends only on the time
   * and the station, so skipped frames do no harm to the movement.
   */
  show(ms: number): boolean {
    const { appeared, lowered, home, told, end } = this.times;
    const arrival = progress(ms, 0, appeared);
    const opacity = arrival * (1 - progress(ms, told, told + FADE_MS));
    const station = this.scenery.station(opacity, 40 * (1 - arrival));
    const { pose, grip } = this.poseAt(ms, station);
    this.grip = grip;
    this.scenery.arm({ ...pose, isClosed: ms >= lowered, opacity });
    // True in the one call that steps over the moment: with 1890 shown before and 1910 now, 1900
    // passes once. After a long gap both moments may pass in the same call, and closing still
    // comes before arriving.
    const passes = (moment: number) => this.shownMs < moment && moment <= ms;
    if (passes(lowered)) this.close(grip);
    if (passes(home)) this.arrive(station, pose.origin);
    this.shownMs = ms;
    return ms < end;
  }

  clear(): void {
    this.scenery.clear();
  }

  private poseAt(ms: number, station: Box) {
    const { claw, station: winch } = NEO[this.turn.cap];
    const origin: Point = [station.x + winch.ropeX * station.width, station.y + station.height];
    const clawWidth = 0.46 * station.width;
    // The claw is drawn `clawWidth` wide, so its height follows from the picture's proportions.
    const depth = (claw.gripDepth * 0.8 * clawWidth * claw.height) / claw.width;
    const [dx, dy] = [this.target[0] - origin[0], this.target[1] - origin[1]];
    const { sway, aim, reach } = this.swingAt(ms);
    // Zero for a target straight below, positive for one to the left, as `ArmPose` wants it.
    const angle = Math.atan2(-dx, dy) * aim + sway;
    const rest = 0.08 * station.width;
    // At full reach the rope is shorter than the distance by `depth`, so the grip lands on the
    // target itself. The minimum of 20 keeps some rope when the target is very near.
    const ropeLength = rest + (Math.max(20, Math.hypot(dx, dy) - depth) - rest) * reach;
    const length = ropeLength + depth;
    const grip: Point = [origin[0] - Math.sin(angle) * length, origin[1] + Math.cos(angle) * length];
    return { pose: { origin, angle, ropeLength, clawWidth }, grip };
  }

  /** The shares of the way to the target in angle and in length, and the pendulum's own angle. */
  private swingAt(ms: number) {
    const { appeared, swung, lowered, gripped, home } = this.times;
    const swing = progress(ms, appeared, swung);
    // Falls from 1 to 0 on the way home and pulls angle and length back together. A loaded claw
    // starts slowly, an empty one quickly: a quarter of the time in, they have covered about 16%
    // and 44% of the way.
    const out = 1 - (this.hasLoot ? heave : easeOut)(progress(ms, gripped, home));
    // One and a half swings that die away to zero by the end of the phase, so the claw is lowered
    // without any sway.
    const sway = 0.5 * Math.sin(3 * Math.PI * swing) * (1 - swing);
    return { sway, aim: swing * out, reach: easeOut(progress(ms, swung, lowered)) * out };
  }

  private close(at: Point): void {
    // An empty claw is still drawn closed, but no beads are gripped and the jar does not shake.
    if (!this.hasLoot) return;
    this.turn.khiKep?.();
    this.scenery.shakeJar();
    this.scenery.burst({
      at,
      count: 6,
      radius: 34,
      signs: this.turn.cap > 2 ? ['⚡', '✨', '💎'] : ['✨', '⭐'],
    });
  }

  private arrive(station: Box, [x, y]: Point): void {
    if (this.hasLoot) {
      this.turn.khiVao?.();
      const signs = this.turn.cap > 2 ? ['💸', '💎', '✨'] : ['✨', '🐾', '⭐'];
      this.scenery.burst({ at: [x, y - 20], count: 10, radius: 60, signs });
    }
    this.scenery.label(chuKetQua(this.turn), [
      station.x + station.width + 8,
      station.y + 0.4 * station.height,
    ]);
  }
}
