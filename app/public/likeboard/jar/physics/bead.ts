import type { Point } from '../shape/frame.ts';

export const HANG_SECONDS = 0.24;
export const FADE_SECONDS = 0.6;

export interface BeadGift {
  url: string | null;
  /** Its diamonds. */
  k: number;
}

/** A bead that the claw will take. */
export interface StealMotion {
  /** From the claw's tip, in jar units. */
  offset: Point;
  /** When and where on the screen the claw closed; until then the bead waits where it is. */
  grip?: { at: number; start: Point };
  /** The last known place at the claw, in jar units. */
  target?: Point;
}

/** A bead that the aircraft brings back. Its points are in jar units. */
export interface ReturnFlight {
  to: Point;
  /** Until it is dropped, the bead is nowhere. */
  drop?: { at: number; from: Point; durationMs: number };
  progress: number;
}

/** One gift on the canvas. Positions are in pixels of the screen. */
export class JarScreenBead implements BeadGift {
  readonly url: string | null;
  readonly k: number;
  /** The radius by value, in jar units at full size. */
  readonly goc: number;
  /** The radius on the screen. */
  r: number;
  x: number;
  y: number;
  /** One step earlier: the velocity is the difference. */
  px: number;
  py: number;
  /** Where the running step found it; unlike `px` and `py`, friction leaves these alone. */
  startX: number;
  startY: number;
  /** It has met the glass or another bead in the running step. */
  isPressed = false;
  /** Seconds that it will still hang before it falls. */
  treo = 0;
  /** Seconds that it has been fading; 0 for one that stays. */
  mo = 0;
  /** Within the jar's box. */
  trong = false;
  /** On its way in, and for how many seconds. */
  bay = true;
  bayGiay = 0;
  /** Jar units below the neck at which its way in ends, unless it meets the pile before. */
  entryDepth = 0;
  keoTrom: StealMotion | null = null;
  bayCuu: ReturnFlight | null = null;
  /** Goes at the next step. */
  daBiAn = false;

  constructor({ url, k }: BeadGift, goc: number, r: number, [x, y]: Point) {
    this.url = url;
    this.k = Math.max(1, k);
    this.goc = goc;
    this.r = r;
    this.x = this.px = this.startX = x;
    this.y = this.py = this.startY = y;
  }

  /** In the claw or in flight: it touches nothing, and is drawn in front of the glass. */
  get isCarried(): boolean {
    return this.bayCuu !== null || this.keoTrom?.grip !== undefined;
  }

  /** Left to gravity. */
  get isFree(): boolean {
    return this.treo <= 0 && this.keoTrom === null && this.bayCuu === null;
  }

  /** Puts it there, without any speed. */
  stand([x, y]: Point): void {
    this.x = this.px = x;
    this.y = this.py = y;
  }

  startFading(): void {
    this.mo ||= Number.EPSILON;
  }
}
