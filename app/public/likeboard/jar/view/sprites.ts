import { atLast } from '../../../../common/again.ts';
import { keptPen, shrunk } from '../../../shared/lib/kept-canvas.ts';
import { loadImage } from '../../../shared/lib/picture.ts';

/** Gift pictures are of another origin: what is drawn from them can be drawn on, but never read. */
function spriteOf(image: HTMLImageElement | null, side: number): HTMLCanvasElement {
  if (image) return shrunk(image, side, side);
  const ctx = keptPen(side, side);
  ctx.font = `${Math.round(0.8 * side)}px "Segoe UI Emoji", sans-serif`;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillText('🎁', side / 2, side * 0.54);
  return ctx.canvas;
}

/** Sides go up in steps of a fifth, which bounds how many sprites one picture can have. */
const SIDE_STEP = 1.2;
const SIDES = Array.from({ length: 28 }, (_, step) => Math.ceil(6 * SIDE_STEP ** step));

interface GiftPicture {
  image: HTMLImageElement | null;
  sprites: HTMLCanvasElement[];
}

/** The pictures of gifts. A gift box stands in for one that has not come. */
export class GiftSprites {
  private readonly standIn: GiftPicture = { image: null, sprites: [] };
  private readonly pictures = new Map<string | null, GiftPicture>([[null, this.standIn]]);
  private readonly onLoad: () => void;

  constructor(onLoad: () => void) {
    this.onLoad = onLoad;
  }

  /** At least this many pixels wide. */
  of(url: string | null, pixels: number): HTMLCanvasElement {
    const { image, sprites } = this.pictures.get(url) ?? this.layAnh(url!);
    let step = 0;
    while (step < SIDES.length - 1 && SIDES[step]! < pixels) step++;
    sprites[step] ??= spriteOf(image, SIDES[step]!);
    return sprites[step]!;
  }

  private layAnh(url: string): GiftPicture {
    this.pictures.set(url, this.standIn);
    void atLast(() => loadImage(url)).then(image => {
      this.pictures.set(url, { image: image ?? null, sprites: [] });
      this.onLoad();
    });
    return this.standIn;
  }
}
