// Goldsmith's parts as SVG markup, for the title plates and the banner. They take their colours from the style
// variables --a (light), --b (main) and --c (deep) of the place where they stand.

type Stop = [percent: number, colour: string];

export function gradient(id: string, [x2, y2]: [number, number], stops: Stop[]): string {
  const list = stops.map(([percent, colour]) => `<stop offset="${percent}%" style="stop-color:${colour}"/>`);
  return `<linearGradient id="${id}" x2="${x2}" y2="${y2}">${list.join('')}</linearGradient>`;
}

/**
 * Rounds a part's edges as cast metal, lit from the top left, and lifts it off what lies under it. `margin` is the
 * room for the shadow in per cent of the part; a large part is much cheaper with a small one.
 */
export function emboss(id: string, bevel: number, margin = 30): string {
  const region = `x="-${margin}%" y="-${margin}%" width="${100 + 2 * margin}%" height="${100 + 3 * margin}%"`;
  const light = (elevation: number) => `<feDistantLight azimuth="240" elevation="${elevation}"/>`;
  const relief = `in="height" surfaceScale="${bevel * 2.2}"`;
  return `<filter id="${id}" ${region} color-interpolation-filters="sRGB">
    <feGaussianBlur in="SourceAlpha" stdDeviation="${bevel}" result="height"/>
    <feDiffuseLighting ${relief} diffuseConstant="1.14">${light(58)}</feDiffuseLighting>
    <feComposite in2="SourceGraphic" operator="arithmetic" k1=".62" k3=".38" result="shaded"/>
    <feSpecularLighting ${relief} specularConstant=".9" specularExponent="34">${light(40)}</feSpecularLighting>
    <feComposite in2="shaded" operator="arithmetic" k2="1" k3="1"/>
    <feComposite in2="SourceAlpha" operator="in"/>
    <feDropShadow dx="0" dy="${bevel * 0.7}" stdDeviation="${bevel * 0.6}" flood-color="#1a0600" flood-opacity=".6"/>
  </filter>`;
}

export const repeat = (count: number, part: (index: number) => string): string =>
  Array.from({ length: count }, (_, index) => part(index)).join('');

export interface Wing {
  /** The root, on the wing's right; the feathers fan out to the left. */
  x: number;
  y: number;
  length: number;
  /** The directions of the lowest and the highest feather, in degrees above the horizontal. */
  fan: [number, number];
  feathers: number;
}

/** Makes parts in the paints "<prefix>-metal" and "<prefix>-gem" with the filter "<prefix>-emboss". */
export class Goldsmith {
  private readonly metal: string;
  private readonly stone: string;
  private readonly embossed: string;

  constructor(prefix: string) {
    this.metal = `url(#${prefix}-metal)`;
    this.stone = `url(#${prefix}-gem)`;
    this.embossed = `filter="url(#${prefix}-emboss)"`;
  }

  cast(path: string, paint = this.metal): string {
    return `<path d="${path}" fill="${paint}" fill-rule="evenodd" ${this.embossed}/>`;
  }

  castInStone(path: string): string {
    return this.cast(path, this.stone);
  }

  wire(path: string, width: number): string {
    const stroke = `stroke="${this.metal}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"`;
    return `<path d="${path}" fill="none" ${stroke} ${this.embossed}/>`;
  }

  pearl(x: number, y: number, radius: number): string {
    const disc = (shift: number, scale: number, colour: string) =>
      `<circle cx="${x + shift * radius}" cy="${y + shift * radius}" r="${scale * radius}" fill="${colour}"/>`;
    return (
      disc(0.25, 1.1, '#1a060066') +
      disc(0, 1, '#d9c8b8') +
      disc(-0.15, 0.72, '#fff6ea') +
      disc(-0.35, 0.3, '#fff')
    );
  }

  /** A cut diamond shape in its setting, by its centre and half its width and height. */
  jewel(x: number, y: number, wide: number, high: number): string {
    const diamond = (scale: number) =>
      `M0 ${-high * scale}L${wide * scale} 0 0 ${high * scale} ${-wide * scale} 0Z`;
    const facet = (across: number, down: number, paint: string) =>
      `<path d="M0 0H${across * wide * 0.72}L0 ${down * high * 0.72}Z" fill="${paint}"/>`;
    return `<g transform="translate(${x} ${y})">${this.cast(diamond(1.12))}
      <path d="${diamond(0.72)}" style="fill:var(--b)" stroke="#fff3ca" stroke-width=".6"/>
      ${facet(-1, -1, '#ffffff88')}${facet(-1, 1, '#00000022')}${facet(1, 1, '#00000066')}
      <path d="${diamond(0.36)}" fill="${this.stone}"/></g>`;
  }

  /** A feather or leaf that points left from its root, turned up by `degrees`. */
  feather(x: number, y: number, length: number, degrees: number, inlaid = false): string {
    const outline = 'M0 0C-25 -12 -70 -6 -100 -19C-88 8 -40 17 0 0Z';
    const inlay = '<path d="M-42 0C-60 -1 -78 -5 -91 -11C-80 2 -62 6 -42 0Z" style="fill:var(--c)"/>';
    const quill = '<path d="M-4 0C-35 3 -70 1 -92 -13" fill="none" stroke="#fffbe699" stroke-width="1.4"/>';
    return `<g ${this.embossed}><g transform="translate(${x} ${y}) rotate(${degrees}) scale(${length / 100})">
      <path d="${outline}" fill="${this.metal}" style="stroke:var(--c)"/>${inlaid ? inlay : quill}</g></g>`;
  }

  /** Three rows of feathers, the longest behind. */
  wing({ x, y, length, fan: [lowest, highest], feathers }: Wing): string {
    const row = (scale: number) =>
      repeat(feathers, index => {
        const up = index / (feathers - 1);
        return this.feather(
          x,
          y,
          length * scale * (0.62 + 0.38 * up),
          lowest + (highest - lowest) * up,
          scale === 1,
        );
      });
    return row(1) + row(0.74) + row(0.5);
  }

  /** A tendril that runs left from its root and rolls up; a negative `up` hangs it down. */
  scroll(x: number, y: number, length: number, up: number): string {
    const at = (left: number, high: number) => `${x - left * length} ${y - high * up}`;
    const stem = `M${at(0, 0)}C${at(0.35, 0.55)} ${at(0.6, -0.1)} ${at(0.88, 0.12)}`;
    const curl = `C${at(1.1, 0.35)} ${at(1.02, 1)} ${at(0.82, 1)}C${at(0.66, 1)} ${at(0.64, 0.5)} ${at(0.82, 0.52)}`;
    const width = Math.abs(up) * 0.2;
    return this.wire(stem + curl, width) + this.pearl(x - 0.82 * length, y - 0.56 * up, width * 0.85);
  }
}

/** A part and its twin on the other side of a vertical axis. */
export const mirrored = (axis: number, part: string): string =>
  `${part}<g transform="matrix(-1 0 0 1 ${2 * axis} 0)">${part}</g>`;
