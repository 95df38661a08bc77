/*
 * Assembles a gold seated figure on an eight-sided base from simple solids added to a Model. Head,
 * body and halo are each modelled round their own origin, and buddhaStatue stacks them by height.
 * A change to the base or body therefore means adjusting the offsets of what rests above it.
 */
import { pair } from './fittings.ts';
import { petalRing } from './garden.ts';
import { type Model, type Spot, sweep } from './model.ts';
import { PAINTS } from './paints.ts';

const { gold, bronze } = PAINTS;

function head(model: Model): void {
  model.ball([0.33, 0.38, 0.33], [0, 0, 0], gold);
  model.ball([0.045, 0.1, 0.06], [0, -0.05, 0.32], gold);
  for (let curl = 0; curl < 130; curl++) {
    // Equal steps in height spread the curls evenly over the skull, while 2.4 radians between
    // neighbours winds them into a spiral. The last ones end just below the widest part.
    const fromTop = Math.acos(1 - curl / 125);
    const [x, z] = [Math.sin(curl * 2.4) * Math.sin(fromTop), Math.cos(curl * 2.4) * Math.sin(fromTop)];
    // Leaves the face free. Curls 0 to 66 lie near enough to the top to go all round; later ones
    // are kept only at the sides and back.
    if (z < 0.35 || fromTop < 1.08) model.ball(0.055, [x * 0.33, Math.cos(fromTop) * 0.38, z * 0.33], bronze);
  }
  model.ball(0.15, [0, 0.44, 0], bronze);
  model.ball(0.06, [0, 0.61, 0], gold);
  // Three points with the middle one lowered, used for the closed eyes and the mouth. The last
  // term draws the outer end of an eye back round the face; at x = 0 it vanishes, so the mouth
  // stays level in depth.
  const line = (x: number, y: number, sag: number, z: number) =>
    sweep(
      2,
      (share): Spot => [x + (share - 0.5) * 0.13, y - (share === 0.5 ? sag : 0), z - x * (share - 0.5) * 0.5],
    );
  pair(side => {
    model.ball([0.045, 0.2, 0.07], [side * 0.34, -0.1, 0], gold);
    model.tube(line(side * 0.13, 0.01, 0.025, 0.305), 0.014, PAINTS.timber);
  });
  model.tube(line(0, -0.18, 0.02, 0.29), 0.014, PAINTS.timber);
}

function body(model: Model): void {
  model.ball([0.5, 0.72, 0.38], [0, 0.75, 0], gold);
  model.ball([0.6, 0.26, 0.32], [0, 1.22, 0], gold);
  model.ball([0.85, 0.25, 0.58], [0, 0.2, 0.12], gold);
  pair(side => {
    model.ball([0.42, 0.23, 0.38], [side * 0.58, 0.22, 0.25], gold);
    // Runs from shoulder over elbow to the middle of the lap, where both arms end at the same
    // point.
    const arm: Spot[] = [
      [side * 0.48, 1.27, 0],
      [side * 0.64, 0.75, 0.1],
      [side * 0.45, 0.52, 0.38],
      [0, 0.47, 0.52],
    ];
    model.tube(arm, share => 0.19 - share * 0.1, gold);
  });
  // Each fold starts near one shoulder and crosses the chest to the other side, a little lower
  // than the one before.
  for (let fold = 0; fold < 4; fold++) {
    const drape: Spot[] = [
      [0.24 + fold * 0.07, 1.42 - fold * 0.02, 0.12],
      [0.12 + fold * 0.08, 1.12 - fold * 0.08, 0.32],
      [-0.15 + fold * 0.06, 0.88 - fold * 0.09, 0.37],
      [-0.46, 0.8 - fold * 0.09, 0.16],
    ];
    model.tube(drape, 0.03, gold);
  }
}

function halo(model: Model): void {
  model.ball([0.62, 0.62, 0.02], [0, 0, 0], { colour: '#ffb850', finish: 'lit' });
  model.hoop(0.64, 0.045, [0, 0, 0], gold);
  for (let ray = 0; ray < 28; ray++) {
    const spot = (reach: number): Spot => [
      Math.sin((ray * Math.PI) / 14) * reach,
      Math.cos((ray * Math.PI) / 14) * reach,
      0,
    ];
    // Rays start on the hoop and alternate between 1 and 0.85 in reach, ending in a point.
    model.tube([spot(0.64), spot(ray % 2 ? 0.85 : 1)], share => 0.06 * (1 - share), gold);
  }
}

/** The Buddha in meditation on a lotus throne, about 4 high with the halo. */
export function buddhaStatue(model: Model): void {
  const plinth = [1.25, 0, 1.25, 0.2, 1, 0.28, 1, 0.6, 1.18, 0.7, 1.18, 0.8, 0.8, 0.8, 0.8, 1.2, 0, 1.2];
  model.turned(plinth, [0, 0, 0], PAINTS.stucco, 8);
  model.turned([1.02, 0.34, 1.02, 0.54], [0, 0, 0], PAINTS.lacquer, 8);
  const throne = () => {
    petalRing(model, 18, 1.5, 1.1, { colour: '#f2679a' });
    petalRing(model, 18, 1.5, 0.55, { colour: '#ffa6c4' });
  };
  model.at([0, 0.8, 0], throne, { scale: 0.55 });
  // The seat is at 1.2, the top of the plinth. The head at 2.98 sinks about 0.08 into the
  // shoulders, and the longest ray brings the top to 4.05.
  model.at([0, 1.2, 0], () => body(model));
  model.at([0, 2.98, 0.04], () => head(model));
  model.at([0, 3.05, -0.4], () => halo(model));
}
