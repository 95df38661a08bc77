// The embossed frame takes long to paint, and its palette changes at the very moment of the burst. So each
// palette's frame is painted once, before the first performance that needs it.
import { remembered } from '../../../common/again.ts';
import { el } from '../../shared/lib/dom.ts';
import { standingPen } from '../../shared/lib/kept-canvas.ts';
import { frameDrawing } from './frame-drawing.ts';

const COLOURS = ['--a', '--b', '--c', '--tc-nen', '--tc-nen-2'];

/** The colours that the style sheet gives a stage in this tier and mode. */
function paletteOf(tier: number, isJoin: boolean): string {
  const data = { bac: String(tier), ...(isJoin && { cheDo: 'gia-nhap' }) };
  const probe = document.body.appendChild(el('div', { className: 'tc-san-khau', hidden: true, data }));
  const style = getComputedStyle(probe);
  const palette = COLOURS.map(name => `${name}:${style.getPropertyValue(name)}`).join(';');
  probe.remove();
  return palette;
}

const bake = remembered(async (palette: string): Promise<HTMLCanvasElement> => {
  const pen = standingPen(0, 0);
  /** The drawing is made anew each time: kept, it would hold hundreds of nodes. */
  async function paint(): Promise<void> {
    const drawing = el('img', { src: `data:image/svg+xml,${encodeURIComponent(frameDrawing(palette))}` });
    await new Promise((onload, onerror) => Object.assign(drawing, { onload, onerror }));
    Object.assign(pen.canvas, { width: drawing.width, height: drawing.height });
    pen.drawImage(drawing, 0, 0);
    pen.getImageData(0, 0, 1, 1); // waits until it is painted
  }
  await paint();
  pen.canvas.addEventListener('contextrestored', paint);
  return pen.canvas;
});

export const bakedFrame = (tier: number, isJoin: boolean): Promise<HTMLCanvasElement> =>
  bake(paletteOf(tier, isJoin));
