// The five painted jars, and the sample of the jar designer.

import { JAR_SIDE } from '../../../app/common/jar/geometry.ts';
import { type Family, paint, save } from '../../kit/index.ts';
import { sampleJar } from './sample.ts';
import { SKINS } from './skins.ts';

/**
 * A skin's key in SKINS becomes both its entry here and part of its file name. The entries are
 * functions, so a jar is painted when its entry is called, not on import.
 */
export const family: Family = {
  ...Object.fromEntries(
    Object.entries(SKINS).map(([skin, draw]) => [
      skin,
      () => save(`likeboard/jar-3d/assets/jar-${skin}.png`, paint(JAR_SIDE, JAR_SIDE, draw, { scale: 1.6 })),
    ]),
  ),
  sample: async () => save('likeboard-admin/hu-demo-morvantine.png', await sampleJar(), { palette: true }),
};
