// A frame with the name plate in its artwork: animated, or still when so asked, when the animation fails, and
// until one that is slow has come.
import { atLast } from '../../../common/again.ts';
import { box } from '../../../common/box.ts';
import { NAME_KEY } from '../../../common/honour/shipped-frames.ts';
import { within } from '../../../common/waiting.ts';
import type { V3Frame } from '../../../types/honour.ts';
import { el } from '../../shared/lib/dom.ts';
import { standingPen } from '../../shared/lib/kept-canvas.ts';
import { isOfPictures, PictureLoop } from '../../shared/lib/media/picture-loop.ts';
import { hasSvgaPlayer, loadMovie, MOVIE_LIMIT_MS, SvgaPlayer } from '../../shared/lib/media/svga.ts';
import type { SvgaMovie } from '../../shared/lib/media/svga-movie.ts';
import { fontOf } from '../ghep-khung/fit.ts';
import { GEOMETRY } from '../ghep-khung/geometry.ts';
import { NAME_FACE, veAnhTen } from '../ghep-khung/name-image.ts';
import { type BuiltFrame, placeOf } from './frame.ts';
import { framePicture } from './pictures.ts';

const namePlaceOf = ({ oTen, rong, cao }: V3Frame) =>
  oTen?.rong && oTen.cao
    ? placeOf(box(oTen.x, oTen.y, oTen.rong, oTen.cao), { rong, cao })
    : placeOf(GEOMETRY.text, { rong: GEOMETRY.canvas, cao: GEOMETRY.canvas });

function playerIn(host: HTMLDivElement, movie: SvgaMovie): SvgaPlayer {
  const player = new SvgaPlayer(host);
  player.setMovie(movie);
  return player;
}

export class PlateFrame implements BuiltFrame {
  readonly element = el('div', { className: 'vd-anh-khung' });
  private readonly entry: V3Frame;
  /** Lies on the still picture, or is what the player draws in every frame; empty before the first name. */
  private readonly nameImage = standingPen(0, 0).canvas;
  private name = '';
  private player: SvgaPlayer | PictureLoop | undefined;
  private isStopped = false;

  constructor(entry: V3Frame, isAnimated: boolean) {
    this.entry = entry;
    this.nameImage.className = 'vd-v3-ten';
    this.nameImage.addEventListener('contextrestored', () => this.drawName());
    this.drawName();
    if (!isAnimated || !hasSvgaPlayer()) this.standStill();
    else
      this.animate().catch(error => {
        console.error('[vinh-danh]', entry.svga, error);
        this.player?.dispose();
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
    this.player?.dispose();
  }

  private drawName(): void {
    veAnhTen(this.nameImage, this.name, this.entry.oTen);
    this.player?.setPicture(this.entry.oTen?.imageKey ?? NAME_KEY, this.nameImage);
  }

  private async animate(): Promise<void> {
    const movie = await atLast(
      () => this.loadMovie(),
      () => !this.isStopped,
    );
    if (!movie || this.isStopped) return;
    const host = el('div', { className: 'vd-v3-svga' });
    this.element.replaceChildren(host);
    this.player = isOfPictures(movie) ? new PictureLoop(host, movie) : playerIn(host, movie);
    this.drawName();
    this.player.loop();
  }

  /** The still picture stands in after a failure, and for an animation that takes long. */
  private async loadMovie(): Promise<SvgaMovie> {
    const loading = loadMovie(this.entry.svga);
    const isThere = await within(MOVIE_LIMIT_MS, loading).catch(() => false);
    if (!isThere && !this.isStopped && !this.element.hasChildNodes()) this.standStill();
    return loading;
  }

  private standStill(): void {
    Object.assign(this.nameImage.style, namePlaceOf(this.entry));
    this.element.replaceChildren(framePicture(this.entry.anh, 'vd-v3-anh'), this.nameImage);
  }
}
