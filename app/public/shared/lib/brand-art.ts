// The parts of the animated logo. Their motion and their places stand in brand-loading.css.
import { el } from './dom.ts';

const LILAC = ['#e9dcff', '#cdb6ff', '#b69cf7', '#f1e4ff'];
const SPARKS = ['#ff4b6c', '#ffd166', '#45d69a', '#7cb8ff', '#c59bff', '#ff9ec4'];
const GLYPHS = ['✦', '♥', '♪', '✧', '★', '♫'];
const GLYPH_COLOURS = ['#ff6f91', '#ffd166', '#7cd8ff'];
/**
 * Spread over a full turn, 18 puffs stand 20 degrees apart.
 */
const PUFFS = 18;

/** Gradients are found by id, so each rocket of a page has its own. */
let rockets = 0;

/**
 * Hides each part from screen readers, since the logo is decoration. Children must be nodes; a
 * bare string does not fit the type.
 */
const part = (name: string, ...children: Node[]): HTMLElement =>
  el('span', { className: name, attrs: { 'aria-hidden': 'true' } }, ...children);

/** A point on an ellipse around a centre, in per cent of the loader. */
function around(
  turn: number,
  centre: [number, number],
  radius: [number, number],
): { left: string; top: string } {
  // `turn` is a fraction of the full circle: 0 lies to the right, and because `top` grows
  // downwards, larger values run clockwise. With centre [50, 62] and radius [35, 22], a turn of
  // 0.25 gives left 50.00% and top 84.00%.
  const angle = turn * 2 * Math.PI;
  return {
    left: `${(centre[0] + Math.cos(angle) * radius[0]).toFixed(2)}%`,
    top: `${(centre[1] + Math.sin(angle) * radius[1]).toFixed(2)}%`,
  };
}

function smoke(): HTMLElement {
  const puffs = Array.from({ length: PUFFS }, (_, index) => {
    // Runs through 23, 26, 29 and 32% and starts again. LILAC also has four entries, so puffs of
    // one size share one colour.
    const size = `${23 + 3 * (index % 4)}%`;
    const place = around(index / PUFFS, [50, 62], [35, 22]);
    return el('i', { css: { ...place, width: size, height: size, color: LILAC[index % LILAC.length]! } });
  });
  return part('vzl-motion-smoke', ...puffs);
}

function rocket(): HTMLElement {
  // Counted up before use, so the first is `vzl-rocket-1`. With a repeated id, `url(#…)` would
  // find the first match in the document, which may belong to another rocket.
  const id = `vzl-rocket-${++rockets}`;
  const box = part('vzl-motion-rocket');
  // Parsed as markup because `el` makes HTML elements, not SVG ones. Only the generated id is
  // filled in, so no outside text gets in. Later shapes paint over earlier ones: the hull covers
  // the inner edges of the side fins, and the nose and window lie on the hull.
  box.innerHTML = `<svg viewBox="0 0 100 240" focusable="false">
<defs>
<linearGradient id="${id}-hull"><stop stop-color="#fff"/><stop offset=".55" stop-color="#dfe4ff"/><stop offset="1" stop-color="#8d94cf"/></linearGradient>
<linearGradient id="${id}-fin" x2="0" y2="1"><stop stop-color="#ff7d96"/><stop offset="1" stop-color="#b91c41"/></linearGradient>
<linearGradient id="${id}-fire" x2="0" y2="1"><stop stop-color="#fff6c9"/><stop offset=".4" stop-color="#ffc13d"/><stop offset="1" stop-color="#ff4b6c" stop-opacity="0"/></linearGradient>
</defs>
<path fill="url(#${id}-fire)" d="M34 158h32c8 26-2 56-16 80-14-24-24-54-16-80z"/>
<path fill="url(#${id}-fin)" d="M26 96 4 136v34l26-18zM74 96l22 40v34l-26-18z"/>
<path fill="url(#${id}-hull)" d="M50 2c24 24 32 66 27 110l-9 46H32l-9-46C18 68 26 26 50 2z"/>
<path fill="url(#${id}-fin)" d="M50 2c10 10 17 23 21 38H29C33 25 40 12 50 2z"/>
<circle cx="50" cy="76" r="14" fill="#2a2f6b" stroke="#fff" stroke-width="5"/>
<path fill="none" stroke="#9fdcff" stroke-width="4" stroke-linecap="round" d="M42 74a9 9 0 0 1 8-7"/>
</svg>`;
  return box;
}

function burst(): HTMLElement {
  // Six sparks at 60 degrees close the circle, the last at 300. Another number of colours needs
  // another step.
  const sparks = SPARKS.map((color, index) =>
    el('i', { css: { color, transform: `rotate(${index * 60}deg)` } }),
  );
  return part('vzl-motion-burst', ...sparks);
}

function satellites(): HTMLElement {
  const chips = GLYPHS.map((glyph, index) => {
    // Six glyphs share three colours, so glyphs opposite each other, such as 0 and 3, match.
    const color = GLYPH_COLOURS[index % GLYPH_COLOURS.length]!;
    return el('i', { css: { ...around(index / GLYPHS.length, [50, 50], [33, 33]), color } }, glyph);
  });
  return part('vzl-motion-satellites', ...chips);
}

function assembly(): HTMLElement {
  const layer = (name: string, ...children: Node[]) => part(`vzl-logo-layer vzl-logo-${name}`, ...children);
  const portrait = el('img', { src: '/shared/logo-layers-v3/person.png', alt: '', draggable: false });
  return part(
    'vzl-motion-assembly',
    layer('base'),
    layer('note'),
    layer('name'),
    layer('live'),
    layer('person', portrait),
    part('vzl-logo-badge', el('i'), document.createTextNode('LIVE')),
    part('vzl-logo-star-top'),
    part('vzl-logo-star-bottom'),
    part('vzl-logo-front-orbit'),
  );
}

/** The whole animated logo, ready to be put into a loader in one step. */
export function brandArt(): DocumentFragment {
  // Inserting a fragment moves its children out and leaves it empty, so each loader needs a call
  // of its own.
  const art = document.createDocumentFragment();
  art.append(
    smoke(),
    part('vzl-motion-ground'),
    part('vzl-motion-trail'),
    rocket(),
    burst(),
    part('vzl-motion-nebula'),
    part('vzl-motion-planet'),
    part('vzl-motion-orbits'),
    satellites(),
    assembly(),
  );
  return art;
}
