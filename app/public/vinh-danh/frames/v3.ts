// A frame with the name plate in its artwork: animated, or still when so asked, when the animation fails, and
// until one that is slow has come.
import { box } from '../../../common/box.ts';
import { NAME_KEY } from '../../../common/honour/shipped-frames.ts';
import { within } from '../../../common/waiting.ts';
import type { V3Frame } from '../../../types/honour.ts';
import { el } from '../../shared/lib/dom.ts';
import { keptPen } from '../../shared/lib/kept-canvas.ts';
import { isOfPictures, PictureLoop } from '../../shared/lib/media/picture-loop.ts';
import { hasSvgaPlayer, loadMovie, MOVIE_LIMIT_MS, SvgaPlayer } from '../../shared/lib/media/svga.ts';
import type { SvgaMovie } from '../../shared/lib/media/svga-movie.ts';
import { ScreenCanvas, shownWidth } from '../../shared/lib/screen-canvas.ts';
import { fontOf } from '../ghep-khung/fit.ts';
import { GEOMETRY } from '../ghep-khung/geometry.ts';
import { NAME_FACE, veAnhTen } from '../ghep-khung/name-image.ts';
import { type BuiltFrame, placeOf } from './frame.ts';
import { framePicture } from './pictures.ts';

const namePlaceOf = ({ oTen, rong, cao }: V3Frame) =>
  oTen?.rong && oTen.cao
    ? placeOf(box(oTen.x, oTen.y, oTen.rong, oTen.cao), { rong, cao })
    : placeOf(GEOMETRY.text, { rong: GEOMETRY.canvas, cao: GEOMETRY.canvas });

export class PlateFrame implements BuiltFrame {
  readonly element = el('div', { className: 'vd-anh-khung' });
  private readonly entry: V3Frame;
  /** Lies on the still picture, or is what the player draws in every frame; empty before the first name. */
  private readonly nameImage = keptPen(0, 0).canvas;
  private name = '';
  private player: SvgaPlayer | PictureLoop | undefined;
  private canvas: ScreenCanvas | undefined;
  private resizes: ResizeObserver | undefined;
  private isStopped = false;

  constructor(entry: V3Frame, isAnimated: boolean) {
    this.entry = entry;
    this.nameImage.className = 'vd-v3-ten';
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
    this.canvas?.close();
  }

  private drawName(): void {
    veAnhTen(this.nameImage, this.name, this.entry.oTen);
    this.player?.setPicture(this.entry.oTen?.imageKey ?? NAME_KEY, this.nameImage);
  }

  private async animate(): Promise<void> {
    const loading = loadMovie(this.entry.svga);
    if (!(await within(MOVIE_LIMIT_MS, loading)) && !this.isStopped) this.standStill();
    const movie = await loading;
    if (this.isStopped) return;
    const canvas = new ScreenCanvas(el('canvas', { width: 1, height: 1 }), () => this.fit(movie));
    this.canvas = canvas;
    this.element.replaceChildren(el('div', { className: 'vd-v3-svga' }, canvas.element));
    this.resizes = new ResizeObserver(() => this.fit(movie));
    this.resizes.observe(this.element);
    this.player = isOfPictures(movie) ? new PictureLoop(canvas, movie) : new SvgaPlayer(canvas, movie);
    this.drawName();
    this.player.loop();
  }

  /** A card is a third as wide as its movie; drawn in full, three of them would slow down all else on the overlay. */
  private fit({ videoSize: { width, height } }: SvgaMovie): void {
    const movieSide = Math.max(width, height);
    const side = Math.min(movieSide, shownWidth(this.element));
    if (!this.canvas || side === 0 || side === this.canvas.pen.canvas.width) return;
    this.canvas.resize(side, side);
    void this.player?.shrinkTo(side / movieSide);
  }

  private standStill(): void {
    Object.assign(this.nameImage.style, namePlaceOf(this.entry));
    this.element.replaceChildren(framePicture(this.entry.anh, 'vd-v3-anh'), this.nameImage);
  }
}
