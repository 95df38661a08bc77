/*
 * Loads jar pictures and pairs each with its geometry. The painted skins start loading on
 * construction and have fixed outlines; a custom design comes later, and its inside is measured
 * from its transparency. Both paths end in keep, which stores the pair and announces it. The
 * object holding the custom url is also a token: a load whose token is no longer the current one
 * gives up.
 */
import { atLast } from '../../../../common/again.ts';
import type { Clock } from '../../../../common/clock.ts';
import { isArtworkUrl, type PaintedSkin, skinUrl } from '../../../../common/jar/artwork.ts';
import { PLAQUES } from '../../../../common/jar/geometry.ts';
import type { JarSkin } from '../../../../types/jar.ts';
import { el } from '../../../shared/lib/dom.ts';
import { guarded } from '../../../shared/lib/guarded.ts';
import { loadImage } from '../../../shared/lib/picture.ts';
import { GRID, measureInterior } from '../shape/interior.ts';
import { type JarGeometry, OUTLINES } from '../shape/outlines.ts';

/** Restored settings may name a design that is installed only later. */
const RETRY_MS = 10_000;

export interface Skin {
  image: HTMLImageElement;
  geometry: JarGeometry;
}

function hollowOf(image: HTMLImageElement): JarGeometry | null {
  const ctx = el('canvas', { width: GRID, height: GRID }).getContext('2d')!;
  ctx.drawImage(image, 0, 0, GRID, GRID);
  const { data } = ctx.getImageData(0, 0, GRID, GRID);
  // Pixels lie row by row with four bytes each, and the fourth is alpha: column 2 of row 0 is read
  // at index 11.
  return measureInterior((column, row) => data[(row * GRID + column) * 4 + 3]!);
}

/** The pictures of the jar as they come, each with the outline that belongs to it. */
export class Skins {
  private readonly loaded = new Map<JarSkin, Skin>();
  private readonly clock: Clock;
  private readonly onReady: () => void;
  private custom: { url: string } | undefined;

  constructor(clock: Clock, onReady: () => void) {
    this.clock = clock;
    this.onReady = onReady;
    for (const skin of Object.keys(PLAQUES) as PaintedSkin[])
      void atLast(() => loadImage(skinUrl(skin))).then(
        image => image && this.keep(skin, { image, geometry: OUTLINES[skin] }),
      );
  }

  /** The same object every time, once the picture has come. */
  ready(skin: JarSkin): Skin | undefined {
    return this.loaded.get(skin);
  }

  /** Null while the design is on its way, and when its inside could not be measured. */
  customGeometry(): JarGeometry | null {
    const geometry = this.loaded.get('custom')?.geometry;
    // The cute outline stands for "not measured", and is recognised as the very same object, not
    // by its values.
    return geometry && geometry !== OUTLINES.cute ? geometry : null;
  }

  setCustom(url: string | undefined): void {
    // A url that is refused leaves the present design in place, and the same url again does not
    // reload it.
    if (!isArtworkUrl(url) || url === this.custom?.url) return;
    this.custom = { url };
    this.loaded.delete('custom');
    void this.loadCustom(this.custom);
  }

  private async loadCustom(wish: { url: string }): Promise<void> {
    // A retry may fire after another design was chosen.
    if (wish !== this.custom) return;
    const image = await loadImage(wish.url).catch(() => null);
    // The choice may also have changed during the load; an old picture must not replace a newer
    // one.
    if (wish !== this.custom) return;
    if (!image) return void this.clock.after(RETRY_MS, () => this.loadCustom(wish));
    const geometry = guarded('Không đo được lòng hũ:', () => hollowOf(image)) ?? OUTLINES.cute;
    this.keep('custom', { image, geometry });
  }

  private keep(name: JarSkin, skin: Skin): void {
    // Stored before anyone is told, so that a listener already finds it through ready.
    this.loaded.set(name, skin);
    this.onReady();
    window.dispatchEvent(new CustomEvent('vzl-jar-3d-ready', { detail: { skin: name } }));
  }
}
