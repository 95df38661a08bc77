// The signs that stand in lines of text, as vectors so that they stay sharp at any size.
import { type Family, loadPicture, saveFile, show } from '../../kit/index.ts';

/**
 * The colours run from top to bottom at even distances: three of them fall at 0, 0.5 and 1. It
 * needs at least two, since a single colour would divide 0 by 0.
 */
function gradient(id: string, ...colours: string[]): string {
  const stops = colours.map(
    (colour, index) => `<stop offset="${index / (colours.length - 1)}" stop-color="${colour}"/>`,
  );
  return `<linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient>`;
}

/**
 * Extra attributes get a leading space only when there are some, so an empty `more` adds nothing
 * to the tag.
 */
const shape = (path: string, fill: string, more = ''): string =>
  `<path d="${path}" fill="${fill}"${more && ` ${more}`}/>`;

const line = (path: string, colour: string, width: number): string =>
  shape(path, 'none', `stroke="${colour}" stroke-width="${width}"`);

/**
 * The strings are in painting order. The tail and fins come before the body, which covers their
 * roots, and the eye and mouth come after it. The gradient ids must match the `url(#...)` fills.
 */
function fish(): string[] {
  const edge = 'stroke="#12508c" stroke-width="4"';
  const scales = ['M66 44q8 7 0 14q8 7 0 14q8 7 0 14', 'M78 51q7 7 0 14q7 7 0 14'];
  return [
    gradient('body', '#2c9cf0', '#6cd8ff', '#f0fdff'),
    gradient('fin', '#ffd84a', '#ff8a2c'),
    shape(
      'M88 64C98 42 112 34 124 36C124 50 118 58 114 64C118 70 124 78 124 92C112 94 98 86 88 64Z',
      'url(#fin)',
      edge,
    ),
    shape('M38 34C46 14 68 12 82 20L76 42ZM50 94Q58 114 76 110L72 88Z', 'url(#fin)', edge),
    shape('M4 66C12 20 76 16 98 64C78 108 14 110 4 66Z', 'url(#body)', edge),
    line(scales.join(''), '#ffffffc0', 3),
    line('M24 42Q38 32 54 35', '#ffffffd0', 4),
    line('M103 56L116 45M103 72L116 83', '#d8641c', 2.5),
    shape('M46 70Q64 66 62 84Q50 86 46 70Z', 'url(#fin)', 'stroke="#12508c" stroke-width="2.5"'),
    '<circle cx="29" cy="58" r="9" fill="#10284c"/><circle cx="26" cy="55" r="3.4" fill="#fff"/>',
    '<ellipse cx="33" cy="76" rx="7" ry="4.5" fill="#ff8aa8"/>',
    line('M10 72Q15 78 21 74', '#12508c', 3),
  ];
}

function lotus(): string[] {
  // Transforms apply from right to left: the petal is scaled and turned about its foot at (0, 0),
  // then moved to (64, 98). All petals therefore grow from one point. The largest, at 1.34,
  // reaches about 88 up, to y 10.
  const petal = (degrees: number, size: number, fill: string) =>
    `<g transform="translate(64 98) rotate(${degrees}) scale(${size})">` +
    shape(
      'M0 0C-26 -10 -24 -44 0 -66C24 -44 26 -10 0 0Z',
      `url(#${fill})`,
      'stroke="#b82864" stroke-width="1.5"',
    ) +
    line('M0 -6V-52M-3 -8Q-14 -26 -7 -46M3 -8Q14 -26 7 -46', '#ffffff80', 1.1) +
    '</g>';
  const pair = (degrees: number, size: number, fill: string) =>
    petal(-degrees, size, fill) + petal(degrees, size, fill);
  // The leaf lies at the bottom, then the back petals, then the front ones. Within a layer the
  // outer pairs come first, so the upright petal overlaps them.
  return [
    gradient('back', '#f03c88', '#ff8cb8', '#ffd4e0'),
    gradient('front', '#ff6ca4', '#ffc4da', '#fffbe8'),
    gradient('leaf', '#6cd47c', '#18804c'),
    shape(
      'M6 102C10 86 118 86 122 102C122 114 92 119 72 118L64 110L56 118C36 119 6 114 6 102Z',
      'url(#leaf)',
      'stroke="#0c5c38" stroke-width="1.5"',
    ),
    pair(78, 0.94, 'back'),
    pair(24, 1.2, 'back'),
    petal(0, 1.34, 'back'),
    pair(54, 1.04, 'front'),
    pair(28, 0.98, 'front'),
    petal(0, 0.98, 'front'),
  ];
}

function diamond(): string[] {
  // Keys are the paths and values their fills. The facets meet edge to edge and together fill the
  // outline below, so moving a corner means moving it in each facet that shares it.
  const facets = {
    'M32 18L4 52H36Z': '#8ce4ff',
    'M32 18L36 52L64 18Z': '#e4fbff',
    'M64 18L36 52H92Z': '#a8eeff',
    'M64 18L92 52L96 18Z': '#5cccfc',
    'M96 18L92 52H124Z': '#2c9cf0',
    'M4 52L64 118L36 52Z': '#38b0f8',
    'M36 52L64 118V52Z': '#9ce8ff',
    'M64 52V118L92 52Z': '#54c4fc',
    'M92 52L64 118L124 52Z': '#1870d8',
  };
  return [
    line('M32 18H96L124 52L64 118L4 52Z', '#0c4898', 7),
    ...Object.entries(facets).map(([path, fill]) =>
      shape(path, fill, 'stroke="#ffffffa0" stroke-width="1.4"'),
    ),
    shape('M34 6L38 24L56 28L38 32L34 50L30 32L12 28L30 24Z', '#fff'),
  ];
}

async function ship(path: string, title: string, parts: string[]): Promise<void> {
  // The view box adds 2 units on each side of a 128 square, which leaves room for strokes near the
  // edge.
  const frame =
    'width="128" height="128" viewBox="-2 -2 132 132" stroke-linejoin="round" stroke-linecap="round"';
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${frame}>\n<title>${title}</title>\n${parts.join('\n')}\n</svg>\n`;
  await saveFile(path, svg);
  // The preview is made from the same text that was saved. Encoding is needed because the colours
  // contain `#`, which would otherwise end the data and begin a fragment.
  show(path, await loadPicture(`data:image/svg+xml,${encodeURIComponent(svg)}`));
}

export const family: Family = {
  fish: () => ship('donate-overlay/ca.svg', 'Cá', fish()),
  lotus: () => ship('donate-overlay/chua/sen.svg', 'Hoa sen', lotus()),
  diamond: () => ship('donate-overlay/chua/kc.svg', 'Kim cương', diamond()),
};
