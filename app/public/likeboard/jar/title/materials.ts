// What the raised lettering of each skin is made of.
import type { PaintedSkin } from '../../../../common/jar/artwork.ts';

/**
 * The keys are also the accepted values of the font option; 'auto' or an unknown name falls back
 * to the material's own font.
 */
export const FONTS = {
  rounded: '"Arial Rounded MT Bold", "Segoe UI Black", Arial, sans-serif',
  serif: '"Times New Roman", Georgia, serif',
  modern: '"Segoe UI", Arial, sans-serif',
};

/** Colours run from top to bottom. */
export interface Material {
  font: keyof typeof FONTS;
  /** How far the sides reach down and to the right, at a size of 54. */
  depth: number;
  drift: number;
  rim: string[];
  face: string[];
  /**
   * One offset for each face colour, in rising order. Rim and side have none and are spread
   * evenly.
   */
  faceOffsets: number[];
  side: string[];
  shadow: string;
  /**
   * Colours the specular highlight and the thin light line inside the letters.
   */
  light: string;
  /**
   * Also decides the bevel: 'soft' gets a wider blur and a broader highlight.
   */
  texture: 'soft' | 'metal' | 'crystal';
}

/**
 * Offsets close together, such as 0.42, 0.49 and 0.56 in luxury, make the hard light band of
 * polished metal.
 */
const MATERIALS: Record<PaintedSkin, Material> = {
  halloween: {
    font: 'serif',
    depth: 4.6,
    drift: 1.3,
    rim: ['#fff5c9', '#ffb55f', '#77388c', '#ffd899'],
    face: ['#fff5d4', '#ffdca0', '#ffa842', '#fff4c5', '#d7661b', '#ffc875'],
    faceOffsets: [0, 0.23, 0.48, 0.54, 0.8, 1],
    side: ['#cc7b35', '#84354a', '#351849'],
    shadow: '#17081f',
    light: '#fff4d2',
    texture: 'metal',
  },
  cute: {
    font: 'rounded',
    depth: 5.8,
    drift: 1.1,
    rim: ['#fff9ff', '#fbd9ff', '#c778dd', '#f7c6ff'],
    face: ['#ffffff', '#e1faff', '#b8eaff', '#75bfff', '#daeaff'],
    faceOffsets: [0, 0.22, 0.49, 0.68, 1],
    side: ['#cf91ea', '#9264c1', '#693b9c'],
    shadow: '#47246d',
    light: '#ffffff',
    texture: 'soft',
  },
  luxury: {
    font: 'serif',
    depth: 4.6,
    drift: 1.7,
    rim: ['#fff8d9', '#eaca71', '#835015', '#ffe6a0'],
    face: ['#fff9ce', '#fff0ad', '#c99737', '#fffbd8', '#f8d876', '#b6781d', '#f8dfa0'],
    faceOffsets: [0, 0.18, 0.42, 0.49, 0.56, 0.79, 1],
    side: ['#edbd57', '#a16a20', '#593a10'],
    shadow: '#0e190e',
    light: '#fffde4',
    texture: 'metal',
  },
  mystical: {
    font: 'modern',
    depth: 6.2,
    drift: 1.2,
    rim: ['#ffffff', '#b9eeff', '#2e83c2', '#d5f4ff'],
    face: ['#ffffff', '#ddfaff', '#a5d9ff', '#f9ffff', '#80b8ee', '#c4eeff'],
    faceOffsets: [0, 0.22, 0.45, 0.5, 0.73, 1],
    side: ['#8dcbf2', '#356fbb', '#1e3669'],
    shadow: '#03162f',
    light: '#ffffff',
    texture: 'crystal',
  },
  minimal: {
    font: 'rounded',
    depth: 3.3,
    drift: 0.9,
    rim: ['#fffbdc', '#e2ba64', '#956523', '#f9dfa1'],
    face: ['#ffffff', '#fffdf1', '#faebcd', '#e6cea3'],
    faceOffsets: [0, 0.3, 0.62, 1],
    side: ['#f2d58f', '#be9451', '#8e652e'],
    shadow: '#765729',
    light: '#ffffff',
    texture: 'soft',
  },
};

export const THEMES = Object.freeze(Object.keys(MATERIALS) as PaintedSkin[]);

/**
 * Anything that is not a key of the materials, including 'classic', 'custom' and undefined,
 * becomes 'cute'.
 */
export const paintedSkinOf = (skin: unknown): PaintedSkin => THEMES.find(theme => theme === skin) ?? 'cute';

/**
 * Accepts just a hash and six hex digits. The short '#fff' gives undefined, since shade cuts the
 * channels at fixed places.
 */
export const ownColour = (colour: string | undefined): string | undefined =>
  colour?.match(/^#[0-9a-f]{6}$/i)?.[0];

/** Towards white by a positive share, towards black by a negative one. */
export function shade(colour: string, share: number): string {
  const channels = [1, 3, 5].map(at => {
    const value = Number.parseInt(colour.slice(at, at + 2), 16);
    // Moves each channel by a share of its distance to the end: '#804020' becomes '#c0a090' at 0.5
    // and '#402010' at -0.5. Shares must stay within -1 and 1, or a channel leaves 0 to 255.
    return Math.round(value + (share > 0 ? 255 - value : value) * share);
  });
  return `#${channels.map(value => value.toString(16).padStart(2, '0')).join('')}`;
}

/** The skin's material, dyed when the streamer has chosen a colour. */
export function materialOf(skin: PaintedSkin, colour: string | undefined): Material {
  const own = ownColour(colour);
  // This is the shared table entry itself, so callers must not change it.
  if (!own) return MATERIALS[skin];
  const shades = (...shares: number[]) => shares.map(share => shade(own, share));
  // Font, depth, drift, shadow, light and texture stay those of the skin. The six face shares pair
  // with the six offsets; the share of 0 puts the chosen colour itself at 0.57.
  return {
    ...MATERIALS[skin],
    face: shades(0.94, 0.66, 0.32, 0, -0.19, 0.5),
    faceOffsets: [0, 0.24, 0.48, 0.57, 0.82, 1],
    side: shades(0.2, -0.3, -0.56),
    rim: shades(0.95, 0.48, -0.4, 0.7),
  };
}
