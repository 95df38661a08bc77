// The four tiers of the jar's game: station, open and closed claw, aircraft.

import { NEO } from '../../../app/common/jar/geometry.ts';
import { type Box, type Family, type Pen, type Point, paint, save } from '../../kit/index.ts';
import { AIRCRAFT } from './aircraft.ts';
import { CLAWS } from './claws.ts';
import { STATIONS } from './stations.ts';

/** Saves a drawing whose origin is its anchor, given as shares of the picture. */
function saveAnchored(
  name: string,
  { width, height }: Pick<Box, 'width' | 'height'>,
  [x, y]: Point,
  draw: (pen: Pen) => void,
): Promise<void> {
  const picture = paint(width, height, pen => pen.at({ x: x * width, y: y * height }, () => draw(pen)), {
    oversample: 3,
  });
  return save(`likeboard/tro-choi/gap/${name}.webp`, picture, { quality: 92 });
}

async function drawTier(tier: keyof typeof NEO): Promise<void> {
  const { station, claw, aircraft } = NEO[tier];
  await saveAnchored(`tram-${tier}`, station, [station.ropeX, 1], STATIONS[tier]);
  await saveAnchored(`gap-${tier}-mo`, claw, [claw.hangX, 0], pen => CLAWS[tier](pen, true));
  await saveAnchored(`gap-${tier}-dong`, claw, [claw.hangX, 0], pen => CLAWS[tier](pen, false));
  await saveAnchored(`bay-${tier}`, aircraft, [aircraft.doorX, aircraft.doorY], AIRCRAFT[tier]);
}

export const family: Family = Object.fromEntries(
  ([1, 2, 3, 4] as const).map(tier => [`tier-${tier}`, () => drawTier(tier)]),
);
