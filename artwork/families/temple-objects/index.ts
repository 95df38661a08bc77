/*
 * Draws the temple pieces and saves them as WebP pictures. The entries of `family` are separate
 * jobs: they turn drawing functions into pictures with `figure` or `paint`, and `ship` builds the
 * path and saves the result. Jobs with several pictures wait for one save before starting the
 * next. Names in the loops come from table keys or positions, so renaming a key renames its file.
 */
import { type Family, fitted, type Pen, type Picture, paint, save, withGlow } from '../../kit/index.ts';
import { figure } from '../../mascot/index.ts';
import { cushion, mallet, woodenFish } from '../../props/instruments.ts';
import { cloudBank } from '../../props/temple-clouds.ts';
import { fretCorner, MEDALS, medal, ROOF, roof } from './frame.ts';
import { OFFERINGS } from './offerings.ts';

/**
 * Suffixes paired with flips of the one top-left drawing: [-1, 1] turns it left to right for the
 * top-right corner.
 */
const CORNERS = { '': [1, 1], '-tr': [-1, 1], '-bl': [1, -1], '-br': [-1, -1] } as const;

const ship = (name: string, picture: Picture) => save(`donate-overlay/chua/${name}.webp`, picture);

function fishOnCushion(pen: Pen): void {
  pen.at({ y: 92 }, () => cushion(pen));
  woodenFish(pen);
}

export const family: Family = {
  async fish() {
    await ship('mo-than', figure(400, fishOnCushion));
    await ship(
      'mo-dui',
      paint(320, 90, pen => pen.at({ x: 50, y: 44 }, () => mallet(pen))),
    );
    const withMallet = (pen: Pen) => {
      fishOnCushion(pen);
      pen.at({ x: -96, y: 140, turn: -0.12, scale: 0.85 }, () => mallet(pen));
    };
    await ship('mo', figure(280, withMallet));
  },
  async offerings() {
    for (const [tier, draw] of OFFERINGS.entries())
      await ship(`moc-${tier}`, figure(tier < 4 ? 400 : 680, draw));
  },
  async medals() {
    for (const [name, kind] of Object.entries(MEDALS))
      await ship(
        `mo-${name}`,
        figure(200, pen => medal(pen, kind)),
      );
  },
  roof: () => ship('mai-chua', paint(ROOF.width, ROOF.height, roof, { scale: 1.5 })),
  async corners() {
    for (const [suffix, scale] of Object.entries(CORNERS))
      await ship(
        `goc-vang${suffix}`,
        figure(180, pen => pen.at({ scale }, () => fretCorner(pen))),
      );
  },
  cloud() {
    const cloud = paint(1040, 360, pen => cloudBank(pen, { x: 520, y: 180 }), { scale: 1.25 });
    return ship('may-vang', withGlow(fitted(cloud, 1240, 380, 40), '#ffc040b0', 13));
  },
};
