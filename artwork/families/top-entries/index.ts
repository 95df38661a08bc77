// The clips that greet the four top givers when they enter, in two sets, and their stills.
import { topFolder } from '../../../app/common/room-entry/artwork.ts';
import { TOP_DAI, TOP_DAI_RC } from '../../../app/common/room-entry/geometry.ts';
import { TOP_RANKS } from '../../../app/common/room-entry/rules.ts';
import { type Family, save, saveFile } from '../../kit/index.ts';
import { encodeWebm, still } from '../../kit/motion/index.ts';
import { BABY_DRAGONS } from './baby-dragons.ts';
import { topScene } from './clip.ts';
import { SACRED_BEASTS } from './sacred-beasts.ts';

/** `density` is pixels of the clip for each unit of the grid. */
const SETS = [
  { name: 'tu-linh', designs: SACRED_BEASTS, places: TOP_DAI, density: 1, crf: 25 },
  { name: 'rong-con', designs: BABY_DRAGONS, places: TOP_DAI_RC, density: 2, crf: 37 },
] as const;

export const family: Family = {
  places: () => saveFile(`${topFolder('rong-con')}/vi-tri.json`, `${JSON.stringify(TOP_DAI_RC)}\n`),
};

for (const { name, designs, places, density, crf } of SETS) {
  for (const rank of TOP_RANKS) {
    family[`${name}-${rank}`] = async () => {
      const scene = topScene(rank, places[rank], designs[rank], density * 1.5);
      const path = `${topFolder(name)}/top-${rank}`;
      await save(`${path}.png`, still(scene, 3, density), { palette: density > 1 });
      await saveFile(`${path}.webm`, await encodeWebm(scene, density, crf));
    };
  }
}
