// One building site through the seven stages of a live session. Its parts never move, so stages can fade into each other.
import { column, flag, pair, paving, stairs, stoneLamp, terrace } from '../../buildings/fittings.ts';
import { bellTower, hall, podium, stupa, tripleGate } from '../../buildings/halls.ts';
import { brickPile, scaffold, stakeOut, timberPile } from '../../buildings/huts.ts';
import { island, lotusPond, patch, steppingStones } from '../../buildings/island.ts';
import { type Model, sweep } from '../../buildings/model.ts';
import { PAINTS } from '../../buildings/paints.ts';
import { buddhaStatue } from '../../buildings/statue.ts';
import { plant, ROOFINGS } from './grounds.ts';

/**
 * The numbers are an order and not just labels: the code below compares them with < and >=, and
 * they also end up in the file names.
 */
export const STAGES = { land: 0, foundation: 1, gate: 2, hall: 3, tower: 4, statue: 5, finished: 6 };

/**
 * Heights under 1 give bare post stubs, as with 0.35 at the foundation stage. At 1.8 the beams,
 * rafters and ridge are added.
 */
function timberFrame(model: Model, height: number): void {
  for (const z of [-1.2, 1.2]) {
    for (const x of sweep(4, share => share * 3.8 - 1.9))
      column(model, height, [x, 0, z], PAINTS.freshTimber);
    if (height > 1) model.box([4.3, 0.16, 0.16], [0, height, z], PAINTS.freshTimber);
  }
  if (height < 1) return;
  // Rafters run from z 1.5 on either side, past the posts at 1.2, up to the ridge 1.1 higher. The
  // ridge beam lies 0.05 below their tips.
  for (const x of sweep(4, share => share * 3.8 - 1.9))
    pair(side =>
      model.tube(
        [
          [x, height, side * 1.5],
          [x, height + 1.1, 0],
        ],
        0.07,
        PAINTS.freshTimber,
      ),
    );
  model.box([4.3, 0.16, 0.16], [0, height + 1.05, 0], PAINTS.lacquer);
}

function mainHall(model: Model, stage: number): void {
  if (stage === STAGES.land) {
    patch(model, 3, 2.5, [0, 0.02, 0.5], PAINTS.earth);
    model.at([0, 0, 0.5], () => stakeOut(model, 2.2, 1.6));
  } else if (stage < STAGES.hall) {
    // Size and height match the podium of the later stages, so the base stays in place when the
    // hall replaces the frame. The scaffold stands 0.25 outside it.
    terrace(model, 2.4, 1.85, 0.8);
    stairs(model, 0.75, 0.8, 1.85);
    model.at([0, 0.8, 0], () => timberFrame(model, stage === STAGES.gate ? 1.8 : 0.35));
    scaffold(model, 2.65, 2.1, stage === STAGES.gate ? 3.4 : 2);
  } else {
    const isFinished = stage === STAGES.finished;
    const roofing = isFinished ? ROOFINGS.imperial : ROOFINGS.terracotta;
    podium(model, 2.4, 1.85, 0.8, () =>
      hall(model, { width: 1.95, depth: 1.45, roofs: isFinished ? 3 : 2, ...roofing }),
    );
  }
}

function festival(model: Model): void {
  // The stupa takes the very spot where site plants the bamboo, which is left out once the stage
  // is finished.
  model.at([1.9, 0, -4.1], () => stupa(model, 9, ROOFINGS.jade), { scale: 0.8 });
  lotusPond(model, 1, 0.7, 3.1, 3.3);
  plant(model, 'apricot', -3.2, 3.3, 0.62);
  pair(side => {
    // The offset of -0.4 centres flags and lamps on the gate, which stands at that x.
    flag(model, 2.6, [side * 2.2 - 0.4, 0, 4.3]);
    stoneLamp(model, [side * 1.2 - 0.4, 0, 2.2]);
  });
}

/**
 * Each stage is built from nothing on an empty model, so whatever should remain has to be drawn
 * again. Things that get replaced are paired by if and else.
 */
export function site(model: Model, stage: number): void {
  const roofing = ROOFINGS.terracotta;
  island(model, 5.5);
  plant(model, stage === STAGES.finished ? 'peach' : 'green', -3.3, -3.2, 1.6);
  if (stage < STAGES.finished) plant(model, 'bamboo', 1.9, -4.1, 1.25);
  model.at([-0.1, 0, -1.3], () => mainHall(model, stage));
  if (stage < STAGES.gate) steppingStones(model, [-0.1, 0.02, 2.2], [-0.1, 0.02, 5], 6);
  else {
    paving(model, 1.3, 1.7, [-0.3, 0, 3.3], PAINTS.paving);
    model.at([-0.4, 0, 4.1], () => tripleGate(model, roofing), { scale: stage === STAGES.gate ? 0.9 : 0.75 });
  }
  // The timber pile is there from the foundation until the bell tower takes over its side; bare
  // land has neither. The bricks below make way for the statue in the same manner, one stage
  // later.
  if (stage >= STAGES.tower) model.at([-4, 0, 0.2], () => bellTower(model, roofing));
  else if (stage > STAGES.land) model.at([-3.7, 0, 1.2], () => timberPile(model), { scale: 1.2 });
  if (stage >= STAGES.statue) model.at([3.8, 0, 0.6], () => buddhaStatue(model), { scale: 1.15, turn: 0.25 });
  else if (stage > STAGES.land) model.at([3.5, 0, 1.6], () => brickPile(model), { scale: 1.4 });
  if (stage === STAGES.land) flag(model, 3.6, [3.3, 0, 1]);
  if (stage === STAGES.finished) festival(model);
}
