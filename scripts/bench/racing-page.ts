// An OBS page whose time can race, so that the effects of a whole night pass in minutes. Unlike under a fake
// clock, the browser's own frames run, and style sheets and clips move along.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { OBS_PAGES, type OBS_VIEWPORT, type ObsPageName } from '../../tests/support/every-feature.ts';
import { until } from '../../tests/support/until.ts';
import { EFFECTS, type Effects } from './effects.ts';
import { ObsSource } from './obs-source.ts';
import { openStudio, type Studio } from './studio.ts';

const FIRST_STATE_MS = 2000;
/** Pages give up files that take too long by their clock, so the first effects, which load them, run at life's pace. */
const FIRST = { effects: 2, speed: 1 };
const LONGEST_EFFECT_MS = 20_000;
const SHORTEST_WAIT_MS = 1000;
/** When a busy machine stalls for a moment, a racing page gives an effect up as too late. That one does not count. */
const MOST_LOST_IN_ROW = 10;
const QUIET_MS = 3000;
const LONGEST_SETTLING_MS = 30_000;
const DONATION_MS = 11_000;

const RACING_CLOCK = `{
  const real = { now: performance.now.bind(performance), setTimeout, requestAnimationFrame, cancelAnimationFrame };
  const epoch = Date.now() - real.now();
  let pace = { speed: 1, since: 0, at: 0 };
  performance.now = () => pace.at + (real.now() - pace.since) * pace.speed;
  Date.now = () => Math.round(epoch + performance.now());
  window.setTimeout = (run, ms = 0, ...rest) => real.setTimeout.call(window, run, ms / pace.speed, ...rest);
  window.framesAsked = 0;
  window.requestAnimationFrame = run => {
    framesAsked++;
    const frame = () => run(performance.now());
    // Racing, a script does not wait for the picture. A negative number tells such a timer from a frame.
    return pace.speed > 1 ? -real.setTimeout.call(window, frame, 8) : real.requestAnimationFrame.call(window, frame);
  };
  window.cancelAnimationFrame = id => (id < 0 ? clearTimeout(-id) : real.cancelAnimationFrame.call(window, id));
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    this.playbackRate = Math.min(16, pace.speed);
    return play.call(this);
  };
  window.setSpeed = speed => void (pace = { speed, at: performance.now(), since: real.now() });
}`;

const HAS_PASSING_ANIMATION = `document.getAnimations().some(
  ({ playState, effect }) => playState === 'running' && effect.getComputedTiming().endTime < Infinity)`;

/** Counts the effects that have come on air and those that have left it. A wait ends when nothing happens for too long. */
const watcherOf = (selector: string): string => `{
  const counts = { begun: 0, ended: 0 };
  const after = setTimeout.bind(window);
  let tell = () => {};
  new MutationObserver(() => {
    const isOnAir = document.querySelector(${JSON.stringify(selector)}) !== null;
    if (isOnAir === counts.begun > counts.ended) return;
    counts[isOnAir ? 'begun' : 'ended']++;
    tell();
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['class', 'hidden'] });
  window.waitFor = (name, wanted, limitMs) => new Promise(resolve => {
    let timer;
    tell = () => {
      clearTimeout(timer);
      if (counts[name] >= wanted) resolve(counts[name]);
      else timer = after(() => resolve(counts[name]), limitMs);
    };
    tell();
  });
}`;

export class RacingPage {
  readonly source: ObsSource;
  readonly studio: Studio;
  private readonly effects: Effects;
  private fired = 0;
  private shown = 0;

  private constructor(source: ObsSource, studio: Studio, effects: Effects) {
    this.source = source;
    this.studio = studio;
    this.effects = effects;
  }

  /** With a server of its own, so that no other page's effects reach it. */
  static async open(browser: Browser, name: ObsPageName, viewport: typeof OBS_VIEWPORT): Promise<RacingPage> {
    const effects = EFFECTS[name];
    const studio = await openStudio('on');
    await studio.server.ask('bearRacingClocks');
    await effects.prepare?.(studio);
    const script = watcherOf(effects.onAir) + RACING_CLOCK;
    const source = await ObsSource.open(browser, studio.server.url + OBS_PAGES[name], script, viewport);
    await until(() => studio.server.ask('hasPage'));
    await sleep(FIRST_STATE_MS);
    const page = new RacingPage(source, studio, effects);
    await page.playUpTo(FIRST.effects, FIRST.speed);
    return page;
  }

  /** Until the page has been seen to show so many effects and to take them off again. */
  async playUpTo(count: number, speed = this.effects.speed): Promise<void> {
    const { effects, studio } = this;
    await this.setSpeed(speed);
    const limitMs = Math.max(SHORTEST_WAIT_MS, LONGEST_EFFECT_MS / speed);
    for (let lostInRow = 0; this.shown < count; ) {
      const batch = Math.min(effects.queued ?? 1, count - this.shown);
      for (let i = 0; i < batch; i++) await effects.fire(studio, ++this.fired);
      if (effects.end) {
        await this.waitFor('begun', 1, limitMs);
        await sleep(DONATION_MS / speed);
        await effects.end(studio);
      }
      const shown = await this.waitFor('ended', batch, limitMs);
      lostInRow = shown > this.shown ? 0 : lostInRow + 1;
      this.shown = shown;
      if (lostInRow > MOST_LOST_IN_ROW) throw new Error(`${this.source.page.url()} shows no more effects`);
    }
    await effects.clear?.(studio);
  }

  /** Until the last confetti has fallen, also one that the browser moves. A page that never rests is measured as it is. */
  async settle(): Promise<void> {
    const { page } = this.source;
    const framesAsked = () => page.evaluate<number>('framesAsked');
    for (let waitedMs = 0; waitedMs < LONGEST_SETTLING_MS; waitedMs += QUIET_MS) {
      const before = await framesAsked();
      await sleep(QUIET_MS);
      if ((await framesAsked()) === before && !(await page.evaluate(HAS_PASSING_ANIMATION))) return;
    }
  }

  private async setSpeed(speed: number): Promise<void> {
    await this.source.page.evaluate(`setSpeed(${speed})`);
    await this.source.devTools.send('Animation.setPlaybackRate', { playbackRate: speed });
  }

  async close(): Promise<void> {
    await this.source.page.close();
    await this.studio.close();
  }

  private waitFor(name: 'begun' | 'ended', more: number, limitMs: number): Promise<number> {
    return this.source.page.evaluate(`waitFor('${name}', ${this.shown + more}, ${limitMs})`);
  }
}
