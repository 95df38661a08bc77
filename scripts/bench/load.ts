// How much the server can take at once, and for how long.
import { Child } from './child.ts';
import { type Comparison, compare, comparisonOf } from './compare.ts';
import { type Features, openStudio } from './studio.ts';
import type { Velmora } from './velmora.ts';

const STORM = 10_000;
const SHOWS = 3;
/** After the first of these, everything that keeps only so much is full. */
const EVENTS = { early: 800_000, more: 400_000 };

export async function storm(features: Features): Promise<Comparison> {
  const { server, close } = await openStudio(features);
  await server.ask('addRules', 10);
  const decoding = () => server.ask('decoding', STORM);
  const handling = async () => {
    if (features === 'on') await server.ask('pretendTempleIsOpen');
    return server.ask('storm', STORM);
  };
  await handling();
  await decoding();
  const result = await compare(handling, decoding);
  await close();
  return result;
}

async function heapOfShow(): Promise<[late: number, early: number]> {
  const server = await Child.start<Velmora>('velmora.ts');
  await server.ask('addRules', 10);
  const early = await server.ask('show', EVENTS.early);
  const late = await server.ask('show', EVENTS.more);
  await server.stop();
  return [late, early];
}

/** Memory does not depend on the machine's load, so the shows run side by side. */
export async function longShow(): Promise<Comparison> {
  return comparisonOf(await Promise.all(Array.from({ length: SHOWS }, heapOfShow)));
}
