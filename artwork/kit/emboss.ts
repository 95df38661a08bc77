// Turns a flat mask into a lit body. Heights are floats: SVG's own lighting works from 8 bits and is grainy.
import { distancesInside, type Field, smoothed } from './fields.ts';
import { lightOn } from './light.ts';
import { GOLD, type Material } from './materials.ts';

export interface Relief {
  /** Gold unless said. */
  material?: Material;
  /** The width of the rounded edge. Without it the whole part is rounded. */
  bevel?: number;
  /** `ridge` gives feathers and leaves a spine, `chisel` gives stars and blades flat faces. */
  profile?: 'round' | 'ridge' | 'chisel';
  /** Below 1 flatter; below 0 hollow. */
  depth?: number;
  /** Added brightness, mostly between -0.15 and 0.15. */
  lift?: number;
  /** How much a flat face bends, so that it gets a gradient. */
  bend?: number;
}

const dome = (share: number): number => Math.sqrt(1 - (1 - share) * (1 - share));

const PROFILES = {
  round: (share: number) => 0.8 * dome(share),
  ridge: (share: number) => 0.3 * (share + dome(share)),
  chisel: (share: number) => 0.6 * share,
};

function heightsOf(mask: ImageData, { bevel = Infinity, profile = 'round' }: Relief, scale: number): Field {
  const distances = distancesInside(mask);
  const deepest = distances.values.reduce((most, distance) => Math.max(most, distance), 0.5);
  const edge = Math.min(deepest, bevel * scale);
  const shares = distances.values.map(distance => Math.min(1, distance / edge));
  const heightAt = PROFILES[profile];
  const sharp = { ...distances, values: shares.map(share => edge * heightAt(share)) };
  const heights = smoothed(sharp, edge > 14 ? 2 : 1, edge > 5 ? 3 : 2);
  if (profile !== 'round' || edge < 14) return heights;
  // Distances meet in creases along the middle of a shape; a round body loses them away from its edge.
  const soft = smoothed(heights, Math.round(edge / 6)).values;
  shares.forEach((share, index) => {
    const near = Math.min(1, share * 2.5);
    heights.values[index]! += (soft[index]! - heights.values[index]!) * near * near * (3 - 2 * near);
  });
  return smoothed(heights, 2, 2);
}

/** Colours the mask in place. `scale` is pixels for each unit of the drawing. */
export function emboss(mask: ImageData, relief: Relief, scale: number): void {
  const { material = GOLD, depth = 1, lift = 0, bend = 0.22 } = relief;
  const { values, width, height } = heightsOf(mask, relief, scale);
  const light = lightOn(material.finish);
  const { data } = mask;
  const { ramp } = material;
  for (let y = 1; y < height - 1; y++) {
    for (let x = 1, index = y * width + 1; x < width - 1; x++, index++) {
      if (data[index * 4 + 3] === 0) continue;
      const slopeX = ((values[index - 1]! - values[index + 1]!) * depth + (x / width - 0.5) * bend) / 2;
      const slopeY = ((values[index - width]! - values[index + width]!) * depth) / 2;
      const brightness = light(slopeX, slopeY + (y / height - 0.6) * bend * 2) + lift;
      const step = Math.max(0, Math.min(255, Math.round(brightness * 255))) * 3;
      data[index * 4] = ramp[step]!;
      data[index * 4 + 1] = ramp[step + 1]!;
      data[index * 4 + 2] = ramp[step + 2]!;
    }
  }
}
