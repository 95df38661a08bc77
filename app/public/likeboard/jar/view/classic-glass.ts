// The jar that needs no picture. It is drawn in jar units.
import { DAY_THANH, JAR_SIDE } from '../../../../common/jar/geometry.ts';
import type { JarTint } from '../../../../types/jar.ts';
import { OUTLINES } from '../shape/outlines.ts';

/**
 * Bare channels, so that each drawing step can append its own opacity after a slash.
 */
const MAU: Record<JarTint, { glass: string; rim: string }> = {
  bang: { glass: '175 222 255', rim: '224 244 255' },
  hong: { glass: '255 176 212', rim: '255 214 232' },
  vang: { glass: '255 214 130', rim: '255 236 170' },
  tim: { glass: '196 170 255', rim: '226 212 255' },
};

/**
 * On an empty path the first lineTo acts as a moveTo. The path stays open: fill closes it across
 * the mouth, while a stroke leaves the mouth without a line.
 */
function traceWall(ctx: CanvasRenderingContext2D): void {
  ctx.beginPath();
  for (const [x, y] of OUTLINES.classic.thanh) ctx.lineTo(x, y);
}

function stroke(ctx: CanvasRenderingContext2D, style: string | CanvasGradient, width: number): void {
  ctx.strokeStyle = style;
  ctx.lineWidth = width;
  ctx.stroke();
}

function highlight(
  ctx: CanvasRenderingContext2D,
  x: number,
  [top, bottom]: [number, number],
  width: number,
  opacity: number,
): void {
  const light = ctx.createLinearGradient(x, top, x, bottom);
  // The remainder of 0 and of 1 is 0, so both ends of the streak are transparent and it fades in
  // and out.
  for (const offset of [0, 0.3, 0.7, 1])
    light.addColorStop(offset, `rgb(255 255 255 / ${offset % 1 ? opacity : 0})`);
  ctx.beginPath();
  ctx.moveTo(x, top);
  ctx.lineTo(x, bottom);
  stroke(ctx, light, width);
}

export function veHuSau(ctx: CanvasRenderingContext2D, tint: JarTint): void {
  // Three stops at 0, 0.5 and 1 make the glass denser at the sides than in the middle.
  const glass = ctx.createLinearGradient(0, 0, JAR_SIDE, 0);
  for (const [index, opacity] of [0.3, 0.1, 0.26].entries())
    glass.addColorStop(index / 2, `rgb(${MAU[tint].glass} / ${opacity})`);
  traceWall(ctx);
  ctx.fillStyle = glass;
  ctx.fill();
}

export function veHuTruoc(ctx: CanvasRenderingContext2D, tint: JarTint): void {
  ctx.lineJoin = ctx.lineCap = 'round';
  traceWall(ctx);
  stroke(ctx, `rgb(${MAU[tint].rim} / 0.35)`, 2 * DAY_THANH);
  // Stroking keeps the path, so this thin line follows the same wall, on top of the broad tinted
  // one.
  stroke(ctx, 'rgb(255 255 255 / 0.85)', 3.5);
  // Starts a new path, or the wall would be stroked again with the rim, an ellipse from x 52 to
  // 388.
  ctx.beginPath();
  ctx.ellipse(220, 8, 168, 13, 0, 0, 2 * Math.PI);
  stroke(ctx, `rgb(${MAU[tint].rim} / 0.9)`, 6);
  highlight(ctx, 44, [140, 430], 16, 0.32);
  highlight(ctx, 398, [170, 300], 8, 0.25);
}
