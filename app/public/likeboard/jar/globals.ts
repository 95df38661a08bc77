// What the jar offers to other scripts on the page, by the names of the page globals. Our own code imports.
import { JAR_SIDE, PLAQUES } from '../../../common/jar/geometry.ts';
import type { JarSkin } from '../../../types/jar.ts';
import { VZLTopFrames } from '../../shared/lib/rank-frames/player.ts';
import { type OutsideTurn, readTurn, toaDoNhanVat } from './game/outside-turn.ts';
import type { JarDisplay } from './jar-block.ts';
import type { JarFrame } from './shape/frame.ts';
import { radius } from './shape/gift-size.ts';
import { plan } from './shape/top-layout.ts';
import { createLettering, renderLettering, serializeLettering } from './title/lettering.ts';
import { THEMES } from './title/materials.ts';
import { styleTitle } from './title/title.ts';
import { destroyPreviewJar, updatePreviewJar } from './view/preview-jar.ts';
import { attach } from './view/rank-row.ts';
import type { Skins } from './view/skins.ts';

/**
 * The arrow functions keep each call bound to the skins object, even when a script takes the
 * function off the global and calls it alone.
 */
const skinsGlobal = (skins: Skins) =>
  Object.freeze({
    skins: PLAQUES,
    width: JAR_SIDE,
    height: JAR_SIDE,
    ready: (skin: JarSkin) => skins.ready(skin) !== undefined,
    // False means that nothing was drawn because the skin has no picture ready, so the caller can
    // tell. The frame gives the top left corner and the scale: with s at 0.5 the picture covers
    // half of JAR_SIDE each way.
    draw(ctx: CanvasRenderingContext2D, { ox, oy, s }: JarFrame, skin: JarSkin): boolean {
      const image = skins.ready(skin)?.image;
      if (image) ctx.drawImage(image, ox, oy, JAR_SIDE * s, JAR_SIDE * s);
      return image !== undefined;
    },
    setCustom: (url: string) => skins.setCustom(url),
    customGeometry: () => skins.customGeometry(),
    styleTitle,
    update: updatePreviewJar,
    destroy: destroyPreviewJar,
  });

/**
 * Translates between the loose shapes of other scripts and the display's own. An empty object is
 * still a turn: it is read as a successful theft of tier 1. Only a missing turn is ignored.
 */
const stageGlobal = (jar: JarDisplay) => ({
  dien(turn?: OutsideTurn): void {
    if (turn) jar.playTurn(readTurn(turn));
  },
  dauGap() {
    // Null passes through while no claw is out; otherwise the tip has the same lx and ly form as a
    // turn's gap.
    const tip = jar.clawTip();
    return tip && { lx: tip[0], ly: tip[1] };
  },
  capNhatMatXu: (coins: number) => jar.showStolenCoins(coins),
  toaDoNhanVat,
});

/**
 * Only builds the object and puts nothing on the page itself. The display must exist first, since
 * its skins are read at once.
 */
export const jarGlobals = (jar: JarDisplay) => ({
  HuTroChoi: stageGlobal(jar),
  VZLGiftSize: Object.freeze({ radius }),
  VZLJar3D: skinsGlobal(jar.skins),
  VZLJarText3D: Object.freeze({
    create: createLettering,
    render: renderLettering,
    serialize: serializeLettering,
    themes: THEMES,
  }),
  VZLJarTopLayout: Object.freeze({ plan }),
  VZLTopFrames,
  VZLTopFramesVZL: Object.freeze({ attach }),
});
