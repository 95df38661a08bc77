// The banner's own drawings: its winged frame, and the magic circle behind the heart.
import { emboss, Goldsmith, gradient, mirrored, repeat } from '../jewellery/jewellery.ts';

/**
 * The outer outline; ENAMEL is the inner one. Drawn together in one path with the even-odd rule,
 * they leave just the metal rim between them.
 */
const PLATE = 'M58 22H742L782 64V156L742 198H58L18 156V64Z';
const ENAMEL = 'M66 32H734L768 68V152L734 188H66L32 152V68Z';
const STAR = 'M150 18L184 108H278L202 164 230 256 150 200 70 256 98 164 22 108H116Z';

/**
 * Kept apart from PAINTS because the magic circle needs it too, and that is a separate SVG.
 */
const GEM = gradient(
  'tc-gem',
  [1, 1],
  [
    [0, '#fff'],
    [45, 'var(--a)'],
    [100, 'var(--b)'],
  ],
);

const PAINTS =
  gradient(
    'tc-metal',
    [0, 1],
    [
      [0, '#fffbe6'],
      [22, 'var(--a)'],
      [52, '#fff4cc'],
      [78, 'var(--b)'],
      [100, 'var(--c)'],
    ],
  ) +
  gradient(
    'tc-enamel',
    [1, 1],
    [
      [0, 'var(--tc-nen)'],
      [100, 'var(--tc-nen-2)'],
    ],
  ) +
  GEM +
  emboss('tc-emboss', 2) +
  emboss('tc-rim', 2, 3) +
  `<pattern id="tc-damask" width="26" height="26" patternUnits="userSpaceOnUse">
    <path d="M13 0L26 13 13 26 0 13Z" fill="none" style="stroke:var(--a)" stroke-width=".7" opacity=".07"/>
  </pattern>`;

/** A picture of its own, with room round the plate for the wings; `palette` is the text of its style variables. */
export function frameDrawing(palette: string): string {
  const smith = new Goldsmith('tc');
  // Just the left half is drawn; mirrored adds the right one about x 400, the middle of a plate
  // that runs from 18 to 782. It is painted before the plate, which covers the inner ends.
  const behind =
    smith.wing({ x: 76, y: 150, length: 92, fan: [-78, -14], feathers: 5 }) +
    smith.wing({ x: 84, y: 78, length: 132, fan: [2, 74], feathers: 8 }) +
    repeat(7, index => smith.feather(250 + index * 22, 194, 34 + index * 3, -32 - index * 3)) +
    smith.scroll(240, 24, 112, 26) +
    smith.scroll(232, 196, 92, -22);
  // Eleven pearls along each edge, from x 96 in steps of 27 to x 366, so the mirrored half leaves
  // the middle free for the single jewel at 400.
  const studs =
    repeat(11, index => smith.pearl(96 + index * 27, 27, 2.6) + smith.pearl(96 + index * 27, 193, 2.6)) +
    smith.jewel(60, 27, 11, 13) +
    smith.jewel(60, 193, 11, 13);
  // The view starts 60 left of and 75 above the plate's origin, and is drawn at one and a half
  // times: 920 by 340 becomes 1380 by 510. That is also the size of the baked canvas, which copies
  // it from the loaded picture.
  const box = 'viewBox="-60 -75 920 340" width="1380" height="510"';
  // An SVG loaded as an image cannot see the page's style sheet, so the palette has to travel in
  // its own style attribute for var(--a) and the others to resolve.
  return `<svg xmlns="http://www.w3.org/2000/svg" ${box} style="${palette}"><defs>${PAINTS}</defs>
      ${mirrored(400, behind)}
      <path d="${PLATE}" fill="url(#tc-enamel)"/><path d="${ENAMEL}" fill="url(#tc-damask)"/>
      <path d="M66 32H734L768 68C560 104 260 58 32 100V68Z" fill="#fff" opacity=".05"/>
      <path d="M76 42H724M76 178H724" style="stroke:var(--a)" opacity=".3"/>
      <path d="${PLATE + ENAMEL}" fill="url(#tc-metal)" fill-rule="evenodd" filter="url(#tc-rim)"/>
      ${mirrored(400, studs)}${smith.jewel(400, 201, 20, 17)}
    </svg>`;
}

/**
 * Uses the plate's outline again, so the line runs along the frame's edge. It sits in the page
 * itself, where style sheets can reach its classes.
 */
export const lineOfLight = (): string =>
  `<svg class="tc-khung-svg" viewBox="0 0 800 220" preserveAspectRatio="none">
    <path class="tc-duong-nang-luong" d="${PLATE}"/></svg>`;

/**
 * Unlike the frame, this is inline in the page and takes --a and --b from the elements around it.
 */
export function magicCircle(): string {
  // One dot at the top of the ring, repeated at 90, 180 and 270 degrees about the centre.
  const dots = repeat(
    4,
    index => `<circle cx="150" cy="14" r="5" transform="rotate(${index * 90} 150 150)"/>`,
  );
  return `<svg class="tc-vong-ma-phap" viewBox="0 0 300 300"><defs>${GEM}</defs>
    <g fill="none" stroke="url(#tc-gem)" stroke-width="1.4">
      <circle cx="150" cy="150" r="136" stroke-width="2.2" stroke-dasharray="12 8 3 8"/>
      <circle cx="150" cy="150" r="118"/><path d="${STAR}"/>
    </g><g fill="#fff">${dots}</g></svg>`;
}
