/*
 * Paints one frame of the jar onto a canvas measured in page pixels. The order of drawing makes
 * the depth: back of the glass, loose beads, front of the glass or the skin picture, and last the
 * carried beads, which so lie over the glass. Clearing comes first because it also sets the pixel
 * ratio that the skin and the sprites are sized by. The scaled skin is kept between frames.
 */
import { JAR_SIDE } from '../../../../common/jar/geometry.ts';
import type { JarTint } from '../../../../types/jar.ts';
import { shrunk } from '../../../shared/lib/kept-canvas.ts';
import { ScreenCanvas } from '../../../shared/lib/screen-canvas.ts';
import { FADE_SECONDS, HANG_SECONDS, type JarScreenBead } from '../physics/bead.ts';
import type { Scene } from '../physics/scene.ts';
import type { JarFrame } from '../shape/frame.ts';
import { veHuSau, veHuTruoc } from './classic-glass.ts';
import { GiftSprites } from './sprites.ts';

export interface JarLook {
  /** Without a picture the classic jar is drawn. */
  image: HTMLImageElement | undefined;
  tint: JarTint;
}

/** A new bead grows a little beyond its size, and settles. */
function hangingSize({ treo }: JarScreenBead): number {
  if (treo <= 0) return 1;
  const progress = 1 - treo / HANG_SECONDS;
  // Rises to 1.08 at four fifths of the time, then sinks to exactly 1. Halfway, 0.5 * 1.25 * 1.08
  // gives 0.675.
  return progress < 0.8 ? progress * 1.25 * 1.08 : 1.08 - (progress - 0.8) * 0.4;
}

/**
 * Starts at half size, peaks at 1.08 after a fifth of the flight and lands at 1; both branches
 * give 1.08 where they meet.
 */
const flyingSize = (progress: number): number =>
  progress < 0.2 ? 0.5 + (progress / 0.2) * 0.58 : 1.08 - ((progress - 0.2) / 0.8) * 0.08;

/** Draws the glass and the beads on the canvas under all blocks. */
export class JarPainter {
  private readonly screen: ScreenCanvas;
  private readonly sprites: GiftSprites;
  private glass: { image: HTMLImageElement; sprite: HTMLCanvasElement } | undefined;
  private pixelRatio = 1;

  /** `repaint` is asked for when a picture has come, and now and then. */
  constructor(canvas: HTMLCanvasElement, repaint: () => void) {
    this.screen = new ScreenCanvas(canvas, repaint);
    this.sprites = new GiftSprites(repaint);
  }

  show(isShown: boolean): void {
    this.screen.show(isShown);
  }

  private get ctx(): CanvasRenderingContext2D {
    return this.screen.pen;
  }

  paint(beads: readonly JarScreenBead[], scene: Scene, { image, tint }: JarLook): void {
    const { frame } = scene;
    this.clear(scene);
    if (!image) this.inJarUnits(frame, () => veHuSau(this.ctx, tint));
    for (const bead of beads) if (!bead.isCarried) this.veMotVien(bead, hangingSize(bead));
    if (image) this.drawSkin(image, frame);
    else this.inJarUnits(frame, () => veHuTruoc(this.ctx, tint));
    for (const bead of beads) if (bead.isCarried) this.veKeoThaTroChoi(bead, frame);
  }

  private clear({ page }: Scene): void {
    const ctx = this.screen.begin();
    this.pixelRatio = window.devicePixelRatio || 1;
    this.screen.resize(Math.round(page.width * this.pixelRatio), Math.round(page.height * this.pixelRatio));
    // Setting the size of a canvas resets its transform, so this has to follow the resize.
    ctx.setTransform(this.pixelRatio, 0, 0, this.pixelRatio, 0, 0);
    // The extra pixel covers the edge when the canvas size was rounded up.
    ctx.clearRect(0, 0, page.width + 1, page.height + 1);
  }

  private inJarUnits({ ox, oy, s }: JarFrame, draw: () => void): void {
    this.ctx.save();
    this.ctx.transform(s, 0, 0, s, ox, oy);
    draw();
    this.ctx.restore();
  }

  /** On whole pixels, where it is copied without any resampling. */
  private drawSkin(image: HTMLImageElement, { ox, oy, s }: JarFrame): void {
    const side = Math.max(1, Math.round(JAR_SIDE * s * this.pixelRatio));
    // Scaling a picture is costly, so it is done again only for another picture or another side in
    // device pixels.
    if (this.glass?.image !== image || this.glass.sprite.width !== side)
      this.glass = { image, sprite: shrunk(image, side, side) };
    this.ctx.save();
    // Without the page transform, coordinates are device pixels; that is why the ratio is
    // multiplied in by hand below.
    this.ctx.resetTransform();
    this.ctx.drawImage(this.glass.sprite, Math.round(ox * this.pixelRatio), Math.round(oy * this.pixelRatio));
    this.ctx.restore();
  }

  private veMotVien({ url, x, y, r, mo }: JarScreenBead, size: number): void {
    if (size <= 0.02) return;
    const { ctx } = this;
    const half = r * size;
    // Halfway through the fade the alpha is 0.5. The floor of 0 matters: a canvas ignores a
    // negative alpha and would draw the bead fully opaque.
    if (mo > 0) ctx.globalAlpha = Math.max(0, 1 - mo / FADE_SECONDS);
    // The sprite is chosen by the resting size, not the momentary one, so a growing bead keeps one
    // sprite throughout.
    ctx.drawImage(this.sprites.of(url, 2 * r * this.pixelRatio), x - half, y - half, 2 * half, 2 * half);
    if (mo > 0) ctx.globalAlpha = 1;
  }

  private veKeoThaTroChoi(bead: JarScreenBead, { s }: JarFrame): void {
    const { ctx } = this;
    const flight = bead.bayCuu;
    // A flight with negative progress has not begun, and its bead stays undrawn until it does.
    if (flight && flight.progress < 0) return;
    const size = flight ? flyingSize(flight.progress) : 1.04;
    if (flight) {
      ctx.beginPath();
      ctx.arc(bead.x, bead.y, 1.05 * bead.r * size, 0, 2 * Math.PI);
      ctx.strokeStyle = 'rgb(254 240 138 / 0.85)';
      ctx.lineWidth = 2 * s;
      ctx.stroke();
    }
    this.veMotVien(bead, size);
  }
}
