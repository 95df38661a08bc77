// The motion of the banner's particles, without a canvas. Speeds are pixels per step; times are
// milliseconds since the start.
import { clamp } from '../../../common/numbers.ts';
import type { Rise } from './turn.ts';

const TURN = 2 * Math.PI;
/**
 * Motion advances in fixed steps of a sixtieth of a second, so speeds, drag and fading are tuned
 * per step and do not depend on the drawing rate.
 */
const STEP_MS = 1000 / 60;
const CHARGES = 34;
const FIREWORK_MS = 1650;
export const PINK = '#ff3b79';
export const GOLD = '#ffd859';

/** The centre and width of something on the page. */
export interface Spot {
  x: number;
  y: number;
  width: number;
}

export type Shape = 'heart3d' | 'heartMe' | 'star' | 'badge' | 'diamond' | 'glow';

/** One thing to draw. */
export interface Mark {
  x: number;
  y: number;
  size: number;
  opacity: number;
  shape: Shape;
  turn?: number;
  colour?: string;
}

interface Moving extends Mark {
  vx: number;
  vy: number;
}

export interface Firework {
  start: number;
  colour: string;
  /** From 0 to 1 while it burns. */
  age: number;
  points: { x: number; y: number; vx: number; vy: number }[];
}

type Marks = Record<'charges' | 'sparks' | 'shards' | 'hearts', Mark[]> & { fireworks: Firework[] };

const many = <Item>(count: number, make: (index: number) => Item): Item[] =>
  Array.from({ length: count }, (_, index) => make(index));

/**
 * Moves first and changes the speed afterwards, so the first step uses the full starting speed.
 * Gravity is positive because y grows downwards.
 */
function move(point: { x: number; y: number; vx: number; vy: number }, drag = 1, gravity = 0): void {
  point.x += point.vx;
  point.y += point.vy;
  point.vx *= drag;
  point.vy = point.vy * drag + gravity;
}

export class Particles {
  private readonly rise: Rise;
  private readonly random: () => number;
  private readonly charges: {
    angle: number;
    radius: number;
    spin: number;
    delay: number;
    size: number;
    shape: Shape;
  }[];
  private sparks: Moving[] = [];
  private shards: (Moving & { turn: number; spin: number; decay: number })[] = [];
  private hearts: (Moving & { start: number; phase: number })[] = [];
  private fireworks: Firework[] = [];
  /**
   * Keeps the burst from happening again, as every later step also lies past its time.
   */
  private hasBurst = false;
  private stepsDone = 0;
  private marks: Marks = { charges: [], sparks: [], shards: [], fireworks: [], hearts: [] };

  constructor(rise: Rise, shortSide: number, random: () => number) {
    this.rise = rise;
    this.random = random;
    // Starts are spread evenly round the circle with a little jitter, and neighbours spin in
    // opposite directions. Delay is a share of the charge, at most 0.28. Of the shapes, index 0 is
    // heartMe, 1 star and 2 heart3d.
    this.charges = many(CHARGES, index => ({
      angle: (index / CHARGES) * TURN + random() * 0.3,
      radius: shortSide * (0.32 + random() * 0.28),
      spin: (2.6 + random() * 1.8) * (index % 2 ? -1 : 1),
      delay: random() * 0.28,
      size: 14 + random() * 18,
      shape: index % 3 === 0 ? 'heartMe' : index % 2 ? 'star' : 'heart3d',
    }));
  }

  /** Where everything is at this time. OBS often draws only 30 frames a second; the steps between are made up. */
  at(ms: number, heart: Spot): Marks {
    // Takes the steps due since the last call, the one at time 0 included: a first call at 34 ms
    // runs three. When none is due, the previous marks are returned again. Times are expected to
    // grow; an earlier one changes nothing.
    for (; this.stepsDone * STEP_MS <= ms; this.stepsDone++)
      this.marks = this.step(this.stepsDone * STEP_MS, heart);
    return this.marks;
  }

  /** The comet's tail behind a flying picture. */
  trail({ x, y, width }: Spot, colour: string): void {
    const { random } = this;
    const spark = (): Moving => {
      const [angle, speed] = [random() * TURN, random() * 1.6];
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      return {
        x: x + cos * 0.32 * width,
        y: y + sin * 0.32 * width,
        vx: cos * speed,
        vy: sin * speed + 0.25,
        size: 2 * width * (0.05 + random() * 0.07),
        opacity: 1,
        colour,
        shape: random() < 0.18 ? 'heartMe' : 'glow',
      };
    };
    // Called once for each flyer in each drawn frame, so the tail is thinner when fewer frames are
    // drawn.
    this.sparks.push(...many(3, spark));
  }

  private step(ms: number, heart: Spot): Marks {
    // Tested inside the steps, so even a late frame bursts at the right step and then catches up
    // on the motion after it.
    if (ms >= this.rise.burstMs && !this.hasBurst) this.kichHoatNo(heart);
    return {
      charges: this.chargesAt(ms, heart),
      sparks: this.stepSparks(),
      shards: this.stepShards(),
      fireworks: this.stepFireworks(ms),
      hearts: this.stepHearts(ms),
    };
  }

  private chargesAt(ms: number, heart: Spot): Mark[] {
    const progress = ms / this.rise.burstMs;
    if (progress >= 1) return [];
    return this.charges.map(({ angle, radius, spin, delay, size, shape }) => {
      // The particle's own progress, from 0 at its delay to 1 at the burst, so late starters
      // arrive together with the others. With delay 0.28, an overall progress of 0.64 gives 0.5.
      const own = clamp((progress - delay) / (1 - delay), 0, 1);
      // The share of the way still to go. At half its own time it is about 0.16, so most of the
      // approach lies behind it and the end is slow.
      const left = (1 - own) ** 2.6;
      const now = angle + (1 - left) * spin;
      return {
        x: heart.x + Math.cos(now) * radius * left,
        y: heart.y + Math.sin(now) * radius * left * 0.78,
        size: size * (0.45 + 0.65 * left),
        opacity: Math.sin(own * Math.PI),
        shape,
      };
    });
  }

  private stepSparks(): Mark[] {
    for (const spark of this.sparks) {
      move(spark);
      // A spark goes out at its 32nd step, after about half a second.
      spark.opacity -= 0.032;
    }
    this.sparks = this.sparks.filter(({ opacity }) => opacity > 0);
    return this.sparks;
  }

  private stepShards(): Mark[] {
    for (const shard of this.shards) {
      move(shard, 0.96, 0.14);
      shard.turn += shard.spin;
      shard.opacity -= shard.decay;
    }
    // Faded shards stay in the list and are just not handed out; their number is fixed at the
    // burst. Sparks are removed for good instead, since trail keeps adding new ones.
    return this.shards.filter(({ opacity }) => opacity > 0);
  }

  private stepFireworks(ms: number): Firework[] {
    // A firework whose time has not come keeps its points at the centre, so its flight begins at
    // its own start rather than at the burst.
    const burning = this.fireworks.filter(({ start }) => ms >= start && ms < start + FIREWORK_MS);
    for (const firework of burning) {
      firework.age = (ms - firework.start) / FIREWORK_MS;
      for (const point of firework.points) move(point, 0.955, 0.035);
    }
    return burning;
  }

  private stepHearts(ms: number): Mark[] {
    // Hearts wait at their place until their own start. From 0.95 a heart needs 198 steps to fade,
    // about 3.3 seconds.
    const afloat = this.hearts.filter(({ start, opacity }) => ms >= start && opacity > 0);
    for (const heart of afloat) {
      move(heart);
      // The sway is added to the position and not to the speed, so it swings to and fro without
      // building up.
      heart.x += 0.45 * Math.sin(0.004 * ms + heart.phase);
      heart.opacity = Math.max(0, heart.opacity - 0.0048);
    }
    return afloat;
  }

  private kichHoatNo(heart: Spot): void {
    const { dotPhaBac, look, isJoin, burstMs } = this.rise;
    const shards = dotPhaBac ? 42 : 26;
    this.hasBurst = true;
    this.shards = many(shards, index => this.shard(heart, index, shards));
    this.hearts = many(look.soHatTim, index => this.floatingHeart(heart, index));
    this.fireworks = many(look.soPhaoHoa, index => {
      // Alternates left and right and moves outwards by pairs: the first two lie 0.59 heart widths
      // from the centre, the next two 0.97.
      const x = heart.x + (index % 2 ? 1 : -1) * (0.28 + Math.floor(index / 2) * 0.18) * 2.1 * heart.width;
      const y = heart.y - heart.width * (0.35 + (index % 3) * 0.32);
      // One every 360 ms: the first 100 ms after the burst, the second at 460 ms, the third at 820
      // ms.
      const start = burstMs + 100 + 360 * index;
      return heartRing({ ...heart, x, y }, 28, start, look.mauChinh, () => 0.14 + this.random() * 0.03);
    });
    // A join adds two rings from the heart itself. The second starts 120 ms later with slower
    // points, so it stays inside the first.
    if (!isJoin) return;
    this.fireworks.push(
      heartRing(heart, 46, burstMs, PINK, () => 0.36),
      heartRing(heart, 46, burstMs + 120, GOLD, () => 0.26),
    );
  }

  private shard({ x, y, width }: Spot, index: number, count: number): (typeof this.shards)[number] {
    const { random } = this;
    // An even fan over the full circle, with up to 0.11 radians of jitter either way.
    const angle = (index / count) * TURN + (random() - 0.5) * 0.22;
    // Speed grows with the heart, so the burst keeps its proportions on any screen: at a width of
    // 140 it is 3.2 to 11.7 pixels a step.
    const speed = ((3.2 + random() * 8.5) * width) / 140;
    return {
      x,
      y,
      vx: Math.cos(angle) * speed,
      vy: Math.sin(angle) * speed - 1.4,
      turn: random() * TURN,
      spin: (random() - 0.5) * 0.18,
      size: ((10 + random() * 20) * width) / 150,
      opacity: 1,
      decay: 0.014 + random() * 0.012,
      shape: index % 4 === 0 ? 'badge' : index % 2 ? 'diamond' : 'heart3d',
    };
  }

  private floatingHeart({ x, y, width }: Spot, index: number): (typeof this.hearts)[number] {
    const { random } = this;
    // Spread up to 1.7 heart widths to either side, and from 0.36 widths above the centre to 1.44
    // below it, as the hearts then rise.
    return {
      x: x + (random() - 0.5) * 3.4 * width,
      y: y + (random() - 0.2) * 1.8 * width,
      vx: (random() - 0.5) * 2.2,
      vy: -(1.2 + random() * 3.2),
      size: ((12 + random() * 24) * width) / 150,
      opacity: 0.95,
      start: this.rise.burstMs + 40 + random() * 1800,
      phase: random() * TURN,
      shape: index % 5 === 0 ? 'heartMe' : index % 3 === 0 ? 'star' : 'heart3d',
    };
  }
}

/** Points that fly apart along the heart curve. */
function heartRing(
  { x, y, width }: Spot,
  count: number,
  start: number,
  colour: string,
  scale: () => number,
): Firework {
  const { sin, cos } = Math;
  const points = many(count, index => {
    const t = (index / count) * TURN;
    const speed = (scale() * width) / 140;
    // The height on the curve: 5 at t = 0, the notch at the top, and -17 half a turn later, the
    // point below. It is negated for the speed because the canvas counts y downwards.
    const up = 13 * cos(t) - 5 * cos(2 * t) - 2 * cos(3 * t) - cos(4 * t);
    return { x, y, vx: 16 * sin(t) ** 3 * speed, vy: -up * speed };
  });
  // The age stays 0 until stepFireworks first finds the firework burning.
  return { start, colour, age: 0, points };
}
