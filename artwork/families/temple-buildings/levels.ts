// The seven levels of a season's temple, each a place of its own.
import { flag, pair, paving, stairs, stoneLamp, terrace } from '../../buildings/fittings.ts';
import { arecaPalm, boulder, karstPeak } from '../../buildings/garden.ts';
import {
  bellTower,
  gatePillar,
  hall,
  pillarShrine,
  podium,
  stupa,
  tripleGate,
} from '../../buildings/halls.ts';
import { caneFence, thatchedHut, waterJar } from '../../buildings/huts.ts';
import { island, lotusPond, steppingStones } from '../../buildings/island.ts';
import type { Model } from '../../buildings/model.ts';
import { PAINTS } from '../../buildings/paints.ts';
import { buddhaStatue } from '../../buildings/statue.ts';
import { court, plant, ROOFINGS } from './grounds.ts';

const { village, terracotta, jade, imperial } = ROOFINGS;

/**
 * Positions are [x, height, z] with the island's middle as origin. Paths, stairs and gates lie
 * towards larger z, the front, and tall things stand towards negative z. The other scenes keep to
 * this.
 */
function hermitage(model: Model): void {
  island(model, 3.7);
  model.at([0, 0, -0.3], () => thatchedHut(model));
  plant(model, 'bamboo', -2.5, -1.5);
  arecaPalm(model, 4.4, [1.5, 0, -2.7]);
  arecaPalm(model, 3.4, [2.7, 0, -1.8]);
  waterJar(model, [2.3, 0, 1.5]);
  model.at([-2.7, 0, 1.7], () => caneFence(model, 1.8), { turn: -0.55 });
  // The height of 0.02 lifts the stones just clear of the ground, at which the plants and huts
  // stand.
  steppingStones(model, [0, 0.02, 2], [0.3, 0.02, 3.2], 3);
}

function meditationHouse(model: Model): void {
  island(model, 3.9);
  // Terrace, stairs and hall share this frame, so the house moves as one. The numbers are tied:
  // 0.4 is the terrace's height, the stairs' climb and the hall's floor, and 1.55 is both the
  // terrace's depth and the place where the stairs begin.
  model.at([0.2, 0, -0.6], () => {
    terrace(model, 1.75, 1.55, 0.4);
    stairs(model, 0.55, 0.4, 1.55);
    model.at([0, 0.4, 0], () => hall(model, { width: 1.25, depth: 1.25, roofs: 1, ...village }));
  });
  plant(model, 'pine', -2.4, -1.2, 1.35);
  plant(model, 'bamboo', 1.2, -3, 1.1);
  // The pond takes its x and z as two plain numbers, here -1.5 and 2.1, where the lamp and the
  // boulder take a triple.
  lotusPond(model, 1.1, 0.7, -1.5, 2.1);
  stoneLamp(model, [1.4, 0, 1.9]);
  boulder(model, [0.45, 0.7, 0.4], [2.7, 0.3, 1.1]);
  steppingStones(model, [0.2, 0.02, 1.9], [0.6, 0.02, 3.3], 4);
}

function villagePagoda(model: Model): void {
  island(model, 4.7);
  model.at([0, 0, -0.8], () => {
    terrace(model, 2.9, 1.7, 0.4, PAINTS.brick);
    stairs(model, 0.9, 0.4, 1.7);
    // The tile must come after the spread: it replaces the village tile, while the stucco trim
    // stays.
    model.at([0, 0.4, 0], () =>
      hall(model, { width: 2.5, depth: 1.3, roofs: 1, ...village, tile: PAINTS.terracotta }),
    );
  });
  // Depths count from the centre, so this court runs from z 1.4 to 3.0 and the path below from 3.0
  // to 4.4. They meet without a gap; move one and the other has to follow.
  court(model, 1.5, 0.8, [0, 0, 2.2]);
  paving(model, 0.6, 0.7, [0, 0, 3.7], PAINTS.paving);
  pair(side => gatePillar(model, 1.9, [side * 1.1, 0, 3.8]));
  plant(model, 'green', -2.7, -2.7, 1.6);
  arecaPalm(model, 5, [1.4, 0, -3.6]);
  arecaPalm(model, 4.2, [3, 0, -2.9]);
  lotusPond(model, 0.9, 0.8, 2.8, 2.1);
  flag(model, 3, [-3.5, 0, 1.9]);
}

function monastery(model: Model): void {
  island(model, 5.2);
  // The podium gets the hall as a callback and places it on top, so the hall needs no height of
  // its own here.
  model.at([0, 0, -1.2], () =>
    podium(model, 2.9, 2.1, 0.85, () => hall(model, { width: 2.2, depth: 1.4, roofs: 2, ...terracotta })),
  );
  paving(model, 1.6, 1.3, [0, 0, 3.2], PAINTS.paving);
  model.at([0, 0, 3.9], () => tripleGate(model, terracotta), { scale: 0.7 });
  plant(model, 'peach', -3.9, 0.2, 1.05);
  plant(model, 'apricot', 4, -1, 1.05);
  plant(model, 'green', -2.9, -3.3, 1.3);
  lotusPond(model, 0.9, 0.8, 3.1, 2.4);
}

function mountainRetreat(model: Model): void {
  island(model, 5.6);
  // The three peaks stand at z -2.4 and beyond, behind the hall, so that they form its backdrop.
  karstPeak(model, 7.6, [-2.6, 0, -3.7]);
  karstPeak(model, 5.6, [-3.9, 0, -2.4]);
  karstPeak(model, 6.6, [-0.6, 0, -4.3]);
  model.at([-0.8, 0, -0.7], () =>
    podium(model, 2.7, 2, 0.85, () => hall(model, { width: 2.1, depth: 1.35, roofs: 2, ...jade })),
  );
  model.at([3.5, 0, -1.4], () => bellTower(model, jade), { scale: 0.95 });
  // The court repeats the hall's x of -0.8 to keep both on one axis.
  court(model, 1.3, 0.8, [-0.8, 0, 3.3]);
  lotusPond(model, 1.5, 1.2, 2.7, 2.6);
  plant(model, 'pine', -4.5, 0.4, 1.15);
  plant(model, 'peach', -3.3, 3, 0.6);
}

function greatMonastery(model: Model): void {
  island(model, 6.4);
  // Hall, paving and gate share x -0.3. The paving runs from z 2.2 to 5.6, so the gate at 5.1
  // stands on it.
  model.at([-0.3, 0, -1.2], () =>
    podium(model, 3, 2.3, 0.85, () => hall(model, { width: 2.4, depth: 1.65, roofs: 3, ...terracotta })),
  );
  model.at([4, 0, -2.6], () => stupa(model, 9, terracotta), { scale: 0.95 });
  model.at([-4.7, 0, 0.3], () => bellTower(model, terracotta), { scale: 0.9 });
  lotusPond(model, 1.5, 1.5, 4, 2.2);
  model.at([4.1, 0, 1.9], () => pillarShrine(model, terracotta), { scale: 0.58 });
  paving(model, 1.5, 1.7, [-0.3, 0, 3.9], PAINTS.paving);
  model.at([-0.3, 0, 5.1], () => tripleGate(model, terracotta), { scale: 0.75 });
  plant(model, 'green', -3.9, -3.7, 1.7);
  plant(model, 'pine', 1.2, -5.1, 1.8);
  plant(model, 'peach', -3.7, 3.6, 0.7);
  plant(model, 'apricot', 5.5, -0.6, 0.85);
}

/**
 * This scene comes last in LEVELS, which is why it gets the golden clouds and appears on the
 * poster.
 */
export function jewelPalace(model: Model): void {
  island(model, 6.9);
  const palace = () => hall(model, { width: 2.8, depth: 1.6, roofs: 2, ...imperial });
  model.at([0, 0, 0.3], () => podium(model, 3.4, 2.2, 0.95, palace));
  // The statue's terrace ends at z -2.1 and the podium starts at -1.9, so the two stay apart. Its
  // height of 3.4, repeated as the statue's floor, lifts the figure up behind the palace.
  model.at([-0.9, 0, -4], () => {
    terrace(model, 2.2, 1.9, 3.4);
    model.at([0, 3.4, 0], () => buddhaStatue(model), { scale: 1.95, turn: 0.3 });
  });
  // The callback runs for side -1 and side 1. Multiplying x by side mirrors the places; the trees
  // alone differ, peach on the left and apricot on the right.
  pair(side => {
    model.at([side * 5.1, 0, -1], () => stupa(model, 7, imperial), { scale: 1.05 });
    lotusPond(model, 1.2, 0.95, side * 3.1, 4.3);
    plant(model, side < 0 ? 'peach' : 'apricot', side * 5.4, 2.5, 0.85);
    flag(model, 2.2, [side * 1.6, 0, 5.9]);
  });
  court(model, 1.4, 1.3, [0, 0, 5.1]);
}

/** Each scene with the half height that it needs. */
export const LEVELS = [
  [hermitage, 4.5],
  [meditationHouse, 4.7],
  [villagePagoda, 5.4],
  [monastery, 6],
  [mountainRetreat, 6.6],
  [greatMonastery, 7.1],
  [jewelPalace, 8.4],
] as const;
