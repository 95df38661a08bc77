/*
 * Draws each temple figure at size 640 and saves it under its name as a WebP picture, one function
 * per name.
 */
import { type Family, type Pen, save } from '../../kit/index.ts';
import { figure } from '../../mascot/index.ts';
import { buddha, radiantBuddha } from './buddha.ts';
import { karmaCat, meteor, stormCloud } from './karma.ts';
import { MONKS } from './ranks.ts';

const FIGURES: Record<string, (pen: Pen) => void> = {
  // The origin is his head, so the shift upwards makes room for the body below.
  phat: pen => pen.at({ y: -60 }, () => buddha(pen)),
  'top-1': pen => pen.at({ y: -30 }, () => radiantBuddha(pen)),
  ...Object.fromEntries(MONKS.map((draw, index) => [`top-${index + 2}`, draw])),
  'meo-nghiep': karmaCat,
  'may-set': stormCloud,
  'thien-thach': meteor,
};

export const family: Family = Object.fromEntries(
  Object.entries(FIGURES).map(([name, draw]) => [
    name,
    () => save(`donate-overlay/chua/${name}.webp`, figure(640, draw)),
  ]),
);
