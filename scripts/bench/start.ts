// How soon the server is there, what it takes while idle, and how soon its pages find it again.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { launchBrowser } from '../../tests/support/browser.ts';
import type { Bare } from './bare.ts';
import { Child, clock } from './child.ts';
import { type Comparison, compare, comparisonOf, median } from './compare.ts';
import { Gate } from './gate.ts';
import type { Velmora } from './velmora.ts';

/**
 * Compares the app's server with a bare one in three ways: time to the first answer, memory while
 * idle, and time until an open page writes its state again after a restart. Start-up and memory
 * give `compare` one measuring function for each server. The restart collects its own pairs,
 * because both servers go down and come back together, and hands them to `comparisonOf`.
 */
const STARTS_IN_ROUND = 3;
const SETTLE_MS = 2000;
const RESTARTS = 5;

/** Asks until the server answers. */
async function firstAnswer(url: string): Promise<void> {
  for (;;) {
    // A refused connection becomes null, and like an error status it only means asking again.
    const answer = await fetch(url).catch(() => null);
    if (answer?.ok) return;
    await sleep(1);
  }
}

/** On data of an earlier run, as on every day but the first. */
async function startsOf(script: string): Promise<() => Promise<number>> {
  const server = await Child.of(script);
  const startOnce = async () => {
    // The clock starts before the process does, so launching it counts; killing it comes after the
    // duration is taken and does not.
    const start = clock();
    server.spawn();
    await firstAnswer(`${server.url}/overlay`);
    const duration = clock() - start;
    await server.kill();
    return duration;
  };
  // This duration is thrown away. The run is there to leave data behind for the timed ones.
  await startOnce();
  return async () => {
    const durations: number[] = [];
    for (let i = 0; i < STARTS_IN_ROUND; i++) durations.push(await startOnce());
    // With three starts, a single slow one does not move the result: 200, 210 and 900 give 210.
    return median(durations);
  };
}

export const startUp = async (): Promise<Comparison> =>
  compare(await startsOf('../../app/server/index.ts'), await startsOf('bare.ts'));

/**
 * Each call starts a fresh process, so no earlier measurement adds to the figure.
 */
async function idleMemory(script: string): Promise<number> {
  const server = await Child.start<Velmora | Bare>(script);
  await sleep(SETTLE_MS);
  const megabytes = await server.ask('memory');
  await server.stop();
  return megabytes;
}

export const memory = (): Promise<Comparison> =>
  compare(
    () => idleMemory('velmora.ts'),
    () => idleMemory('bare.ts'),
  );

/** Wipes an element's text and waits for the page to write it again. */
const WRITTEN_AGAIN = `async selector => {
  const element = document.querySelector(selector);
  element.textContent = '';
  const { promise, resolve } = Promise.withResolvers();
  new MutationObserver(() => element.textContent && resolve()).observe(element, { childList: true });
  await promise;
}`;

/**
 * Gives a moment on the bench's clock, not a duration; the caller subtracts the moment of return.
 */
async function drawnAgain(page: Page, selector: string): Promise<number> {
  await page.evaluate(`(${WRITTEN_AGAIN})(${JSON.stringify(selector)})`);
  return clock();
}

/** Both servers are killed and reachable again at the same moments; the pages' clients wait equally long. */
export async function comeBack(): Promise<Comparison> {
  const servers = [await Child.start<Velmora>('velmora.ts'), await Child.start<Bare>('bare.ts')] as const;
  // The pages connect through the gates, so the bench decides when a server can be reached,
  // however long it took to start.
  const gates = [new Gate(servers[0].port), new Gate(servers[1].port)] as const;
  await Promise.all(gates.map(gate => gate.open()));
  const browser = await launchBrowser();
  const context = await browser.newContext();
  // Clients that spread their reconnection attempts at random now draw the same number. It must be
  // in place before the pages load.
  await context.addInitScript('Math.random = () => 0.5');
  const [admin, bare] = [await context.newPage(), await context.newPage()];
  await admin.goto(`${gates[0].url}/admin/`);
  await bare.goto(`${gates[1].url}/overlay`);
  const rounds: [number, number][] = [];
  for (let round = 0; round < RESTARTS; round++) {
    await sleep(SETTLE_MS);
    await Promise.all(gates.map(gate => gate.shut()));
    await Promise.all(servers.map(server => server.kill()));
    // Not awaited yet: the texts are to be written once the gates open further down, so waiting
    // here would hold up that very step.
    const drawn = Promise.all([drawnAgain(admin, '#tt-trang-thai'), drawnAgain(bare, '#state')]);
    await Promise.all(servers.map(server => server.ready()));
    await Promise.all(gates.map(gate => gate.open()));
    // Taken once both gates are open. If this is 1000 and the texts return at 1450 and 1300, the
    // round gives 450 and 300.
    const back = clock();
    const [own, other] = await drawn;
    rounds.push([own - back, other - back]);
  }
  await browser.close();
  await Promise.all(gates.map(gate => gate.shut()));
  await Promise.all(servers.map(server => server.stop()));
  return comparisonOf(rounds);
}
