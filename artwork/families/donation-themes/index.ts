import { type Family, save } from '../../kit/index.ts';
import { blossom, CHERRY, figure, lotus } from '../../mascot/index.ts';
import { NOVICE } from '../temple-figures/monks.ts';
import { BUNNY, LION, PIGLET, REINDEER, SHIBA, SPACE_CAT } from './mascots.ts';
import { type Cast, POSES } from './poses.ts';
import { giftBox, ingot, planet, puffyHeart, treasureChest } from './props.ts';

const THEMES: Record<string, Cast> = {
  'dang-yeu': { mascot: BUNNY, accent: '#ff5fa8', treasure: pen => puffyHeart(pen, {}, '#ff4f8c') },
  noel: { mascot: REINDEER, accent: '#e23b4a', treasure: giftBox },
  hoangkim: { mascot: LION, accent: '#f0b030', treasure: treasureChest },
  nganha: { mascot: SPACE_CAT, accent: '#9b7bff', treasure: pen => planet(pen, {}, '#ff8ad0') },
  anhdao: { mascot: SHIBA, accent: '#ff6f9c', treasure: pen => blossom(pen, { scale: 1.2 }, CHERRY) },
  tet: { mascot: PIGLET, accent: '#e82c22', treasure: ingot },
  chua: { mascot: NOVICE, accent: '#f09a20', treasure: pen => lotus(pen, { y: 30, scale: 0.66 }) },
};

async function drawTheme(folder: string, cast: Cast): Promise<void> {
  for (const [name, pose] of Object.entries(POSES))
    await save(
      `donate-overlay/${folder}/${name}.webp`,
      figure(440, pen => pose(pen, cast)),
    );
}

export const family: Family = Object.fromEntries(
  Object.entries(THEMES).map(([folder, cast]) => [folder, () => drawTheme(folder, cast)]),
);
