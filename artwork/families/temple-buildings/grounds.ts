// What stands round the halls in more than one scene.
import { incenseUrn, pair, paving, stoneLamp } from '../../buildings/fittings.ts';
import { bamboo, FOLIAGE, tree } from '../../buildings/garden.ts';
import type { Roofing } from '../../buildings/halls.ts';
import type { Model, Spot } from '../../buildings/model.ts';
import { PAINTS } from '../../buildings/paints.ts';

/**
 * The satisfies clause checks each entry as a Roofing, while as const keeps the exact keys for
 * callers.
 */
export const ROOFINGS = {
  village: { tile: PAINTS.oldTile, trim: PAINTS.stucco },
  terracotta: { tile: PAINTS.terracotta, trim: PAINTS.gold },
  jade: { tile: PAINTS.jadeTile, trim: PAINTS.gold },
  imperial: { tile: PAINTS.goldTile, trim: PAINTS.gold },
} as const satisfies Record<string, Roofing>;

export function plant(
  model: Model,
  kind: keyof typeof FOLIAGE | 'bamboo',
  x: number,
  z: number,
  scale = 1,
): void {
  // The turn comes from x, so a plant keeps its pose in every run, yet two of a kind at different
  // x face different ways: x -2.5 gives -7.5.
  const grow = () => (kind === 'bamboo' ? bamboo(model, 4.4) : tree(model, FOLIAGE[kind]));
  model.at([x, 0, z], grow, { scale, turn: x * 3 });
}

/** A paved court with an incense urn between two stone lamps. */
export function court(model: Model, width: number, depth: number, centre: Spot): void {
  // Width counts from the centre to the side: with 1.5 the lamps stand at -1.25 and 1.25, just
  // inside the paving.
  model.at(centre, () => {
    paving(model, width, depth, [0, 0, 0], PAINTS.paving);
    incenseUrn(model);
    pair(side => stoneLamp(model, [side * (width - 0.25), 0, 0]));
  });
}
