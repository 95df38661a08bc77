// Raised lettering as an SVG of real text: shadow, sides, a bevelled face, and light on it.
import { el } from '../../../shared/lib/dom.ts';
import { fitLettering, type Lettering, type LetteringOptions, type MeasureText } from './fit.ts';
import { shade } from './materials.ts';

type Attributes = Record<string, string | number>;

/** Gives the name of a definition; no two titles of a page share one. */
type IdOf = (name: string) => string;

/**
 * References such as url(#id) are looked up in the whole document, so each title takes a new
 * number for its prefix.
 */
let titles = 0;
/**
 * Made at the first measurement and then shared by all later ones.
 */
let ruler: CanvasRenderingContext2D | undefined;

/**
 * The weight of 900 must match the one in glyphs, or the fitted size would belong to other letters
 * than those drawn.
 */
export const measureText: MeasureText = (text, size, family) => {
  ruler ??= el('canvas').getContext('2d')!;
  ruler.font = `900 ${size}px ${family}`;
  const { width, actualBoundingBoxAscent, actualBoundingBoxDescent } = ruler.measureText(text);
  return { width, ascent: actualBoundingBoxAscent, descent: actualBoundingBoxDescent };
};

/**
 * Elements need the SVG namespace to be drawn; plain createElement would make unknown HTML
 * elements of the same names.
 */
function svg<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: Attributes,
  ...children: (Node | string)[]
) {
  const element = document.createElementNS('http://www.w3.org/2000/svg', tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value));
  element.append(...children);
  return element;
}

/**
 * Every layer is the same text with other paint, moved by dx and dy. The stroke is painted before
 * the fill, so an opaque fill covers its inner half and half the stroke width shows outside the
 * letter. The paint is spread last and can override the other attributes.
 */
function glyphs({ label, x, baseline, family, size }: Lettering, paint: Attributes = {}, dx = 0, dy = 0) {
  const type = { 'font-family': family, 'font-size': size, 'font-weight': 900, 'text-anchor': 'middle' };
  const strokes = { 'stroke-linejoin': 'round', 'paint-order': 'stroke fill' };
  return svg('text', { x: x + dx, y: baseline + dy, ...type, ...strokes, ...paint }, label);
}

/**
 * Without offsets the stops are spread evenly, four of them at 0, 1/3, 2/3 and 1. This needs at
 * least two stops, since one would divide by zero; given offsets must supply one for each stop.
 */
function gradient(id: string, stops: Attributes[], offsets = stops.map((_, at) => at / (stops.length - 1))) {
  const children = stops.map((stop, at) => svg('stop', { offset: offsets[at]!, ...stop }));
  return svg('linearGradient', { id, x1: 0, y1: 0, x2: 0, y2: 1 }, ...children);
}

/**
 * Margins are percentages of the text's box: a marginX of 25 starts at -25% and is 150% wide. The
 * height is given whole, so the shadow, with 35 above and 190 in all, keeps 55% below. Blur
 * outside this region is cut off.
 */
function filter(id: string, marginX: number, marginY: number, height: number, ...steps: Node[]) {
  const region = {
    x: `${-marginX}%`,
    y: `${-marginY}%`,
    width: `${100 + 2 * marginX}%`,
    height: `${height}%`,
  };
  return svg('filter', { id, ...region, 'color-interpolation-filters': 'sRGB' }, ...steps);
}

/**
 * Blurs the letters' alpha into a height map, lights it twice and joins the results. The order
 * matters: a step without an `in` takes the result of the step before it.
 */
function bevel({ material, size, gloss }: Lettering): Node[] {
  const isSoft = material.texture === 'soft';
  // Soft materials get rounder edges: at size 54 the blur is about 1.4, against 0.81 for the
  // others.
  const blur = Math.max(0.35, size * (isSoft ? 0.026 : 0.015));
  const diffuse = { surfaceScale: 0.07 * size, diffuseConstant: 1.1, 'lighting-color': '#ffffff' };
  const specular = {
    surfaceScale: 0.1 * size,
    specularConstant: 0.5 * gloss,
    specularExponent: isSoft ? 18 : 26,
  };
  // SVG's y axis points down, so an azimuth near 225 degrees lights the letters from the upper
  // left.
  const sun = (azimuth: number, elevation: number) => svg('feDistantLight', { azimuth, elevation });
  // The diffuse light multiplies the face colour, which darkens the slopes turned away. The
  // specular light is cut to the letters, then added at 0.8 on top of that shaded face.
  return [
    svg('feGaussianBlur', { in: 'SourceAlpha', stdDeviation: blur, result: 'height' }),
    svg('feDiffuseLighting', { in: 'height', ...diffuse }, sun(225, 55)),
    svg('feComposite', { in2: 'SourceAlpha', operator: 'in' }),
    svg('feBlend', { in2: 'SourceGraphic', mode: 'multiply', result: 'shaded' }),
    svg('feSpecularLighting', { in: 'height', ...specular, 'lighting-color': material.light }, sun(230, 48)),
    svg('feComposite', { in2: 'SourceAlpha', operator: 'in' }),
    svg('feComposite', { in2: 'shaded', operator: 'arithmetic', k1: 0, k2: 0.8, k3: 1, k4: 0 }),
  ];
}

function definitions(lettering: Lettering, id: IdOf) {
  const { material, gloss, size } = lettering;
  const stops = (colours: string[]) => colours.map(colour => ({ 'stop-color': colour }));
  // White bands whose opacity follows the gloss: the brightest has 0.65 × 0.8 = 0.52 at the
  // default, and a gloss of 0 leaves the sheen invisible.
  const sheen = [0.1, 0.65, 0.14, 0, 0, 0.22].map(share => ({
    'stop-color': '#ffffff',
    'stop-opacity': share * gloss,
  }));
  // The names given here are the ones that body, surface and texture ask for through their url
  // function, so both sides must change together. The clip path holds the letters unmoved,
  // matching the face.
  return svg(
    'defs',
    {},
    gradient(id('face'), stops(material.face), material.faceOffsets),
    gradient(id('rim'), stops(material.rim)),
    gradient(id('side'), stops(material.side)),
    gradient(id('gloss'), sheen, [0, 0.16, 0.37, 0.51, 0.87, 1]),
    filter(id('shadow'), 25, 35, 190, svg('feGaussianBlur', { stdDeviation: Math.max(0.4, 0.017 * size) })),
    filter(id('bevel'), 15, 25, 150, ...bevel(lettering)),
    svg('clipPath', { id: id('clip') }, glyphs(lettering)),
    svg(
      'pattern',
      { id: id('ice'), width: 14, height: 14, patternUnits: 'userSpaceOnUse' },
      svg('circle', { cx: 3, cy: 3, r: 0.5, fill: '#ffffff', opacity: 0.65 * gloss }),
      svg('polygon', { points: '9,7 12,10 7,12', fill: '#4a8dd0', opacity: 0.16 }),
    ),
  );
}

/**
 * Draws across the plaque without regard to the letters; the clipped group in surface trims it to
 * their shape.
 */
function texture(
  { material, width, height, size, baseline, ascent, descent, gloss }: Lettering,
  url: IdOf,
): Node[] {
  if (material.texture === 'soft') return [];
  if (material.texture === 'crystal') return [svg('rect', { width, height, fill: url('ice') })];
  const hairline = { stroke: '#fffce1', 'stroke-width': Math.max(0.2, 0.004 * size), opacity: 0.16 * gloss };
  // Six slanted lines start at 13% to 88% of the width, each running right by 0.44 of the size
  // while it falls from the top of the letters to their bottom.
  return Array.from({ length: 6 }, (_, index) => {
    const d = `M${width * (0.13 + 0.15 * index)} ${baseline - ascent}l${0.44 * size} ${ascent + descent}`;
    return svg('path', { d, ...hairline });
  });
}

function surface(lettering: Lettering, url: IdOf) {
  const { material, size, rimWidth } = lettering;
  const line = (stroke: string, width: number, opacity: number) => ({
    fill: 'none',
    stroke,
    'stroke-width': width,
    opacity,
  });
  const dark = line(shade(material.side.at(-1)!, -0.12), Math.max(0.5, 1.1 * rimWidth), 0.66);
  // The dark outline is moved down and right, so it shows widest inside the upper left edges; the
  // light one is moved the other way. What falls outside the letters is clipped.
  return svg(
    'g',
    { 'clip-path': url('clip') },
    glyphs(lettering, dark, 0.013 * size, 0.018 * size),
    glyphs(
      lettering,
      line(material.light, Math.max(0.35, 0.48 * rimWidth), 0.64),
      -0.012 * size,
      -0.017 * size,
    ),
    glyphs(lettering, { fill: url('gloss') }),
    ...texture(lettering, url),
  );
}

/**
 * Later elements cover earlier ones, so the layers go from back to front: shadow, sides, face,
 * then the light on the face.
 */
function body(lettering: Lettering, url: IdOf) {
  const { material, depth, drift, rimWidth } = lettering;
  const solid = (fill: string, stroke = fill, rims = 2) => ({
    fill,
    stroke,
    'stroke-width': rims * rimWidth,
  });
  const shadow = { ...solid(material.shadow, material.shadow, 1.8), opacity: 0.46, filter: url('shadow') };
  // Steps of at most half a unit make the copies look like one solid side: a depth of 5.8 gives 12
  // slices, thus 13 copies. The minimum of 1 prevents a division by zero when the depth is 0.
  const slices = Math.max(1, Math.ceil(2 * depth));
  // Shares run from 1 down to 0, so the farthest copy is painted first and nearer ones cover it.
  const sides = Array.from({ length: slices + 1 }, (_, index) => 1 - index / slices);
  return svg(
    'g',
    { 'aria-hidden': 'true' },
    glyphs(lettering, shadow, drift + 0.5, depth + 1.2),
    ...sides.map(share => glyphs(lettering, solid(url('side')), drift * share, depth * share)),
    glyphs(lettering, { ...solid(url('face'), url('rim')), filter: url('bevel') }),
    surface(lettering, url),
  );
}

export function createLettering(options: LetteringOptions = {}): SVGSVGElement {
  const lettering = fitLettering(options, measureText);
  const { label, skin, width, height } = lettering;
  const prefix = `vzl3d-text-${++titles}-`;
  // An empty label still returns an SVG with its viewBox, but without definitions or layers.
  const parts = label
    ? [definitions(lettering, name => prefix + name), body(lettering, name => `url(#${prefix}${name})`)]
    : [];
  // The viewBox is in jar units while the size is relative, so the lettering scales with the
  // element that holds it.
  const size = { viewBox: `0 0 ${width} ${height}`, width: '100%', height: '100%' };
  return svg('svg', { ...size, role: 'img', 'aria-label': label, 'data-material': skin }, ...parts);
}

/**
 * The default box of 242 by 56 is exported as 968 by 224 pixels.
 */
const EXPORT_SCALE = 4;

/** The text of an SVG file, which unlike a title on a plaque needs a size of its own. */
export function serializeLettering(options?: LetteringOptions): string {
  const picture = createLettering(options);
  for (const side of ['width', 'height'] as const)
    picture.setAttribute(side, String(Math.round(picture.viewBox.baseVal[side] * EXPORT_SCALE)));
  return new XMLSerializer().serializeToString(picture);
}

/**
 * The options last drawn into each element, as JSON; weak keys let removed elements be collected.
 */
const rendered = new WeakMap<Element, string>();

/** Builds anew only for other options, or after the text was edited in place. */
export function renderLettering(element: Element, options: LetteringOptions = {}): SVGSVGElement {
  // Keys in another order count as a change, while an undefined option equals a missing one.
  const wish = JSON.stringify(options);
  const shown = element.firstElementChild;
  // Equal options are not enough: editing may have replaced the SVG with plain text, which the
  // check of the first child notices.
  if (rendered.get(element) === wish && shown instanceof SVGSVGElement) return shown;
  const picture = createLettering(options);
  rendered.set(element, wish);
  element.replaceChildren(picture);
  return picture;
}
