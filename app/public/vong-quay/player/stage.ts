// Puts the show on the page: the wheel, its title, the result and the count of waiting spins.
import { atLast } from '../../../common/again.ts';
import type { WheelStyle } from '../../../types/wheel.ts';
import { byId, el, setText } from '../../shared/lib/dom.ts';
import { ScreenCanvas } from '../../shared/lib/screen-canvas.ts';
import { BanhXe } from '../renderer/banh-xe.ts';
import { type ResultFiles, SKINS, taiKq } from '../renderer/skin-files.ts';
import { freshPen } from './canvas.ts';
import { type FramedResult, veKq } from './result-frame.ts';
import type { WheelShow } from './show.ts';

/**
 * Turns the state of a show into the page's elements and two canvases. `update` is for changes: it
 * writes the texts and compares avatar, result and visibility with what it saw last, so that
 * loading and animations start only when one of them differs. `draw` is for each frame, and paints
 * from the picture and the framed result that `update` has left. A result without files for its
 * style appears as plain text instead.
 */
const EXIT_MS = 400;

function showText(element: HTMLElement, text: string): void {
  setText(element, text);
  element.hidden = text === '';
}

export class WheelStage {
  readonly renderer = new BanhXe();
  readonly root = byId('vq-san');
  private readonly wheel = new ScreenCanvas(byId('vq-banh'));
  private readonly resultCanvas = new ScreenCanvas(byId('vq-kq-khung'));
  private readonly resultFiles = new Map<WheelStyle, ResultFiles>();
  private isShown = false;
  private exit: ReturnType<typeof setTimeout> | undefined;
  private result: WheelShow['result'];
  private framed: (FramedResult & { sinceSeconds: number }) | undefined;
  private viewer: { url: string | null; image: HTMLImageElement | null } = { url: null, image: null };

  constructor() {
    // Until a skin's files arrive, the map has no entry for it and its results are shown as text.
    for (const skin of SKINS) void atLast(async () => this.resultFiles.set(skin, await taiKq(skin)));
  }

  get place(): DOMRect {
    return this.wheel.element.getBoundingClientRect();
  }

  /** False while the stage is hidden, or the overlay's block around it. */
  get isOnScreen(): boolean {
    return this.root.offsetWidth > 0;
  }

  update(show: WheelShow): void {
    showText(byId('vq-tieu-de'), show.title);
    showText(byId('vq-cho'), show.waiting > 0 ? `+${show.waiting} lượt` : '');
    if (show.avatar !== this.viewer.url) this.loadViewer(show.avatar);
    // Compared by identity: the show makes a new object for each win, so the same prize twice
    // still counts as a change.
    if (show.result !== this.result) this.hienKetQua(show);
    if (show.isShown !== this.isShown) this.apHien(show.isShown);
    this.root.parentElement!.classList.toggle('dang-quay', show.isBusy);
  }

  draw({ frame }: WheelShow): void {
    // The overlay scales its blocks; the stage's own scale is only that of its entrance.
    const holder = this.root.parentElement!;
    // The rectangle includes CSS transforms and `offsetWidth` does not: a block 1920 wide shown at
    // 960 gives 0.5. While hidden both are 0 and the scale would be NaN, so callers ask
    // `isOnScreen` first.
    const scale = holder.getBoundingClientRect().width / holder.offsetWidth;
    const pen = freshPen(this.wheel, scale);
    this.renderer.ve(pen, pen.canvas.width, { ...frame, anhNguoi: this.viewer.image });
    const { framed } = this;
    if (framed) veKq(freshPen(this.resultCanvas, scale), framed, frame.thoiGian - framed.sinceSeconds);
  }

  private loadViewer(url: string | null): void {
    // Address and picture are replaced together, so a slow picture of the previous viewer cannot
    // turn up for this one. Until the new one has loaded, the wheel draws its hub without it.
    this.viewer = { url, image: url ? el('img', { referrerPolicy: 'no-referrer', src: url }) : null };
  }

  private hienKetQua({ result, frame }: WheelShow): void {
    this.result = result;
    const winner = result?.spin.nguoi ? `🎉 ${result.spin.nguoi} quay trúng` : '🎉 Kết quả';
    const prize = result?.spin.ketQua ?? '';
    // Looked up once, when the result appears: a change of style or files that arrive later leave
    // the shown result as it is.
    const files = result && this.resultFiles.get(frame.kieu);
    this.framed = files && { files, winner, prize, sinceSeconds: frame.thoiGian };
    this.resultCanvas.show(Boolean(files));
    // The text stands in for the canvas, so at most one of the two shows, and neither without a
    // result.
    byId('vq-kq').hidden = !result || Boolean(files);
    byId('vq-kq-ai').textContent = winner;
    byId('vq-kq-chu').textContent = prize;
  }

  private apHien(isShown: boolean): void {
    const { root } = this;
    this.isShown = isShown;
    // A stage that comes back within the 400 ms of its exit would otherwise be hidden by the old
    // timer.
    clearTimeout(this.exit);
    root.hidden = false;
    // Laid out once as it was, so that the change is animated.
    root.getBoundingClientRect();
    root.classList.toggle('an', !isShown);
    // `hidden` waits until the exit has been seen; from then on `isOnScreen` is false and no more
    // frames are drawn.
    if (!isShown) this.exit = setTimeout(() => root.toggleAttribute('hidden', true), EXIT_MS);
  }
}
