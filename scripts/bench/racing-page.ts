// An OBS page whose time can race, so that the effects of a whole night pass in minutes. Unlike under a fake
// clock, frames are really drawn, and style sheets and clips move along.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { within } from '../../app/common/waiting.ts';
import { OBS_PAGES, type OBS_VIEWPORT, type ObsPageName } from '../../tests/support/every-feature.ts';
import { until } from '../../tests/support/until.ts';
import { EFFECTS, type Effects } from './effects.ts';
import { ObsSource } from './obs-source.ts';
import { openStudio, type Studio } from './studio.ts';

const FIRST_STATE_MS = 2000;
/** Pages give up files that take too long by their clock, so the first effects, which load them, run at life's pace. */
const FIRST = { effects: 2, speed: 1 };
const LONGEST_EFFECT_MS = 60_000;
const QUIET_MS = 3000;
const LONGEST_SETTLING_MS = 30_000;
const DONATION_MS = 11_000;

const RACING_CLOCK = `{
  const real = { now: performance.now.bind(performance), setTimeout, requestAnimationFrame };
  const epoch = Date.now() - real.now();
  let pace = { speed: 1, since: 0, at: 0 };
  performance.now = () => pace.at + (real.now() - pace.since) * pace.speed;
  Date.now = () => Math.round(epoch + performance.now());
  window.setTimeout = (run, ms = 0, ...rest) => real.setTimeout.call(window, run, ms / pace.speed, ...rest);
  window.framesAsked = 0;
  window.requestAnimationFrame = run => {
    framesAsked++;
    return real.requestAnimationFrame.call(window, () => run(performance.now()));
  };
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    this.playbackRate = Math.min(16, pace.speed);
    return play.call(this);
  };
  window.setSpeed = speed => void (pace = { speed, at: performance.now(), since: real.now() });
}`;

/** Counts the effects that have come on air and those that have left it. */
const watcherOf = (selector: string): string => `{
  const counts = { begun: 0, ended: 0 };
  let tell = () => {};
  new MutationObserver(() => {
    const isOnAir = document.querySelector(${JSON.stringify(selector)}) !== null;
    if (isOnAir !== counts.begun > counts.ended) counts[isOnAir ? 'begun' : 'ended']++;
    tell();
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['class', 'hidden'] });
  window.countAbove = (name, known) => new Promise(resolve => {
    tell = () => counts[name] > known && resolve(counts[name]);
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
    const script = RACING_CLOCK + watcherOf(effects.onAir);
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
    while (this.shown < count) {
      await effects.fire(studio, ++this.fired);
      if (effects.end) {
        await this.countAbove('begun');
        await sleep(DONATION_MS / speed);
        await effects.end(studio);
      }
      this.shown = await this.countAbove('ended');
    }
    await effects.clear?.(studio);
  }

  /** Until the last confetti has fallen. A page that never stops drawing is measured as it is. */
  async settle(): Promise<void> {
    const framesAsked = () => this.source.page.evaluate<number>('framesAsked');
    for (let waitedMs = 0; waitedMs < LONGEST_SETTLING_MS; waitedMs += QUIET_MS) {
      const before = await framesAsked();
      await sleep(QUIET_MS);
      if ((await framesAsked()) === before) return;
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

  private async countAbove(name: 'begun' | 'ended'): Promise<number> {
    const { page } = this.source;
    const count = await within(
      LONGEST_EFFECT_MS,
      page.evaluate<number>(`countAbove('${name}', ${this.shown})`),
    );
    if (count === undefined) throw new Error(`${page.url()}: effect ${this.fired} has not ${name}`);
    return count;
  }
}
