// A return: an aircraft crosses the whole picture and drops the beads as its door passes over the jar.
import { type Box, box } from '../../../../common/box.ts';
import { JAR_SIDE, NEO } from '../../../../common/jar/geometry.ts';
import { type JarFrame, type Point, toJar } from '../shape/frame.ts';
import type { TurnScript } from './beads-of-turn.ts';
import { CO_CAP, type Run, type Scenery } from './run.ts';
import { chuKetQua } from './texts.ts';

export interface FlightScenery extends Scenery {
  /** Where the block that marks the height is, and how wide the page. */
  measure(): { line: Box; pageWidth: number };
  aircraft(place: Box, tiltDegrees: number): void;
  lightJar(): void;
}

const TRAILS = { 1: ['✨', '💖'], 2: ['✨', '💖'], 3: ['✨', '💎'], 4: ['🔥', '✨'] };
const SPARE_PIXELS = 30;
const TAIL_MS = 900;
/** After a stall the door is far beyond the jar; a bead still starts near its mark. */
const MOST_LATE_PIXELS = 60;

/** Fast in, slow over the middle, fast out. */
const cruise = (share: number) =>
  share < 0.5 ? 0.5 * (2 * share) ** 0.8 : 1 - 0.5 * (2 * (1 - share)) ** 0.8;

export class FlightRun implements Run {
  private readonly turn: TurnScript;
  private readonly jar: JarFrame;
  private readonly scenery: FlightScenery;
  private readonly centreX: number;
  private dropped = 0;
  private isTold = false;
  private trailMs = -Infinity;

  constructor(turn: TurnScript, jar: JarFrame, scenery: FlightScenery) {
    this.turn = turn;
    this.jar = jar;
    this.scenery = scenery;
    this.centreX = jar.ox + (JAR_SIDE / 2) * jar.s;
  }

  show(ms: number): boolean {
    const { cap, soTha = 0 } = this.turn;
    const flightMs = 3600 - 250 * (cap - 1);
    const art = NEO[cap].aircraft;
    const { line, pageWidth } = this.scenery.measure();
    const width = line.width * CO_CAP[cap];
    const height = (width * art.height) / art.width;
    const level = line.y + art.doorY * line.height;
    const way = (pageWidth + width + 2 * SPARE_PIXELS) * cruise(Math.min(1, ms / flightMs));
    const [x, y] = [way - width * (1 - art.doorX) - SPARE_PIXELS, level + 4 * Math.sin(ms / 260)];
    const place = box(x - art.doorX * width, y - art.doorY * height, width, height);
    this.scenery.aircraft(place, 2 * Math.sin(ms / 420) - 2);

    while (this.dropped < soTha && x >= this.nextMark())
      this.drop(toJar(this.jar, [Math.min(x, this.nextMark() + MOST_LATE_PIXELS), y]));
    if (this.dropped > 0 || x >= this.centreX) this.tell(level + 18);
    if (x >= -20 && x <= pageWidth + 20) this.trail(ms, [place.x + 0.05 * width, y - 0.4 * height]);
    // a jar beyond the right edge is never passed
    while (ms >= flightMs && this.dropped < soTha) this.drop([JAR_SIDE / 2, -20]);
    return ms < flightMs + TAIL_MS;
  }

  clear(): void {
    this.scenery.clear();
  }

  private nextMark(): number {
    const count = this.turn.soTha ?? 0;
    return this.centreX + (this.dropped - (count - 1) / 2) * Math.min(16, 130 / count) * this.jar.s;
  }

  private drop(from: Point): void {
    if (this.dropped === 0) this.scenery.lightJar();
    this.turn.khiTha?.(this.dropped, from);
    this.dropped++;
  }

  private tell(y: number): void {
    if (!this.isTold) this.scenery.label(chuKetQua(this.turn), [this.centreX, y]);
    this.isTold = true;
  }

  private trail(ms: number, at: Point): void {
    if (ms - this.trailMs < (this.turn.cap > 2 ? 90 : 160)) return;
    this.trailMs = ms;
    this.scenery.burst({ at, count: 2, radius: 18, signs: TRAILS[this.turn.cap] });
  }
}
