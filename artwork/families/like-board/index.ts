// What the like board's themes wear, apart from the dragon board.

import { HOST } from '../../cast/host.ts';
import { circle, type Family, type Pen, paint, save, saveFile, show } from '../../kit/index.ts';
import { encodeApng, strip } from '../../kit/motion/index.ts';
import { ARMS, drawMascot } from '../../mascot/index.ts';
import { RANKS } from '../../motifs/livery.ts';
import { BOARD, halloweenBoard } from './halloween.ts';
import { crystalRing, phoenixRing, SIDE, tappingCrown } from './rings.ts';

function portrait(pen: Pen): void {
  // The clip cuts the square picture to a full circle, so parts of the mascot that reach past the
  // edge are trimmed.
  pen.clipped(circle(160, 160, 160), () => {
    pen.fill(circle(160, 160, 160), pen.linear([40, 0], [280, 320], '#ffd98a', '#ff8ab0', '#8a5cf0'));
    pen.at({ x: 160, y: 158, scale: 0.98 }, () =>
      drawMascot(pen, HOST, {
        arms: [ARMS.down, ARMS.down],
        legs: 'none',
        eyes: 'open',
        mouth: 'laugh',
        tilt: -0.08,
      }),
    );
  });
}

export const family: Family = {
  crown: () => save('likeboard/vua-tap-tap-frame.png', paint(SIDE, SIDE, tappingCrown), { palette: true }),
  crystal: async () => {
    // The ranks are saved one after another, each waiting for the last. The drawing keeps its
    // units of 512, while the scale of 0.5 asks for a picture half that size.
    for (const rank of RANKS) {
      await save(
        `likeboard/skin/rank${rank}.png`,
        paint(SIDE, SIDE, pen => crystalRing(pen, rank), { scale: 0.5, oversample: 4 }),
        { palette: true },
      );
    }
  },
  phoenix: async () => {
    // One scene feeds both the animation and the preview strip, so the two can't differ. The
    // preview times of 0, 0.5 and 1.5 must stay within the scene's two seconds.
    const scene = phoenixRing();
    await saveFile('shared/frames/top1-anim.png', await encodeApng(scene, 0.375));
    show('phoenix', strip(scene, [0, 0.5, 1.5], 1));
  },
  halloween: () =>
    save('likeboard/halloween/board-halloween.png', paint(BOARD.width, BOARD.height, halloweenBoard)),
  portrait: () =>
    save('likeboard-admin/avt-morvantine.png', paint(320, 320, portrait, { scale: 0.6, oversample: 3 })),
};
