// The drawing of a title plate. It holds the ornaments of all tiers; the style sheet shows those of one.
import { el } from '../../shared/lib/dom.ts';
import { emboss, Goldsmith, gradient, mirrored, repeat } from '../jewellery/jewellery.ts';

const BODY = 'M40 29H280L299 49V66L280 87H40L21 66V49Z';
/**
 * Lies wholly inside BODY. Joined to it in one path under the evenodd rule it becomes the hole,
 * which leaves just the metal rim.
 */
const ENAMEL = 'M44 35H276L290 51V64L276 80H44L30 64V51Z';
const FLAME =
  'M62 34C38 32 26 20 34 2C37 11 42 13 44 14C42 6 46 -1 53 -6C51 6 60 11 61 19C64 16 66 13 65 9C74 19 72 29 62 34Z';
const CROWN = 'M136 22L131 7 142 15 146 4 154 14 160 1 166 14 174 4 178 15 189 7 184 22Z';
/**
 * The five points of CROWN, where the pearls sit; a change to that path has to be repeated here.
 */
const CROWN_TIPS = [
  [131, 7],
  [146, 4],
  [160, 1],
  [174, 4],
  [189, 7],
] as const;
/**
 * sparkle sets them 4.8% apart from 4% on, so the last of 20 stands at 95.2% and one more would
 * sit on the right edge.
 */
const SPARKLES = 20;

/** Whatever moves is a drawing of its own, so that the rest is not painted again in every frame. */
const layer = (name: string, parts: string): string =>
  `<svg class="${name}" viewBox="0 0 320 100" preserveAspectRatio="none">${parts}</svg>`;

/**
 * Defines the ids that Goldsmith refers to, and the enamel for body. They are written once, in
 * body's layer; the wings, flame and crown in the other drawings find them by id.
 */
const paints = (prefix: string): string =>
  gradient(
    `${prefix}-metal`,
    [0, 1],
    [
      [0, '#fff9df'],
      [18, 'var(--a)'],
      [44, '#fff3ca'],
      [58, 'var(--b)'],
      [100, 'var(--a)'],
    ],
  ) +
  gradient(
    `${prefix}-enamel`,
    [0, 1],
    [
      [0, 'var(--nen)'],
      [50, '#100e24'],
      [100, 'var(--nen)'],
    ],
  ) +
  gradient(
    `${prefix}-gem`,
    [1, 0],
    [
      [0, '#fff'],
      [36, 'var(--a)'],
      [100, 'var(--b)'],
    ],
  ) +
  emboss(`${prefix}-emboss`, 1.2);

function body(smith: Goldsmith, prefix: string): string {
  const scrolls = smith.scroll(104, 31, 62, 17) + smith.scroll(96, 85, 52, -11);
  const imperial =
    smith.wire('M22 44C24 6 78 0 128 22', 2.6) +
    smith.wire('M24 72C44 108 100 106 146 91', 2.6) +
    smith.wire('M17 42L6 57.5 17 73', 3.4) +
    smith.wire('M97 26L105 17 113 26', 2.8);
  const jewels =
    mirrored(160, smith.jewel(27, 57, 9, 13)) + smith.jewel(160, 29.5, 9, 8.5) + smith.jewel(160, 87, 9, 8);
  // glow and shadow are drawn as fading outlines: a blur would be worked out anew in every frame
  const glow = repeat(5, ring => `<path d="${BODY}" stroke-width="${4 + 4 * ring}"/>`);
  // Painted from back to front. The five glow outlines, 4 to 20 wide, overlap at the edge, where
  // their opacity adds up to about .44, and thin out to .11 at 10 units from it.
  return `<defs>${paints(prefix)}</defs>
    <g fill="none" style="stroke:var(--bong)" stroke-opacity=".11" stroke-linejoin="round">${glow}</g>
    <path d="${BODY}" transform="translate(0 3)" fill="#0007" stroke="#0003" stroke-width="3"/>
    <g class="td-de-vuong">${mirrored(160, imperial)}</g>
    <g class="td-cuon">${mirrored(160, scrolls)}</g>
    <path d="${BODY}" fill="url(#${prefix}-enamel)" stroke="#fff3d5"/>
    <path d="M44 35H276L290 51C220 60 100 46 30 56V51Z" fill="#fff" opacity=".08"/>
    <path d="${ENAMEL}" fill="none" style="stroke:var(--b)" stroke-width="2"/>
    <path d="M45 39H275M45 76H275" stroke="#fff6d6" stroke-width=".7" opacity=".65"/>
    ${smith.cast(BODY + ENAMEL)}
    <g class="td-ngoc">${jewels}</g>`;
}

function drawing(prefix: string): string {
  const smith = new Goldsmith(prefix);
  // wing divides by feathers - 1, so there must be at least two. Six feathers from -38 to 58
  // degrees stand 19.2 degrees apart.
  const wing = smith.wing({ x: 44, y: 62, length: 50, fan: [-38, 58], feathers: 6 });
  const crown =
    smith.cast(CROWN) +
    smith.cast('M134 20H186L184 26H136Z') +
    CROWN_TIPS.map(([x, y]) => smith.pearl(x, y, 2)).join('') +
    smith.jewel(160, 16, 4.5, 6);
  // The right wing is flipped inside a drawing of its own instead of with mirrored, which would
  // put both wings in one layer.
  return (
    layer('td-canh trai', wing) +
    layer('td-canh phai', `<g transform="matrix(-1 0 0 1 320 0)">${wing}</g>`) +
    layer('td-lua', mirrored(160, smith.castInStone(FLAME))) +
    layer('td-than', body(smith, prefix)) +
    layer(
      'td-nang-luong',
      repeat(2, () => `<path d="${BODY}"/>`),
    ) +
    layer('td-vuong-mien', crown)
  );
}

/**
 * Odd ones go low and even ones high. Index 5 gets left 28%, top 83%, --len 3 and a delay of .85
 * s.
 */
const sparkle = (index: number): string =>
  `<i style="left:${4 + 4.8 * index}%;top:${index % 2 ? 83 : 27}%;--len:${(index % 3) + 1};animation-delay:${0.17 * index}s"></i>`;

/** `prefix` keeps the plate's gradients apart from those of the other plates. */
export function khuonBang(prefix: string, ...content: Node[]): HTMLElement {
  const plate = el('div', { className: 'vp-td' });
  plate.innerHTML = `<i class="td-tia"></i><i class="td-hao-quang"></i><i class="td-quy-dao"></i>
    <div class="td-hinh">${drawing(prefix)}</div>
    <i class="td-quet"></i><div class="td-sao">${repeat(SPARKLES, sparkle)}</div>`;
  // The nodes go in after innerHTML, which would throw away anything already there. They are
  // inserted themselves, not as markup, so BadgeRow can go on changing its heart and level.
  plate.querySelector('.td-hinh')?.after(el('div', { className: 'td-chu' }, ...content));
  return plate;
}
