// A frame with the name plate in its artwork: animated, or still when so asked, when the animation fails, and
// until one that is slow has come.
import { box } from '../../../common/box.ts';
import { NAME_KEY } from '../../../common/honour/shipped-frames.ts';
import { clamp } from '../../../common/numbers.ts';
import { within } from '../../../common/waiting.ts';
import type { V3Frame } from '../../../types/honour.ts';
import { el } from '../../shared/lib/dom.ts';
import { hasSvgaPlayer, loadMovie, MOVIE_LIMIT_MS, SvgaPlayer } from '../../shared/lib/media/svga.ts';
import { fontOf } from '../ghep-khung/fit.ts';
import { GEOMETRY } from '../ghep-khung/geometry.ts';
import { NAME_FACE, veAnhTen } from '../ghep-khung/name-image.ts';
import { type BuiltFrame, placeOf } from './frame.ts';
import { framePicture } from './pictures.ts';

const namePlaceOf = ({ oTen, rong, cao }: V3Frame) =>
  oTen?.rong && oTen.cao
    ? placeOf(box(oTen.x, oTen.y, oTen.rong, oTen.cao), { rong, cao })
    : placeOf(GEOMETRY.text, { rong: GEOMETRY.canvas, cao: GEOMETRY.canvas });

/** Pixels for each of the card's, since the overlay and OBS may enlarge it. */
const OVERSAMPLING = 1.5;

/** A card is a third as wide as its movie; drawn in full, three of them would slow down all else on the overlay. */
function fitCanvas(canvas: HTMLCanvasElement, shownSide: number, movieSide: number): void {
  // below half its size the artwork would be drawn with gaps, and glitter
  const side = Math.round(clamp(shownSide * OVERSAMPLING * devicePixelRatio, movieSide / 2, movieSide));
  if (canvas.width !== side || canvas.height !== side) Object.assign(canvas, { width: side, height: side });
  canvas.style.transform = `scale(${shownSide / side})`;
}

export class PlateFrame implements BuiltFrame {
  readonly element = el('div', { className: 'vd-anh-khung' });
  private readonly entry: V3Frame;
  /** Lies on the still picture, or is what the player draws in every frame; empty before the first name. */
  private readonly nameImage = el('canvas', { className: 'vd-v3-ten' });
  private name = '';
  private player: SvgaPlayer | undefined;
  private resizes: ResizeObserver | undefined;
  private isStopped = false;

  constructor(entry: V3Frame, isAnimated: boolean) {
    this.entry = entry;
    this.drawName();
    if (!isAnimated || !hasSvgaPlayer()) this.standStill();
    else
      this.animate().catch(error => {
        console.error('[vinh-danh]', entry.svga, error);
        this.endMovie();
        this.standStill();
      });
  }

  veTenV3(name: string): void {
    if (name === this.name) return;
    this.name = name;
    this.drawName();
    // a canvas does not wait for a typeface; without it the name stays in the one that stood in
    document.fonts.load(fontOf(16, NAME_FACE), name).then(
      () => this.drawName(),
      () => {},
    );
  }

  stop(): void {
    this.isStopped = true;
    this.endMovie();
  }

  private endMovie(): void {
    this.resizes?.disconnect();
    this.player?.dispose();
  }

  private drawName(): void {
    veAnhTen(this.nameImage, this.name, this.entry.oTen);
  }

  private async animate(): Promise<void> {
    const loading = loadMovie(this.entry.svga);
    if (!(await within(MOVIE_LIMIT_MS, loading)) && !this.isStopped) this.standStill();
    const movie = await loading;
    if (this.isStopped) return;
    const canvas = el('canvas');
    const host = el('div', { className: 'vd-v3-svga' }, canvas);
    this.element.replaceChildren(host);
    const { width, height } = movie.videoSize;
    this.resizes = new ResizeObserver(() => fitCanvas(canvas, host.clientWidth, Math.max(width, height)));
    this.resizes.observe(host);
    this.player = new SvgaPlayer(canvas);
    this.player.setMovie(movie);
    this.player.setPicture(this.entry.oTen?.imageKey ?? NAME_KEY, this.nameImage);
    this.player.loop();
  }

  private standStill(): void {
    Object.assign(this.nameImage.style, namePlaceOf(this.entry));
    this.element.replaceChildren(framePicture(this.entry.anh, 'vd-v3-anh'), this.nameImage);
  }
}
