// The screen overlay with a clock that stands still, told things as the server would tell them.
import type { Page } from 'playwright-core';
import { DEFAULT_CONFIG } from '../../../app/server/likeboard/config.ts';
import type { LikeBoardState } from '../../../app/types/likeboard.ts';
import type { PageBench } from '../../support/page-bench.ts';

/** One viewer for each letter, the best first. */
export const stateOf = (names: Iterable<string>, fields: Partial<LikeBoardState> = {}): LikeBoardState => ({
  top: [...names].map((name, index) => ({
    id: name,
    name,
    avatar: null,
    likes: 2000 - index * 100,
    rank: index + 1,
  })),
  hadRanking: names !== '',
  totalLikes: 4000,
  goal: 5000,
  progress: 0.4,
  likesPerMinute: 1200,
  cardBurst: 400,
  cardsTotal: 2,
  config: DEFAULT_CONFIG,
  ...fields,
});

export const tell = (page: Page, name: string, payload: unknown) =>
  page.evaluate(
    `[...socket.listeners('${name}')].forEach(hear => hear.call(socket, ${JSON.stringify(payload)}))`,
  );

/** The texts of what is laid out. The driver's own look at visibility needs a newer browser than OBS has. */
export const shownTexts = (page: Page, selector: string): Promise<string[]> =>
  page.evaluate(
    selector =>
      [...document.querySelectorAll(selector)]
        .filter(element => element.getClientRects().length > 0)
        .map(element => element.textContent ?? ''),
    selector,
  );

export async function openBoard(bench: PageBench, query = '', prepare?: (page: Page) => Promise<unknown>) {
  const page = await bench.browser.newPage({ viewport: { width: 1080, height: 1920 } });
  await page.clock.install({ time: 0 });
  await prepare?.(page);
  await page.goto(`${bench.url}/likeboard/${query}`);
  await page.clock.pauseAt(600_000);
  return {
    page,
    /** Also waits until the page has laid itself out and noticed whether the board is seen. */
    async status(status: string) {
      await tell(page, 'connection-status', { status });
      await page.evaluate(
        () => new Promise(laidOut => new ResizeObserver(() => laidOut(null)).observe(document.body)),
      );
    },
    show: (...state: Parameters<typeof stateOf>) => tell(page, 'likeboard', stateOf(...state)),
    texts: (selector: string) => shownTexts(page, selector),
    theme: () => page.getAttribute('html', 'data-theme'),
  };
}

/** From now on the browser's graphics process seems to be started anew all the time. */
export const loseGraphics = (page: Page) =>
  page.evaluate('WebGLRenderingContext.prototype.isContextLost = () => true');
