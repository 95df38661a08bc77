/*
 * Draws the whole set of pictures for each donation theme and saves it in a folder named after the
 * theme's key. `THEMES` holds the data, and `drawTheme` turns one entry into files: a picture for
 * each pose, a corner ornament, a particle and a pattern tile. A `Theme` is also a `Cast`, so it
 * goes to the poses unchanged. `family` wraps each entry in a function, and nothing is drawn until
 * that function is called.
 */
import { type Cast, POSES } from '../../cast/acts.ts';
import { BUNNY, LION, PIGLET, REINDEER, SHIBA, SPACE_CAT, velvetCrown } from '../../cast/costumed.ts';
import { NOVICE } from '../../cast/monks.ts';
import { type Family, GOLD, type Pen, save } from '../../kit/index.ts';
import { figure } from '../../mascot/index.ts';
import { curledCloud } from '../../motifs/flowers.ts';
import { blossom, CHERRY, lotus } from '../../props/blossoms.ts';
import { giftBox, ingot, planet, puffyHeart, treasureChest } from '../../props/presents.ts';
import {
  apricotBranch,
  cherryBranch,
  filigree,
  garland,
  lotusSpray,
  moonAndStars,
  rainbowCloud,
  starAndHeart,
} from './corners.ts';
import {
  apricotFlower,
  cherryPetal,
  fallingLotusPetal,
  goldStar,
  patternTile,
  snowflake,
  starlet,
} from './particles.ts';

type Draw = (pen: Pen) => void;

interface Theme extends Cast {
  corner: Draw;
  particle: Draw;
  /** The colour of the pattern, and its second motif where the treasure would not do. */
  ground: string;
  motif?: Draw;
  /** The file names of corner and particle. */
  names?: readonly [string, string];
}

const THEMES: Record<string, Theme> = {
  'dang-yeu': {
    mascot: BUNNY,
    accent: '#ff5fa8',
    // Wrapped in a function because the heart also needs a place and a colour, while a treasure is
    // called with a pen.
    treasure: pen => puffyHeart(pen, {}, '#ff4f8c'),
    corner: rainbowCloud,
    particle: starAndHeart,
    ground: '#ffc4e0',
    names: ['may-goc', 'sao-tim'],
  },
  noel: {
    mascot: REINDEER,
    accent: '#e23b4a',
    treasure: giftBox,
    corner: garland,
    particle: snowflake,
    ground: '#14583c',
  },
  hoangkim: {
    mascot: LION,
    accent: '#f0b030',
    treasure: treasureChest,
    corner: filigree,
    particle: goldStar,
    ground: '#35200c',
    // The crown stands on its origin and rises above it, so it is moved down by 26 to sit nearer
    // the middle of its place in the pattern.
    motif: pen => pen.at({ y: 26 }, () => velvetCrown(pen)),
  },
  nganha: {
    mascot: SPACE_CAT,
    accent: '#9b7bff',
    treasure: pen => planet(pen, {}, '#ff8ad0'),
    corner: moonAndStars,
    particle: starlet,
    ground: '#261a66',
  },
  anhdao: {
    mascot: SHIBA,
    accent: '#ff6f9c',
    treasure: pen => blossom(pen, { scale: 1.2 }, CHERRY),
    corner: cherryBranch,
    particle: cherryPetal,
    ground: '#f58cb0',
  },
  tet: {
    mascot: PIGLET,
    accent: '#e82c22',
    treasure: ingot,
    corner: apricotBranch,
    particle: apricotFlower,
    ground: '#a81414',
  },
  chua: {
    mascot: NOVICE,
    accent: '#f09a20',
    treasure: pen => lotus(pen, { y: 30, scale: 0.66 }),
    corner: lotusSpray,
    particle: fallingLotusPetal,
    ground: '#74300e',
    motif: pen => pen.at({ x: -20, scale: 0.8 }, () => curledCloud(pen, { material: GOLD })),
  },
};

async function drawTheme(folder: string, theme: Theme): Promise<void> {
  // A theme without a `motif` repeats its treasure in the pattern, and one without `names` saves
  // its corner as goc.webp and its particle as hat.webp.
  const { corner, particle, ground, motif = theme.treasure, names = ['goc', 'hat'] } = theme;
  const path = (name: string) => `donate-overlay/${folder}/${name}.webp`;
  for (const [name, pose] of Object.entries(POSES))
    await save(
      path(name),
      figure(440, pen => pose(pen, theme)),
    );
  // Corner ornaments start near the origin and run right and down, so the origin is moved up and
  // left to fit them in. The 100 units depend on the 360 of the figure and on how far the
  // ornaments reach.
  await save(
    path(names[0]),
    figure(360, pen => pen.at({ x: -100, y: -100 }, () => corner(pen))),
  );
  await save(path(names[1]), figure(128, particle));
  // The tile reuses the theme's particle next to the motif, which is enlarged 1.6 times.
  await save(
    path('hoa-van'),
    patternTile(ground, [particle, pen => pen.at({ scale: 1.6 }, () => motif(pen))]),
  );
}

/**
 * The keys of `THEMES` become both the names in the family and the folder names, so renaming a key
 * moves that theme's files.
 */
export const family: Family = Object.fromEntries(
  Object.entries(THEMES).map(([folder, theme]) => [folder, () => drawTheme(folder, theme)]),
);
