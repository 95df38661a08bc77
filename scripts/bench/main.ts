// npm run bench: what server and OBS pages cost, each divided by something that was measured alike in the same
// run. Numbers as arguments choose figures, and names choose pages or scenes: npm run bench -- 12 15 temple
import { loadavg } from 'node:os';
import type { Comparison, Lines } from './compare.ts';
import { jarInRain } from './jar.ts';
import { againstBare, withBusyUser, withEveryFeature, withManyRules } from './latency.ts';
import { longShow, storm } from './load.ts';
import { printMotions } from './moving.ts';
import { afterLongShow, atRest } from './pages.ts';
import { comeBack, memory, startUp } from './start.ts';
import { rowPrinter } from './table.ts';

interface Figure {
  measured: string;
  dividedBy: string;
  unit: 'ms' | 'MB';
  aim: number;
  run(): Promise<Comparison | Lines>;
}

const words = process.argv.slice(2);
/**
 * With `12 15 temple` this gives 12 and 15, and `temple` goes to the page names. A word such as
 * `1.5` is no integer and counts as a name too.
 */
const numbers = words.map(Number).filter(Number.isInteger);
const pageNames = words.filter(word => !Number.isInteger(Number(word)));

/**
 * A figure's number is its place here plus one. Two labels below refer to figures 1 and 4 by
 * number, so a new entry belongs at the end, where it also moves the number of the moving scenes
 * up.
 */
const FIGURES: Figure[] = [
  {
    measured: "a gift's frame → the overlay page has the clip",
    dividedBy: 'a bare echo',
    unit: 'ms',
    aim: 2,
    run: () => againstBare(1),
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
    dividedBy: 'a bare broadcast',
    unit: 'ms',
    aim: 3,
    run: () => againstBare(20),
  },
  {
    measured: '10,000 mixed messages at once',
    dividedBy: 'only decoded',
    unit: 'ms',
    aim: 3,
    run: () => storm('off'),
  },
  {
    measured: "a gift's clip during upload, import, search",
    dividedBy: 'at rest',
    unit: 'ms',
    aim: 2,
    run: withBusyUser,
  },
  {
    measured: 'heap after 1,200,000 events',
    dividedBy: 'after 800,000',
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
  {
    measured: 'figure 1 with every feature and OBS page',
    dividedBy: 'every feature off',
    unit: 'ms',
    aim: 1.3,
    run: withEveryFeature,
  },
  {
    measured: 'figure 4 with every feature',
    dividedBy: 'only decoded',
    unit: 'ms',
    aim: 5,
    run: () => storm('on'),
  },
  {
    measured: 'main thread of an OBS page at rest',
    dividedBy: 'the time passed',
    unit: 'ms',
    aim: 0.01,
    run: () => atRest(pageNames),
  },
  {
    measured: 'script in a frame, full jar in a rain of gifts',
    dividedBy: 'a bare canvas',
    unit: 'ms',
    aim: 3,
    run: jarInRain,
  },
  {
    measured: 'an OBS page after 2,000 effects',
    dividedBy: 'after 600',
    unit: 'MB',
    aim: 1.1,
    run: () => afterLongShow(pageNames),
  },
];

/**
 * The finer of the two roundings wins: 0.1234 becomes 0.123 and 12.34 becomes 12.3, while 1234.4
 * keeps its whole part as 1,234.
 */
const DIGITS = new Intl.NumberFormat('en', {
  maximumSignificantDigits: 3,
  roundingPriority: 'morePrecision',
  maximumFractionDigits: 0,
});
const printRow = rowPrinter([-2, 46, -9, -17, -9, -7, 10, 6, -4]);

/** The cells from the measured amount on. An aim below 1 is a share. */
function cellsOf(figure: Figure, { measured, base, unit = figure.unit }: Comparison): string[] {
  const { aim, dividedBy } = figure;
  const ratio = measured / base;
  const amount = (value: number) => `${DIGITS.format(value)} ${unit}`.trim();
  // An aim of 0.01 and a ratio of 0.0042 read as `0.42 %` and `under 1 %`. The verdict below
  // compares the unrounded ratio, so 1.999 against an aim of 2 shows as 2.00 and is still met,
  // whereas exactly 2 is missed.
  const [ratioText, aimText] =
    aim < 1 ? [`${(100 * ratio).toFixed(2)} %`, `${100 * aim} %`] : [ratio.toFixed(2), aim];
  // The average of the last minute, taken when the row is made, thus after the figure has run.
  const load = loadavg()[0]?.toFixed(1) ?? '';
  return [
    amount(measured),
    dividedBy,
    amount(base),
    ratioText,
    `under ${aimText}`,
    ratio < aim ? 'met' : 'missed',
    load,
  ];
}

/**
 * Names alone leave the numbers empty, so every figure runs; the names then narrow only those that
 * are handed `pageNames`.
 */
const isChosen = (figure: number): boolean => numbers.length === 0 || numbers.includes(figure);

/**
 * Tells the two apart by this key alone, so no line of a `Lines` result may be named `measured`.
 */
const isComparison = (result: Comparison | Lines): result is Comparison => 'measured' in result;

// The moving scenes print a heading of their own, so this one is left out when only they are
// chosen.
if (FIGURES.some((_, index) => isChosen(index + 1)))
  printRow('#', 'measured', '', 'divided by', '', 'ratio', 'aim', '', 'load');
for (const [index, figure] of FIGURES.entries()) {
  if (!isChosen(index + 1)) continue;
  // One after another, so that no figure runs while another is being timed. One that throws ends
  // the whole run, and those after it are not measured.
  const result = await figure.run();
  // A figure with several lines gets a row with just its number and label, followed by an indented
  // row for each name, all held against the same aim.
  printRow(String(index + 1), figure.measured, ...(isComparison(result) ? cellsOf(figure, result) : []));
  if (isComparison(result)) continue;
  for (const [name, line] of Object.entries(result)) printRow('', `  ${name}`, ...cellsOf(figure, line));
}
if (isChosen(FIGURES.length + 1)) await printMotions(FIGURES.length + 1, pageNames);
