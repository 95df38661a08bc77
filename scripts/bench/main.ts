// npm run bench: what the server costs, divided by what its libraries alone cost. Times vary with the machine,
// ratios hold. Numbers as arguments choose figures.
import { loadavg } from 'node:os';
import type { Comparison } from './compare.ts';
import { againstEcho, withBusyUser, withManyPages, withManyRules } from './latency.ts';
import { longShow, storm } from './load.ts';
import { comeBack, memory, startUp } from './start.ts';

interface Figure {
  measured: string;
  dividedBy: string;
  unit: 'ms' | 'MB';
  aim: number;
  run(): Promise<Comparison>;
}

const FIGURES: Figure[] = [
  {
    measured: "a gift's frame → the overlay page has the clip",
    dividedBy: 'a bare echo',
    unit: 'ms',
    aim: 2,
    run: againstEcho,
  },
  {
    measured: 'the same with 1,000 rules',
    dividedBy: 'with 10 rules',
    unit: 'ms',
    aim: 1.3,
    run: withManyRules,
  },
  {
    measured: 'the same with 20 pages, the last page',
    dividedBy: 'with one page',
    unit: 'ms',
    aim: 3,
    run: withManyPages,
  },
  {
    measured: '10,000 mixed messages at once',
    dividedBy: 'only decoded',
    unit: 'ms',
    aim: 3,
    run: storm,
  },
  {
    measured: "a gift's clip during upload, import, search",
    dividedBy: 'at rest',
    unit: 'ms',
    aim: 2,
    run: withBusyUser,
  },
  {
    measured: 'heap after 200,000 events',
    dividedBy: 'after 20,000',
    unit: 'MB',
    aim: 1.05,
    run: longShow,
  },
  {
    measured: 'process start → the overlay page answers',
    dividedBy: 'a bare server',
    unit: 'ms',
    aim: 2,
    run: startUp,
  },
  { measured: 'idle memory', dividedBy: 'a bare server', unit: 'MB', aim: 2, run: memory },
  {
    measured: 'server back → the page shows its state',
    dividedBy: 'a bare client',
    unit: 'ms',
    aim: 1.5,
    run: comeBack,
  },
];

const amount = (value: number, unit: string): string => `${value.toPrecision(3)} ${unit}`;

function line({ measured, dividedBy, unit, aim }: Figure, result: Comparison): string {
  const ratio = result.measured / result.base;
  return [
    measured.padEnd(46),
    amount(result.measured, unit).padStart(9),
    dividedBy.padStart(14),
    amount(result.base, unit).padStart(9),
    ratio.toFixed(2).padStart(7),
    `${ratio < aim ? '<' : '≥'} ${aim}`.padStart(7),
  ].join('  ');
}

const chosen = process.argv.slice(2).map(Number);
console.log(`Load of the machine at the start: ${loadavg()[0]?.toFixed(1)}\n`);
console.log(
  ` #  ${'measured'.padEnd(57)}  ${'divided by'.padStart(14)}  ${''.padStart(9)}  ${'ratio'.padStart(7)}      aim`,
);
for (const [index, figure] of FIGURES.entries()) {
  if (chosen.length > 0 && !chosen.includes(index + 1)) continue;
  console.log(`${String(index + 1).padStart(2)}  ${line(figure, await figure.run())}`);
}
