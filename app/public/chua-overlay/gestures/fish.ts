/*
 * Turns incoming strokes of likes into strikes on the wooden fish. Messages go into Strokes, which
 * calls back with a stroke and a swing time, and that callback raises the fish, swings it, sends
 * up a bubble and plays the knock. Every strike also renews the timer that lets the fish sink, so
 * it stays up as long as strikes keep coming.
 */
import { randomBetween } from '../../../common/numbers.ts';
import type { TempleStroke } from '../../../types/temple.ts';
import { byId } from '../../shared/lib/dom.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { soVN } from '../page/figures.ts';
import { addPassing, div, styled, vongAnh } from '../page/parts.ts';
import { placeInside } from '../page/placement.ts';
import type { PageState } from '../page/state.ts';
import type { Speakers } from '../sound/speakers.ts';
import { Strokes } from './strokes.ts';

const MO_LAN_MS = 3200;
const BT_TOI_DA = 14;
const BUBBLE_MS = 2300;
const SPARKLE_MS = 1300;
const KNOCK_GAP_MS = 70;

const isHeads = () => Math.random() < 0.5;

/** Rises with the first like, is struck for each, and sinks when they stop. */
export class WoodenFish {
  private readonly box: HTMLElement;
  private readonly state: PageState;
  private readonly speakers: Speakers;
  private readonly strokes: Strokes;
  private readonly fish = byId('mg-mo');
  private readonly bubbles = div('');
  private readonly sparkles = div('');
  private cancelSinking: (() => void) | undefined;

  constructor(box: HTMLElement, state: PageState, speakers: Speakers) {
    this.box = box;
    this.state = state;
    this.speakers = speakers;
    this.strokes = new Strokes(state.clock, {
      // Asked through a function, so that a change of takesLikes counts for strokes that were
      // accepted earlier.
      isPaused: () => !state.takesLikes,
      strike: (stroke, swingMs) => this.goMotNhat(stroke, swingMs),
    });
    // Bubbles and sparkles live outside the fish's own box, each in a separate container, so the
    // limit on one does not count the other.
    byId('mg-bay').append(this.sparkles, this.bubbles);
  }

  draw(): void {
    this.box.hidden = !this.state.shows('moGo');
    if (!this.box.hidden) placeInside(this.box, this.state.khung.moGo);
  }

  nhanGoMo(message: TempleStroke | undefined): void {
    if (message && this.state.takesLikes) this.strokes.add(message);
  }

  sink(): void {
    // Both classes go together, so that no strike is left on a fish that is down.
    this.fish.classList.remove('risen', 'struck');
  }

  private goMotNhat(stroke: TempleStroke, swingMs: number): void {
    this.draw();
    this.fish.classList.add('risen');
    // Without this the timer of an earlier strike would sink the fish in the middle of a streak.
    this.cancelSinking?.();
    this.cancelSinking = this.state.clock.after(MO_LAN_MS, () => this.sink());
    // The swing time is set first, so that the restarted animation already runs with it.
    restartAnimation(styled(this.fish, { 'swing-time': `${swingMs}ms` }), 'struck');

    const bubble = div('bubble', vongAnh(stroke.ten, stroke.avatar), `+${soVN(stroke.so)} công đức`);
    styled(bubble, {
      drift: `${randomBetween(-45, 45)}px`,
      tilt: `${randomBetween(6, 14) * (isHeads() ? 1 : -1)}deg`,
    });
    addPassing(this.bubbles, bubble, BUBBLE_MS, BT_TOI_DA);
    // About half the strikes get a sparkle, and a second toss picks its picture.
    if (isHeads()) {
      const sparkle = div('sparkle', isHeads() ? '✨' : '🪷');
      addPassing(this.sparkles, styled(sparkle, { drift: `${randomBetween(-60, 60)}px` }), SPARKLE_MS);
    }
    this.speakers.phatMo(stroke, KNOCK_GAP_MS);
  }
}
