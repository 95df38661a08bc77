// A material is a ramp of colours from shade to highlight, and the way it takes the light.
import { clamp, mix } from './shapes.ts';

/** Metal has a dark band, which would stain skin and cloth (matte) or enamel and sweets (gloss). */
export type Finish = 'metal' | 'matte' | 'gloss';

export interface Material {
  finish: Finish;
  /** Red, green and blue for each of 256 steps of brightness. */
  ramp: Uint8ClampedArray;
}

const channels = (colour: string): number[] =>
  [1, 3, 5].map(start => Number.parseInt(colour.slice(start, start + 2), 16));

/** A colour between two others, all written `#rrggbb`. */
export function blend(from: string, to: string, share: number): string {
  const target = channels(to);
  const mixed = channels(from).map((value, index) => Math.round(mix(value, target[index]!, share)));
  return `#${mixed.map(value => value.toString(16).padStart(2, '0')).join('')}`;
}

/** `colours` are `#rrggbb` from dark to light, with spaces between them. */
export function material(colours: string, finish: Finish = 'metal'): Material {
  const stops = colours.split(' ');
  const ramp = new Uint8ClampedArray(256 * 3);
  for (let step = 0; step < 256; step++) {
    const place = (step / 255) * (stops.length - 1);
    const index = Math.min(stops.length - 2, Math.floor(place));
    ramp.set(channels(blend(stops[index]!, stops[index + 1]!, place - index)), step * 3);
  }
  return { finish, ramp };
}

/** The colour of a material at a brightness from 0 to 1. */
export function tone({ ramp }: Material, brightness: number, alpha = 1): string {
  const start = Math.round(clamp(brightness) * 255) * 3;
  return `rgba(${ramp.subarray(start, start + 3).join()},${alpha})`;
}

function shadesOf(colour: string, shade: string, highlight: number): string {
  const darker = [0.55, 0.34, 0.15].map(share => blend(colour, shade, share));
  return [...darker, colour, blend(colour, '#ffffff', 0.3), blend(colour, '#ffffff', highlight)].join(' ');
}

/** Skin, fur, cloth, petals: a face that looks at the viewer has `colour` itself. */
export const matte = (colour: string, shade = '#6e2332'): Material =>
  material(shadesOf(colour, shade, 0.55), 'matte');

/** Enamel, lacquer, sweets: matte with a wet highlight. */
export const gloss = (colour: string, shade = '#32082a'): Material =>
  material(shadesOf(colour, shade, 1), 'gloss');

export const GOLD = material('#2b0e00 #7a3a04 #c47f14 #f3bd3e #ffe9a0 #ffffff');
export const PALE_GOLD = material('#4a2808 #a8702a #e6bd6a #fbe6ae #fffaea #ffffff');
export const ROSE_GOLD = material('#3a1210 #8e4638 #d98c74 #f7c2a8 #ffeadc #ffffff');
export const SILVER = material('#10162a #46547a #93a3c4 #d3def0 #f5f9ff #ffffff');
export const BRONZE = material('#1f0a02 #5e2a0e #a85c28 #e0975a #ffd6a8 #ffffff');
export const COPPER = material('#1c0503 #5c1c0e #a8482a #e2825a #ffc8a0 #ffffff');
export const OBSIDIAN = material('#020206 #0c0c16 #1e1f30 #3c3f58 #8088aa #eef2ff');
export const RUBY = material('#180006 #4d0212 #8f0820 #d01a34 #ff6a6a #fff0ea');
export const WINE = material('#0e0003 #2a020a #4a0512 #700a1c #a8162c #ff9a90');
export const JADE = material('#00140e #03402a #0a7a4c #25b877 #9af2c4 #ffffff');
export const SAPPHIRE = material('#020620 #08206a #124cc0 #2f8af5 #9cd8ff #ffffff');
export const AMETHYST = material('#10022a #36086e #6a1cc0 #a352f2 #e0b0ff #ffffff');
export const AMBER = material('#2a0800 #7a2400 #d05a02 #ff9a1a #ffdc7a #ffffff');
export const ROSE_QUARTZ = material('#3c0420 #921452 #e03c8a #ff80b8 #ffcfe4 #ffffff');
export const AQUAMARINE = material('#02202e #08607e #18a8cc #62dcf2 #c8f8ff #ffffff');
export const DIAMOND = material('#2a3660 #6a84b8 #a8c6ea #dcefff #ffffff #ffffff');
export const FIRE = material('#3c0200 #a01400 #ee4a06 #ff9c14 #ffe45c #fffbe0');
export const PEARL = material('#6a5670 #a894ac #d8ccd8 #f4eeee #fffdfa #ffffff', 'gloss');
export const IVORY = material('#7a5c3c #b89c74 #e4d2b0 #faf0dc #fffcf2 #ffffff', 'gloss');
export const INK = material('#000000 #0a0202 #160404 #200606 #401010 #ffffff', 'gloss');
